#include <algorithm>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "economy/process_manager.h"
#include "economy/progress_manager.h"
#include "engine/scene/world.h"
#include "farm/dynamic_manager.h"
#include "farm/rooms/types/service_rooms.h"
#include "farm/welcome_back.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "looks/style_factory.h"
#include "online/firebase_manager.h"
#include "online/online_manager.h"
#include "quests/hints/fallback_state_manager.h"
#include "quests/quest_manager.h"
#include "show/show_rewards.h"
#include "trading/outcome/paid_match.h"
#include "tutorials/tutorial_manager.h"

// What the game has to tell as soon as the player sees his farm.
namespace tundrel {

namespace {

bool IsDue(Lesson lesson, std::pair<int, int> mission) {
    return WelcomeBack::IsQuiet() && !HasLearned(lesson) &&
           ProgressManager::Instance->AllreadyCompleted(mission.first, mission.second);
}

bool SomebodyIsGrown() {
    return std::ranges::any_of(Inventory::Instance().GetAlpacas(false, InventoryOwner::Me), [](auto& alpaca) {
        return !alpaca->isAdult() && ProcessManager::Instance->IsReady(alpaca->UniqueID);
    });
}

int WoolOf(const Alpaca& alpaca) {
    const auto& skills = alpaca.SkillLevel().SubProductionStat;
    return skills && !skills->SubStats.empty() ? skills->SubStats[0] : 0;
}

/// Somebody stands about who would give more wool than the one that is shorn.
bool HasBetterWool(const Building& shearingRoom) {
    int shorn = 0, idle = 0;
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(true, InventoryOwner::Me)) {
        const auto building = alpaca->GetPlacedBuilding();
        const std::string place = building ? building->ItemTypeName() : "";
        if (building.get() == &shearingRoom)
            shorn = WoolOf(*alpaca);
        else if (!alpaca->IsBusy(false, true) &&
                 (place.empty() || place == "Stable" || place == "Field" || place == "Storage"))
            idle = std::max(idle, WoolOf(*alpaca));
    }
    return shorn != 0 && shorn < idle;
}

void ShowHowToShearBetter() {
    if (!IsDue(Lesson::BetterShearingAlpaca, {0, 6})) return;
    const auto rooms = Inventory::Instance().GetItemByName("ShearingRoom");
    if (rooms.size() != 1 || ProgressManager::Instance->AllreadyCompleted(2, 0))
        return SetLearned(Lesson::BetterShearingAlpaca);
    const auto room = engine::Cast<Building>(rooms.front());
    if (room && room->IsBuilded && HasBetterWool(*room)) BeginLesson(Lesson::BetterShearingAlpaca);
}

/// A windmill for the garden, once the office is large enough to think of such things.
void ShowHowToDress() {
    if (!WelcomeBack::IsQuiet() || HasLearned(Lesson::BaseSkinning)) return;
    constexpr int OfficeLevel = 3;
    const std::string windmill = "GAWindmill";
    if (SkinningSave::Load().Owns(windmill)) return SetLearned(Lesson::BaseSkinning);
    if (int(Inventory::Instance().GetHQLevel()) >= OfficeLevel &&
        FirebaseManager::CheckStyleBundle(windmill, "garden", true))
        BeginLesson(Lesson::BaseSkinning);
}

/// It is taught when the barbershop is finished, unless the player was busy then.
void ShowTheBarber() {
    if (!WelcomeBack::IsQuiet() || HasLearned(Lesson::Training)) return;
    const auto shop = engine::Cast<Building>(Inventory::Instance().GetFirstItem("Barbershop"));
    if (shop && shop->IsBuilded) BeginLesson(Lesson::Training);
}

void BeginLessons() {
    if (IsDue(Lesson::GrowUp, {0, 8}) && SomebodyIsGrown()) BeginLesson(Lesson::GrowUp);
    ShowHowToShearBetter();
    const auto tasks = engine::world::Find<QuestManager>();
    if (WelcomeBack::IsQuiet() && !HasLearned(Lesson::DailyQuest) && tasks && tasks->GetCompletedDailyCount() > 0)
        BeginLesson(Lesson::DailyQuest);
    ShowHowToDress();
    ShowTheBarber();
    if (IsDue(Lesson::AlpacaAccessory, TutorialManager::MissionCompleteForAlpacaAccTutorial))
        BeginLesson(Lesson::AlpacaAccessory);
    if (WelcomeBack::IsQuiet() && HasLearned(Lesson::BusRush) && !HasLearned(Lesson::AlpacaAccessoryUpgrade))
        BeginLesson(Lesson::AlpacaAccessoryUpgrade);
    if (WelcomeBack::IsQuiet()) FallbackStateManager::Instance->CheckColorFallback();
    if (IsDue(Lesson::FarmersLeague, TutorialManager::MissionCompleteForFarmersLeague))
        BeginLesson(Lesson::FarmersLeague);
}

/// One at a time: who shows the player something else meanwhile would leave him with half a story.
engine::Routine TellNews(bool comesFromMarket) {
    const auto isHintRunning = [] { return FallbackStateManager::Instance->IsHintRunning(); };
    while (isHintRunning()) co_await engine::NextFrame();
    BeginLessons();
    const bool wasTaught = IsTaught();
    while (isHintRunning() || IsTaught()) co_await engine::NextFrame();
    if (OnlineManager::Instance->ReturnsToList && WelcomeBack::IsQuiet() && !wasTaught)
        co_return KVREventManager::TriggerEvent(EventName::OpenMultiplayerListUI);
    if (WelcomeBack::IsQuiet() && !WelcomeBack::BeginFarm() && comesFromMarket && !wasTaught)
        OnlineManager::Instance->TriggerBackToBaseEffect();
}

}  // namespace

void DynamicManager::TriggerAfterLoadingScreenComplete() {
    KVREventManager::TriggerEvent(EventName::IsCompletedLoadedAndStyled);
    TutorialManager::Instance->InitManager();
    if (FirebaseManager::Instance) FirebaseManager::Instance->CheckAssetState();
    FallbackStateManager::Instance->CheckStartUp();
    const auto yard = engine::Cast<Building>(Inventory::Instance().GetFirstItem("Entrance"));
    if (const auto entrance = yard && yard->SpawnedMesh ? yard->SpawnedMesh->Get<EntranceRoom>() : nullptr)
        entrance->SetSpawnToOrigin();
    if (!IsLearning(Lesson::Intro)) KVREventManager::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, 0);
    PaidMatch::GiveBack();
    talent_show::OpenCards::PayAll();
    KVREventManager::TriggerEvent(EventName::UpdateResourceUI);
    KVREventManager::TriggerEvent(EventName::UpdateNewBuildingIndicator);
    Start(TellNews(std::exchange(OnlineManager::Instance->TriggerRewardEffectInBase, false)));
}

}  // namespace tundrel
