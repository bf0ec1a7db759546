#pragma once

#include "engine/base/shared.h"

/// What is said to somebody who carries others about, or would like to.
namespace tundrel {

class BaseRoom;
class Character;

namespace carrying {

/// He was dropped there and didn't fit in.
void TellWhyNot(const engine::Shared<Character>& character, const BaseRoom& room);
/// A room that has a place for him; false when there is none.
bool TellWhereTo(const engine::Shared<Character>& character);
void TellHow();  ///< a finger swept over somebody, or only rested on him; until the first one is carried
void Learned();

}  // namespace carrying
}  // namespace tundrel
