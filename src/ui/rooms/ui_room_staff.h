#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

class BaseRoom;
class Character;

/// Somebody who works in a room and what he is good for there, or a place that is still free and says so.
class UI_RoomStaffButton : public engine::Component {
public:
    void ShowPerson(const engine::Shared<Character>& person, const std::string& icon, const std::string& worth);
    void ShowFree(const std::string& icon, const std::string& message);  ///< a tap tells who is wanted there

    void Press();

private:
    void ShowAsFree(bool isFree);
    engine::Shared<Character> m_person;
    std::string m_message;

    engine::Ref<engine::Text> m_name, m_worth;
    engine::Ref<engine::Image> m_skill, m_hint;
    engine::Ref<engine::RawImage> m_face;
    engine::Ref<engine::Object> m_portrait, m_place, m_paper, m_free;
    BOOST_DESCRIBE_CLASS(UI_RoomStaffButton, (engine::Component), (), (),
                         (m_name, m_worth, m_skill, m_hint, m_face, m_portrait, m_place, m_paper, m_free))
};

/// Everybody in a room and all rooms that work together with it: helpers first, then alpacas, then the free places.
class UI_RoomStaff : public engine::Component {
public:
    void Show(const BaseRoom& room);

private:
    void LateFrame() override;
    UI_RoomStaffButton& Button(std::size_t index);
    bool AreFew() const { return m_places <= 2; }  // they stand tall

    std::size_t m_places = 0;
    std::optional<float> m_width;  // of a place beside another
    engine::Ref<engine::Object> m_parent;
    engine::Ref<UI_RoomStaffButton> m_template, m_tall;
    std::vector<engine::Ref<UI_RoomStaffButton>> m_buttons, m_tallButtons;
    BOOST_DESCRIBE_CLASS(UI_RoomStaff, (engine::Component), (), (), (m_parent, m_template, m_tall))
};

}  // namespace tundrel
