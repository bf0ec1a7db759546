#pragma once

#include <vector>

#include "engine/scene/object.h"
#include "trading/outcome/mission_reward.h"

namespace tundrel {

/// The things that a match brings, side by side. A tap tells more about one.
class RewardRow : public engine::Component {
public:
    void Show(const std::vector<RewardLine>& lines, bool popsUp);
    void CountExtras();  ///< adds what was found during the match

private:
    struct Cell {
        engine::Ref<engine::Object> object;
        RewardLine line;
    };
    std::vector<Cell> m_cells;
    engine::Ref<engine::Object> m_item;  // the hidden one that all are copies of

    BOOST_DESCRIBE_CLASS(RewardRow, (engine::Component), (), (), (m_item))
};

}  // namespace tundrel
