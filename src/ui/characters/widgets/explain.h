#pragma once

#include <string>

#include "engine/ui/rect.h"

namespace tundrel {

/// On which side of a thing its explanation stands.
enum class AnchorDirection : int { TopAnchored, BottomAnchored, LeftAnchored, RightAnchored };

/// Says in a small paper what a picture or a number means.
void Explain(engine::Rect& thing, const std::string& title, const std::string& words,
             AnchorDirection side = AnchorDirection::BottomAnchored);

}  // namespace tundrel
