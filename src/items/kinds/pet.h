#pragma once

#include <string>
#include <string_view>

#include "engine/base/shared.h"
#include "items/kinds/character.h"

namespace tundrel {

/// A cat or dog. It goes where it likes.
class Pet : public Character {
public:
    static constexpr std::string_view Pet_Cat = "Cat", Pet_Dog = "Dog", Pet_OrangeCat = "OrangeCat";

    Pet(uint level, const std::string& typeName, InventoryOwner owner);
    static engine::Shared<Pet> Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                      InventoryOwner owner);

    bool IsDragable() const override { return false; }
    void ResetAllAnimation() override {}
    float WalkSpeedMultiplier() const override;
    float RunSpeedMultiplier() const override;

    static const SavedKind Saved;
};

}  // namespace tundrel
