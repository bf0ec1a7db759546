#include "ui/rooms/ui_room_staff.h"

#include <functional>

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/resources.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "farm/base_room.h"
#include "farm/edit/preview_render_manager.h"
#include "farm/rooms/types/generator_room.h"
#include "farm/rooms/types/training_room.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "ui/rooms/room_values.h"

namespace tundrel {

using namespace engine;

static const auto button = KnownType<UI_RoomStaffButton>().Call<&UI_RoomStaffButton::Press>();
static const KnownType<UI_RoomStaff> list;

// --- One place

void UI_RoomStaffButton::ShowPerson(const Shared<Character>& person, const std::string& icon,
                                    const std::string& worth) {
    m_person = person;
    ShowAsFree(false);
    m_name->SetText(person->Name);
    m_skill->object().SetActive(!worth.empty() && !icon.empty());
    m_skill->SetSprite(icon);
    m_worth->SetText(worth);
    const auto alpaca = Cast<Alpaca>(person);
    const auto kind = !alpaca             ? RenderPreview::Worker
                      : alpaca->isAdult() ? RenderPreview::Alpaca
                                          : RenderPreview::AlpacaBaby;
    if (const auto portraits = PreviewRenderManager::instance)
        portraits->SetRenderTexture(person->UniqueID, kind, *this, [this, person](const auto& picture) {
            if (m_person == person) m_face->SetTexture(picture);
        });
}

void UI_RoomStaffButton::ShowAsFree(bool isFree) {
    for (const auto& part : {m_place, m_free}) part->SetActive(isFree);
    for (const auto& part : {m_portrait, m_paper}) part->SetActive(!isFree);
}

void UI_RoomStaffButton::ShowFree(const std::string& icon, const std::string& message) {
    m_person = nullptr;
    m_message = message;
    ShowAsFree(true);
    m_hint->SetSprite(icon);
    m_name->SetText(LocaHelper::GetSingleWord("Empty"));
    m_skill->object().SetActive(false);
    m_worth->SetText(LocaHelper::GetPhrase(icon == "item-Alpaca" ? "FluffWanted" : "HandsWanted"));
}

void UI_RoomStaffButton::Press() {
    if (const auto worker = Cast<Worker>(m_person))
        Bus::TriggerEventGeneric(EventName::OpenHumanUI, {EventArgSpec(worker)});
    else if (const auto alpaca = Cast<Alpaca>(m_person))
        Bus::TriggerEventGeneric(EventName::OpenAlpacaUI, {EventArgSpec(alpaca)});
    else
        TellInPanel(LocaHelper::GetFeedbackMessageHeader("EmptyProductionSlotInfo"),
                    LocaHelper::GetFeedbackMessageText(m_message));
}

// --- All of them

namespace {

/// What somebody is worth in a type of room.
struct Trade {
    std::string icon;  ///< none: words need the whole line
    std::string freeIcon = "item-Worker", message = "EmptyProductionSlotInfo";
    std::function<std::string(const Worker&)> ofWorker = [](auto&) { return std::string(); };
    std::function<std::string(const Alpaca&)> ofAlpaca = [](auto&) { return std::string(); };
};

std::string Percent(float share) { return LocaHelper::GetPhrase("Percent", KVRUtils::WithDecimals(100 * share, 2)); }

Trade Generating(const GeneratorRoom& room) {
    const auto& made = *Resource::Of(room.GetGeneratedType());
    const float perHour = room.GetDynamicMultiplier() * 2 * 60;
    const auto more = [perHour](int skill) { return "+" + WriteValue(perHour * float(skill)); };
    Trade trade{.icon = made.icon};
    trade.ofWorker = [=, type = made.type](const Worker& worker) { return more(worker.SkillLevel().Making(type)); };
    trade.ofAlpaca = [=](const Alpaca& alpaca) { return more(alpaca.SkillLevel().ProduceLevel); };
    return trade;
}

Trade Teaching(const Building& room) {
    const bool isTrade = room.ItemTypeName() == "Barbershop";
    Trade trade{.freeIcon = "item-Alpaca", .message = "EmptyAlpacaTrainingSlotInfo"};
    const auto training = LocaHelper::GetSingleWord("Training");
    trade.ofWorker = [=](auto&) { return training; };
    trade.ofAlpaca = [=, most = TrainingRoom::TrainedLevelCap(room, room.Level())](const Alpaca& alpaca) {
        const int skill = isTrade ? alpaca.SkillLevel().CombatLevel : alpaca.SkillLevel().Making(ResourceType::Wool);
        return skill < most ? training : std::string("Max");
    };
    return trade;
}

Trade TradeOf(const BaseRoom& room) {
    const auto& building = *room.m_buildingData;
    const auto& type = building.ItemTypeName();
    if (const auto generator = room.object().Get<GeneratorRoom>()) return Generating(*generator);
    if (type == "Barbershop" || type == "FitnessRoom") return Teaching(building);
    if (type == "ShearingRoom") {
        Trade trade{.icon = "item-Wool", .freeIcon = "item-Alpaca", .message = "EmptyAlpacaShearingSlotInfo"};
        trade.ofWorker = [](auto&) { return LocaHelper::GetSingleWord("Shearing"); };
        trade.ofAlpaca = [](const Alpaca& alpaca) {
            return "+ " + std::to_string(alpaca.SkillLevel().Making(ResourceType::Wool));
        };
        return trade;
    }
    const bool isDecoration = type == "DecorationWorkshop";
    Trade trade{.icon = "sign-clock"};
    trade.ofWorker = [=](auto&) {
        return isDecoration ? "+" + Percent(Worker::ProduceImprovement) : "-" + Percent(Worker::CostReduceImprovement);
    };
    return trade;
}

}  // namespace

UI_RoomStaffButton& UI_RoomStaff::Button(std::size_t index) {
    auto& buttons = AreFew() ? m_tallButtons : m_buttons;
    const auto& original = AreFew() ? m_tall : m_template;
    while (buttons.size() <= index)
        buttons.push_back(original->object().Copy(m_parent.Get()).Get<UI_RoomStaffButton>());
    buttons[index]->object().SetActive(true);
    return *buttons[index];
}

void UI_RoomStaff::Show(const BaseRoom& room) {
    const Trade trade = TradeOf(room);
    const auto slots = room.GetAllRoomSlots();
    m_places = slots.size();
    for (const auto& buttons : {m_buttons, m_tallButtons})
        for (const auto& button : buttons) button->object().SetActive(false);
    std::size_t shown = 0;
    for (const auto& slot : slots)
        if (const auto worker = Cast<Worker>(slot->assignedDynamic()))
            Button(shown++).ShowPerson(worker, trade.icon, trade.ofWorker(*worker));
    for (const auto& slot : slots)
        if (const auto alpaca = Cast<Alpaca>(slot->assignedDynamic()))
            Button(shown++).ShowPerson(alpaca, trade.icon, trade.ofAlpaca(*alpaca));
    while (shown < slots.size()) Button(shown++).ShowFree(trade.freeIcon, trade.message);
}

/// Few have the whole width each, one above the other, where the sheet is high enough.
void UI_RoomStaff::LateFrame() {
    constexpr float LeastHeight = 270;
    const auto grid = m_parent->Get<Grid>();
    const Vec2 room = object().Get<Rect>()->Size();
    if (!m_width) m_width = grid->Cell.x;
    const bool isWide = AreFew() && m_places > 0 && room.y >= LeastHeight * float(m_places);
    grid->Cell.x = isWide ? room.x : *m_width;
}

}  // namespace tundrel
