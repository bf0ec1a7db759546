#include "core/calls.h"
#include "core/loca_helper.h"
#include "economy/gamedata_handler.h"
#include "farm/jobs/process_manager.h"
#include "framework/ask_to_proceed.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "world/hikes/hike_map_behavior.h"
#include "world/map/entry_checks.h"
#include "world/map/over_world_manager.h"

// Hikes were once jobs of the farm's clock. Who is still away on one comes home with what it has found.
namespace tundrel {

using engine::Shared;

namespace {

auto Hikers() { return Inventory::Instance().GetAlpacas(false, InventoryOwner::Hikeing); }

void SendHome(int order, const Shared<Alpaca>& alpaca) {
    auto& jobs = *ProcessManager::Instance;
    jobs.Start(jobs.delayedSpawn(order, alpaca));
}

bool IsOnOldHike(const Alpaca& alpaca) {
    return ProcessManager::Instance->DynamicHasExternalEvent(ExternalProcess::HikingEvent, alpaca.UniqueID);
}

void EndOldHikes() {
    auto& jobs = *ProcessManager::Instance;
    std::vector<Shared<Item>> found;
    int order = 0;
    for (const auto& alpaca : Hikers()) {
        if (!IsOnOldHike(*alpaca)) continue;
        SendHome(order++, alpaca);
        const uint mission = jobs.DynamicIndexExternalEvent(ExternalProcess::HikingEvent, alpaca->UniqueID);
        const auto rewards = GamedataHandler::GetRolledHikingRewards(
            GamedataHandler::GetHikingInformationData(int(mission)), alpaca->SkillLevel().Average());
        found.insert(found.end(), rewards.begin(), rewards.end());
        jobs.RemoveExternalEvent(ExternalProcess::HikingEvent, mission);
    }
    ShowReward(found);
}

}  // namespace

bool OverWorldManager::ValidateOldHike(int place) {
    if (MapPlace(place) != MapPlace::Hikes) return false;
    int order = 0;
    for (const auto& alpaca : Hikers()) {
        if (IsOnOldHike(*alpaca)) {
            AskPlayer(LocaHelper::GetFeedbackMessageText("NewHikeIsAvailable"), EndOldHikes);
            return true;
        }
        if (!HikeMapBehavior::IsOnHike(alpaca->UniqueID)) SendHome(order++, alpaca);
    }
    return false;
}

}  // namespace tundrel
