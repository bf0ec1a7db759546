#pragma once

#include "engine/ui/rect.h"

namespace engine::ui {

/// A picture of the element as it looks now, in its place and over all else on its canvas, that no finger meets. So
/// what is hidden already can still be seen to leave; whoever takes it moves it, and destroys it in the end. None where
/// there is no screen, or nothing of the element on it.
Ref<Rect> TakeAfterimage(const Rect& element);

}  // namespace engine::ui
