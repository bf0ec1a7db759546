#include "scenes/scene_management.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "engine/app/system.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "scenes/curtain_call.h"
#include "scenes/item_factory.h"
#include "scenes/loading_manager.h"
#include "scenes/menu_blending.h"
#include "scenes/transition_fader.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<SceneManagement> known({.order = -1000});

/// What the bundles of scenes are doing.
struct BundleState {
    std::string sceneAssetBundle, oldScene;  // by name; empty for none
    Request<BundleRef> createRequest;
    std::shared_ptr<scenes::Loading> loadingState;
    bool isBusy = false;
    const SceneWindow* next = nullptr;  // asked for while it was busy
    std::string lastSceneName, lastSceneLoadingPath;
} s_bundles;

const world::OnReset s_onReset([] { s_bundles = {}; });

}  // namespace

void SceneManagement::Created() {
    if (Instance) return object().Destroy();
    if (m_dontDestroyOnLoad) object().SurviveSceneChange();
    Instance = this;
    m_allScenes = SceneSerializer::Deserialize();
    for (auto& scene : m_allScenes) scene.assetBundlePath = Lower(scene.assetBundlePath);
    m_allAssetBundles = SceneSerializer::DeserilzeBundles();
    m_sceneName = world::SceneName();
    for (const auto& scene : m_allScenes)
        if (scene.m_windowName == m_sceneName) m_currentScene = m_shownScene = &scene;
    log::Info("Management loaded");
}

const SceneWindow* SceneManagement::Find(const std::string& name) const {
    const auto scene = std::ranges::find(m_allScenes, name, &SceneWindow::m_windowName);
    return scene == m_allScenes.end() ? nullptr : &*scene;
}

bool SceneManagement::LoadReachableScene(const std::string& scene, SceneBlending blending,
                                         std::function<void()> AfterBlendAction) {
    const std::string name = scene == "reload" ? m_sceneName : scene;
    const auto* target = Find(name);
    if (!target) {
        log::Info(name + " is not reachable");
        return false;
    }
    m_currentBlending = blending;
    m_switchScene = target;
    SetToBlend(std::move(AfterBlendAction));
    return true;
}

bool SceneManagement::LoadBehindPicture(const std::string& scene) {
    if (Find(scene) && !m_loadingModul) SwitchToLoading();
    return LoadReachableScene(scene, SceneBlending::Instant);
}

void SceneManagement::SetToBlend(std::function<void()> AfterBlendAction) {
    if (m_currentBlending == SceneBlending::NotBlend) return;
    if (m_currentBlending == SceneBlending::Instant) return TransmiteToScene();
    if (m_fader) return;  // the running one leads to the new target
    const bool isBright = m_currentBlending == SceneBlending::Brighten;
    m_fader = &TransitionFader::FadeIn(isBright ? Color{1, 1, 1, 1} : Color{0, 0, 0, 1}, m_blendTime,
                                       {[this] { TransmiteToScene(); }, std::move(AfterBlendAction)},
                                       m_currentBlending == SceneBlending::Texture, false);
}

void SceneManagement::TransmiteToScene() {
    const auto curtain = m_loadingModul ? m_loadingModul->Get<CurtainCall>() : nullptr;
    if (curtain && curtain->IsClosing()) return curtain->WhenShut([this] { TransmiteToScene(); });
    if (Inventory::IsLoaded() && GameDataManager::CanSaveState())
        FileBasedPrefs::ManualySave();  // some stay on another's farm for hours
    ItemFactory::Instance->UnloadAllBundles();
    AssetSceneLoadingManager::LoadLevel(*m_switchScene, SceneSerializer::UseAssetBundle);
    m_currentScene = m_switchScene;
    m_sceneName = m_currentScene->m_windowName;
}

void SceneManagement::Uncover() {
    if (m_fader) (m_fader->Parent() ? *m_fader->Parent() : *m_fader).Destroy();
    m_fader = nullptr;
}

void SceneManagement::StayHere() {
    Uncover();
    m_currentBlending = SceneBlending::NotBlend;
    m_LoadingTransmission = nullptr;
    m_currentScene = m_shownScene;
    m_sceneName = m_shownScene ? m_shownScene->m_windowName : world::SceneName();
    if (LoadingManager::Instance) LoadingManager::Instance->GiveUp();
    if (MenuBlending::Instance) MenuBlending::Instance->GiveUp();
}

void SceneManagement::Frame() {
    if (!m_LoadingTransmission || !m_LoadingTransmission->IsDone() || !SceneIsLoaded()) return;
    m_LoadingTransmission = nullptr;
    m_shownScene = m_currentScene;
    Uncover();
    const Color black{0, 0, 0, 1}, white{1, 1, 1, 1};
    switch (std::exchange(m_currentBlending, SceneBlending::NotBlend)) {
        case SceneBlending::Darken:
            TransitionFader::FadeOut(black, m_blendTime, {&SceneManagement::triggerLoadingComplete}, false, true);
            break;
        case SceneBlending::Brighten:
            TransitionFader::FadeOut(white, m_blendTime, {}, false, true);
            break;
        case SceneBlending::Texture:
            TransitionFader::FadeOut(black, m_blendTime, {}, true, true);
            break;
        case SceneBlending::Instant:
        case SceneBlending::NotBlend:
            break;
    }
}

bool SceneManagement::SceneIsLoaded() const {
    return scenes::IsSettled() && !AssetSceneLoadingManager::IsBundleLoading();
}

void SceneManagement::ExitGame() {
    AssetSceneLoadingManager::UnloadBundles();
    app::Quit();
}

void SceneManagement::SwitchToLoading() {
    if (m_loadingTemplate.empty()) return;
    m_loadingModul = &Template(m_loadingTemplate).Copy();
    m_loadingModul->SetActive(true);
}

int SceneManagement::AddToSceneLoadedAction(std::function<void(const std::string&)> listener) {
    return scenes::OnLoaded(std::move(listener));
}

void SceneManagement::RemoveToSceneLoadedAction(int listener) { scenes::Forget(listener); }

void SceneManagement::triggerLoadingComplete() { Bus::TriggerEvent(EventName::Loading_Complete); }

bool AssetSceneLoadingManager::IsBundleLoading() { return s_bundles.isBusy; }
float AssetSceneLoadingManager::CheckBundleLoading() { return s_bundles.createRequest.Progress(); }
std::shared_ptr<scenes::Loading> AssetSceneLoadingManager::GetLoadingState() { return s_bundles.loadingState; }

/// One scene after the other. What was asked for last is what the player gets, however much came in between.
void AssetSceneLoadingManager::LoadLevel(const SceneWindow& scene, bool forceBundleLoad) {
    const bool isLast = scene.m_windowName == s_bundles.lastSceneName;
    if (s_bundles.isBusy) {
        s_bundles.next = isLast ? nullptr : &scene;
        return;
    }
    if (isLast) return ReLoad();
    s_bundles.lastSceneName = scene.m_windowName;
    if (forceBundleLoad) LoadBundle(scene.assetBundlePath);
}

void AssetSceneLoadingManager::LoadBundle(const std::string& bundle) {
    const std::string path = bundles::PackagePath() + "/" + bundle + ".kvr";
    s_bundles.isBusy = true;
    s_bundles.createRequest = bundles::Open(path);
    s_bundles.createRequest.Then([path](const BundleRef& opened) { Ready(opened, path); });
}

void AssetSceneLoadingManager::Ready(const BundleRef& bundle, const std::string& path) {
    if (!bundle || bundle->AssetNames().empty()) {
        log::Error(path + " no asset bundle found");
        return Finish(false);
    }
    s_bundles.oldScene = std::exchange(s_bundles.sceneAssetBundle, bundle->Name());
    log::Info("Loaded " + bundle->Name());
    sceneLoading(bundle->AssetNames().front());
}

void AssetSceneLoadingManager::sceneLoading(const std::string& scene) {
    s_bundles.lastSceneLoadingPath = scene;
    SceneManagement::Instance->Start(LoadScene(scene));
}

void AssetSceneLoadingManager::ReLoad() {
    s_bundles.isBusy = true;
    GameDataManager::Instance->Start(LoadScene(s_bundles.lastSceneLoadingPath));
}

Routine AssetSceneLoadingManager::LoadScene(std::string scene) {
    s_bundles.loadingState = scenes::Load(scene);
    SceneManagement::Instance->setLoadingTransmission(s_bundles.loadingState);
    co_await Until([loading = s_bundles.loadingState] { return loading->IsDone() || loading->HasFailed(); });
    const bool hasLoaded = s_bundles.loadingState->IsDone();
    if (!hasLoaded) std::swap(s_bundles.oldScene, s_bundles.sceneAssetBundle);
    UnloadOldScene();
    Finish(hasLoaded);
}

void AssetSceneLoadingManager::UnloadOldScene() {
    const auto old = std::exchange(s_bundles.oldScene, {});
    if (!old.empty() && old != s_bundles.sceneAssetBundle) bundles::Close(old);  // two scenes may share one
}

void AssetSceneLoadingManager::Finish(bool hasLoaded) {
    s_bundles.isBusy = false;
    if (!hasLoaded) s_bundles.lastSceneName.clear();  // the next try opens it anew
    if (const auto* next = std::exchange(s_bundles.next, nullptr))
        return LoadLevel(*next, SceneSerializer::UseAssetBundle);
    if (!hasLoaded) SceneManagement::Instance->StayHere();
}

void AssetSceneLoadingManager::UnloadBundles() {
    UnloadOldScene();
    if (!s_bundles.sceneAssetBundle.empty()) bundles::Close(std::exchange(s_bundles.sceneAssetBundle, {}));
}

}  // namespace tundrel
