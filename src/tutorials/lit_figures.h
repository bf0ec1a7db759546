#pragma once

#include <vector>

#include "engine/ui/graphic.h"

namespace tundrel {

/// Who is meant stands in a light of his own shape: cut out, and laid over the dark. So nobody beside him is lit by
/// half.
class LitFigures : public engine::Graphic {
public:
    std::vector<engine::Ref<engine::Object>> Who;

    static bool IsFigure(const engine::Object& thing);

    engine::Vec2 PreferredSize(float) const override { return engine::Vec2(0); }
    void Draw(engine::DrawList& list, const engine::Box& area, int order) override;

private:
    BOOST_DESCRIBE_CLASS(LitFigures, (engine::Graphic), (), (), ())
};

}  // namespace tundrel
