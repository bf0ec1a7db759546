#pragma once

#include "engine/scene/component.h"

namespace engine {

/// Beside what takes clicks: one that comes within 0.4 s of another tap at the same place was meant for what was there
/// before, and does nothing. With `while` only as long as that is shown, such as a price. With `again` who has just
/// clicked it may do so again at once.
class Deliberate : public Component {
public:
    static bool IsAsked(const Object& clicked, bool isAgain);

private:
    Ref<Object> m_while;
    bool m_again = false;
    BOOST_DESCRIBE_CLASS(Deliberate, (Component), (), (), (m_while, m_again))
};

}  // namespace engine
