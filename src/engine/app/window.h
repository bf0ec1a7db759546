#pragma once

#include <functional>
#include <string>

namespace engine::app {

/// Opens the game's window and runs the game in it until the player ends it or Quit is called. `begin` lays out the
/// first scene, `icon` is the name of a sprite. Throws std::runtime_error when there is no window or nothing that can
/// draw in it.
void RunInWindow(const std::string& title, const std::string& icon, int width, int height,
                 const std::function<void()>& begin);

}  // namespace engine::app
