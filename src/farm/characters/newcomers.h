#pragma once

#include <string>

#include "engine/base/shared.h"
#include "engine/scene/object.h"

namespace tundrel {

class Alpaca;

/// The farm shows who has come, as soon as he stands there.
void WelcomeNewAlpaca(const engine::Shared<Alpaca>& alpaca);

/// The view goes to an alpaca's body, and it hops. The farther away, the more of the farm is seen.
void HopInView(engine::Object& body, float distance = 0);

/// A pet moves in: all panels close, and the farm shows who stands at the gate.
void WelcomeNewPet(const std::string& type);

/// The farm shows where the first one of them is; it says hello. Nothing happens without one.
void ShowPet(const std::string& type);

}  // namespace tundrel
