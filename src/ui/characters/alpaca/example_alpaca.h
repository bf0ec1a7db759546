#pragma once

#include "engine/base/shared.h"

namespace tundrel {

class Alpaca;
class Worker;

/// For the examples of panels: an adult of the player's herd that has learnt a lot, with things to put on and all
/// lessons behind it.
engine::Shared<Alpaca> ExampleAlpaca();
/// A worker of the player's who wears something and could wear more.
engine::Shared<Worker> ExampleWorker();
/// Things of all kinds in the bag.
void FillExampleBag();

}  // namespace tundrel
