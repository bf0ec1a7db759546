#pragma once

#include "engine/render/sprite_renderer.h"
#include "engine/scene/object.h"

namespace tundrel {

class BaseRoom;

/// A room is ready, or has a new level: paper flies, those nearest run over, and all are glad. Then its level is shown
/// large, and what it has brought. Nothing of it takes a tap.
class RoomFeast : public engine::Component {
public:
    // In seconds. It begins when the last of the scaffold touches the ground
    static constexpr float ScaffoldFalls = 0.4f, LevelAfter = 1.2f, LevelIsLarge = 0.85f, LevelStays = 2,
                           LevelFlies = 0.45f;
    static constexpr float All = ScaffoldFalls + LevelAfter + LevelStays + LevelFlies;

    static void Begin(BaseRoom& room, int cells);

private:
    void HangUpFlags(int cells);
    void ShowLevel(const BaseRoom& room, float width);
    void HangUpLevel();        ///< small, on the ceiling: now one sees the room behind it
    void FlyToPlayersLevel();  ///< to which it adds

    engine::Ref<engine::Object> m_garland;  // as wide as a cell
    engine::Ref<engine::Object> m_badge;
    engine::Ref<engine::WorldText> m_number, m_title;
    engine::Ref<engine::SpriteRenderer> m_ribbon;

    BOOST_DESCRIBE_CLASS(RoomFeast, (engine::Component), (), (), (m_garland, m_badge, m_number, m_title, m_ribbon))
};

}  // namespace tundrel
