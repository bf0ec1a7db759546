#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/ids.h"
#include "engine/base/math.h"
#include "engine/base/shared.h"
#include "engine/scene/object.h"
#include "items/look.h"

namespace tundrel {

class Alpaca;
class Building;
class Character;
class Worker;

/// Brings the farm's characters there, shows them, and moves them by hand; there is none outside the farm.
class DynamicManager : public engine::Component {
public:
    static inline engine::Ref<DynamicManager> Instance;
    static inline LookStats DefaultLookstats;  // of wool that comes from no alpaca

    // Coming and going: characters/spawning.cpp
    /// Shown as soon as every room is. One who was there before is put to his place at once.
    void SpawnDynamic(const engine::Shared<Character>& character, bool wasCurrentSpawn,
                      std::optional<engine::Vec3> overrideSpawnPos = std::nullopt);
    void DestroyDynamicView(engine::Object& view);  ///< forgets it; it goes by the caller's hand
    void RemoveDynamic(UniqueId id);                ///< for good
    void RemoveAlpacaFromFarm(UniqueId id);         ///< for a hike
    void ResetAllDynamics();

    // Newcomers
    void SpawnRandomAlpacaInEntrance(uint level, Rarity rarity, InventoryOwner owner);
    engine::Shared<Alpaca> SpawnAlpacaInEntrance(uint level, Rarity rarity, const Customview& look,
                                                 InventoryOwner owner);
    void SpawnRandomWorkerInEntrance(uint level, InventoryOwner owner);
    void SpawnHeroAlpacaInEntrance();
    void SpawnRandomBabyAlpacaInStable();
    void SpawnPetInFarm(const std::string& petType);
    static std::string PickRandomNameForAlpaca();
    static std::string PickRandomNameForWorker(int gender);
    static std::string PickRandomNameForPet() { return PickRandomNameForAlpaca(); }

    // By hand: characters/dragging.cpp
    bool IsDragging() const { return DraggingMoveable != nullptr; }
    bool ClickOnDynamic();         ///< somebody took the tap
    void SelectDynamicForDrag();   ///< while a finger rests on the farm
    void EndPress(bool hasMoved);  ///< it has left without anybody
    void DragProxyForMovement(engine::Vec2 pointer);
    void MoveDynamic(const engine::Shared<Building>& newRoom, bool moveDraged);
    void StopDrag(std::optional<engine::Vec3> place = std::nullopt);  ///< he falls there, or back where he was
    engine::Shared<Character> DraggingMoveable;
    engine::Ref<engine::Object> SpawnedDragObject;
    engine::Vec3 DragOriginPos{0};

    // Rooms with a free place for him, the best ones first
    std::vector<engine::Shared<Building>> GetFreeSpacesForMoveable(const Character& character) const;
    std::vector<engine::Shared<Building>> GetPrioritySortedAlpacaBuilding(const Alpaca& alpaca) const;
    std::vector<engine::Shared<Building>> GetPrioritySortedWorkerBuilding(const Worker& worker) const;

    // The start of the farm: characters/start_up.cpp
    void ReadyWithLoading();      ///< once the rooms stand
    bool InitIsReady = false;     // all are shown
    bool StartUpManager = false;  // the farm has been made ready; another save begins anew
    bool AllMeshedArePlaced() const;
    bool IsFarmSeen() const { return !isInInit; }

    GridId EnterenceGrid{1};  // newcomers stand in this cell of it
    RoomId EntranceCell{0};

private:
    void Created() override;
    void Frame() override;
    void OnRemoveAlpaca(int id) { RemoveDynamic(UniqueId(uint(id))); }
    void ShowQueued();
    void PutInEntrance(Character& newcomer);
    void MakeRoomFor(const Character& newcomer);
    void Welcome(const engine::Shared<Character>& newcomer);
    void GiveFirstItems();
    void QueueInhabitants();
    void WatchStart();
    void TriggerAfterLoadingScreenComplete();  // flow/popups.cpp

    struct DelayedDynamicSpawn {
        engine::Shared<Character> dynamicObj;
        bool wasSpawned = false;
        std::optional<engine::Vec3> overrideSpawnPos;
    };
    std::vector<DelayedDynamicSpawn> delayedSpawned;
    std::shared_ptr<std::vector<engine::Ref<engine::Object>>> dynamicViews =
        std::make_shared<std::vector<engine::Ref<engine::Object>>>();
    std::vector<int> usedAlpacaColors, tutorialColors;
    bool isInInit = false;  // the player does not see the farm yet

    engine::Shared<Character> selectForDragMovable;  // under the finger
    float selectingTime = 0, dragTime = 0;

    BOOST_DESCRIBE_CLASS(DynamicManager, (engine::Component), (), (), ())
};

}  // namespace tundrel
