#pragma once

#include <optional>
#include <string>

#include "core/file_based_prefs.h"
#include "engine/scene/calls.h"
#include "engine/ui/controls.h"
#include "engine/ui/text_input.h"

namespace tundrel {

/// `./play --scene Tools`: what those who make the game work with. While it is open nothing is saved, so that whatever
/// the tools paint stays out of the developer's own farm.
class ToolScene : public engine::Component {
public:
    static engine::Ref<ToolScene> Instance;

    static void Say(const std::string& text);    ///< in the line at the top
    static void Refuse(const std::string& why);  ///< the same in red
    void SetMaySave(bool on);                    ///< for the import
    void GoToFarm();                             ///< the next match there plays what was changed here

private:
    void Created() override;
    void Destroyed() override;

    std::optional<SavingPause> m_pause;
    std::string m_warnedOf;  // markets that are not saved
    engine::Ref<engine::Object> m_tabs, m_pages;
    engine::Ref<engine::Text> m_news;

    BOOST_DESCRIBE_CLASS(ToolScene, (engine::Component), (), (), (m_tabs, m_pages, m_news))
};

/// Beside a TextInput: it takes whole numbers from 1 on, and nothing is 1. What can't be one gives way to the number
/// before, and the tool says why.
class NumberField : public engine::Component {
public:
    engine::Calls<> OnChange;  ///< the designer has written another number

    int Value() const { return m_value; }
    void SetValue(int value);

private:
    void Created() override;
    void Read(const std::string& text);

    int m_value = 1, m_most = 1;
    std::string m_what;  // "The level"
    BOOST_DESCRIBE_CLASS(NumberField, (engine::Component), (), (), (m_value, m_most, m_what))
};

}  // namespace tundrel
