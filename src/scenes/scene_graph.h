#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace tundrel {

/// One scene of the game, as the scene graph lists it.
struct SceneWindow {
    std::string m_windowName;
    std::string assetBundlePath;  // its bundle's name, without folder and ending
    bool IncludeInBuild = false;
    std::string GUID;
    struct Rectangle {
        float x = 0, y = 0, width = 0, height = 0;
    } m_rectangle;                         // its place in the picture of the graph
    std::vector<int> m_inputs, m_outputs;  // positions of the linked scenes in the list
};

enum class VersionState : int { Install, Origin, New };

struct BundleAsset {
    std::string GUID, assetBundleName, refName, Version, OriginVersion;
    tundrel::VersionState VersionState{};
};

struct BundleCategory {
    std::string m_categoryName;
    std::vector<BundleAsset> m_bundleAssets;
};

/// Reads the text "Management/SceneManagement". What is wrong in it ends the reading; what came before stays.
struct SceneSerializer {
    static inline bool UseAssetBundle = true;
    static inline std::string LastBuildedVersion;

    static std::vector<SceneWindow> Deserialize();
    static std::vector<SceneWindow> Deserialize(std::string_view xml);
    static std::vector<BundleCategory> DeserilzeBundles();
    static std::vector<BundleCategory> DeserilzeBundles(std::string_view xml);

    static const char* GetPlatformtoString() { return "Android"; }  // the folder of all bundles
};

}  // namespace tundrel
