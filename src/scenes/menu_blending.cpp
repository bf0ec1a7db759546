/*
 * Leads from the splash pictures to the menu. Started sets three routines going side by side: the
 * pictures, the start of the publisher, and the loading of the menu scene. startLoading waits for
 * the pictures through m_hasShownAll, then for the scene, and ends in BlendOut, which destroys the
 * object. GiveUp goes to a panel with a message instead.
 */
#include "scenes/menu_blending.h"

#include <algorithm>

#include "core/event_bus.h"
#include "engine/app/scenes.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/services/services.h"
#include "game/game_data_manager.h"
#include "online/firebase_manager.h"
#include "scenes/first_picture.h"
#include "scenes/loading_manager.h"
#include "scenes/scene_management.h"
#include "scenes/sequence_animation_manager.h"
#include "scenes/start_problem.h"

namespace tundrel {

using namespace engine;

static const KnownType<SplashSequence> knownSplash;
static const KnownType<MenuBlending> known;

bool SplashSequence::IsMeantFor(PlattformRestricts device) const {
    return std::ranges::count(plattformRestricts, device) > 0;
}

Routine SplashSequence::Blend(float from, float to, float seconds) {
    const double start = clock::Now();
    for (float share = 0; share < 1; co_await NextFrame()) {
        // The share is cut at 1, so the last pass sets exactly the end value. With 0 seconds the
        // first pass does so at once, and nothing is divided by zero.
        share = seconds > 0 ? std::min(float(clock::Now() - start) / seconds, 1.0f) : 1;
        for (const auto& image : SplashImage) image->SetAlpha(from + (to - from) * share);
    }
}

void MenuBlending::Created() {
    Instance = this;
    object().SurviveSceneChange();
}

void MenuBlending::Started() {
    Start(ShowSplash());
    // This runs on GameDataManager, so it isn't cut off when BlendOut destroys this object.
    GameDataManager::Instance->Start(StartInit());  // answers may come when the player is on his farm for long
    Start(startLoading());
}

/// One after the other; the last one stays.
Routine MenuBlending::ShowSplash() {
    // Gathered first, so that the last one meant for this device is known and can be left
    // standing.
    std::vector<Ref<SplashSequence>> splashSequencesCurrent;
    for (const auto& sequence : object().GetAllInChildren<SplashSequence>(true))
        if (sequence->IsMeantFor(SplashSequence::PlattformRestricts::Android))
            splashSequencesCurrent.push_back(sequence);
    for (const auto& sequence : splashSequencesCurrent) {
        co_await sequence->Blend(0, 1, sequence->BlendInTime);
        co_await Seconds(sequence->StayTime);
        if (sequence != splashSequencesCurrent.back()) co_await sequence->Blend(1, 0, sequence->BlendOutTime);
    }
    // Set also when no picture is meant for the device; otherwise startLoading would wait forever.
    m_hasShownAll = true;
}

Routine MenuBlending::StartInit() {
    auto& publisher = *Services::Get().publisher;
    const auto answer = co_await publisher.Start();
    GameDataManager::Instance->VexmoorIsInit = answer.IsDone();
    // The store is asked anew at each call, so a later change of its state is seen.
    GameDataManager::IsStoreOpen = [] { return Services::Get().publisher->IsStoreOpen(); };
}

/// The picture is seen first; what lies behind it may then take its time.
Routine MenuBlending::startLoading() {
    co_await NextFrame();
    SceneManagement::Instance->LoadReachableScene(MenuName, SceneManagement::SceneBlending::Instant);
    // The name is checked as well, since everything may still be there for the scene before.
    co_await Until(
        [this] { return world::SceneName() == MenuName && m_hasShownAll && LoadingManager::EverythingIsThere(); });
    // The question about a deletion is settled while the picture still covers the menu.
    if (const auto server = FirebaseManager::Instance; server && server->IsFlaggedToDelete())
        co_await server->CheckSaveStateAndAcceptUnflagDeletion(UI_AcceptToUnflagDeletion);
    co_await BlendOut();
}

Routine MenuBlending::BlendOut() {
    Bus::TriggerEvent(EventName::Loading_Complete);
    const auto picture = object().GetInChildren<FirstPicture>();
    if (const auto story = SequenceAnimationManager::Instance; story && story->IsAwaited()) {
        constexpr double Patience = 5;  // a player without a story is better off than one without a farm
        const double start = clock::UnscaledNow();
        // Waits for the story to stand, but not beyond 5 seconds; after that the picture leaves in
        // the dark all the same. The clock is unscaled, so stopped game time doesn't stretch the
        // wait.
        co_await Until([=] { return story->IsSpawned() || clock::UnscaledNow() > start + Patience; });
        co_await picture->LeaveInTheDark();
    } else {
        co_await picture->Leave();
    }
    // Cleared after the picture has left, so until then others can see that the start is still
    // going on.
    Instance = nullptr;
    object().Destroy();
}

void MenuBlending::GiveUp() {
    // The message is set before the panel is loaded, so it is there from the panel's first moment.
    StartProblem::Message = "GameIsDamaged";
    scenes::Load("panels/StartProblem");
    Instance = nullptr;
    FirstPicture::Instance = nullptr;
    object().Destroy();
}

}  // namespace tundrel
