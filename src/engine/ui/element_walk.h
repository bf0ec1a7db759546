#pragma once

#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace engine {

class ParticleSystem;

/// All that one canvas shows, in the order in which it is drawn, with the masks that cut it. Reads the whole tree once;
/// keeps its memory from frame to frame.
struct ElementWalk {
    struct Clip {
        const Rect* rect;
        Box area;
        int outer;  // the clip around this one, or -1
    };
    struct Item {
        Graphic* graphic;
        Box area;
        int clip;
    };
    struct Shower {
        ParticleSystem* particles;
        int clip;
        std::size_t after;  // so many items
    };
    std::vector<Clip> clips;
    std::vector<Item> items;
    std::vector<Shower> showers;

    void Read(const Canvas& canvas);
    void Read(const Rect& part);  ///< only this one and what lies on it, as if no mask were around
    void Draw(DrawList& list, int order = 0) const;
    /// Is the item under the point, and no mask around it hides that place?
    bool IsAt(const Item& item, Vec2 screenPoint) const;

private:
    /// Leaves the clips around the last item and enters those around the next.
    void ChangeClip(DrawList& list, int from, int to) const;
    int EnterMasks(const Object* around);
    void Visit(const Rect& rect, const Box& area, int clip);
    void VisitLoose(const Object& object, int clip);
    void NoteShowers(const Object& object, int clip);
};

/// Shown canvases, the topmost first.
const std::vector<Canvas*>& CanvasesFromTop();

}  // namespace engine
