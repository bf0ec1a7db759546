#pragma once

#include <array>

namespace tundrel {

/// A whole dress for the farm: four looks that go together.
struct FarmLookPack {
    const char* name;     ///< as saves know it
    const char* product;  ///< at the store
    std::array<const char*, 4> skins;

    static const std::array<FarmLookPack, 3>& All();
    static bool IsAnyAllowed();

    /// It can be shown, and there is something in it that the player doesn't have.
    bool IsAllowed() const;
    void Unlock() const;  ///< the farm wears it, and the player keeps it
};

}  // namespace tundrel
