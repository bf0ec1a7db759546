#include "farm/welcome_back.h"

#include "core/game_data_manager.h"
#include "core/lessons.h"
#include "economy/progress_manager.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "online/firebase_manager.h"
#include "quests/gifts/daily_login_manager.h"
#include "quests/hints/fallback_state_manager.h"
#include "shop/special_offer_manager.h"
#include "ui/framework/ui_director.h"

namespace tundrel {

static bool Show(bool mayOffer) {
    constexpr int DailyLogin = 1, SpecialOffer = 2;
    if (FirebaseManager::Instance) FirebaseManager::Instance->triggerNextTimeStartup = false;
    const bool hasPresent = DailyLoginManager::Instance->CheckDailyLogin();
    const int news = (hasPresent ? DailyLogin : 0) + (mayOffer ? SpecialOffer : 0);
    const auto panels = engine::world::Find<UI_Director>();
    if (panels) panels->TriggerDelayedStartupFeatures(news);
    return panels && news != 0;
}

bool WelcomeBack::IsQuiet() {
    const auto client = FirebaseManager::Instance;
    return !IsTaught() && !FallbackStateManager::Instance->IsHintRunning() && !(client && client->HasParcel());
}

bool WelcomeBack::IsIdle() {
    const auto grids = BaseGridSystem::Instance;
    return IsQuiet() && GameDataManager::IsFarmReady() && grids && grids->CheckBaseState();
}

void WelcomeBack::AskAgain() {
    if (FirebaseManager::Instance) FirebaseManager::Instance->triggerNextTimeStartup = true;
}

bool WelcomeBack::BeginFarm() {
    const auto progress = ProgressManager::Instance;
    return Show(SpecialOfferManager::HasOffers() && (GameDataManager::Instance->TriedMissionIndex == 0 ||
                                                     (progress && progress->CheckPlayedStoryMissions())));
}

void WelcomeBack::CheckReturn() {
    const auto client = FirebaseManager::Instance;
    if (!client || !client->triggerNextTimeStartup || !IsIdle()) return;
    Show(SpecialOfferManager::HasOffers() && GameDataManager::Instance->TriedMissionIndex == 0);
}

}  // namespace tundrel
