#pragma once

#include <functional>
#include <string>

/// Loads assets on demand: who looks for a picture, a figure, a sound or a font by its name can have it fetched from
/// the game's package.
namespace engine::supply {

enum class Kind { Sprite, Rig, Sound, Font, Animator };

/// True if something of that name is known now that was not before: look again.
bool Fetch(Kind kind, const std::string& name);
void SetSource(std::function<bool(Kind kind, const std::string& name)> source);

}  // namespace engine::supply
