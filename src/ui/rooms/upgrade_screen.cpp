#include "ui/rooms/upgrade_screen.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/open_shop.h"
#include "economy/requirements.h"
#include "economy/resources.h"
#include "engine/ui/layout.h"
#include "farm/base_grid_system.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/types/breeding_room.h"
#include "farm/rooms/types/workshop_room.h"
#include "framework/cost_text.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "scenes/play_sound.h"
#include "ui/messages/ui_message_panel.h"
#include "ui/rooms/room_title.h"
#include "ui/rooms/room_values.h"
#include "ui/rooms/view_of_room.h"

namespace tundrel {

using namespace engine;
using Manager = BaseRessourcesManager;

static IUpgradeable* UpgradeableIn(const Building& room) {
    return room.SpawnedMesh ? room.SpawnedMesh->Get<IUpgradeable>().Get() : nullptr;
}

void UpgradeScreen::Created() { Bus::StartListening(EventName::UpdateUI, this, &UpgradeScreen::UpdateUI); }

// --- The next level

IUpgradeable* UpgradeScreen::Upgradeable() const { return UpgradeableIn(*m_currentSelectedRoom); }

bool UpgradeScreen::IsOffice() const { return m_currentSelectedRoom->ItemTypeName() == "Office"; }

const BuildingInfoData& UpgradeScreen::NextLevel() const {
    const auto& room = *m_currentSelectedRoom;
    return GamedataHandler::GetBuildingInfoData(room.ItemTypeName(), room.Level() + 1);
}

/// The row after the last level asks for an office that there never is.
bool UpgradeScreen::IsLastLevel() const {
    const uint office = NextLevel().RequiredHQLevel;
    return (IsOffice() && office == GamedataHandler::MAX_HQ_LEVEL) || office > GamedataHandler::MAX_HQ_LEVEL ||
           m_currentSelectedRoom->Level() >= GamedataHandler::MaxBuildingLevel(m_currentSelectedRoom->ItemTypeName());
}

bool UpgradeScreen::HasOffice() const {
    return Inventory::Instance().GetHQLevel() >= NextLevel().RequiredHQLevel &&
           !(IsOffice() && !GamedataHandler::CanUpgradeHQ());
}

/// All that it takes for diamonds is a fifth cheaper.
static int AtOnce(const CostModul& cost) { return int(std::int64_t(cost.GemCost) * 8 / 10); }

CostModul UpgradeScreen::Cost(bool justPayDiamonds) const {
    const int rooms = std::max(1, int(m_currentSelectedRoom->combinedRooms->size()));
    return Manager::Instance->GetCost(NextLevel(), rooms, justPayDiamonds, justPayDiamonds && IsOffice());
}

void UpgradeScreen::ShowName() {
    const auto& room = *m_currentSelectedRoom;
    LevelText->SetText(std::to_string(room.Level()));
    NextLevelText->SetText(std::to_string(room.Level() + 1));
    m_nextLevel->SetActive(!IsLastLevel());
    ShowRoomTitle(*NameText, LocaHelper::GetRoomName(room.ItemTypeName()), *m_levels);
    m_toCome.reset();
    if (!IsLastLevel()) m_toCome.emplace(room);
}

/// What grows is told large or by bars, never by both. The bars share the height.
void UpgradeScreen::ShowValues(bool on) {
    const auto values = on ? ValuesOf(*m_currentSelectedRoom) : std::vector<RoomValue>();
    constexpr std::size_t Crowd = 4;  // so many lie flat
    const bool isTold = m_places->Show(values);
    for (std::size_t i = 0; i < m_values.size(); ++i) {
        const bool isShown = i < values.size() && !isTold;
        m_values[i]->object().SetActive(isShown);
        m_values[i]->object().Get<LayoutItem>()->Weight = 1;
        if (isShown) m_values[i]->Show(values[i], values.size() >= Crowd);
    }
}

void UpgradeScreen::UpdateUI() {
    if (!m_currentSelectedRoom) return;
    const CostModul cost = Cost(true);
    UpgradeTimeText->SetText(KVRUtils::ConvertSecToFormat(int(cost.BuildingTime * 60), 2));
    constexpr int Short = 9000;  // from here on three prices find room only with a "k"
    const std::pair<ResourceType, Ref<Text>> prices[] = {{ResourceType::AlpacaCoin, AlpacaCoinCostText},
                                                         {ResourceType::Wood, WoodCostText},
                                                         {ResourceType::Metal, MetalCostText}};
    bool costsSomething = false;
    for (const auto& [type, text] : prices) {
        const Resource& resource = *Resource::Of(type);
        const int amount = cost.*resource.cost;
        costsSomething |= amount != 0;
        text->object().Parent()->SetActive(amount != 0);
        ShowCost(
            *text,
            amount < Short ? Manager::RessourceFormating(amount) : KVRUtils::ConvertNumberToShortFormat(float(amount)),
            resource.Held() >= amount);
    }
    m_bill->SetActive(!IsLastLevel() && costsSomething);
    constexpr float WithBill = 186, Alone = 108;  // beside all that the other way takes
    m_instantButton->object().Get<Rect>()->SetHeight(m_bill->IsActiveSelf() ? WithBill : Alone);
    const int diamonds = AtOnce(cost);
    ShowCost(*InstantCostText, Manager::RessourceFormating(diamonds),
             Manager::Instance->CanPurchaseWithPremium(diamonds));
}

void UpgradeScreen::WriteNeed(Object& need, Text& words) const {
    constexpr float Left = 94, Right = 160, Edge = 8, ForMore = 36;
    const auto wishes = IsOffice() ? GamedataHandler::GetHQUpgradeRequirement()
                                   : std::vector<std::shared_ptr<BaseUpgradeRequirement>>();
    words.SetText(wishes.empty() ? LocaHelper::GetPhrase("RequiresOfficeLevel", NextLevel().RequiredHQLevel)
                                 : wishes.front()->ToString());
    const bool hasMore = wishes.size() > 1;
    words.GetRect().Fill({Left, Edge, Right, hasMore ? ForMore : Edge});
    const auto more = need.Find("More");
    more->SetActive(hasMore);
    if (hasMore) more->Get<Text>()->SetText(LocaHelper::GetPhrase("MoreOnTheList", int(wishes.size()) - 1));
}

// --- May it begin?

const char* UpgradeScreen::WhyNotNow() const {
    const auto& room = *m_currentSelectedRoom;
    if (!room.SpawnedMesh) return nullptr;
    const auto& jobs = *ProcessManager::Instance;
    const GridId grid = room.GetGridID();
    const RoomId id = room.GetRoomID();
    const bool isRunning = jobs.RoomHasEventRunning(grid, id);
    // Parents begin anew as soon as their baby is fetched: nobody can wait for them
    if (const auto nest = room.SpawnedMesh->Get<BreedingRoom>())
        return nest->HasBaby() || isRunning ? "CanntUpgradeInhabitedLoveShack" : nullptr;
    if (!isRunning || !room.SpawnedMesh->Get<WorkshopRoom>()) return nullptr;
    const bool isAllReady = jobs.CompletedQueueElements(IDRef::Room(grid, id)) == jobs.GetRoomEventCount(grid, id);
    return isAllReady ? "CanntUpgradeWhileGoodsWait" : "CanntUpgradeWhileProcessIsRunning";
}

bool UpgradeScreen::MayBegin() const {
    if (!m_currentSelectedRoom) return false;
    const auto* upgradeable = Upgradeable();
    if (!upgradeable || !upgradeable->CanBeUpgrade()) return false;
    const char* why = WhyNotNow();
    if (why) TellInPanel(why);
    return !why;
}

void UpgradeScreen::TellStart(uint level, int diamonds, bool couldPay) const {
    Report("build_room_started", {{"build_type", "upgrade"},
                                  {"room_type", m_currentSelectedRoom->ItemTypeName()},
                                  {"room_level", level},
                                  {"diamonds_used", diamonds},
                                  {"diamonds_final", Manager::Instance->PlayerPurse().PremiumCoins},
                                  {"resources_available", couldPay ? "1" : "0"},
                                  {"instant", diamonds > 0 ? "1" : "0"}});
}

// --- The two ways to begin

void UpgradeScreen::UpgradeRoom() {
    if (!MayBegin()) return;
    if (!HasOffice()) return TellWhatIsNeeded();
    if (!Manager::Instance->CanPay(Cost(true))) return UI_MessagePanel::ShowMissing(Cost(false));
    auto& grids = *BaseGridSystem::Instance;
    if (grids.AreBuildersBusy()) return TellInPanel("MaxBuildingProcessLimitReached");

    PlaySound(SoundType::Base_UnderConstruction);
    const auto group = *m_currentSelectedRoom->combinedRooms;
    for (const int id : group)
        if (const auto room = grids.getRoom(RoomId(id), m_currentSelectedRoom->GetGridID()))
            if (auto* upgradeable = UpgradeableIn(*room)) upgradeable->Upgrade(false);
    TellStart(m_currentSelectedRoom->Level() + 1, 0, true);
    m_currentSelectedRoom = nullptr;  // a second tap comes too late
    Bus::TriggerEvent(EventName::UpdateUI);
    ScreenCancel();
    Tell(Trigger::PRESSUPGRADE);
}

void UpgradeScreen::InstantUpgrade() {
    if (!MayBegin()) return;
    const CostModul cost = Cost(true);
    auto& manager = *Manager::Instance;
    if (!manager.FitsStorage(cost)) return TellInPanel("NotEnoughStorageCapacity", MessageKind::STORAGETOSMALLMESSAGE);
    if (!HasOffice()) return TellWhatIsNeeded();
    const int diamonds = AtOnce(cost);
    if (!manager.Purchase_WithPremium(diamonds)) return OpenPremiumShop({ShopLayer::Diamonds}, "Premium Redirect");

    ProcessManager::Instance->UpgradeRoomEvent(m_currentSelectedRoom);
    const uint level = m_currentSelectedRoom->Level();
    TellStart(level, diamonds, manager.CanPay(cost));
    Report("build_room_finished", {{"room_type", m_currentSelectedRoom->ItemTypeName()}, {"room_level", level}});
    if (!IsOffice()) StayForFeast(*m_currentSelectedRoom);  // an office brings presents instead
    m_currentSelectedRoom = nullptr;
    auto& grids = *BaseGridSystem::Instance;
    if (const auto chosen = grids.preCombineSelectedRoom) {
        const auto leader = grids.getRoom(RoomId(chosen->controllerRoom()), chosen->GetGridID());
        const auto& room = leader ? leader : chosen;
        SelectNoRoom();
        SelectRoom(*room);
    }
    Bus::TriggerEvent(EventName::UpdateUI);
    Bus::TriggerEvent(EventName::UpdateStyle);
    ScreenCancel();
}

}  // namespace tundrel
