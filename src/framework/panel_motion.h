#pragma once

#include <vector>

#include "engine/scene/tween.h"
#include "engine/ui/rect.h"

namespace tundrel {

class UIPanel;

/// Papers come in over the edge they hang on and go back over it, a card pops up and shrinks to nothing, a shade falls
/// and lifts. All of it follows from the parts of the kit's frames; no panel says anything.
namespace panel_motion {

constexpr double CoverSeconds = 0.3;  ///< until then what lies behind is seen

/// Buttons work from the first frame on, wherever they are by then.
std::vector<engine::Tween> Enter(UIPanel& panel);
/// For a panel that is hidden right after this call: only its picture leaves.
void Leave(const UIPanel& panel);
/// The same for another one that opens. Where neither lets the farm be seen, the picture stays until it is covered.
void MakeRoom(const UIPanel& panel, const UIPanel& next);
/// The same for what belongs to no frame, such as the farm's own ways: over the edge it is near, or like a card.
void LeaveAlone(const engine::Rect& part);
void ArriveAlone(engine::Rect& part);  ///< the way back
/// A paper that hangs on that edge, {0, 1} above, and is only pulled out for a moment.
void LeaveOver(const engine::Rect& part, engine::Vec2 edge);

}  // namespace panel_motion
}  // namespace tundrel
