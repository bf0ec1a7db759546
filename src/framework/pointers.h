#pragma once

#include <optional>
#include <vector>

#include "engine/ui/graphic.h"
#include "framework/cutout_hint_option.h"

/// What the overlay points with. All places are units of the sheet, from its lower left corner.
namespace tundrel {

/// An arrow that hops towards what it points at.
class HintArrowBehavior : public engine::Component {
public:
    /// Asked for in each frame: where its tip ends, and on which side of that it stands.
    void initHintArrow(engine::Vec2 target, float initScale, HintArrowDirection direction);

private:
    void Shown() override;
    double m_since = 0;
    BOOST_DESCRIBE_CLASS(HintArrowBehavior, (engine::Component), (), (), ())
};

/// The bow in which a hand carries somebody; behind it the way is sewn into the air. Before it may go a thread is wound
/// round the finger.
class MoveAlongBezierCurve : public engine::Graphic {
public:
    void SetCurve(engine::Vec2 from, engine::Vec2 to, float height);
    engine::Vec2 At(float share) const;
    void SetHeld(float share) { m_held = share; }  ///< so much of the thread is wound
    void SetDone(float share) { m_done = share; }  ///< so far the hand has come

    engine::Vec2 PreferredSize(float) const override { return engine::Vec2(0); }
    void Draw(engine::DrawList& list, const engine::Box& area, int order) override;

private:
    engine::Vec2 m_from{0}, m_middle{0}, m_to{0};
    float m_held = 1, m_done = 0;
    BOOST_DESCRIBE_CLASS(MoveAlongBezierCurve, (engine::Graphic), (), (), ())
};

namespace pointing {

/// What is lit, and what of it is to be tapped.
struct Light {
    engine::Box area, target;
    bool isRound = false;
};

struct Arrow {
    engine::Vec2 tip;
    HintArrowDirection side;
};
/// Beside the light, where there is room for it and no other light: on the wanted side if possible. Along a wide button
/// it steps aside from what is to be read there.
Arrow PlaceArrow(const Light& light, HintArrowDirection wanted, float scale, const std::vector<Light>& all,
                 engine::Vec2 sheet, const std::vector<engine::Box>& toRead = {});

struct Finger {
    engine::Vec2 tip;
    float turn;                 ///< degrees; at 0 the hand comes from below
    engine::Vec2 Back() const;  ///< the way from the tip to the wrist, 1 long
};
/// Touches the edge of what it taps, and comes from where there is room.
Finger PlaceFinger(const Light& light, engine::Vec2 sheet);

/// What lessons and hints point at now: tutorials/ui_tutorial.cpp.
bool PointsInto(const engine::Object& part);  ///< something in it is lit
bool IsNothingLit();                          ///< a talk may darken what lies behind it
/// All that stays lit while somebody talks, seen from the lower left corner; none if nothing does.
std::optional<engine::Box> LitInTalk();

}  // namespace pointing
}  // namespace tundrel
