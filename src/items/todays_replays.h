#pragma once

#include "items/mission_replay.h"

namespace tundrel {

/// The missions that can be played again today: the one record that map, results, quests and hints share. Whoever
/// changes it takes a copy by Inventory::LoadReplay and hands it to Inventory::SaveReplay in the same step; that also
/// writes the file.
const MissionReplaySave& TodaysReplays();

}  // namespace tundrel
