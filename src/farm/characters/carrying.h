#pragma once

/// What is said to somebody who carries others about, or would like to.
namespace tundrel {

class BaseRoom;
class Character;

namespace carrying {

void TellWhyNot(const Character& character, const BaseRoom& room);  ///< he was dropped there and didn't fit in
void TellHow();  ///< a finger swept over somebody, or only rested on him; until the first one is carried
void Learned();

}  // namespace carrying
}  // namespace tundrel
