#pragma once

#include "engine/scene/component.h"
#include "engine/ui/rect.h"

namespace engine {

class Camera;

/// The sheet that elements lie on. Panels are drawn for 1280 x 720 and keep that room on every screen:
/// a wider one gives more width, a squarer one more height.
class Canvas : public Component {
public:
    enum class Kind {
        Overlay,   ///< over everything, in units of the reference size
        Camera,    ///< the same, but drawn by a camera among its other things
        World      ///< a thing in the world, such as a sign over a room
    };

    Kind GetKind() const { return m_kind; }
    void SetKind(Kind kind);
    int Order() const { return m_order; }
    void SetOrder(int order);                    ///< higher ones are drawn later and pressed first
    void SetCamera(Ref<Camera> camera);
    Ref<Camera> GetCamera() const { return m_camera; }

    /// Pixels of the screen in one unit of this canvas.
    float Scale() const;
    /// Off: its elements are seen, but no pointer meets them.
    bool TakesPointer() const { return m_takesPointer; }
    void SetTakesPointer(bool on) { m_takesPointer = on; }

private:
    void Shown() override;
    void Hidden() override;

    Kind m_kind = Kind::Overlay;
    int m_order = 0;
    Vec2 m_reference{1280, 720};
    Ref<Camera> m_camera;
    bool m_takesPointer = true;
};

/// Keeps its rectangle inside the part of the screen that no notch or rounded corner covers.
class SafeArea : public Component {
private:
    void Shown() override;
    void Frame() override;
};

namespace ui {

Vec2 ScreenSize();                               ///< in pixels
Box SafeAreaPixels();
void SetScreen(Vec2 pixels, Box safeArea);
inline void SetScreen(Vec2 pixels) { SetScreen(pixels, {{0, 0}, pixels}); }

}  // namespace ui
}  // namespace engine
