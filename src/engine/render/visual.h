#pragma once

#include "engine/scene/component.h"

namespace engine {

class DrawList;

/// A component that can be seen. Every camera that draws its object's layer asks it once a frame.
class Visual : public Component {
public:
    Visual();
    ~Visual() override;

    bool Visible = true;   ///< its own switch, apart from the object's
    int Order = 0;         ///< higher ones lie on top, however far away they are
    bool WasSeen() const;  ///< by any camera in the last frame, also where nothing is drawn

    virtual void Draw(DrawList& list) = 0;
    /// True for what lies flat on the screen, over all cameras: pixels from the bottom left.
    virtual bool IsOverlay() const { return false; }
    /// True for a canvas: things on it have the size of its elements, 100 units for one of the world.
    virtual bool IsSheet() const { return false; }

protected:
    void NoteSeen();  ///< whoever draws it in place of a camera has shown it

private:
    friend struct Painter;
    int m_seenIn = -2;

    BOOST_DESCRIBE_CLASS(Visual, (Component), (Visible, Order), (), ())
};

}  // namespace engine
