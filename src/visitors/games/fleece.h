#pragma once

#include <memory>
#include <vector>

#include "engine/base/math.h"
#include "engine/render/render_texture.h"

namespace tundrel {

/// The wool of somebody as a picture: a comb mows ways through it. How far one is goes by the way that the comb made
/// over each part of the body, so fast fingers and slow phones get the same wool. A part that is bare is done, however
/// short the way was.
class Fleece {
public:
    /// A part of the body: its share of all the wool in percent, and how far one has to mow there.
    struct Part {
        engine::Box place;
        float PartPercentage = 0, TargetMovement = 1, CurrentMovement = 0;
    };
    Fleece(engine::Vec2 size, float brushSize, std::vector<Part> parts);

    /// The comb goes straight from there to here, seen from the picture's lower left corner. True where wool grew.
    bool Mow(engine::Vec2 from, engine::Vec2 to);
    void FallOff();          ///< all that is left
    float Progress() const;  ///< percent
    bool IsShorn(engine::Vec2 place) const;

    /// Green is shorn, red the edge of it.
    const std::shared_ptr<engine::MaskTexture>& Mask() const { return m_mask; }

private:
    static constexpr float Scale = 0.3f;  // pixels of the mask for one of the picture
    bool HasWool(engine::Vec2 place) const;
    bool IsBare(const Part& part) const;

    float m_brushSize;
    std::vector<Part> m_parts;
    std::shared_ptr<engine::MaskTexture> m_mask;
};

/// How much of the straight way lies inside the box.
float LengthInside(const engine::Box& box, engine::Vec2 from, engine::Vec2 to);

}  // namespace tundrel
