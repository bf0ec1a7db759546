#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/app/scenes.h"
#include "engine/assets/bundles.h"
#include "engine/scene/component.h"
#include "engine/scene/object.h"
#include "scenes/scene_graph.h"

namespace tundrel {

/// Knows every scene by its name and leads from one to the next.
class SceneManagement : public engine::Component {
public:
    static inline engine::Ref<SceneManagement> Instance;

    enum class SceneBlending : int { NotBlend, Instant, Darken, Brighten, Texture };

    /// Begins the way to a scene; "reload" is the one that is shown. The action runs when the screen is covered, so
    /// never for Instant. False when there is no such scene.
    bool LoadReachableScene(const std::string& scene, SceneBlending blending,
                            std::function<void()> AfterBlendAction = {});
    /// The same behind the loading screen, at once.
    bool LoadBehindPicture(const std::string& scene);
    /// The active scene has loaded and no other is on its way.
    bool SceneIsLoaded() const;
    const std::string& SceneName() const { return m_sceneName; }
    void ExitGame();
    /// Puts the loading screen over everything: a copy of the layout's template, if it names one.
    void SwitchToLoading();
    const engine::Ref<engine::Object>& LoadingModul() const { return m_loadingModul; }

    /// Hears of each loaded scene; the number is for RemoveToSceneLoadedAction.
    int AddToSceneLoadedAction(std::function<void(const std::string& scene)> listener);
    void RemoveToSceneLoadedAction(int listener);

    void setLoadingTransmission(std::shared_ptr<engine::scenes::Loading> loading) { m_LoadingTransmission = loading; }
    static void triggerLoadingComplete();
    void StayHere();  ///< the next scene can't be loaded

    std::vector<SceneWindow> m_allScenes;
    std::vector<BundleCategory> m_allAssetBundles;

private:
    void Created() override;
    void Frame() override;
    const SceneWindow* Find(const std::string& scene) const;
    void SetToBlend(std::function<void()> AfterBlendAction);
    void TransmiteToScene();
    void Uncover();

    bool m_dontDestroyOnLoad = true;
    float m_blendTime = 0.5f;
    const SceneWindow* m_currentScene = nullptr;
    const SceneWindow* m_switchScene = nullptr;
    const SceneWindow* m_shownScene = nullptr;  // none before the first one has come
    std::string m_sceneName;
    SceneBlending m_currentBlending{};
    engine::Ref<engine::Object> m_fader, m_loadingModul;
    std::string m_loadingTemplate;
    std::shared_ptr<engine::scenes::Loading> m_LoadingTransmission;

    BOOST_DESCRIBE_CLASS(SceneManagement, (), (), (), (m_dontDestroyOnLoad, m_blendTime, m_loadingTemplate))
};

/// The bundles that scenes come from: the present one and, while it is left, the one before.
struct AssetSceneLoadingManager {
    static void LoadLevel(const SceneWindow& scene, bool forceBundleLoad);
    static bool IsBundleLoading();
    static float CheckBundleLoading();  ///< 0 to 1 of the bundle opened last, -1 before the first
    static std::shared_ptr<engine::scenes::Loading> GetLoadingState();
    static void UnloadBundles();

private:
    static void LoadBundle(const std::string& bundle);
    static void Ready(const engine::BundleRef& bundle, const std::string& path);
    static void sceneLoading(const std::string& scene);
    static engine::Routine LoadScene(std::string scene);
    static void ReLoad();
    static void UnloadOldScene();
    static void Finish(bool hasLoaded);
};

}  // namespace tundrel
