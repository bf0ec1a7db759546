#include "ui/rooms/ui_room_places.h"

#include "core/kvr_utils.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/worker.h"
#include "ui/rooms/room_values.h"
#include "ui/trading/team_portrait.h"

namespace tundrel {

using namespace engine;

static const KnownType<UI_RoomPlaces> known;

static std::vector<Shared<Item>> WhoLivesThere(bool isStable) {
    const auto& inventory = Inventory::Instance();
    if (isStable) {
        const auto herd = inventory.GetAllFarmAlpacas(false);
        return {herd.begin(), herd.end()};
    }
    const auto helpers = inventory.GetWorker(InventoryOwner::Me);
    return {helpers.begin(), helpers.end()};
}

bool UI_RoomPlaces::Show(const std::vector<RoomValue>& values) {
    const bool grows = values.size() == 1 && values[0].next > values[0].now;
    object().SetActive(grows);
    if (grows) Fill(values[0]);
    return grows;
}

bool UI_RoomPlaces::ShowNow(std::vector<RoomValue> values) {
    object().SetActive(values.size() == 1);
    if (values.size() != 1) return false;
    values[0].next = values[0].now;
    Fill(values[0]);
    return true;
}

void UI_RoomPlaces::Fill(const RoomValue& value) {
    constexpr float MostPlaces = 10;
    const auto write = [](float number) { return KVRUtils::ConvertNumberToShortFormat(number); };
    const bool isHome = (value.icon == "item-Alpaca" || value.icon == "item-Worker") && value.next <= MostPlaces;
    const bool grows = value.next > value.now;
    m_title->SetText(value.title);
    m_size->object().Parent()->SetActive(isHome);
    m_size->SetText(write(value.now));
    m_more->object().SetActive(grows);
    m_more->SetText("+" + write(value.next - value.now));
    m_home->SetActive(isHome);
    m_number->SetActive(!isHome);
    if (isHome) ShowHome(value);
    m_icon->SetSprite(value.icon);
    m_now->object().SetActive(grows);
    m_now->SetText(write(value.now));
    m_arrow->SetActive(grows);
    m_next->SetText(write(value.next));
}

void UI_RoomPlaces::ShowHome(const RoomValue& places) {
    const auto everybody = WhoLivesThere(places.icon == "item-Alpaca");
    const auto now = std::size_t(places.now), next = std::size_t(places.next);
    while (m_places.size() < next) m_places.push_back(&m_place->Copy(m_home.Get()));
    for (std::size_t i = 0; i < m_places.size(); ++i) {
        Object& place = *m_places[i];
        const bool isNew = i >= now, isTaken = !isNew && i < everybody.size();
        place.SetActive(i < next);
        place.Find("Lives")->SetActive(isTaken);
        place.Find("Free")->SetActive(!isNew && !isTaken);
        place.Find("Hint")->Get<Image>()->SetSprite(places.icon);
        place.Find("Added")->SetActive(isNew);
        if (isTaken) ShowPortrait(*place.Find("Face")->Get<RawImage>(), everybody[i]);
    }
}

}  // namespace tundrel
