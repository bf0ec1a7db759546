#pragma once

#include <string>

#include "engine/ui/image.h"

namespace tundrel {

/// How wide a type of room is drawn.
float RoomWidth(const std::string& type);

/// A look into a type of room on a card: wall and furniture, their middle on the middle of what is around them.
void ShowRoom(const std::string& type, float scale, engine::Image& room, engine::Image& things);

}  // namespace tundrel
