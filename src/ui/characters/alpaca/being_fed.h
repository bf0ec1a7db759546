#pragma once

#include <functional>
#include <string>

#include "engine/scene/routine.h"
#include "ui/characters/widgets/character_stage.h"

/// How an alpaca eats a berry on its sheet: three parts of one moment, the next berry may cut the last two short.
namespace tundrel::being_fed {

/// A berry flies from its price; she turns to it and opens her mouth. It ends with the bite.
engine::Routine TakeBerry(CharacterStage& stage, engine::Object& price, int streak);
/// From the bite on: crumbs and hearts, and once she has chewed she hops.
engine::Routine Enjoy(CharacterStage& stage);
/// Something flies from her to what it makes better.
void Give(CharacterStage& stage, const std::string& sprite, const engine::Color& color, const engine::Object& to,
          std::function<void()> arrives);

}  // namespace tundrel::being_fed
