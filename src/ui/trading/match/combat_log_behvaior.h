#pragma once

#include <vector>

#include "core/event_bus.h"
#include "engine/ui/image.h"

namespace tundrel {

struct CombatLogEventData;

/// Charm that pops up over whoever has it: a heart, leaf, star or crown, with its number if the player wants to see it.
class CombatLogBehvaior : public engine::Component {
public:
    static constexpr float COMBAT_TEXT_LIFESPAN = 1.5f;

private:
    void Created() override;
    void displayCombatLog(const EventArgs& args);
    void toggleCombatLog() { m_isCombatLogEnabled = !m_isCombatLogEnabled; }
    void Pop(engine::Object& sign, const CombatLogEventData& hit, engine::Vec3 at);

    void TakeBack(engine::Vec3 from);
    engine::Vec3 FreePlace(const engine::Object& sign, engine::Vec3 wanted) const;
    engine::Vec2 RoomOf(const engine::Object& sign) const;

    std::vector<std::pair<engine::Ref<engine::Object>, engine::Vec3>> m_said;  // numbers, and from whom
    int m_turn = 0;
    bool m_isCombatLogEnabled = false;
    std::vector<engine::Ref<engine::Object>> m_stdTextPool, m_critTextPool;  // as many as are seen at once

    BOOST_DESCRIBE_CLASS(CombatLogBehvaior, (engine::Component), (), (), (m_stdTextPool, m_critTextPool))
};

}  // namespace tundrel
