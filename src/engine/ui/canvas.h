#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include "engine/render/camera.h"
#include "engine/render/visual.h"
#include "engine/ui/rect.h"

namespace engine {

/// The sheet that elements lie on. Panels are drawn for 1280 x 720 and keep that room on every screen:
/// a wider one gives more width, a squarer one more height. One canvas below another has an order of its own.
class Canvas final : public Visual {
public:
    enum class Kind {
        Overlay,  ///< over everything that cameras draw
        Camera,   ///< fills the view of one camera, among its other things
        World     ///< a thing in the world, such as a sign over a room
    };

    Kind GetKind() const;  ///< of the outermost canvas
    void SetKind(Kind kind);
    int Order() const { return Visual::Order; }
    void SetOrder(int order) { Visual::Order = order; }  ///< higher ones are drawn later and pressed first
    /// Who sees it, for pointers and for Kind::Camera. None is the main camera.
    void SetCamera(Ref<Camera> camera) { m_camera = camera; }
    Ref<Camera> GetCamera() const;
    /// An overlay always is, all else only while its camera draws it there.
    bool IsOnScreen() const;

    /// Off: its elements are seen, but no pointer meets them.
    bool TakesPointer() const { return m_takesPointer; }
    void SetTakesPointer(bool on) { m_takesPointer = on; }

    /// World units (on an overlay pixels) in one unit of this canvas.
    float Scale() const;

    void Draw(DrawList& list) override;
    bool IsOverlay() const override { return GetKind() == Kind::Overlay; }
    bool IsSheet() const override { return true; }

private:
    friend class Rect;
    void Shown() override;
    void Hidden() override;
    void LateFrame() override { FitScreen(); }
    bool IsOutermost() const;
    std::optional<Vec2> ScreenUnits() const;  ///< the size that the screen gives it; none for a world canvas
    void FitScreen();

    Kind m_kind = Kind::Overlay;
    Vec2 m_reference{1280, 720};
    float m_distance = 10;  // from the camera
    Ref<Camera> m_camera;
    bool m_takesPointer = true;

    BOOST_DESCRIBE_NESTED_ENUM(Kind, Overlay, Camera, World)
    BOOST_DESCRIBE_CLASS(Canvas, (Visual), (), (), (m_kind, m_reference, m_distance, m_camera, m_takesPointer))
};

/// Keeps its rectangle inside the part of the screen that no notch or rounded corner covers.
class SafeArea : public Component {
private:
    void Shown() override { Fit(); }
    void LateFrame() override { Fit(); }
    void Fit();

    BOOST_DESCRIBE_CLASS(SafeArea, (Component), (), (), ())
};

/// Makes the camera beside it that of the interface: its world are the pixels of the screen, which is where elements of
/// overlays have their places. For ways from the world to the interface and back; it draws nothing.
class ScreenCamera : public Component {
private:
    void Created() override { Fit(); }
    void Frame() override { Fit(); }
    void Fit();

    BOOST_DESCRIBE_CLASS(ScreenCamera, (Component), (), (), ())
};

namespace ui {

Vec2 ScreenSize();  ///< in pixels
Box SafeAreaPixels();
/// The part of the screen that no notch and no rounded corner covers.
void SetScreen(Vec2 pixels, const Box& safeArea);

}  // namespace ui
}  // namespace engine
