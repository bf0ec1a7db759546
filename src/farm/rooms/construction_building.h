#pragma once

#include <vector>

#include "engine/scene/object.h"

namespace tundrel {

/// The scaffold in front of rooms that are built or upgraded. It folds away when they are ready.
class ConstructionBuilding : public engine::Component {
public:
    void InitConstruction(int cells);
    void CompleteSequence();
    static constexpr float Falls = 0.25f;  ///< seconds until the scaffold touches the ground

private:
    engine::Ref<engine::Object> m_piece;  // as wide as two cells
    std::vector<engine::Ref<engine::Object>> m_scaffold;

    BOOST_DESCRIBE_CLASS(ConstructionBuilding, (engine::Component), (), (), (m_piece))
};

}  // namespace tundrel
