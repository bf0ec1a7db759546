#pragma once

#include <string>

namespace tundrel {

/// A pet moves in: all panels close, and the farm shows who stands at the gate.
void WelcomeNewPet(const std::string& type);

/// The farm shows where the first one of them is; it says hello. Nothing happens without one.
void ShowPet(const std::string& type);

}  // namespace tundrel
