#pragma once

#include "engine/scene/component.h"

namespace engine {

/// Beside what takes clicks: one that comes right after another tap at the same place was meant for what was there
/// before, and does nothing. With `while` only as long as that is shown, such as a price. With `again` who has just
/// clicked it may do so again at once.
class Deliberate : public Component {
public:
    static bool IsAsked(const Object& clicked, bool isAgain);
    /// For so long after a tap at that time nobody has read what it says: longer when that tap has opened it.
    static double ReadingSeconds(const Object* clicked, double tapped);

    /// What there is to buy has changed by itself: for a second taps are meant for what was there before.
    static void Rest(const Object& place);
    static bool IsResting(const Object& clicked, double pressed);

private:
    void Shown() override;

    double m_shown = -1, m_changed = -1;
    Ref<Object> m_while;
    bool m_again = false;
    BOOST_DESCRIBE_CLASS(Deliberate, (Component), (), (), (m_while, m_again))
};

}  // namespace engine
