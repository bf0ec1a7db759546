#pragma once

#include "engine/scene/component.h"

namespace tundrel {

/// The farm's bubbles, clocks and golden frames wait until this is gone: they would cover whom it shows, or look out
/// beside a paper.
class SignsAway : public engine::Component {
public:
    static void Hide(bool on, bool clocksToo = true);

private:
    void Shown() override { Hide(true, !m_clocksStay); }
    void Hidden() override { Hide(false); }

    bool m_clocksStay = false;

    BOOST_DESCRIBE_CLASS(SignsAway, (engine::Component), (), (), (m_clocksStay))
};

}  // namespace tundrel
