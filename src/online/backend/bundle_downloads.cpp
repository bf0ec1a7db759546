#include "online/backend/bundle_downloads.h"

#include <algorithm>
#include <filesystem>

#include "core/memory_manager.h"
#include "core/tell_player.h"
#include "engine/app/system.h"
#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/strings.h"
#include "engine/data/files.h"
#include "engine/data/sha256.h"
#include "game/bundles/download_name.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr const char* Platform = "Android";

}  // namespace

void BundleDownloads::LoadIndex(std::string_view text) {
    m_index.clear();
    for (const auto line : SplitWords(text, '\n')) {
        const auto fields = Split(Trim(line), '|');
        if (fields.size() < 2 || !BundleCatalogue::IsPlainName(fields[0])) continue;
        Entry entry{ConversionData::Of(fields[0])};
        entry.AssetBundleName = fields[1];
        if (const auto check = fields.size() > 2 ? SplitWords(fields[2], ' ') : std::vector<std::string_view>();
            check.size() == 2) {
            entry.size = ToNumber<std::int64_t>(check[0]).value_or(-1);
            entry.sum = check[1];
        }
        m_index.push_back(entry);
    }
}

std::vector<std::string> BundleDownloads::ConvertedAssets(const std::vector<std::string>& bundles) const {
    std::vector<std::string> files;
    for (const Entry& entry : m_index)
        if (std::ranges::count(bundles, entry.AssetBundleName)) files.push_back(entry.FullAsset);
    return files;
}

bool BundleDownloads::CheckCorrectVersion(const std::string& renamedVersion) const {
    return std::ranges::count(m_index, renamedVersion, &Entry::FullAsset) > 0;
}

bool BundleDownloads::CheckContainerFile(const std::string& renamedVersion) const {
    return !app::IsOnline() || CheckCorrectVersion(renamedVersion);
}

bool BundleDownloads::IsDownloadingBundle(const std::string& bundleName) const {
    return std::ranges::any_of(m_groups, [&](auto& group) { return group.second.files.contains(bundleName); });
}

// --- Downloads

void BundleDownloads::Download(const std::vector<std::string>& requestingAssets, const std::string& DownloadTag) {
    if (!HasIndex() || !app::IsOnline() || requestingAssets.empty() || isOnLowDiskSpace) return;
    if (MemoryManager::GetLowDiskSpace()) {
        log::Warning("disk full");
        isOnLowDiskSpace = true;
        return;
    }
    Group& group = m_groups[DownloadTag];
    if (!group.files.empty() && GetDownloadPercentage(DownloadTag, false) != 100) return;
    group = {};
    std::vector<Entry> missing;
    for (const Entry& entry : m_index) {
        if (!std::ranges::count(requestingAssets, entry.AssetBundleName)) continue;
        const bool isThere = BundleCatalogue::CheckRealFile(entry.FullAsset);
        GameDataManager::Instance->SetVersionConfig(entry, isThere);
        if (!isThere && !IsDownloadingBundle(entry.FullAsset)) missing.push_back(entry);
    }
    if (missing.empty()) group.files["NOFILES"] = {1, 1, true};
    for (const Entry& entry : missing) group.files[entry.FullAsset] = {};
    for (const Entry& entry : missing) Host().Start(Fetch(entry, DownloadTag));
}

/// Under another name until it is known to be whole.
Routine BundleDownloads::Fetch(Entry entry, std::string tag) {
    const std::string name = DownloadName(entry.FullAsset);
    const auto target = std::filesystem::path(bundles::DownloadsPath()) / name;
    auto arriving = target;
    arriving += ".part";
    const std::string remote = std::string("Assets/") + Platform + "/" + entry.Version + "_Version/" + name;
    const auto answer = co_await GetBackend().GetFiles().Download(remote, arriving, [=, this](auto& now) {
        auto& files = m_groups[tag].files;
        if (const auto file = files.find(entry.FullAsset); file != files.end())
            file->second = {now.bytes, now.total, file->second.isDone};
    });
    std::error_code problem;
    const bool isWhole = answer.IsDone() && IsWhole(entry, arriving);
    if (isWhole) std::filesystem::rename(arriving, target, problem);
    if (!isWhole || problem) {
        log::Warning(name + " did not arrive: " + (answer.IsDone() ? "it is damaged" : answer.error));
        std::filesystem::remove(arriving, problem);
        m_groups[tag].files.erase(entry.FullAsset);  // the next check asks for it again
        co_return;
    }
    m_groups[tag].files[entry.FullAsset] = {1, 1, true};
    GameDataManager::Instance->SetVersionConfig(entry, true, true);
}

bool BundleDownloads::IsWhole(const Entry& entry, const std::filesystem::path& file) {
    const std::string bytes = LoadFile(file);
    if (entry.sum.empty()) return !bytes.empty();
    return std::int64_t(bytes.size()) == entry.size && Sha256(bytes) == entry.sum;
}

// --- How far they are

int BundleDownloads::GetDownloadPercentage(const std::string& DownloadTag, bool CombineAll) {
    if (CombineAll) {
        int sum = 0;
        for (const auto& [tag, group] : m_groups) sum += GetDownloadPercentage(tag, false);
        return m_groups.empty() ? 100 : sum / int(m_groups.size());
    }
    const auto found = m_groups.find(DownloadTag);
    if (found == m_groups.end() || found->second.files.empty()) return 0;
    Group& group = found->second;
    double loaded = 0, done = 0;
    for (const auto& [name, file] : group.files) {
        if (file.total > 0) loaded += double(file.bytes) / double(file.total);
        done += file.isDone;
    }
    const int percent = ToInt(std::clamp((loaded + done) / double(group.files.size()) / 2, 0.0, 1.0) * 100);
    if (percent == 100 && !std::exchange(group.isCompleted, true)) UpdateDownloadedContent(DownloadTag);
    return percent;
}

int BundleDownloads::GetDownloadPercentage(const std::vector<std::string>& neededAssets) const {
    int sum = 0, count = 0;
    for (const auto& [tag, group] : m_groups)
        for (const auto& [name, file] : group.files) {
            if (!std::ranges::count(neededAssets, name)) continue;
            sum += file.total > 0 ? int(file.bytes * 100 / file.total) : 0;
            ++count;
        }
    return count == 0 ? 0 : sum / count;
}

void BundleDownloads::UpdateDownstates() {
    for (const char* tag : {TradeLevelUpdate, StyleSkinUpdate, RequiredStyleSkinUpdate, EndlessModeAssets,
                            TalentModeAssets, HikeModeAssets})
        if (const auto group = m_groups.find(tag); group != m_groups.end() && !group->second.isCompleted)
            GetDownloadPercentage(tag, false);
    if (GameDataManager::Instance) GameDataManager::Instance->CheckBundleConfigSave();
}

void BundleDownloads::UpdateDownloadedContent(const std::string& tag) {
    log::Info(tag + " has arrived");
    if (tag == StyleSkinUpdate || tag == RequiredStyleSkinUpdate)
        Inventory::Instance().LoadStyleTable();
    else if (tag == TradeLevelUpdate || tag == EndlessModeAssets || tag == TalentModeAssets || tag == HikeModeAssets)
        Inventory::Instance().LoadItemTable(false);
}

// --- What the player will need

void BundleDownloads::CheckAssetState() {
    const auto game = GameDataManager::Instance;
    Download(game->GetRequiredAssetsByBiom(), TradeLevelUpdate);
    Download(game->GetRequiredAssetsByStyle(false), StyleSkinUpdate);
    Download(game->GetRequiredAssetsEndlessMode(), EndlessModeAssets);
    Download(game->GetRequiredAssetsTalentMode(), TalentModeAssets);
    Download(game->GetRequiredAssetsHike(), HikeModeAssets);
}

void BundleDownloads::SwitchToDownload() {
    const auto game = GameDataManager::Instance;
    Download(game->GetRequiredAssetsEndlessMode(), EndlessModeAssets);
    Download(game->GetRequiredAssetsTalentMode(), TalentModeAssets);
    Download(game->GetRequiredAssetsByBiom(), TradeLevelUpdate);
    Download(game->GetRequiredAssetsByStyle(false), StyleSkinUpdate);
    Download(game->GetRequiredAssetsHike(), HikeModeAssets);
}

void BundleDownloads::CheckDiskSpace() {
    if (!isOnLowDiskSpace) return;
    isOnLowDiskSpace = ShowDiskFullWarning = false;
    CheckAssetState();
}

void BundleDownloads::CheckSpaceWarning() {
    if (std::exchange(ShowDiskFullWarning, true) || !MemoryManager::GetLowDiskSpace()) return;
    TellInPanel("DiscFull");
}

}  // namespace tundrel
