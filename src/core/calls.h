#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/shared.h"

namespace tundrel {

class Building;
class Item;
enum class BaseState : int;

// What is asked for most often (flow/calls.cpp). core/events.inc says what comes with all other events.

/// The view of the farm goes there: so near, if z says so.
void LookAt(engine::Vec3 place, std::function<void()> arrived);
void LookAt(engine::Vec3 place, float seconds = 0);  ///< 0: as long as it usually takes
/// Between the maps and the farm, through the clouds.
void GoToFarm();
void GoToWorldMap();
/// To the match or show that has been set up, to a neighbour's farm, or home.
enum class Journey { ToMatch = -1, ToNeighbour = -2, Home = -3 };
void Travel(Journey to);
/// The farm's own buttons slide in, or out of the way of a panel.
void ShowHud(bool on);
/// Is the farm lived on, built on or rearranged?
void SetFarmState(BaseState state);
void SelectRoom(const Building& room);
void SelectNoRoom();
/// They are the player's already; now he sees them leap out of their box, if they came in one.
void ShowReward(std::vector<engine::Shared<Item>> things, const std::string& box = {});

}  // namespace tundrel
