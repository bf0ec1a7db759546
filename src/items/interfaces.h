#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/shared.h"
#include "engine/scene/object.h"
#include "items/combat_stats.h"
#include "items/equipment.h"
#include "items/look.h"

/// What some kinds of items can do. Ask an item with dynamic_cast or Item::As.
namespace tundrel {

class Item;
class Building;

/// Has a body in the scene. Spawnable does what is the same for all of them.
struct ISpawnable {
    virtual ~ISpawnable() = default;
    virtual void SetSpawnedMesh(engine::Ref<engine::Object> mesh) = 0;
    virtual engine::Ref<engine::Object> GetSpawnedMesh() const = 0;
};

/// Walks about the farm.
struct IMoveable {
    virtual ~IMoveable() = default;
    virtual int GetPlacedGridID() const = 0;
    virtual engine::Shared<Building> GetPlacedBuilding() const = 0;
    virtual int GetPlacedGridCellID() const = 0;
    virtual void SetAnimationSpeed(float speed) = 0;
    virtual void SetDir(engine::Vec3 direction) = 0;
    virtual void SetRoomIndex(int cell) = 0;
    virtual void SetGridID(int grid) = 0;
    virtual bool IsDragable() const = 0;
    virtual void SetDrawOrder(int& counter) = 0;
    virtual void ResetAllAnimation() = 0;
    virtual float WalkSpeedMultiplier() const = 0;
    virtual float RunSpeedMultiplier() const = 0;
};

struct ICustomviewed {
    virtual ~ICustomviewed() = default;
    virtual int GetStatID() const = 0;  ///< 0 without a look
    virtual std::optional<Customview> GetCustomView() const = 0;
};

struct IRarity {
    virtual ~IRarity() = default;
    virtual Rarity ItemRarity() const = 0;
};

struct IEquippable {
    virtual ~IEquippable() = default;
    virtual EquippedItems& Equipment() = 0;
    virtual void EquipItem(const engine::Shared<Item>& item) = 0;
    virtual void UnequipItem(const engine::Shared<Item>& item) = 0;
};

struct IStatable {
    virtual ~IStatable() = default;
    virtual const std::vector<CombatStat>& CombatStats() const = 0;
    virtual bool CheckItemImprovementOnSlot(const EquippedItems& equipment, uint playerLevel,
                                            int ownerAttraction) const = 0;
};

/// Lies in the inventory and can be new there.
struct IStoreable {
    virtual ~IStoreable() = default;
    virtual bool GetNewState() const = 0;
    virtual void SetNewState(bool state, bool save) = 0;
    virtual int CompareTo(const Item* other) const = 0;  ///< -1 sorts before the other

protected:
    static int HighestFirst(int own, int other) { return own > other ? -1 : own < other ? 1 : 0; }
};

struct ISalvageable {
    virtual ~ISalvageable() = default;
    virtual bool CanSalvage() const = 0;
    virtual void SalvageObject() = 0;
    virtual std::vector<engine::Shared<Item>> GetSalvageResultItems() = 0;
};

struct IStackable {
    static constexpr int MaxStack = 999999;

    virtual ~IStackable() = default;
    virtual int GetMaxStackSize() const { return MaxStack; }
    virtual int GetStackSize() const = 0;
    virtual void ChangeStackSize(int delta) = 0;
    virtual void SetStackCopy(int amount) = 0;  ///< stores a further stack like this one
};

/// A line of what a box may hold.
struct LootboxElement {
    std::string Type;
    tundrel::Rarity Rarity{};

    bool operator==(const LootboxElement&) const = default;
};

struct ILootboxable {
    using Result = std::vector<std::pair<LootboxElement, std::pair<int, int>>>;  // each with its least and most

    virtual ~ILootboxable() = default;
    virtual bool CanOpen() const = 0;
    virtual Result GetLootboxResult() const = 0;
    virtual std::vector<engine::Shared<Item>> OpenObject(bool selfManaged) = 0;
};

}  // namespace tundrel
