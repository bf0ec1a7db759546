#pragma once

#include <string>
#include <vector>

#include "core/loading_progress.h"
#include "engine/assets/bundles.h"
#include "engine/scene/object.h"

namespace tundrel {

/// Brings into a scene what does not stand in its layout: the main object of each bundle that the scene names, and of
/// those that the way there has asked for. A bundle that is missing is fetched; one that never comes is done without.
class SceneLoaderObject : public engine::Component, public SceneLoading {
public:
    static inline engine::Ref<SceneLoaderObject> Instance;

    bool AllIsLoaded() const override;
    float BundleProgress() const override;
    float SceneProgress() const override;
    std::vector<float> ObjectProgress() const override;

    /// Their objects are gone then; the caller lets go of the bundles.
    std::vector<engine::BundleRef> GetLoadedAssetbundlesForUnload();

private:
    struct AssetBundleConfig {
        std::string name;  // of its bundle
        bool Keepbundle = false;
        engine::BundleRef assetBundle;
        engine::Ref<engine::Object> spawned;
        bool hasFailed = false;
    };

    void Created() override;
    void Started() override;
    void Destroyed() override;
    engine::Routine Check(std::size_t config);

    bool DisableLoading = false;             // all stands in the layout
    std::vector<std::string> m_bundles;      // that go with the scene
    std::vector<std::string> m_keptBundles;  // that stay open for the next one
    std::vector<AssetBundleConfig> m_assetBundles;
    bool m_isInit = false;

    BOOST_DESCRIBE_CLASS(SceneLoaderObject, (engine::Component), (), (), (DisableLoading, m_bundles, m_keptBundles))
};

}  // namespace tundrel
