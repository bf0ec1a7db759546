#pragma once

#include <string>

#include "data/enums.h"
#include "engine/base/shared.h"

namespace tundrel {

class Building;

/// For the examples of panels: the player's first room of that type; a new one is put up at once where there is
/// place, and the office grows as far as it needs.
engine::Shared<Building> ExampleRoom(const std::string& type, uint level);
/// The farm after some weeks: somebody at work in each room, others in the meadow, no two alike.
void ExampleFarm();

/// Whoever works there greets the player, and has nothing else on his mind.
void GreetFromRoom(const Building& room);
/// The house from near, right of papers that take so much of the screen; the view goes back with the panel.
void ShowHouseFromNear(float left = 0);

}  // namespace tundrel
