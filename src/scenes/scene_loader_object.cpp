#include "scenes/scene_loader_object.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "game/game_data_manager.h"
#include "online/firebase_manager.h"
#include "scenes/scene_management.h"

namespace tundrel {

using namespace engine;

static const KnownType<SceneLoaderObject> known;

void SceneLoaderObject::Created() {
    Instance = this;
    LoadingProgress::Scene = this;
    if (DisableLoading) return;
    const auto add = [this](const std::vector<std::string>& names, bool keep) {
        for (const auto& name : names) m_assetBundles.push_back({.name = Lower(name), .Keepbundle = keep});
    };
    add(m_bundles, false);
    add(m_keptBundles, true);
    add(GameDataManager::Instance->GetAdditionBundles(), false);
}

void SceneLoaderObject::Started() {
    m_isInit = true;
    for (std::size_t i = 0; i < m_assetBundles.size(); ++i) Start(Check(i));
}

void SceneLoaderObject::Destroyed() {
    for (const auto& config : m_assetBundles)
        if (config.assetBundle && !config.Keepbundle) bundles::Close(config.assetBundle->Name());
}

/// A damaged download is fetched anew, each time after a longer pause. What never comes must not keep the player
/// waiting.
Routine SceneLoaderObject::Check(std::size_t index) {
    co_await Until([] { return GameDataManager::Instance->InitLoaded(); });
    auto& game = *GameDataManager::Instance;
    const std::string name = m_assetBundles[index].name;
    constexpr int Tries = 4;
    double pause = 0.2;
    for (int i = 0; i < Tries; ++i, pause *= 2) {
        BundleRef bundle;
        if (m_assetBundles[index].Keepbundle)
            bundle = co_await game.SetKeepBundle(name);
        else
            bundle = co_await bundles::Open(game.GetAssetBundleItemPath(name));
        auto& config = m_assetBundles[index];
        if (bundle && !bundle->AssetNames().empty()) {
            config.assetBundle = bundle;
            config.spawned = &bundle->Find().Template().Copy();
            co_return;
        }
        game.DropDamaged(name);
        co_await RealSeconds(pause);
        FirebaseManager::CheckOnDemandBundles({name}, name);
    }
    log::Error("The scene goes on without " + name);
    m_assetBundles[index].hasFailed = true;
}

bool SceneLoaderObject::AllIsLoaded() const {
    return DisableLoading || (m_isInit && std::ranges::all_of(m_assetBundles, [](const auto& config) {
                                  return config.spawned || config.hasFailed;
                              }));
}

float SceneLoaderObject::BundleProgress() const { return AssetSceneLoadingManager::CheckBundleLoading(); }

float SceneLoaderObject::SceneProgress() const {
    const auto loading = AssetSceneLoadingManager::GetLoadingState();
    return loading ? loading->Progress() : 1;
}

std::vector<float> SceneLoaderObject::ObjectProgress() const {
    std::vector<float> progress;
    for (const auto& config : m_assetBundles) progress.push_back(config.spawned || config.hasFailed ? 1.0f : 0.0f);
    if (progress.empty()) progress.push_back(1);
    return progress;
}

std::vector<BundleRef> SceneLoaderObject::GetLoadedAssetbundlesForUnload() {
    std::vector<BundleRef> bundles;
    for (auto& config : m_assetBundles) {
        if (config.Keepbundle || !config.assetBundle) continue;
        if (config.spawned) config.spawned->DestroyNow();
        bundles.push_back(std::exchange(config.assetBundle, nullptr));
    }
    return bundles;
}

}  // namespace tundrel
