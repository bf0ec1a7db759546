#pragma once

#include <vector>

#include "engine/scene/tween.h"

namespace tundrel {

class UIPanel;

/// Papers come in over the edge they hang on, and a card pops up. What moves are the parts of the kit's frames:
/// Purse, Drawer, Low, Sheet and Card.
namespace panel_motion {

std::vector<engine::Tween> Enter(UIPanel& panel);

}  // namespace panel_motion
}  // namespace tundrel
