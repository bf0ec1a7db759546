#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "game/bundles/bundle_catalogue.h"
#include "online/backend/backend_session.h"

namespace tundrel {

/// Parts of the game that come later, in files which the far side keeps. The index "AssetBundleList" names the current
/// file of each bundle: "version_asset|bundle|size sha256". A file is put in place only when it is whole and what the
/// index says.
class BundleDownloads : public virtual BackendSession {
public:
    /// Files are asked for in groups, each under its tag.
    static constexpr const char *TradeLevelUpdate = "TradeLevelUpdate", *StyleSkinUpdate = "StyleSkinUpdate",
                                *RequiredStyleSkinUpdate = "RequiredStyleSkinUpdate",
                                *EndlessModeAssets = "EndlessModeAssets", *TalentModeAssets = "TalentModeAssets",
                                *HikeModeAssets = "HikeModeAssets";

    /// Fetches those of the bundles that are missing, unless this tag is at it already.
    void Download(const std::vector<std::string>& requestingAssets, const std::string& DownloadTag);
    void CheckAssetState();   ///< all that the player will need soon
    void SwitchToDownload();  ///< the same after another save was applied

    int GetDownloadPercentage(const std::string& DownloadTag, bool CombineAll);
    int GetDownloadPercentage(const std::vector<std::string>& neededAssets) const;
    bool IsDownloadingBundle(const std::string& bundleName) const;
    std::vector<std::string> ConvertedAssets(const std::vector<std::string>& bundles) const;  ///< their files

    bool CheckCorrectVersion(const std::string& renamedVersion) const;  ///< is this the file that the index names?
    bool CheckContainerFile(const std::string& renamedVersion) const;   ///< offline any will do

    void CheckDiskSpace();  ///< the player is back: he may have made room

protected:
    static constexpr const char* IndexName = "downloads/AssetBundleList";
    void LoadIndex(std::string_view text);
    bool HasIndex() const { return !m_index.empty(); }
    void UpdateDownstates();   ///< each frame
    void CheckSpaceWarning();  ///< told once, at a quiet moment

private:
    struct Entry : ConversionData {
        std::int64_t size = -1;
        std::string sum;
    };
    struct Progress {
        std::int64_t bytes = 0, total = 1;
        bool isDone = false;
    };
    struct Group {
        std::map<std::string, Progress> files;
        bool isCompleted = false;
    };
    engine::Routine Fetch(Entry entry, std::string tag);
    static bool IsWhole(const Entry& entry, const std::filesystem::path& file);
    void UpdateDownloadedContent(const std::string& tag);

    std::vector<Entry> m_index;
    std::map<std::string, Group> m_groups;  // by tag
    bool isOnLowDiskSpace = false, ShowDiskFullWarning = false;
};

}  // namespace tundrel
