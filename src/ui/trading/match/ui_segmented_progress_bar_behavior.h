#pragma once

#include <string>
#include <vector>

#include "engine/ui/image.h"

namespace tundrel {

/// The score of one side: a tongue of the cloth for each guest that it has to win. They turn from the outer end on.
class UI_SegmentedProgressBarBehavior : public engine::Component {
public:
    void initBar(int segments);
    void AddValue(int value);
    int Value() const { return m_value; }
    int Segments() const { return int(m_tongues.size()); }
    engine::Vec3 GetCurrentSegmentTransform() const;  ///< where the next point belongs

private:
    void Turn(engine::Image& tongue);

    int m_value = 0;
    float m_way = 1;  // from the clock: 1 to the right, -1 to the left
    std::string m_open, m_won;
    engine::Ref<engine::Image> m_tongue;  // the hidden one that all are copies of
    engine::Ref<engine::Rect> m_medal;    // after the last one
    std::vector<engine::Ref<engine::Image>> m_tongues;

    BOOST_DESCRIBE_CLASS(UI_SegmentedProgressBarBehavior, (engine::Component), (), (),
                         (m_way, m_open, m_won, m_tongue, m_medal))
};

}  // namespace tundrel
