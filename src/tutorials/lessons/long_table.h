#pragma once

#include "engine/scene/routine.h"

/// The opening ends at a long table, on which evening falls.
namespace tundrel::long_table {

engine::Routine SitDown();  ///< one after the other, until Sam jumps up to speak
engine::Routine LookToTheGate();
engine::Routine SitOn();  ///< all are glad together, until the sun rises
void Clear();

}  // namespace tundrel::long_table
