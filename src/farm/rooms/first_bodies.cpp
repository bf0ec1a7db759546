#include "economy/base_happiness_manager.h"
#include "economy/crafting_behavior.h"
#include "economy/process_manager.h"
#include "farm/characters/routines/room_routine.h"
#include "items/kinds/goods.h"

// What rooms ask of others until their own files say more; those win over these.
namespace tundrel {

[[gnu::weak]] engine::Ref<BaseHappinessManager> BaseHappinessManager::Instance;
[[gnu::weak]] float BaseHappinessManager::GetProductionImprovePercentage() const { return 0; }
[[gnu::weak]] void BaseHappinessManager::RemoveMoveable(const engine::Shared<Character>&) {}
[[gnu::weak]] void ProcessManager::FinishRoomEvent(const IDRef&, bool) {}
[[gnu::weak]] void RoomRoutine::StartRoomRoutine(bool) {}
[[gnu::weak]] std::vector<engine::Vec3> RoomRoutine::RunFreePoints() const { return {}; }
[[gnu::weak]] engine::Shared<RawMaterial> CraftingBehavior::SpawnRawmaterial(uint, const std::string& type, int count,
                                                                             const Customview& look) {
    RawMaterial::GiveToPlayer(type, count, look);
    return nullptr;
}

}  // namespace tundrel
