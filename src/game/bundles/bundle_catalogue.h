#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/json.h"

namespace engine {
class Bundle;
}

namespace tundrel {

/// The versions of one bundle that were downloaded: the one in use, and a newer one that waits for the next start.
struct AssetVersionElement {
    std::string conversionBundleName;
    std::string originFileName, originVersion;
    std::string newFileName, newVersion;
    BOOST_DESCRIBE_CLASS(AssetVersionElement, (),
                         (conversionBundleName, originFileName, originVersion, newFileName, newVersion), (), ())
};

struct AssetBundleVersionSetup {
    std::vector<AssetVersionElement> assetVersionElements;
    BOOST_DESCRIBE_CLASS(AssetBundleVersionSetup, (), (assetVersionElements), (), ())
};

/// A versioned file name taken apart: "1.0.52_kvritem_barn" is version 1.0.52 of kvritem_barn.
struct ConversionData {
    std::string Version, Asset, FullAsset;
    std::string AssetBundleName;
    static ConversionData Of(std::string_view fileName);
};

/// Decides which file holds a bundle: the one that came with the game, or one that was downloaded and recorded as the
/// version in use. The record lies in "AssetVersion.config".
class BundleCatalogue {
public:
    static constexpr const char* FILE_END = ".kvr";  ///< on downloads from version 1.0.48 on
    static constexpr const char* ConfigName = "AssetVersion.config";

    /// Outside names become files only if they are plain: no folder, nothing that leads out of one.
    static bool IsPlainName(std::string_view fileName);

    static std::string GetVersionTag();                            ///< "1.2.0_"
    static std::string GetVersionOfAsset(std::string_view asset);  ///< all before the first "_"
    static std::string ConvertBundle(const std::string& assetBundleName);
    std::string GetAssetBundleFileName(const std::string& assetBundle) const;
    std::string GetAssetBundleItemPath(const std::string& assetBundle) const;
    std::string GetAssetBundleStylePath(const std::string& assetBundle) const {
        return GetAssetBundleItemPath(assetBundle);
    }

    static bool CheckRealFile(const std::string& realFileName);  ///< was it downloaded?
    bool HasPersistentAssetBundle(const std::string& assetBundle) const;
    static bool CheckConstBundle(const std::string& name);  ///< always in the game
    static bool HasLoadedItemTypeInfo(const std::string& itemTypeName);
    /// Is there a copy to use? With ignoreVersion also one that the server has replaced.
    bool AssetBundleExist(const std::string& assetBundleName, bool ignoreVersion) const;
    bool CheckVersion(const std::string& versionToCheck) const;  ///< is this file the version in use?

    void SetVersionConfig(const ConversionData& announced, bool hasBundle, bool reloadbundle = false);
    void SetVersionConfig(const std::string& fileName, bool hasBundle, bool reloadbundle = false);
    void RemoveVersionData(const std::string& filename);  ///< by the name of the bundle or of its file
    void BundleVersionSaveConfig();                       ///< changed: to be written
    /// Removes the downloads of a bundle, but for one file.
    static void DeleteOldDownloadedVersion(const std::string& assetBundleName, const std::string& newFileName);
    /// A download that turned out to be damaged goes, so that the next check fetches it again.
    void DropDamaged(const std::string& assetBundle);

    /// Lets go of bundles for good. What is still on the screen keeps its pictures, so nothing else can be unloaded.
    static void UnloadFactoryBundle(const std::vector<std::shared_ptr<const engine::Bundle>>& bundles,
                                    bool unloadObjects);
    static void UnloadSceneLoaderBundle(const std::vector<std::shared_ptr<const engine::Bundle>>& bundles) {
        UnloadFactoryBundle(bundles, true);
    }

    void LoadAssetBundleVersionConfig();  ///< at the start; finished downloads become the version in use
    void CheckBundleConfigSave();         ///< once a frame: writes the record a second after its last change

    /// The server's word on whether a file is the version it names. Without a server every one is.
    static std::function<bool(const std::string& fileName)> IsVersionOfServer;

    AssetBundleVersionSetup assetBundleSetup;

private:
    bool savedConfig = true;   // nothing is waiting to be written
    float saveConfigTime = 0;  // since the last change
};

}  // namespace tundrel
