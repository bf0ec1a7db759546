#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/routine.h"
#include "game/bundles/bundle_catalogue.h"

namespace engine {
class Bundle;
template <class Answer>
class Request;
}  // namespace engine

namespace tundrel {

/// Opens the bundles that everything shares, and says which ones the player will soon need and doesn't have yet.
class BundleLoading : public engine::Component, public BundleCatalogue {
public:
    /// Reads the record of downloads, then the types of items and skins.
    void ReloadBundlesAndContainer();
    /// Reads all types: those of the game, and downloaded ones in their place where their files are there.
    void LoadAlleTypeBundles(std::function<void()> afterLoad);
    void LoadAllStyleBundles(std::function<void()> afterLoad);
    void LoadInit();  ///< the art that everything shares
    bool InitLoaded() const { return m_assetsToLoad.empty(); }

    std::vector<std::string> GetRequiredAssetsByStyle(bool ForceDownloadInit) const;
    std::vector<std::string> GetRequiredAssetsByBiom() const;
    std::vector<std::string> GetRequiredAssetsEndlessMode() const;
    std::vector<std::string> GetRequiredAssetsTalentMode() const;
    std::vector<std::string> GetRequiredAssetsHike() const;
    /// Asks the server for what is missing; unset while there is none.
    static inline std::function<void(const std::vector<std::string>& assets)> RequestDownloads;

    /// Opens a bundle that several scenes need; it stays open from then on, and whoever asks again gets the same one.
    engine::Request<std::shared_ptr<const engine::Bundle>> SetKeepBundle(const std::string& name);

    std::vector<std::string> DynamicBundles;  ///< what the next scene needs besides its own
    std::vector<std::string> GetAdditionBundles() const { return DynamicBundles; }

private:
    void StartLoad();
    engine::Routine LoadBundleInitASync(std::string name);
    engine::Routine LoadingTypeSequence(std::function<void()> afterLoad);
    engine::Routine LoadingStyleSequence(std::function<void()> afterLoad);

    std::vector<std::string> m_assetsToLoad;

    BOOST_DESCRIBE_CLASS(BundleLoading, (engine::Component), (), (), ())
};

}  // namespace tundrel
