#pragma once

#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

/// The score of one side: its number, and a place for each guest that it has to win, filled from the inside. The one
/// that decides the day wears a star as soon as it is next.
class UI_SegmentedProgressBarBehavior : public engine::Component {
public:
    void initBar(int segments);
    void AddValue(int value);
    int Value() const { return m_value; }
    void ShowLead(int ahead);  ///< 1 leads, -1 is behind: the number of the leader is larger
    int Segments() const { return int(m_tongues.size()); }
    engine::Vec3 GetCurrentSegmentTransform() const;  ///< where the next point belongs

private:
    void Turn(std::size_t place);
    const std::string& Look(std::size_t place) const;

    int m_value = 0;
    float m_size = 1;                   // of a place: where there are many, they share the room
    float m_widest = 37, m_room = 300;  // of a place, and of all of them
    float m_way = 1;                    // from the clock: 1 to the right, -1 to the left
    float m_from = 274;                 // the middle of the first place, or of all of them
    bool m_isCentred = false;
    std::string m_open, m_won, m_last;
    engine::Ref<engine::Image> m_tongue;  // the hidden one that all are copies of
    engine::Ref<engine::Text> m_number;
    std::vector<engine::Ref<engine::Image>> m_tongues;

    BOOST_DESCRIBE_CLASS(UI_SegmentedProgressBarBehavior, (engine::Component), (), (),
                         (m_way, m_from, m_widest, m_room, m_isCentred, m_open, m_won, m_last, m_tongue, m_number))
};

}  // namespace tundrel
