#pragma once

#include <string>
#include <string_view>

namespace tundrel {

/// Every sound of the game. The catalogue, assets/sounds/catalogue.json, says how each of them sounds.
enum class SoundType : int {
#define SOUND(name, number) name = number,
#include "scenes/sounds.inc"
#undef SOUND
};

std::string NameOf(SoundType sound);
bool FromText(std::string_view text, SoundType& sound);  ///< its name or its number

/// A sound that lies in a bundle of its own.
struct AssetBundleRef {
    tundrel::SoundType SoundType{};
    std::string AssetBundle;
};

}  // namespace tundrel
