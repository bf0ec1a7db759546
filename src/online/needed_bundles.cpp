#include "engine/app/system.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "game/game_data_manager.h"
#include "online/firebase_manager.h"

/// Who needs a bundle that is not on this device waits for it here.
namespace tundrel {

using namespace engine;

namespace {

constexpr double DownLoadCheckIntervall = 0.5;

std::string ItemBundle(const std::string& type, bool addItemTag) { return addItemTag ? "KVRItem_" + type : type; }
std::string StyleBundle(const std::string& skin, const std::string& category, bool addItemTag) {
    return Lower((addItemTag ? "KVRStyle_" : "") + category + skin);
}
bool IsThere(const std::string& bundle) { return GameDataManager::Instance->AssetBundleExist(bundle, true); }

/// Asks once more for what is missing if the network comes back meanwhile.
Routine WaitFor(std::string bundle, std::function<void()> askAgain) {
    bool wasOnline = app::IsOnline();
    while (!IsThere(bundle)) {
        co_await RealSeconds(DownLoadCheckIntervall);
        if (!wasOnline && app::IsOnline()) {
            wasOnline = true;
            askAgain();
        }
    }
}

}  // namespace

bool FirebaseManager::CheckItemBundle(const std::string& itemTypeName, bool addItemTag) {
    return IsThere(ItemBundle(itemTypeName, addItemTag));
}

bool FirebaseManager::CheckStyleBundle(const std::string& skin, const std::string& category, bool addItemTag) {
    return IsThere(StyleBundle(skin, category, addItemTag));
}

Routine FirebaseManager::CheckBundleItemWait(std::string itemTypeName, bool addItemTag) {
    const std::string bundle = ItemBundle(itemTypeName, addItemTag);
    if (IsThere(bundle)) co_return;
    log::Warning(itemTypeName + " is waited for: its bundle is not on this device");
    CheckOnDemandBundles({itemTypeName}, itemTypeName);
    co_await WaitFor(bundle, [] {
        const auto game = GameDataManager::Instance;
        CheckOnDemandBundles(game->GetRequiredAssetsByBiom(), TradeLevelUpdate);
        CheckOnDemandBundles(game->GetRequiredAssetsTalentMode(), TalentModeAssets);
        CheckOnDemandBundles(game->GetRequiredAssetsEndlessMode(), EndlessModeAssets);
        CheckOnDemandBundles(game->GetRequiredAssetsHike(), HikeModeAssets);
    });
}

Routine FirebaseManager::CheckBundleStyleWait(std::string skin, std::string category, bool addItemTag) {
    co_await WaitFor(StyleBundle(skin, category, addItemTag), [] {
        CheckOnDemandBundles(GameDataManager::Instance->GetRequiredAssetsByStyle(false), StyleSkinUpdate);
    });
}

void FirebaseManager::CheckOnDemandBundles(const std::vector<std::string>& assets, const std::string& tag) {
    if (Instance && Instance->HasIndex())
        Instance->Download(assets, tag);
    else if (GameDataManager::RequestDownloads)
        GameDataManager::RequestDownloads(assets);
}

}  // namespace tundrel
