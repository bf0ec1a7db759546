#include "ui/farm/ui_farm_activity_board.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "farm/edit/preview_render_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "ui/characters/widgets/where_is.h"

namespace tundrel {

using namespace engine;

static const auto known = KnownType<UI_FarmActivityBoard>().Call<&UI_FarmActivityBoard::OpenCertificate>();

void UI_FarmActivityBoard::Shown() {
    constexpr int SmallHerd = 6;
    const auto& inventory = Inventory::Instance();
    std::size_t row = 0;
    for (const auto& alpaca : inventory.GetAllFarmAlpacas(false)) ShowRow(row++, alpaca);
    for (const auto& worker : inventory.GetWorker(InventoryOwner::Me)) ShowRow(row++, worker);
    for (; row < m_activityBoardButtons.size(); ++row) m_activityBoardButtons[row]->SetActive(false);
    m_addCertificatesButton->SetActive(inventory.GetAlpacaSize() > SmallHerd);
    m_places->SetText(
        LocaHelper::GetPhrase("HerdAndPlaces", inventory.GetFarmAlpacaCount(), inventory.GetAlpacaSize()));
}

void UI_FarmActivityBoard::FitRows() {
    constexpr int MostLines = 4;
    constexpr float Line = 91, Around = 28;
    const auto& inventory = Inventory::Instance();
    const int everybody =
        int(inventory.GetAllFarmAlpacas(false).size() + inventory.GetWorker(InventoryOwner::Me).size());
    m_rows->SetHeight(float(std::clamp((everybody + 1) / 2, 1, MostLines)) * Line + Around);
}

void UI_FarmActivityBoard::ShowRow(std::size_t index, const Shared<Character>& character) {
    if (index == m_activityBoardButtons.size())
        m_activityBoardButtons.push_back(&m_row->Copy(m_activityBoardContentParent.Get()));
    Object& row = *m_activityBoardButtons[index];
    row.SetActive(true);
    const auto click = row.Get<Button>();
    click->OnClick.RemoveAll();
    click->OnClick.Add([character] { ZoomTo(character); });

    const auto alpaca = Cast<Alpaca>(character);
    row.Find("Name")->Get<Text>()->SetText(character->Name);
    row.Find("Room")->Get<Text>()->SetText(WhereIs(*character));
    const auto kind = !alpaca             ? RenderPreview::Worker
                      : alpaca->isAdult() ? RenderPreview::Alpaca
                                          : RenderPreview::AlpacaBaby;
    const auto face = row.Find("Face")->Get<RawImage>();
    if (const auto portraits = PreviewRenderManager::instance)
        portraits->SetRenderTexture(character->UniqueID, kind, *face,
                                    [face](const auto& picture) { face->SetTexture(picture); });
}

void UI_FarmActivityBoard::ZoomTo(const Shared<Character>& character) {
    if (const auto alpaca = Cast<Alpaca>(character))
        Bus::TriggerEventGeneric(EventName::ZoomToAlpaca, {EventArgSpec(alpaca)});
    else if (const auto worker = Cast<Worker>(character))
        Bus::TriggerEventGeneric(EventName::ZoomToHuman, {EventArgSpec(worker)});
}

void UI_FarmActivityBoard::OpenCertificate() { Bus::TriggerEvent(EventName::OpenCertificatePanel); }

}  // namespace tundrel
