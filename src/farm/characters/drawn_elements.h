#pragma once

#include <vector>

#include "engine/render/visual.h"
#include "engine/scene/object.h"

namespace tundrel {

/// A correction of one sprite of a character, added whenever its order is worked out.
class SpriteOrderOffset : public engine::Component {
public:
    int Offset = 0;
    BOOST_DESCRIBE_CLASS(SpriteOrderOffset, (engine::Component), (Offset), (), ())
};

/// All that is drawn of a character, back to front as authored. A cut-out figure counts as one.
class DrawnElements {
public:
    static constexpr int Behind = -200;  // characters lie behind what has no order of its own

    bool IsEmpty() const { return m_elements.empty(); }
    /// Once: everything below the root, hidden or not, but for shadows on the ground.
    void Collect(const engine::Object& root, const std::vector<engine::Ref<engine::Visual>>& shadows, int offset = 0);

    /// Its place among the characters that somebody orders; each element takes one step of the counter.
    void SetOrder(int& counter);
    /// Its place where nobody orders characters: the nearer, the higher.
    void SetOrderByDepth(float z, float stepsPerUnit);

    struct Element {
        engine::Ref<engine::Visual> visual;
        int authored = 0;
        int offset = 0;
    };
    const std::vector<Element>& All() const { return m_elements; }

private:
    std::vector<Element> m_elements;
};

}  // namespace tundrel
