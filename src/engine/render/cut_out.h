#pragma once

#include "engine/base/math.h"

namespace engine {

class DrawList;
class Rig;

/// A figure once more elsewhere, such as over a canvas: cut out of its page, with a rim of paper round it, which
/// can fade in.
void DrawCutOut(Rig& figure, DrawList& list, const Mat4& place, int order, float rim = 1);

}  // namespace engine
