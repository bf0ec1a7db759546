#pragma once

#include <string>
#include <vector>

#include "engine/scene/object.h"

namespace tundrel {

class BaseRoom;
class Building;

/// The scaffold in front of rooms that are built or upgraded. One that is ready stays until the player looks there.
/// Then it falls, the lights go on, and all around are glad.
class ConstructionBuilding : public engine::Component {
public:
    static ConstructionBuilding& Of(BaseRoom& room);  ///< made when it is first needed
    void InitConstruction(int cells);
    void CompleteSequence() { m_isReady = true; }
    void Celebrate(const Building& room);  ///< besides, there is a feast

private:
    struct Feast {
        int cells = 0;
        std::string roomType;
    };
    void Frame() override;
    bool IsInSight() const;
    void FoldAway();
    void SwitchLightOn(float width);
    void Begin(const Feast& feast);

    engine::Ref<engine::Object> m_piece;    // as wide as two cells
    engine::Ref<engine::Object> m_light;    // fills the room
    engine::Ref<engine::Object> m_garland;  // as wide as a cell
    std::vector<engine::Ref<engine::Object>> m_scaffold;
    bool m_isReady = false;
    Feast m_feast;

    BOOST_DESCRIBE_CLASS(ConstructionBuilding, (engine::Component), (), (), (m_piece, m_light, m_garland))
};

}  // namespace tundrel
