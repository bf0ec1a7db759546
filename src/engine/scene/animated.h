#pragma once

#include <vector>

#include "engine/base/name.h"

namespace engine {

/// An operation that a clip calls when it gets there.
struct ClipEvent {
    float time = 0;
    Name call;
};

/// What an animator moves: a figure that plays clips by name. Times are seconds and may lie beyond the length of a
/// looping clip.
class Animated {
public:
    virtual ~Animated() = default;
    virtual bool HasClip(Name clip) = 0;
    virtual float ClipLength(Name clip) = 0;  ///< 0 for an unknown one
    virtual bool ClipLoops(Name clip) = 0;
    virtual void ResetPose() = 0;
    /// Blends from the present pose towards the clip's.
    virtual void Apply(Name clip, float time, float weight = 1) = 0;
    virtual const std::vector<ClipEvent>& Events(Name clip) = 0;  ///< in order of time
};

}  // namespace engine
