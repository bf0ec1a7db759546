#pragma once

#include <boost/describe.hpp>
#include <memory>
#include <string_view>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class RenderTexture;

/// Looks along the z axis of its object, x to the right and y up. Several draw at once, by their depth; hide the object
/// to switch it off.
class Camera : public Component {
public:
    Camera();
    ~Camera() override;

    bool Orthographic = false;
    float FieldOfView = 60;  ///< from top to bottom, in degrees
    float Size = 5;          ///< orthographic: half of the height it sees, in units
    float Near = 0.1f;
    float Far = 1000;
    unsigned Layers = ~0u;         ///< bit n: objects of layer n; 0 draws nothing
    int Depth = 0;                 ///< higher ones draw later, on top
    Color Background{0, 0, 0, 0};  ///< a clear one leaves what lower cameras drew
    /// None: the screen. A layout gives its size in pixels, "512,640"; each copy of the camera draws into one of its
    /// own.
    std::shared_ptr<RenderTexture> Target;

    Vec2 PixelSize() const;
    float Aspect() const;
    Vec3 Forward() const;

    /// Pixels from the bottom left; viewport points go from 0 to 1.
    Ray ScreenRay(Vec2 pixel) const;
    Ray ViewportRay(Vec2 point) const;
    Vec3 WorldToScreen(Vec3 world) const;  ///< z: distance along the view, below 0 behind the camera
    Vec3 ScreenToWorld(Vec2 pixel, float distance) const;
    Mat4 View() const;
    Mat4 Projection() const;

    /// Draws into its target at once, also while it is hidden or disabled.
    void RenderNow();

    /// The active one with the tag "MainCamera", else the first active one that draws to the screen.
    static Ref<Camera> Main();
    /// The one by which the player sees a point of this thing; the last to draw if there are several.
    static Ref<Camera> ThatShows(const Object& thing, Vec3 point);

private:
    BOOST_DESCRIBE_CLASS(Camera, (Component),
                         (Orthographic, FieldOfView, Size, Near, Far, Layers, Depth, Background, Target), (), ())
};

bool FromText(std::string_view text, std::shared_ptr<RenderTexture>& texture);

/// Where a ray meets the plane z = depth. A parallel ray gives its own origin, a plane behind it the point there;
/// both say so in `ahead`.
struct PlaneHit {
    Vec3 point{0};
    bool ahead = false;
};
PlaneHit OnPlane(const Ray& ray, float depth);

}  // namespace engine
