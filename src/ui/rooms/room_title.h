#pragma once

#include <string>

#include "engine/ui/text.h"

namespace tundrel {

/// A room's name and the stars with its level stand together in the middle of the sheet's awning. A long name gets
/// smaller.
void ShowRoomTitle(engine::Text& title, const std::string& name, engine::Rect& stars);

}  // namespace tundrel
