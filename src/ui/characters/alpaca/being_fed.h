#pragma once

#include "engine/scene/routine.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

/// A berry flies from a button into her mouth; she chews, hops, and hearts rise beside her. The first one of a row is
/// enjoyed the longest.
engine::Routine BeFed(CharacterStage& stage, engine::Object& button, int streak);

}  // namespace tundrel
