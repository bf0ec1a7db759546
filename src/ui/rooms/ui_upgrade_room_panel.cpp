#include "ui/rooms/ui_upgrade_room_panel.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/process_manager.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/rooms/types/breeding_room.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "online/firebase_manager.h"
#include "scenes/audio_manager.h"
#include "ui/framework/cost_text.h"
#include "ui/framework/open_shop.h"
#include "ui/framework/panel_event.h"
#include "ui/framework/panel_example.h"
#include "ui/framework/ui_director.h"
#include "ui/framework/ui_message_panel.h"
#include "ui/rooms/room_values.h"
#include "ui/rooms/ui_info_bar_behavior.h"
#include "ui/rooms/ui_upgrade_info_office.h"
#include "ui/rooms/view_of_room.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;
using Manager = BaseRessourcesManager;

namespace {

const auto known = KnownType<UI_UpgradeRoomPanel>("UI_UpgradeRoomPanel")
                       .Call<&UI_UpgradeRoomPanel::onUpgradeButtonClick>("onUpgradeButtonClick")
                       .Call<&UI_UpgradeRoomPanel::onInstantButtonClick>("onInstantButtonClick")
                       .Call<&UI_UpgradeRoomPanel::ClickOnGotoButton>("ClickOnGotoButton");

const PanelEvent<UI_Director> opens(EventName::OpenUpgradeRoomUI, [](UI_Director& ui, const EventArgs& args) {
    ui.UpgradeRoomPanel->init(args.Value<Shared<Building>>(0));
    ShowBesideSheet(*args.Value<Shared<Building>>(0));
    if (!ui.IsOnTop(ui.UpgradeRoomPanel)) ui.Open(ui.UpgradeRoomPanel);
});

void OpenFirst(const char* type) {
    Bus::TriggerEventGeneric(EventName::OpenUpgradeRoomUI,
                             {EventArgSpec(Cast<Building>(Inventory::Instance().GetFirstItem(type)))});
}
const PanelExample storage("UpgradeRoom", [] { OpenFirst("Storage"); });
const PanelExample office("UpgradeRoom-Office", [] { OpenFirst("Office"); });

constexpr int PressUpgrade = -59;  // a step that lessons wait for

/// All that it takes for diamonds is a fifth cheaper.
int AtOnce(const CostModul& cost) { return int(std::int64_t(cost.GemCost) * 8 / 10); }

IUpgradeable* Upgradeable(const Building& room) {
    return room.SpawnedMesh ? room.SpawnedMesh->Get<IUpgradeable>().Get() : nullptr;
}

}  // namespace

std::function<void(const BaseUpgradeRequirement&)> UI_UpgradeRoomPanel::GotoHQRequirement;
static const world::OnReset onReset([] { UI_UpgradeRoomPanel::GotoHQRequirement = {}; });

void UI_UpgradeRoomPanel::Created() { Bus::StartListening(EventName::UpdateUI, this, &UI_UpgradeRoomPanel::UpdateUI); }

bool UI_UpgradeRoomPanel::IsOffice() const { return m_currentSelectedRoom->ItemTypeName() == "Office"; }

const BuildingInfoData& UI_UpgradeRoomPanel::NextLevel() const {
    const auto& room = *m_currentSelectedRoom;
    return GamedataHandler::GetBuildingInfoData(room.ItemTypeName(), room.Level() + 1);
}

/// The row after the last level asks for an office that there never is.
bool UI_UpgradeRoomPanel::IsLastLevel() const {
    const uint office = NextLevel().RequiredHQLevel;
    return (IsOffice() && office == GamedataHandler::MAX_HQ_LEVEL) || office > GamedataHandler::MAX_HQ_LEVEL ||
           m_currentSelectedRoom->Level() >= GamedataHandler::MaxBuildingLevel(m_currentSelectedRoom->ItemTypeName());
}

CostModul UI_UpgradeRoomPanel::Cost(bool justPayDiamonds) const {
    const int rooms = std::max(1, int(m_currentSelectedRoom->combinedRooms->size()));
    return Manager::Instance->GetCost(NextLevel(), rooms, justPayDiamonds, justPayDiamonds && IsOffice());
}

// --- What it shows

void UI_UpgradeRoomPanel::init(const Shared<Building>& room) {
    m_currentSelectedRoom = room;
    const auto& type = room->ItemTypeName();
    NameText->SetText(LocaHelper::GetRoomName(type) + " (" + LocaHelper::GetSingleWord("Level") + " " +
                      std::to_string(room->Level()) + ")");
    const bool isLast = IsLastLevel();
    InteractionModul->SetActive(!isLast);
    ShowValues();
    ShowNeed();
    UpdateUI();
}

void UI_UpgradeRoomPanel::ShowValues() {
    const bool isLast = IsLastLevel();
    const auto values = isLast ? std::vector<RoomValue>() : ValuesOf(*m_currentSelectedRoom);
    for (std::size_t i = 0; i < m_values.size(); ++i) {
        m_values[i]->object().SetActive(i < values.size());
        if (i < values.size()) m_values[i]->Show(values[i]);
    }
    m_OfficeUpgradePanel->object().SetActive(IsOffice() && !isLast);
    if (IsOffice() && !isLast) m_OfficeUpgradePanel->SetInfo();
}

/// What is in the way stands right above the price; the room's description has its place only without that.
void UI_UpgradeRoomPanel::ShowNeed() {
    const bool isLast = IsLastLevel();
    const auto& type = m_currentSelectedRoom->ItemTypeName();
    const uint needed = NextLevel().RequiredHQLevel;
    const auto wishes = IsOffice() ? GamedataHandler::GetHQUpgradeRequirement()
                                   : std::vector<std::shared_ptr<BaseUpgradeRequirement>>();
    m_hasReqLevel = Inventory::Instance().GetHQLevel() >= needed;
    const bool isInTheWay = !isLast && (!m_hasReqLevel || !wishes.empty());
    m_MiddleReqBanner->SetActive(isInTheWay);
    if (isInTheWay)
        RequieredHQLevelText->SetText(wishes.empty() ? LocaHelper::GetPhrase("RequiresOfficeLevel", needed)
                                                     : wishes.front()->ToString());
    DescriptionText->object().SetActive(!isInTheWay && !(IsOffice() && !isLast));
    DescriptionText->SetText(isLast ? LocaHelper::GetPhrase("MaxUpgradeReached")
                                    : LocaHelper::GetRoomDescription(type));
    UpgradeButton->SetNotYet(isInTheWay);
    m_instantButton->SetNotYet(isInTheWay);
}

void UI_UpgradeRoomPanel::UpdateUI() {
    if (!m_currentSelectedRoom) return;
    const CostModul cost = Cost(true);
    UpgradeTimeText->SetText(KVRUtils::ConvertSecToFormat(int(cost.BuildingTime * 60), 2));
    const std::pair<Ref<Text>, int> prices[] = {
        {AlpacaCoinCostText, cost.AlpacaCoinCost}, {WoodCostText, cost.WoodCost}, {MetalCostText, cost.MetalCost}};
    for (const auto& [text, amount] : prices) {
        text->object().Parent()->SetActive(amount != 0);
        text->SetText(KVRUtils::ConvertNumberToShortFormat(float(amount)));
    }
    m_bill->SetActive(!IsLastLevel() && std::ranges::any_of(prices, [](auto& price) { return price.second != 0; }));
    const int diamonds = AtOnce(cost);
    ShowCost(*InstantCostText, Manager::RessourceFormating(diamonds),
             Manager::Instance->CanPurchaseWithPremium(diamonds));
}

// --- May it begin?

bool UI_UpgradeRoomPanel::CheckRoomRunningStates() const {
    const auto& room = *m_currentSelectedRoom;
    if (!room.SpawnedMesh) return true;
    constexpr const char* busy[] = {"LoveShack", "DecorationWorkshop", "Knittery", "Stitchery",
                                    "Tailor",    "Research",           "Spindle"};
    const auto nest = room.SpawnedMesh->Get<BreedingRoom>();
    return !(nest && nest->HasBaby()) &&
           !(std::ranges::count(busy, room.ItemTypeName()) &&
             ProcessManager::Instance->RoomHasEventRunning(room.GetGridID(), room.GetRoomID()));
}

bool UI_UpgradeRoomPanel::MayBegin() const {
    if (!m_currentSelectedRoom) return false;
    const auto* upgradeable = Upgradeable(*m_currentSelectedRoom);
    if (!upgradeable || !upgradeable->CanBeUpgrade()) return false;
    if (CheckRoomRunningStates()) return true;
    UI_MessagePanel::Show("CanntUpgradeWhileProcessIsRunning");
    return false;
}

void UI_UpgradeRoomPanel::TellWhatIsNeeded() const {
    if (IsOffice() && !GamedataHandler::CanUpgradeHQ())
        return UI_MessagePanel::Show("CompleteAllRequirements", UI_MessagePanel::REQUIREMENTMESSAGE);
    const std::string key = "YouNeedToUpgradeYourOfficeToLevel";
    Bus::TriggerEventGeneric(
        EventName::PopupMessage,
        {EventArg{.ID = UI_MessagePanel::HQUPGRADEMESSAGE, .valueString = LocaHelper::GetFeedbackMessageHeader(key)},
         EventArg{.valueString = LocaHelper::GetFeedbackMessageText(key, Inventory::Instance().GetHQLevel() + 1)}});
}

void UI_UpgradeRoomPanel::TellStart(uint level, int diamonds, bool couldPay) const {
    FirebaseManager::sendFirebaseAnalyticsEvents(
        "build_room_started", {{"build_type", "upgrade"},
                               {"room_type", m_currentSelectedRoom->ItemTypeName()},
                               {"room_level", std::to_string(level)},
                               {"diamonds_used", std::to_string(diamonds)},
                               {"diamonds_final", std::to_string(Manager::Instance->PlayerPurse().PremiumCoins)},
                               {"resources_available", couldPay ? "1" : "0"},
                               {"instant", diamonds > 0 ? "1" : "0"}});
}

// --- What its buttons do

void UI_UpgradeRoomPanel::onUpgradeButtonClick() {
    if (!MayBegin()) return;
    if (!m_hasReqLevel || (IsOffice() && !GamedataHandler::CanUpgradeHQ())) return TellWhatIsNeeded();
    if (!Manager::Instance->CanPay(Cost(true))) return UI_MessagePanel::ShowMissing(Cost(false));
    auto& grids = *BaseGridSystem::Instance;
    if (int(grids.GetBuildingProcesses().size()) >= BaseGridSystem::MaxBuildingProcesses)
        return UI_MessagePanel::Show("MaxBuildingProcessLimitReached");

    if (const auto audio = AudioManager::Instance) audio->PlayOneShot(SoundType::Base_UnderConstruction);
    const auto group = *m_currentSelectedRoom->combinedRooms;
    for (const int id : group)
        if (const auto room = grids.getRoom(RoomId(id), m_currentSelectedRoom->GetGridID()))
            if (auto* upgradeable = Upgradeable(*room)) upgradeable->Upgrade(false);
    TellStart(m_currentSelectedRoom->Level() + 1, 0, true);
    m_currentSelectedRoom = nullptr;  // a second tap comes too late
    Bus::TriggerEvent(EventName::UpdateUI);
    ScreenCancel();
    Bus::TriggerEventGeneric(EventName::NextTutorialStep, {EventArg{.ID = PressUpgrade}});
}

void UI_UpgradeRoomPanel::onInstantButtonClick() {
    if (!MayBegin()) return;
    const CostModul cost = Cost(true);
    auto& manager = *Manager::Instance;
    auto& purse = manager.PlayerPurse();
    if (cost.AlpacaCoinCost > purse.GetAlpacaCoinLimit() || cost.WoodCost > purse.GetWoodLimit() ||
        cost.MetalCost > purse.GetMetalLimit())
        return UI_MessagePanel::Show("NotEnoughStorageCapacity", UI_MessagePanel::STORAGETOSMALLMESSAGE);
    if (!m_hasReqLevel || (IsOffice() && !GamedataHandler::CanUpgradeHQ())) return TellWhatIsNeeded();
    const int diamonds = AtOnce(cost);
    if (!manager.Purchase_WithPremium(diamonds)) return OpenPremiumShop({ShopLayer::Diamonds}, "Premium Redirect");

    ProcessManager::Instance->UpgradeRoomEvent(m_currentSelectedRoom);
    const uint level = m_currentSelectedRoom->Level();
    TellStart(level, diamonds, manager.CanPay(cost));
    FirebaseManager::sendFirebaseAnalyticsEvents(
        "build_room_finished",
        {{"room_type", m_currentSelectedRoom->ItemTypeName()}, {"room_level", std::to_string(level)}});
    m_currentSelectedRoom = nullptr;
    auto& grids = *BaseGridSystem::Instance;
    if (const auto chosen = grids.preCombineSelectedRoom) {
        const auto leader = grids.getRoom(RoomId(chosen->controllerRoom()), chosen->GetGridID());
        const auto& room = leader ? leader : chosen;
        Bus::TriggerEventGeneric(EventName::SelectBuildingRoom, {EventArg{}});
        Bus::TriggerEventGeneric(
            EventName::SelectBuildingRoom,
            {EventArg{.ID = room->GridID, .valueString = room->ItemTypeName(), .valueInt = room->GetRoomID()}});
    }
    Bus::TriggerEvent(EventName::UpdateUI);
    Bus::TriggerEvent(EventName::UpdateStyle);
    ScreenCancel();
}

void UI_UpgradeRoomPanel::ClickOnGotoButton() {
    if (!IsOffice()) return UI_MessagePanel::GoToRoom("Office", true);
    const auto wishes = GamedataHandler::GetHQUpgradeRequirement();
    if (wishes.empty()) return;
    if (GotoHQRequirement)
        GotoHQRequirement(*wishes.front());
    else
        TellWhatIsNeeded();
}

}  // namespace tundrel
