#include "ui/rooms/ui_upgrade_room_panel.h"

#include "core/event_bus.h"
#include "core/hints.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "farm/base_room.h"
#include "farm/rooms/room_improvements.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "framework/sheet_foot.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "ui/messages/ui_message_panel.h"
#include "ui/rooms/example_rooms.h"
#include "ui/rooms/ui_room_upgrade.h"
#include "ui/rooms/ui_upgrade_info_office.h"
#include "ui/rooms/view_of_room.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_UpgradeRoomPanel>("UI_UpgradeRoomPanel")
                       .Call<&UI_UpgradeRoomPanel::onUpgradeButtonClick>("onUpgradeButtonClick")
                       .Call<&UI_UpgradeRoomPanel::onInstantButtonClick>("onInstantButtonClick")
                       .Call<&UI_UpgradeRoomPanel::onImproveButtonClick>("onImproveButtonClick")
                       .Call<&UI_UpgradeRoomPanel::ClickOnNeed>("ClickOnNeed")
                       .Call<&UI_UpgradeRoomPanel::ClickOnGotoButton>("ClickOnGotoButton");

const PanelEvent<UI_Director> opens(EventName::OpenUpgradeRoomUI, [](UI_Director& ui, const EventArgs& args) {
    ui.UpgradeRoomPanel->init(args.Value<Shared<Building>>(0));
    LookInBesideSheet(*args.Value<Shared<Building>>(0));
    if (!ui.IsOnTop(ui.UpgradeRoomPanel)) ui.Open(ui.UpgradeRoomPanel);
});

void OpenFirst(const char* type) {
    Bus::TriggerEventGeneric(EventName::OpenUpgradeRoomUI,
                             {EventArgSpec(Cast<Building>(Inventory::Instance().GetFirstItem(type)))});
}
const PanelExample storage("UpgradeRoom", [] {
    GreetFromRoom(*ExampleRoom("Storage", 1));
    OpenFirst("Storage");
});
const PanelExample office("UpgradeRoom-Office", [] { OpenFirst("Office"); });
const PanelExample best("UpgradeRoom-Best", [] {
    const auto kitchen = ExampleRoom("Kitchen", 1);
    kitchen->ChangeLevel(GamedataHandler::MaxBuildingLevel("Kitchen"));
    BaseRoom::Of(kitchen)->SetMesh(false);
    Bus::TriggerEventGeneric(EventName::OpenUpgradeRoomUI, {EventArgSpec(kitchen)});
});
const PanelExample stable("UpgradeRoom-Stable", [] {
    ExampleRoom("Stable", 1);
    OpenFirst("Stable");
});

}  // namespace

// --- What it shows

void UI_UpgradeRoomPanel::init(const Shared<Building>& room) {
    m_currentSelectedRoom = room;
    ShowName();
    const bool isLast = IsLastLevel();
    InteractionModul->SetActive(!isLast);
    GiveFootTo(*m_content, isLast);
    m_best->SetActive(isLast);
    m_bestLevel->SetText(std::to_string(room->Level()));
    m_improve->SetActive(HasImprovements(*room));
    ShowValues(true);
    m_OfficeUpgradePanel->object().SetActive(IsOffice() && !isLast);
    if (IsOffice() && !isLast) m_OfficeUpgradePanel->SetInfo();
    ShowNeed();
    UpdateUI();
}

/// What is in the way stands right above the price, for the office before all that it would bring; the room's
/// description has its place only without that.
void UI_UpgradeRoomPanel::ShowNeed() {
    constexpr float ForRoom = 92, ForOffice = 130;
    const bool isLast = IsLastLevel();
    const auto& type = m_currentSelectedRoom->ItemTypeName();
    const bool isInTheWay = !isLast && !HasOffice();
    m_MiddleReqBanner->SetActive(isInTheWay);
    m_MiddleReqBanner->Get<Rect>()->SetHeight(IsOffice() ? ForOffice : ForRoom);
    if (isInTheWay) WriteNeed(*m_MiddleReqBanner, *RequieredHQLevelText);
    DescriptionText->object().SetActive(!isInTheWay && !(IsOffice() && !isLast));
    DescriptionText->SetText(LocaHelper::GetRoomDescription(type));
    UpgradeButton->SetNotYet(isInTheWay);
    m_instantButton->SetNotYet(isInTheWay);
}

void UI_UpgradeRoomPanel::TellWhatIsNeeded() const {
    if (IsOffice() && !GamedataHandler::CanUpgradeHQ())
        return TellInPanel("CompleteAllRequirements", MessageKind::REQUIREMENTMESSAGE);
    const std::string key = "YouNeedToUpgradeYourOfficeToLevel";
    TellInPanel(LocaHelper::GetFeedbackMessageHeader(key),
                LocaHelper::GetFeedbackMessageText(key, Inventory::Instance().GetHQLevel() + 1),
                MessageKind::HQUPGRADEMESSAGE);
}

void UI_UpgradeRoomPanel::onImproveButtonClick() {
    const auto room = m_currentSelectedRoom;
    Bus::TriggerEvent(EventName::ScreenCancel_Instant);
    OpenImprovements(room);
}

void UI_UpgradeRoomPanel::OpenImprovements(const Shared<Building>& room) {
    const auto& panel = UI_Director::Get().UpgradeRoomPanel_V2;
    panel->init(room);
    LookInBesideSheet(*room);
    Bus::TriggerEventGeneric(EventName::OpenUIPanel, {EventArgSpec(Ref<UIPanel>(&*panel))});
}

void UI_UpgradeRoomPanel::ClickOnGotoButton() {
    if (!IsOffice()) return UI_MessagePanel::GoToRoom("Office", true);
    const auto wishes = GamedataHandler::GetHQUpgradeRequirement();
    if (!wishes.empty()) ShowWayTo(*wishes.front());
}

}  // namespace tundrel
