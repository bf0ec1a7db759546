#include "game/bundles/bundle_loading.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "data/item_types.h"
#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/scene/world.h"
#include "game/bundles/required_assets.h"
#include "items/inventory.h"

namespace tundrel {

namespace {

/// Downloaded texts of these categories, in their order: "1.0.52_kvrinfotypeanimals.kvr".
std::vector<std::string> DownloadsOf(const std::vector<std::string>& categories) {
    std::vector<std::string> names;
    std::error_code none;
    for (const auto& file : std::filesystem::directory_iterator(engine::bundles::DownloadsPath(), none))
        names.push_back(file.path().filename().string());
    std::ranges::sort(names);
    std::vector<std::string> found;
    for (const auto& category : categories)
        for (const auto& name : names)
            if (ConversionData::Of(name.substr(0, name.find(BundleCatalogue::FILE_END))).Asset == category)
                found.push_back(name);
    return found;
}

/// The records of a downloaded text; none if the bundle is damaged.
template <class Save>
std::optional<Save> ReadTypes(const engine::BundleRef& bundle) {
    return bundle ? engine::json::Read<Save>(bundle->Find().Text()) : std::nullopt;
}

std::map<std::string, engine::Request<engine::BundleRef>> s_keptBundles;
const engine::world::OnReset s_onReset([] { s_keptBundles.clear(); });

}  // namespace

engine::Request<engine::BundleRef> BundleLoading::SetKeepBundle(const std::string& name) {
    auto& kept = s_keptBundles[engine::Lower(name)];
    const bool hasFailed = kept.IsDone() && !kept.Get();  // it may be there now
    if (!kept || hasFailed) kept = engine::bundles::Open(name);
    return kept;
}

void BundleLoading::ReloadBundlesAndContainer() {
    LoadAssetBundleVersionConfig();
    Inventory::Instance().LoadItemTable(true);
    Inventory::Instance().LoadStyleTable();
}

void BundleLoading::LoadAlleTypeBundles(std::function<void()> afterLoad) {
    Start(LoadingTypeSequence(std::move(afterLoad)));
}
void BundleLoading::LoadAllStyleBundles(std::function<void()> afterLoad) {
    Start(LoadingStyleSequence(std::move(afterLoad)));
}

engine::Routine BundleLoading::LoadingTypeSequence(std::function<void()> afterLoad) {
    ItemTypes::LoadShipped();
    std::set<std::string> renewed;
    for (const auto& file : DownloadsOf(ItemTypes::itemBundleCategories)) {
        const auto path = engine::bundles::DownloadsPath() + "/" + file;
        const auto types = ReadTypes<ItemTypeInfoSave>(co_await engine::bundles::Open(path));
        engine::bundles::Close(path);
        if (!types) {
            DropDamaged(file);
            continue;
        }
        for (auto type : types->items) {
            type.PackageName = file.substr(0, file.find(FILE_END));
            type.AssetBundleDataConversion = engine::Lower(type.AssetBundleDataConversion);
            // Its own files must be here, in the version that is in use; else what came with the game stays in force.
            if (!CheckVersion(type.AssetBundleDataConversion) ||
                !AssetBundleExist(type.AssetBundleDataConversion, true))
                continue;
            if (renewed.insert(type.Name).second) ItemTypes::itemTypeInfosByName.Set(type.Name, type);
        }
    }
    engine::Guarded("the item types are there", afterLoad);
}

engine::Routine BundleLoading::LoadingStyleSequence(std::function<void()> afterLoad) {
    std::set<std::string> renewed;
    for (const auto& file : DownloadsOf(ItemTypes::styleBundleCategories)) {
        const auto path = engine::bundles::DownloadsPath() + "/" + file;
        const auto styles = ReadTypes<StyleTypeInfoSave>(co_await engine::bundles::Open(path));
        engine::bundles::Close(path);
        if (!styles) {
            DropDamaged(file);
            continue;
        }
        for (auto style : styles->items) {
            const auto category = ConversionData::Of(file.substr(0, file.find(FILE_END))).Asset;
            style.PackageName = category.substr(std::string_view("kvrcategorystyle").size());
            style.AssetBundleName = engine::Lower(style.AssetBundleName);
            style.AssetBundleDataConversion = engine::Lower(style.AssetBundleDataConversion);
            if (!ItemTypes::styleTypeInfosPossibleByName.ContainsKey(style.AssetBundleName))
                ItemTypes::styleTypeInfosPossibleByName.Add(style.AssetBundleName, style);
            if (!CheckVersion(style.AssetBundleDataConversion) ||
                !AssetBundleExist(style.AssetBundleDataConversion, true))
                continue;
            if (renewed.insert(style.AssetBundleName).second)
                ItemTypes::styleTypeInfosByName.Set(style.AssetBundleName, style);
        }
    }
    engine::Guarded("the skins are there", afterLoad);
}

void BundleLoading::LoadInit() {
    m_assetsToLoad = {"AlpacaTexture", "AlpacaMat", "Room1kTex", "Room1kMat", "Room2kTex", "Room2kMat"};
    Inventory::QueueAction([this] { StartLoad(); });
}

void BundleLoading::StartLoad() {
    for (const auto& name : std::vector(m_assetsToLoad)) Start(LoadBundleInitASync(name));
}

engine::Routine BundleLoading::LoadBundleInitASync(std::string name) {
    const auto bundleName = "KVRItem_" + name;
    for (;;) {
        if (!AssetBundleExist(bundleName, true)) {
            if (!RequestDownloads) break;
            RequestDownloads({name});
            while (!AssetBundleExist(bundleName, true)) co_await engine::RealSeconds(0.5);
        }
        const bool isDownload = HasPersistentAssetBundle(bundleName);
        const auto path = GetAssetBundleItemPath(bundleName);
        const auto bundle = co_await engine::bundles::Open(path);
        if (bundle && !bundle->AssetNames().empty()) {
            // It stays open for the whole run, and with it the pictures that it names
            for (const auto& art : engine::SplitWords(bundle->Find().Text(), '\n'))
                co_await engine::bundles::Open(std::string(art));
            std::erase(m_assetsToLoad, name);
            co_return;
        }
        engine::log::Error("a damaged bundle: " + path);
        engine::bundles::CloseAll(path);
        if (!isDownload) break;
        DropDamaged(bundleName);  // the one that came with the game is next
    }
    engine::log::Error("the game starts without " + bundleName);
    std::erase(m_assetsToLoad, name);
}

std::vector<std::string> BundleLoading::GetRequiredAssetsByStyle(bool force) const {
    return RequiredAssets(*this).ByStyle(force);
}
std::vector<std::string> BundleLoading::GetRequiredAssetsByBiom() const { return RequiredAssets(*this).ByBiom(); }
std::vector<std::string> BundleLoading::GetRequiredAssetsEndlessMode() const {
    return RequiredAssets(*this).EndlessMode();
}
std::vector<std::string> BundleLoading::GetRequiredAssetsTalentMode() const {
    return RequiredAssets(*this).TalentMode();
}
std::vector<std::string> BundleLoading::GetRequiredAssetsHike() const { return RequiredAssets(*this).Hike(); }

}  // namespace tundrel
