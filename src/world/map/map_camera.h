#pragma once

#include <boost/describe.hpp>

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "scenes/glide.h"

namespace engine {
class Camera;
}

namespace tundrel {

/// Looks straight at a flat map and is dragged along it with one finger, sideways only. It sits on the object of its
/// camera, which is active exactly while that map is shown: the world map, an area (OverWorldCamera), a hike. How much
/// is seen depends on the shape of the screen; the three sizes are half the height that it sees, in units.
class MapCamera : public engine::Component {
public:
    engine::Camera& Eye() const;
    /// The finger has gone further than a tap does: whoever answers taps leaves this one alone.
    bool IsPanning() const { return m_isPanning; }
    void SetRange(float least, float most) { m_minMaxCameraPosX = {least, most}; }
    void SetX(float x);
    void Include(float x, float reach);  ///< goes no further than it takes to see this place, and so much beside it

    static constexpr float Squarest = 1.3333334f, Middle = 1.8777777f, Widest = 2.3333333f;  // shapes of screens
    static float SizeFor(float aspect, float squarest, float middle, float widest);

protected:
    void Shown() override;
    void Frame() override;
    void FitToScreen();

    bool isPanAble = true;
    engine::Vec2 m_minMaxCameraPosX{0};

private:
    float HalfWidth() const;
    float Within(float x) const;
    engine::Vec2 m_edges{0};  // of the map; on every screen the camera reaches both, and no further
    engine::Vec3 UnderFinger() const;

    float SpriteBackgroundBounds_4_3 = 3.6f, SpriteBackgroundBounds_16_9 = 3.6f, SpriteBackgroundBoundsX_21_9 = 3.6f;
    engine::Vec3 cameraOriginPos{0};  // of the map, under the finger when it came
    engine::Vec2 originScreenPos{0};
    bool m_isPanning = false;
    Glide m_glide;

    BOOST_DESCRIBE_CLASS(MapCamera, (engine::Component), (), (isPanAble, m_minMaxCameraPosX),
                         (m_edges, SpriteBackgroundBounds_4_3, SpriteBackgroundBounds_16_9,
                          SpriteBackgroundBoundsX_21_9))
};

/// The camera of the area maps. Lands from the seventh on are several screens wide.
class OverWorldCamera : public MapCamera {
public:
    /// Called by OverWorldManager each time an area is shown: it opens with this market in the middle, and can be
    /// dragged from the middle of the first screen, 0, to that of the last.
    void SetBiomIdx(float market, float lastScreen);

    BOOST_DESCRIBE_CLASS(OverWorldCamera, (MapCamera), (), (), ())
};

}  // namespace tundrel
