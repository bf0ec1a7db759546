#pragma once

#include <vector>

#include "engine/scene/object.h"
#include "engine/ui/rect.h"

namespace tundrel {

/// What hangs in the sky and what stands on the near bank leave over the nearest edge as soon as something lies over
/// the farm, and come back when it is free again. What a lesson points at stays, and so do all while a small paper
/// explains one of them. Those in the middle of the bank make room for what can be done with a room.
class FarmWays : public engine::Component {
public:
    /// Where this place of something on one of them will be when all are there: what flies home arrives with them.
    engine::Vec3 AtHome(const engine::Object& element, engine::Vec3 place) const;

private:
    struct Way {
        engine::Ref<engine::Rect> rect;
        engine::Vec2 home, outside;  // how far it goes
        bool makesRoom = false;      // for the bar of a chosen room
        float left = 0;              // 0: it is there, 1: it is gone
    };

    void Created() override;
    void Hidden() override;
    void LateFrame() override;

    std::vector<Way> m_all;
    float m_freeFor = 0, m_comesAfter = 0;  // seconds
    engine::Ref<engine::Rect> m_toLeft, m_toRight;
    std::vector<engine::Ref<engine::Rect>> m_up, m_down, m_forRoom;
    engine::Ref<engine::Object> m_roomActionBar;

    BOOST_DESCRIBE_CLASS(FarmWays, (engine::Component), (), (),
                         (m_toLeft, m_toRight, m_up, m_down, m_forRoom, m_roomActionBar))
};

}  // namespace tundrel
