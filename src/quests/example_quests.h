#pragma once

namespace tundrel {

/// For examples of panels: the player is in the middle of the third chapter; one task waits to be collected.
void FillExampleQuests();

}  // namespace tundrel
