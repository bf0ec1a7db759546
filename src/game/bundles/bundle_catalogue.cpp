#include "game/bundles/bundle_catalogue.h"

#include <algorithm>
#include <array>
#include <filesystem>

#include "data/item_types.h"
#include "engine/app/system.h"
#include "engine/assets/bundles.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/data/files.h"
#include "game/bundles/download_name.h"

namespace tundrel {

namespace {

constexpr std::array ConstBundles{"basesystembase", "basetradinginfoholder", "tradetradingsystem",
                                  "utilsfactory",   "utilsstylefactory",     "tradeenvmeadowsbackground",
                                  "tradeshowsystem"};

using Version = std::array<int, 4>;
constexpr Version FirstWithEnding{1, 0, 48, -1};

/// Numbers between dots, two to four of them; a missing one is lower than any other.
std::optional<Version> ReadVersion(std::string_view text) {
    const auto parts = engine::Split(text, '.');
    Version version{-1, -1, -1, -1};
    if (parts.size() < 2 || parts.size() > version.size()) return std::nullopt;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        version[i] = engine::ToNumber<int>(parts[i]).value_or(-1);
        if (version[i] < 0) return std::nullopt;
    }
    return version;
}

bool HasEnding(std::string_view name) { return name.find(BundleCatalogue::FILE_END) != name.npos; }

std::string WithoutEnding(std::string_view fileName) {
    return std::string(fileName.substr(0, fileName.find(BundleCatalogue::FILE_END)));
}

std::filesystem::path ConfigFile() { return engine::app::HomeFolder() / BundleCatalogue::ConfigName; }

}  // namespace

std::string DownloadName(const std::string& fileName) {
    const auto version = ReadVersion(BundleCatalogue::GetVersionOfAsset(fileName));
    const bool isOld = version && *version < FirstWithEnding;
    return HasEnding(fileName) || isOld ? fileName : fileName + BundleCatalogue::FILE_END;
}

ConversionData ConversionData::Of(std::string_view fileName) {
    ConversionData data{.FullAsset = std::string(fileName)};
    const auto parts = engine::SplitWords(fileName, '_');
    if (!parts.empty()) data.Version = parts[0];
    for (std::size_t i = 1; i < parts.size(); ++i) data.Asset.append(i > 1 ? "_" : "").append(parts[i]);
    return data;
}

bool BundleCatalogue::IsPlainName(std::string_view fileName) {
    const auto isPlain = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '.' || c == '_' ||
               c == '-' || c == ' ';
    };
    return !fileName.empty() && fileName != "." && fileName.find("..") == fileName.npos &&
           std::ranges::all_of(fileName, isPlain);
}

std::string BundleCatalogue::GetVersionTag() { return engine::app::Version() + "_"; }

std::string BundleCatalogue::GetVersionOfAsset(std::string_view asset) { return ConversionData::Of(asset).Version; }

std::string BundleCatalogue::ConvertBundle(const std::string& assetBundleName) {
    constexpr std::string_view ItemBundle = "KVRItem_";
    if (assetBundleName.starts_with(ItemBundle))
        if (const auto* type =
                ItemTypes::itemTypeInfosByName.Find(std::string_view(assetBundleName).substr(ItemBundle.size())))
            return engine::Lower(type->AssetBundleDataConversion);
    if (const auto* style = ItemTypes::styleTypeInfosByName.Find(assetBundleName))
        return engine::Lower(style->AssetBundleDataConversion);
    return assetBundleName;
}

std::string BundleCatalogue::GetAssetBundleFileName(const std::string& assetBundle) const {
    const auto name = ConvertBundle(assetBundle);
    const auto found =
        std::ranges::find(assetBundleSetup.assetVersionElements, name, &AssetVersionElement::conversionBundleName);
    return found == assetBundleSetup.assetVersionElements.end() ? name : found->originFileName;
}

std::string BundleCatalogue::GetAssetBundleItemPath(const std::string& assetBundle) const {
    if (HasPersistentAssetBundle(assetBundle))
        return engine::bundles::DownloadsPath() + "/" + DownloadName(GetAssetBundleFileName(assetBundle));
    return engine::bundles::PackagePath() + "/" + DownloadName(engine::Lower(ConvertBundle(assetBundle)));
}

bool BundleCatalogue::CheckRealFile(const std::string& realFileName) {
    std::error_code none;
    return IsPlainName(realFileName) &&
           std::filesystem::is_regular_file(
               std::filesystem::path(engine::bundles::DownloadsPath()) / DownloadName(realFileName), none);
}

bool BundleCatalogue::HasPersistentAssetBundle(const std::string& assetBundle) const {
    return CheckRealFile(GetAssetBundleFileName(assetBundle));
}

bool BundleCatalogue::CheckConstBundle(const std::string& name) {
    return std::ranges::find(ConstBundles, name) != ConstBundles.end();
}

bool BundleCatalogue::HasLoadedItemTypeInfo(const std::string& itemTypeName) {
    return ItemTypes::itemTypeInfosByName.ContainsKey(itemTypeName);
}

bool BundleCatalogue::AssetBundleExist(const std::string& assetBundleName, bool ignoreVersion) const {
    if (CheckConstBundle(assetBundleName)) return true;
    if (!HasPersistentAssetBundle(assetBundleName))
        return engine::bundles::Exists(GetAssetBundleItemPath(assetBundleName));
    return ignoreVersion || !IsVersionOfServer || IsVersionOfServer(GetAssetBundleFileName(assetBundleName));
}

bool BundleCatalogue::CheckVersion(const std::string& versionToCheck) const {
    return std::ranges::find(assetBundleSetup.assetVersionElements, versionToCheck,
                             &AssetVersionElement::originFileName) != assetBundleSetup.assetVersionElements.end();
}

void BundleCatalogue::SetVersionConfig(const ConversionData& announced, bool hasBundle, bool) {
    if (!IsPlainName(announced.FullAsset)) return engine::log::Error("a bundle can't be called " + announced.FullAsset);
    auto& elements = assetBundleSetup.assetVersionElements;
    bool isKnown = false;
    for (auto& element : elements) {
        if (element.conversionBundleName != announced.Asset) continue;
        isKnown = true;
        element.newFileName = announced.FullAsset;
        element.newVersion = announced.Version;
        if (!hasBundle) continue;
        element.originFileName = announced.FullAsset;
        element.originVersion = announced.Version;
    }
    if (!isKnown)
        elements.push_back({.conversionBundleName = announced.Asset,
                            .newFileName = announced.FullAsset,
                            .newVersion = announced.Version});
    BundleVersionSaveConfig();
}

void BundleCatalogue::SetVersionConfig(const std::string& fileName, bool hasBundle, bool reloadbundle) {
    SetVersionConfig(ConversionData::Of(fileName), hasBundle, reloadbundle);
}

void BundleCatalogue::RemoveVersionData(const std::string& filename) {
    if (filename.empty()) return;
    auto& elements = assetBundleSetup.assetVersionElements;
    const auto found = std::ranges::find_if(elements, [&](const auto& element) {
        return element.conversionBundleName == filename || element.originFileName == filename ||
               element.newFileName == filename;
    });
    if (found != elements.end()) elements.erase(found);
    BundleVersionSaveConfig();
}

void BundleCatalogue::DeleteOldDownloadedVersion(const std::string& assetBundleName, const std::string& newFileName) {
    const auto bundle = WithoutEnding(assetBundleName);
    if (bundle.empty()) return;
    std::error_code none;
    std::vector<std::filesystem::path> old;
    for (const auto& file : std::filesystem::directory_iterator(engine::bundles::DownloadsPath(), none)) {
        const auto name = WithoutEnding(file.path().filename().string());
        const bool isOfBundle = name == bundle || ConversionData::Of(name).Asset == bundle;
        if (isOfBundle && name != WithoutEnding(newFileName)) old.push_back(file.path());
    }
    for (const auto& file : old) std::filesystem::remove(file, none);
}

void BundleCatalogue::UnloadFactoryBundle(const std::vector<engine::BundleRef>& bundles, bool) {
    for (const auto& bundle : bundles)
        if (bundle) engine::bundles::CloseAll(bundle->Name());
}

void BundleCatalogue::DropDamaged(const std::string& assetBundle) {
    const auto file = GetAssetBundleFileName(assetBundle);
    const auto parts = ConversionData::Of(WithoutEnding(file));
    DeleteOldDownloadedVersion(ReadVersion(parts.Version) ? parts.Asset : file, "");
    RemoveVersionData(file);
}

void BundleCatalogue::BundleVersionSaveConfig() {
    savedConfig = false;
    saveConfigTime = 0;
}

void BundleCatalogue::CheckBundleConfigSave() {
    if (savedConfig) return;
    saveConfigTime += engine::clock::UnscaledDelta();
    if (saveConfigTime <= 1) return;
    saveConfigTime = 0;  // a failure is tried again after another second
    savedConfig = engine::StoreFile(ConfigFile(), engine::json::Write(assetBundleSetup));
}

void BundleCatalogue::LoadAssetBundleVersionConfig() {
    assetBundleSetup =
        engine::json::Read<AssetBundleVersionSetup>(engine::LoadFile(ConfigFile())).value_or(AssetBundleVersionSetup{});
    for (auto& element : assetBundleSetup.assetVersionElements) {
        if (!CheckRealFile(element.newFileName)) continue;
        element.originFileName = std::exchange(element.newFileName, {});
        element.originVersion = std::exchange(element.newVersion, {});
        if (element.conversionBundleName.empty())
            element.conversionBundleName = ConversionData::Of(WithoutEnding(element.originFileName)).Asset;
        DeleteOldDownloadedVersion(element.conversionBundleName, element.originFileName);
    }
    BundleVersionSaveConfig();
}

}  // namespace tundrel
