#pragma once

namespace engine {
class Rect;
}

namespace tundrel {

/// The content of a sheet reaches down to its edge where there is nothing to press.
void GiveFootTo(engine::Rect& content, bool on);

}  // namespace tundrel
