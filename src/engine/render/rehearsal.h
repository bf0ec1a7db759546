#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/render/pixel_buffer.h"

namespace engine {

class DrawList;
class RenderTexture;

/// The graphics side learns an effect, and each kind of picture that goes with it, when it first draws them. Where the
/// game has never run before, that takes up to five frames. So all are drawn ahead where nobody sees it: what takes
/// long while the first picture stands still, the rest by and by.
class Rehearsal {
public:
    Rehearsal();
    bool GoOn();  ///< after each picture. True: call again, that one still stands

private:
    using Draw = std::function<void(DrawList&)>;
    void OnScreen(const Draw& draw);

    std::vector<std::function<void()>> m_steps;
    std::size_t m_longOnes, m_next = 0;
    PixelBuffer m_screen, m_copy;
    std::shared_ptr<RenderTexture> m_texture;
};

}  // namespace engine
