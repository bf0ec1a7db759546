#include "farm/welcome_back.h"

#include "core/lessons.h"
#include "economy/progress_manager.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "game/game_data_manager.h"
#include "online/firebase_manager.h"
#include "quests/gifts/daily_login_manager.h"
#include "quests/hints/fallback_state_manager.h"
#include "shop/special_offer_manager.h"
#include "ui/ui_director.h"

namespace tundrel {

namespace {

constexpr int DailyLogin = 1, SpecialOffer = 2;

/// Others hold back what they want to show.
struct OfferLock {
    OfferLock() { Set(true); }
    ~OfferLock() { Set(false); }
    OfferLock(const OfferLock&) = delete;
    static void Set(bool on) {
        if (GameDataManager::Instance) GameDataManager::Instance->LockedForInitOffer = on;
    }
};

bool Show(bool mayOffer) {
    FirebaseManager::Instance->triggerNextTimeStartup = false;
    const bool hasPresent = DailyLoginManager::Instance->CheckDailyLogin();
    const int news = (hasPresent ? DailyLogin : 0) + (mayOffer ? SpecialOffer : 0);
    const auto panels = engine::world::Find<UI_Director>();
    if (panels) panels->TriggerDelayedStartupFeatures(news);
    return panels && news != 0;
}

}  // namespace

bool WelcomeBack::IsQuiet() {
    return !IsTaught() && !FallbackStateManager::Instance->IsHintRunning() && !FirebaseManager::Instance->HasParcel();
}

bool WelcomeBack::IsIdle() {
    const auto grids = BaseGridSystem::Instance;
    return IsQuiet() && GameDataManager::IsFarmReady() && grids && grids->CheckBaseState();
}

void WelcomeBack::AskAgain() { FirebaseManager::Instance->triggerNextTimeStartup = true; }

bool WelcomeBack::BeginFarm() {
    return Show(SpecialOfferManager::HasOffers() && (GameDataManager::Instance->TriedMissionIndex == 0 ||
                                                     ProgressManager::Instance->CheckPlayedStoryMissions()));
}

void WelcomeBack::CheckReturn() {
    if (!FirebaseManager::Instance->triggerNextTimeStartup || !IsIdle()) return;
    Show(SpecialOfferManager::HasOffers() && GameDataManager::Instance->TriedMissionIndex == 0);
}

// --- Presents and offers

void UI_Director::TriggerDelayedStartupFeatures(int state) {
    if (state != 0) Start(ShowStartupFeatures(state));
}

engine::Routine UI_Director::ShowStartupFeatures(int state) {
    const OfferLock lock;
    co_await engine::Seconds(0.5f);
    if (!GameDataManager::Instance->ShopIsInit()) state = DailyLogin;
    if ((state & DailyLogin) && (HasOpenPanels() || !WelcomeBack::IsIdle())) {  // he was faster
        WelcomeBack::AskAgain();
        co_return;
    }
    if (state & DailyLogin) {
        closeAllOpenPanels();
        Open(DailyLoginPanel);
        while (IsShown(DailyLoginPanel)) co_await engine::NextFrame();
        if (DailyLoginManager::Instance->DisableContentAfterLogin) state = DailyLogin;
        if (state & SpecialOffer) co_await engine::Seconds(1);
    }
    // An offer never covers what the player does by now. The balloon keeps it for him.
    const auto offers = SpecialOfferManager::Instance;
    if ((state & SpecialOffer) && !HasOpenPanels() && WelcomeBack::IsQuiet() && offers && offers->MayComeByItself()) {
        Open(SpecialOfferPanel);
        while (IsShown(SpecialOfferPanel)) co_await engine::NextFrame();
    }
}

}  // namespace tundrel
