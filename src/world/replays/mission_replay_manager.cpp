#include "world/replays/mission_replay_manager.h"

#include <algorithm>

#include "economy/progress_manager.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"

namespace tundrel {

static const engine::KnownType<MissionReplayManager> known("MissionReplayManager");
engine::Ref<MissionReplayManager> MissionReplayManager::Instance;

bool MissionReplayManager::CheckCondition() { return ProgressManager::Instance->AllreadyCompleted(1, 1); }

void MissionReplayManager::InitReplay() {}
bool MissionReplayManager::IsReplay(int, int) const { return false; }
int MissionReplayManager::BiomCount(int) const { return 0; }
bool MissionReplayManager::TouchOnReplay(int, int) { return false; }

bool MissionReplayManager::HasAvailableHeroAlpaca() {
    return std::ranges::any_of(Inventory::Instance().GetAlpacas(false, InventoryOwner::AuctionHouse),
                               [](const auto& alpaca) { return alpaca->IsHeroAlpaca(); });
}
bool MissionReplayManager::HasNewAuctionHouseOffer() { return false; }

}  // namespace tundrel
