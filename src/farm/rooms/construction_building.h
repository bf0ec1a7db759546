#pragma once

#include <vector>

#include "engine/scene/object.h"

namespace tundrel {

class BaseRoom;
class Building;

/// The scaffold in front of rooms that are built or upgraded. One that is ready stays until the player looks there.
/// Then it falls, and the feast begins.
class ConstructionBuilding : public engine::Component {
public:
    static ConstructionBuilding& Of(BaseRoom& room);  ///< made when it is first needed
    void InitConstruction(int cells);
    void CompleteSequence() { m_isReady = true; }
    void Celebrate(const Building& room);  ///< besides, there is a feast

private:
    void Frame() override;
    bool IsInSight() const;
    void FoldAway();
    void TouchGround(int cells);
    BaseRoom& Room() const;

    engine::Ref<engine::Object> m_piece;  // as wide as two cells
    std::vector<engine::Ref<engine::Object>> m_scaffold;
    bool m_isReady = false;
    int m_feast = 0;  // so many cells wide; 0: none

    BOOST_DESCRIBE_CLASS(ConstructionBuilding, (engine::Component), (), (), (m_piece))
};

}  // namespace tundrel
