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
    void Created() override;
    void Double();
    void CountTo(engine::Object& cell, int from, int to);

    struct Cell {
        engine::Ref<engine::Object> object;
        RewardLine line;
    };
    std::vector<Cell> m_cells;
    engine::Ref<engine::Object> m_item;  // the hidden one that all are copies of
    int m_most = 6;                      // have room; more stand there smaller
    float m_smaller = 0.85f;

    BOOST_DESCRIBE_CLASS(RewardRow, (engine::Component), (), (), (m_item, m_most, m_smaller))
};

}  // namespace tundrel
