#pragma once

#include <string>
#include <utility>

#include "engine/base/shared.h"
#include "items/item.h"
#include "items/spawnable.h"

namespace tundrel {

/// Who walks about the farm: alpacas, workers and pets.
class Character : public Item, public Spawnable, public IMoveable {
public:
    using Item::Item;

    int GridID = 0;
    int GridCellIndex = 0;  // a cell of the room it is in; -1 stands for no room
    std::string Name;

    const std::string& GetName() const { return Name; }
    void SetName(std::string name) { Name = std::move(name); }

    void Delete() override;  ///< its body goes too

    int GetPlacedGridID() const override { return GridID; }
    engine::Shared<Building> GetPlacedBuilding() const override;
    int GetPlacedGridCellID() const override { return GridCellIndex; }
    void SetRoomIndex(int cell) override { GridCellIndex = cell; }
    void SetGridID(int grid) override { GridID = grid; }
    bool IsDragable() const override { return true; }

    // Passed on to the model while there is one
    void SetAnimationSpeed(float speed) override;
    void SetDir(engine::Vec3 direction) override;
    void SetDrawOrder(int& counter) override;
    void ResetAllAnimation() override;
    float WalkSpeedMultiplier() const override { return 1; }
    float RunSpeedMultiplier() const override { return 1; }

protected:
    engine::Ref<class CharacterModel> Model() const;  ///< none while it isn't shown

    /// A level is split into two skills that add up to level + 1, each at least 1: produce, combat.
    static std::pair<int, int> RollSkillLevels(uint level);
};

}  // namespace tundrel
