#pragma once

#include <string>
#include <vector>

#include "engine/render/texture.h"

namespace engine {

/// The sprites of one drawing as they lie in a bundle.
struct Sheet {
    std::vector<Picture> pages;
    std::vector<SpriteInfo> sprites;

    std::string ToBytes() const;
    static Sheet FromBytes(std::string_view bytes);  ///< throws archive::Damaged
};

}  // namespace engine
