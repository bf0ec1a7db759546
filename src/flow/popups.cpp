#include "core/at_home.h"
#include "core/calls.h"
#include "core/event_bus.h"
#include "core/hints.h"
#include "core/lessons.h"
#include "farm/dynamic_manager.h"
#include "farm/quiet_moment.h"
#include "farm/rooms/types/service_rooms.h"
#include "flow/welcome_back.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "online/firebase_manager.h"
#include "online/online_manager.h"
#include "quests/hints/fallback_state_manager.h"
#include "show/show_rewards.h"
#include "trading/outcome/paid_match.h"
#include "tutorials/due_lessons.h"
#include "tutorials/tutorial_manager.h"

// What the game has to tell as soon as the player sees his farm.
namespace tundrel {

namespace {

/// One at a time: who shows the player something else meanwhile would leave him with half a story.
engine::Routine TellNews(bool comesFromMarket) {
    const auto isAskedOrLed = [] { return IsHintRunning() || FirebaseManager::Instance->IsFarmOffered(); };
    bool wasLed = false;
    for (; isAskedOrLed(); wasLed = true) co_await engine::NextFrame();
    while (wasLed && !IsIdle()) co_await engine::NextFrame();  // he has opened something by then
    BeginDueLessons();
    const bool wasTaught = IsTaught();
    while (isAskedOrLed() || IsTaught()) co_await engine::NextFrame();
    if (AtHome::Begin(!wasLed && !wasTaught && IsQuiet())) co_return;
    if (OnlineManager::Instance->ReturnsToList && IsQuiet() && !wasTaught)
        co_return Bus::TriggerEvent(EventName::OpenMultiplayerListUI);
    if (IsQuiet() && !WelcomeBack::BeginFarm() && comesFromMarket && !wasTaught)
        OnlineManager::Instance->TriggerBackToBaseEffect();
}

}  // namespace

void DynamicManager::TriggerAfterLoadingScreenComplete() {
    Bus::TriggerEvent(EventName::IsCompletedLoadedAndStyled);
    TutorialManager::Instance->InitManager();
    FirebaseManager::Instance->CheckAssetState();
    FallbackStateManager::Instance->CheckStartUp();
    const auto yard = engine::Cast<Building>(Inventory::Instance().GetFirstItem("Entrance"));
    if (const auto entrance = yard && yard->SpawnedMesh ? yard->SpawnedMesh->Get<EntranceRoom>() : nullptr)
        entrance->SetSpawnToOrigin();
    if (!IsLearning(Lesson::Intro)) GoToFarm();
    PaidMatch::GiveBack();
    talent_show::OpenCards::PayAll();
    Bus::TriggerEvent(EventName::UpdateResourceUI);
    Bus::TriggerEvent(EventName::UpdateNewBuildingIndicator);
    Start(TellNews(std::exchange(OnlineManager::Instance->TriggerRewardEffectInBase, false)));
}

}  // namespace tundrel
