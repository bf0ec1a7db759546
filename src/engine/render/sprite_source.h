#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/render/texture.h"

namespace engine {

namespace sprites {

/// A sprite with a picture of its own.
struct Packed {
    SpriteInfo info;
    PixelSource read;
};
void Add(const std::string& owner, const std::vector<Packed>& list);

/// What is left of the paper round a figure's part when it is cut out generously; `line` is its silhouette. None when
/// its bundle has gone.
SpriteRef Rim(const Sprite& line);

/// For others than the screen. None when there is no such picture, or it can't be read.
std::optional<Picture> Pixels(const std::string& name);

}  // namespace sprites
}  // namespace engine
