#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

struct RoomValue;

/// What the next level of a room adds, large: in a home the places beside those who live there, else the number.
class UI_RoomPlaces : public engine::Component {
public:
    /// Hidden when nothing grows, or so much that the bars tell it all. True if no bar is needed beside it.
    bool Show(const std::vector<RoomValue>& values);
    /// Who lives there now, or the number as it is. Hidden without a single one.
    bool ShowNow(std::vector<RoomValue> values);

private:
    void Fill(const RoomValue& value);
    void ShowHome(const RoomValue& places);

    std::vector<engine::Ref<engine::Object>> m_places;
    engine::Ref<engine::Object> m_home, m_place, m_number, m_arrow;
    engine::Ref<engine::Image> m_icon;
    engine::Ref<engine::Text> m_title, m_size, m_more, m_now, m_next;
    BOOST_DESCRIBE_CLASS(UI_RoomPlaces, (engine::Component), (), (),
                         (m_home, m_place, m_number, m_arrow, m_icon, m_title, m_size, m_more, m_now, m_next))
};

}  // namespace tundrel
