#pragma once

#include "engine/scene/object.h"
#include "engine/scene/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

class EventArgs;

/// The card of the room that was tapped: name, level, picture and a few words.
/// A tap on another room shows that one; a tap beside them closes it.
class RoomCard : public engine::Component {
public:
    void Open(const std::string& type, unsigned level);
    void Close();
    bool IsOpen() const { return m_isOpen; }

private:
    void Created() override;
    void OnSelect(const EventArgs& room);
    void ShowPicture(const std::string& type);

    engine::Ref<engine::Rect> m_paper, m_picture;
    engine::Ref<engine::Object> m_safe;
    engine::Ref<engine::Text> m_title, m_level, m_words;
    engine::Ref<engine::Image> m_room, m_things;
    engine::Tween m_motion;
    engine::Vec3 m_home{0};
    bool m_isOpen = false;

    BOOST_DESCRIBE_CLASS(RoomCard, (engine::Component), (), (),
                         (m_paper, m_picture, m_safe, m_title, m_level, m_words, m_room, m_things))
};

}  // namespace tundrel
