#pragma once

#include <string>

#include "engine/scene/tween.h"
#include "engine/ui/graphic.h"

namespace tundrel {

/// A value as things side by side, as many as it would be after the next upgrade. Those that it would add lie on green
/// paper, and come one by one.
class GrowingRow : public engine::Graphic {
public:
    void Show(const std::string& thing, float now, float next);

    engine::Vec2 PreferredSize(float) const override { return GetRect().Size(); }
    void Draw(engine::DrawList& list, const engine::Box& area, int order) override;

private:
    void Shown() override;
    void Hidden() override;
    void Come();

    std::string m_thing;
    int m_now = 0;
    float m_added = 0;  // so many have come
    engine::Tween m_coming;

    BOOST_DESCRIBE_CLASS(GrowingRow, (engine::Graphic), (), (), ())
};

}  // namespace tundrel
