#include "flow/welcome_back.h"

#include "economy/progress_manager.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/dynamic_manager.h"
#include "farm/quiet_moment.h"
#include "game/game_data_manager.h"
#include "online/firebase_manager.h"
#include "quests/gifts/daily_login_manager.h"
#include "shop/special_offer_manager.h"
#include "ui/ui_director.h"

namespace tundrel {

namespace {

const engine::KnownType<WelcomeBack> known;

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

engine::Routine ShowStartupFeatures(UI_Director& ui, int state) {
    const OfferLock lock;
    co_await engine::Seconds(0.5f);
    if (!GameDataManager::Instance->ShopIsInit()) state = DailyLogin;
    if ((state & DailyLogin) && !IsIdle()) {  // he was faster
        FirebaseManager::Instance->triggerNextTimeStartup = true;
        co_return;
    }
    if (state & DailyLogin) {
        ui.closeAllOpenPanels();
        ui.Open(ui.DailyLoginPanel);
        while (ui.IsShown(ui.DailyLoginPanel)) co_await engine::NextFrame();
        if (DailyLoginManager::Instance->DisableContentAfterLogin) state = DailyLogin;
        if (state & SpecialOffer) co_await engine::Seconds(1);
    }
    // An offer never covers what the player does by now. The balloon keeps it for him.
    const auto offers = SpecialOfferManager::Instance;
    if ((state & SpecialOffer) && !ui.HasOpenPanels() && IsQuiet() && offers && offers->MayComeByItself()) {
        ui.Open(ui.SpecialOfferPanel);
        while (ui.IsShown(ui.SpecialOfferPanel)) co_await engine::NextFrame();
    }
}

bool Show(bool mayOffer) {
    FirebaseManager::Instance->triggerNextTimeStartup = false;
    const bool hasPresent = DailyLoginManager::Instance->CheckDailyLogin();
    const int news = (hasPresent ? DailyLogin : 0) + (mayOffer ? SpecialOffer : 0);
    const auto panels = engine::world::Find<UI_Director>();
    if (panels) panels->TriggerDelayedStartupFeatures(news);
    return panels && news != 0;
}

}  // namespace

bool WelcomeBack::BeginFarm() {
    return Show(SpecialOfferManager::HasOffers() && (GameDataManager::Instance->TriedMissionIndex == 0 ||
                                                     ProgressManager::Instance->CheckPlayedStoryMissions()));
}

void WelcomeBack::Frame() {
    if (!FirebaseManager::Instance->triggerNextTimeStartup || !DynamicManager::Instance->IsFarmSeen() || !IsIdle())
        return;
    Show(SpecialOfferManager::HasOffers() && GameDataManager::Instance->TriedMissionIndex == 0);
}

/// Daily presents (1) and special offers (2).
void UI_Director::TriggerDelayedStartupFeatures(int state) {
    if (state != 0) Start(ShowStartupFeatures(*this, state));
}

}  // namespace tundrel
