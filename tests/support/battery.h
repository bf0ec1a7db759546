#pragma once

#include <optional>

#include "core/file_based_prefs.h"
#include "engine/scene/world.h"

/// `s_emptyBattery.emplace();`: nothing reaches the disk any more until the game is started anew.
inline std::optional<tundrel::SavingPause> s_emptyBattery;
inline const engine::world::OnReset s_charge([] { s_emptyBattery.reset(); });
