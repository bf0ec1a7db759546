#include "world/map/entry_checks.h"

#include <algorithm>
#include <set>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/memory_manager.h"
#include "core/tell_player.h"
#include "economy/progress_manager.h"
#include "engine/app/system.h"
#include "engine/base/log.h"
#include "game/game_data_manager.h"
#include "items/kinds/booth.h"
#include "online/firebase_manager.h"
#include "trading/data/trading_loading_manager.h"

namespace tundrel {

namespace {

bool Exists(const std::string& bundle, bool ignoreVersion = true) {
    return GameDataManager::Instance->AssetBundleExist(bundle, ignoreVersion);
}

constexpr const char* ItemBundle = "KVRItem_";

void TellThatItComes(const std::string& tag) {
    constexpr const char* Key = "WaitingForDownload";
    Bus::TriggerEventGeneric(
        EventName::PopupMessage,
        {EventArg{.ID = MessageKind::MISSINGDOWNLOAD, .valueString = LocaHelper::GetFeedbackMessageHeader(Key)},
         EventArg{.valueString = LocaHelper::GetFeedbackMessageText(Key)}, EventArg{.valueString = tag}});
}

/// False if the disk is full: then nothing can be fetched.
bool TellWhatIsMissing(const std::string& tag) {
    if (MemoryManager::GetLowDiskSpace()) {
        TellInPanel("DiscFull");
        return false;
    }
    engine::app::IsOnline() ? TellThatItComes(tag) : TellInPanel("GoOnlineToDownload");
    return true;
}

}  // namespace

std::string GetBundlebyId(int biomIndex) {
    return TradingLoadingManager::TradingBioms().at(std::size_t(biomIndex)).Environment();
}

/// Who has never been to a market puts a team together on the way to the first one.
bool HasTeam() {
    return !ProgressManager::Instance->AllreadyCompleted(0, 0) ||
           (!Booth::GetBoothAlpaca().empty() && !Booth::GetBoothWorker().empty());
}

bool HasAllAssetsLoaded(int biomindex) {
    const std::string scenery = GetBundlebyId(biomindex);
    if (!Exists(scenery, false)) {
        engine::log::Error("missing " + scenery);
        return false;
    }
    if (!Exists(ItemBundle + ("AreaMap" + std::to_string(biomindex + 1)))) return false;

    std::set<std::string> known;
    const auto isThere = [&known](const std::string& type, const std::string& where) {
        if (!known.insert(type).second || Exists(ItemBundle + type)) return true;
        engine::log::Error("missing KVRItem_" + type + where);
        return false;
    };
    for (const auto& level : TradingLoadingManager::TradingBioms()[std::size_t(biomindex)].tradingLevel) {
        const auto& mission = *level.TradingSequence;
        for (const auto& member : mission.EnemyTraidingSet.spawnElements)
            for (const auto& thing : member.equipedSpawnElements)
                if (!isThere(thing.TypeName, " in " + mission.MissionName)) return false;
        for (const auto& guest : mission.spawnSets.specialSpawns)
            if (!isThere(guest.SpecialCustomer, "")) return false;
    }
    return true;
}

bool HasAllAssetsLoadedUtils(int place) {
    const auto exist = [](std::initializer_list<const char*> bundles) {
        return std::ranges::all_of(bundles, [](const char* bundle) { return Exists(bundle); });
    };
    switch (MapPlace(place)) {
        case MapPlace::Hikes:
            return exist({"KVRItem_HikeMap01", "KVRItem_HikeMap02", "KVRItem_HikeMap03"});
        case MapPlace::BusRush:
            return exist({"tradeenvbusrushbackground", "KVRItem_BusObject"});
        case MapPlace::TalentShow:
            return exist({"tradeenvshowroomassets", "KVRItem_CharactersHost"});
        default:
            return true;
    }
}

bool FetchLand() {
    constexpr const char* Tag = "TradeLevelUpdate";
    if (!TellWhatIsMissing(Tag)) return false;
    FirebaseManager::CheckOnDemandBundles(GameDataManager::Instance->GetRequiredAssetsByBiom(), Tag);
    return true;
}

bool FetchPlaces(const std::string& tag) {
    if (!TellWhatIsMissing(tag)) return false;
    const auto& game = *GameDataManager::Instance;
    FirebaseManager::CheckOnDemandBundles(game.GetRequiredAssetsEndlessMode(), "EndlessModeAssets");
    FirebaseManager::CheckOnDemandBundles(game.GetRequiredAssetsTalentMode(), "TalentModeAssets");
    FirebaseManager::CheckOnDemandBundles(game.GetRequiredAssetsHike(), "HikeModeAssets");
    return true;
}

}  // namespace tundrel
