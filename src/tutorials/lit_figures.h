#pragma once

#include <vector>

#include "engine/ui/graphic.h"

namespace tundrel {

/// Who is meant stands in a light of his own shape: cut out, and laid over the dark, on a sun of paper. So nobody
/// beside him is lit by half.
class LitFigures : public engine::Graphic {
public:
    std::vector<engine::Ref<engine::Object>> Who, Company;  ///< who stands beside them has no sun of his own
    float Sun = 1;                                          ///< size of each
    /// One of them once more, where a hand shows the way that he is to go.
    struct Shown {
        engine::Ref<engine::Object> whom;
        engine::Vec2 away{0};  ///< from where he stands, in pixels
        float size = 0;
    } Mimed;

    static bool IsFigure(const engine::Object& thing);

    engine::Vec2 PreferredSize(float) const override { return engine::Vec2(0); }
    void Draw(engine::DrawList& list, const engine::Box& area, int order) override;

private:
    void PutSun(engine::DrawList& list, const engine::Object& somebody, int order) const;
    void CutOut(engine::DrawList& list, const engine::Object& somebody, engine::Vec2 away, float size, int order);

    BOOST_DESCRIBE_CLASS(LitFigures, (engine::Graphic), (), (), ())
};

}  // namespace tundrel
