/*
 * Holds a cover over a change of scene or a download and takes it away when all is there. Created
 * notes the loading state it finds, IsOver waits for a newer one and lets it begin, and Frame adds
 * a short stay before Complete. GiveUp is the other way out. Both set m_blendState first, so the
 * leaving starts once.
 */
#include "scenes/loading_manager.h"

#include "core/event_bus.h"
#include "core/loading_progress.h"
#include "core/tell_player.h"
#include "engine/app/scenes.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "game/game_data_manager.h"
#include "online/firebase_manager.h"
#include "scenes/scene_cover.h"
#include "scenes/scene_loader_object.h"
#include "scenes/scene_management.h"
#include "scenes/transition_fader.h"

namespace tundrel {

using namespace engine;

static const KnownType<LoadingManager> known;

/// Matches and shows say what they wait for.
static bool IsComplete(const LoadingProgress::Source& mode) {
    // A mode without a source, or one that names nothing to wait for, counts as complete.
    const auto elements = mode ? mode() : std::nullopt;
    return !elements || elements->IsComplete();
}

bool LoadingManager::EverythingIsThere() {
    const auto scenes = SceneManagement::Instance;
    // Without a scene management nothing counts as there, while the checks below are skipped if
    // nobody has set them up.
    if (!scenes || !scenes->SceneIsLoaded()) return false;
    if (SceneLoaderObject::Instance && !SceneLoaderObject::Instance->AllIsLoaded()) return false;
    if (LoadingProgress::IsFarmPeopled && !LoadingProgress::IsFarmPeopled()) return false;
    return IsComplete(LoadingProgress::Trading) && IsComplete(LoadingProgress::TalentShow);
}

void LoadingManager::Created() {
    Instance = this;
    object().SurviveSceneChange();
    m_before = AssetSceneLoadingManager::GetLoadingState();
}

bool LoadingManager::IsOver() {
    if (TransitionFader::IsFading()) return false;
    if (GameDataManager::Instance->IsDownloadScreen) {
        const auto server = FirebaseManager::Instance;
        return EverythingIsThere() && (!server || server->GetDownloadPercentage("", true) == 100);
    }
    const auto current = AssetSceneLoadingManager::GetLoadingState();
    // The first state that differs from the one at creation is the load this cover is for. It is
    // taken once, and allowed to begin only now that the fading is over.
    if (!loading && current != m_before) {
        loading = current;
        loading->SetMayBegin(true);
    }
    return loading && loading->IsDone() && EverythingIsThere();
}

void LoadingManager::Frame() {
    if (m_blendState != 0 || !IsOver()) return;
    // The stay is counted in frames where everything is there, so the second begins after the
    // loading, not with it.
    m_minStayCounter += clock::UnscaledDelta();
    if (m_minStayCounter <= m_minStayTime) return;
    m_blendState = 1;
    const bool isDownload = GameDataManager::Instance->IsDownloadScreen;
    if (!isDownload) {
        Bus::TriggerEvent(EventName::Loading_Complete);
        Bus::TriggerEvent(EventName::StartGame);
    }
    Start(Complete(isDownload));
}

void LoadingManager::GiveUp() {
    if (m_blendState != 0) return;
    m_blendState = 1;
    // No Loading_Complete and no StartGame here, as no new scene was reached.
    Start(Complete(false));
    TellInPanel("RoadIsClosed");
}

Routine LoadingManager::Complete(bool isDownload) {
    if (const auto cover = object().Get<SceneCover>()) co_await cover->Leave();
    // The flag falls after the cover has left, so the loading bar keeps to its download branch
    // until then.
    if (isDownload) GameDataManager::Instance->IsDownloadScreen = false;
    object().Destroy();
}

}  // namespace tundrel
