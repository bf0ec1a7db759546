#pragma once

#include <vector>

#include "engine/scene/tween.h"
#include "engine/ui/graphic.h"

namespace tundrel {

/// A way of prints, one for each task of a chapter, winds down to what it is all for. That stands at its end, in the
/// lower right corner. What is still to be done is pale.
class WayToTheChest : public engine::Graphic {
public:
    void Show(int tasks, int done, bool stepByStep);
    engine::Object& Chest() const { return *m_chest; }

    engine::Vec2 PreferredSize(float) const override { return GetRect().Size(); }
    void Draw(engine::DrawList& list, const engine::Box& area, int order) override;

private:
    void Hidden() override;
    void LayOut(engine::Vec2 size);

    struct Step {
        engine::Vec2 at;
        float turn;  // radians
    };
    int m_tasks = 0;
    float m_seen = 0;                                 // so many prints have their colour
    engine::Vec2 m_size{0};                           // all below is laid out for this one
    std::vector<engine::Vec2> m_hem, m_way, m_bends;  // from the upper left corner, y goes down
    std::vector<Step> m_steps;
    float m_stepSize = 1;
    engine::Tween m_walk;
    engine::Ref<engine::Object> m_chest;

    BOOST_DESCRIBE_CLASS(WayToTheChest, (engine::Graphic), (), (), (m_chest))
};

}  // namespace tundrel
