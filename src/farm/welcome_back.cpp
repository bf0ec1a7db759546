#include "farm/welcome_back.h"

#include "core/game_data_manager.h"
#include "core/lessons.h"
#include "economy/progress_manager.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "online/firebase_manager.h"
#include "ui/farm/in_game_ui.h"
#include "ui/framework/ui_director.h"

namespace tundrel {

WelcomeBack::Services WelcomeBack::Ask;
static const engine::world::OnReset onReset([] { WelcomeBack::Ask = {}; });

static bool IsTrue(const std::function<bool()>& service) { return service && service(); }

static bool Show(bool mayOffer) {
    constexpr int DailyLogin = 1, SpecialOffer = 2;
    if (FirebaseManager::Instance) FirebaseManager::Instance->triggerNextTimeStartup = false;
    const int news = (IsTrue(WelcomeBack::Ask.HasDailyPresent) ? DailyLogin : 0) + (mayOffer ? SpecialOffer : 0);
    const auto panels = engine::world::Find<UI_Director>();
    if (panels) panels->TriggerDelayedStartupFeatures(news);
    return panels && news != 0;
}

bool WelcomeBack::IsQuiet() {
    const auto client = FirebaseManager::Instance;
    return !IsTaught() && !IsTrue(Ask.IsHintRunning) && !(client && client->HasParcel());
}

bool WelcomeBack::IsIdle() {
    const auto& isReady = GameDataManager::IsFarmLoadedAndStyled;
    const auto grids = BaseGridSystem::Instance;
    return IsQuiet() && isReady && isReady().value_or(false) && grids && grids->CheckBaseState();
}

void WelcomeBack::AskAgain() {
    if (FirebaseManager::Instance) FirebaseManager::Instance->triggerNextTimeStartup = true;
}

bool WelcomeBack::BeginFarm() {
    const auto progress = ProgressManager::Instance;
    return Show(IsTrue(InGameUI::Ask.HasOffers) && (GameDataManager::Instance->TriedMissionIndex == 0 ||
                                                    (progress && progress->CheckPlayedStoryMissions())));
}

void WelcomeBack::CheckReturn() {
    const auto client = FirebaseManager::Instance;
    if (!client || !client->triggerNextTimeStartup || !IsIdle()) return;
    Show(IsTrue(InGameUI::Ask.HasOffers) && GameDataManager::Instance->TriedMissionIndex == 0);
}

}  // namespace tundrel
