/*
 * Runs the tools' scene: tabs that switch pages, one line for news, and number fields that check
 * what is typed. A ToolScene holds saving back from Created until Destroyed or SetMaySave lets it
 * go on. Static Say and Refuse reach the open scene through Instance and do nothing while there is
 * none, so NumberField can complain without knowing the scene.
 */
#include "tools/tool_scene.h"

#include <utility>

#include "engine/app/scenes.h"
#include "engine/base/strings.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "scenes/scene_management.h"
#include "tools/tool_booth_setting_creator.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<ToolScene>({.order = -10}).Call<&ToolScene::GoToFarm>();
const KnownType<NumberField> knownField;

const scenes::Known s_scene("Tools", [] { Inventory::QueueAction([] { Template("tools/Tools").Copy(); }); });

constexpr Color Ink = Color::Hex(0x5B3129), Red = Color::Hex(0xC94B3B);

}  // namespace

void ToolScene::Created() {
    Instance = this;
    SetMaySave(false);
    // Tab i switches page i, so both parents need their children in the same order, with a page
    // for each tab.
    for (int i = 0; i < m_tabs->ChildCount(); ++i)
        m_tabs->Child(i).Get<Toggle>()->OnChange.Add(*this, [this, i](bool on) { m_pages->Child(i).SetActive(on); });
}

void ToolScene::Destroyed() { m_pause.reset(); }

void ToolScene::SetMaySave(bool on) {
    if (on)
        m_pause.reset();
    else if (!m_pause)
        m_pause.emplace();
}

void ToolScene::GoToFarm() {
    const auto editor = Tool_BoothSettingCreator::Instance;
    const std::string unsaved = editor ? editor->Unsaved() : "";
    // The first press stores the list and refuses, a second press with the same list goes on. If
    // the list has changed in between, it warns anew.
    if (!unsaved.empty() && std::exchange(m_warnedOf, unsaved) != unsaved)
        return Refuse("Not saved yet: " + unsaved + ". Press again to leave without it.");
    m_pages->SetActive(false);  // takes its things along
    SceneManagement::Instance->LoadBehindPicture("Base");
}

void ToolScene::Say(const std::string& text) {
    if (!Instance) return;
    Instance->m_news->SetColor(Ink);
    Instance->m_news->SetText(text);
}

void ToolScene::Refuse(const std::string& why) {
    Say(why);
    // Say paints the line in Ink, so the red has to come after it.
    if (Instance) Instance->m_news->SetColor(Red);
}

// --- Numbers

void NumberField::Created() {
    object().Get<TextInput>()->OnEnd.Add(*this, [this](const std::string& text) { Read(text); });
    SetValue(m_value);
}

// Raises no OnChange and checks no range: code that sets a number gets no echo of it.
void NumberField::SetValue(int value) {
    m_value = value;
    object().Get<TextInput>()->SetText(std::to_string(value));
}

void NumberField::Read(const std::string& text) {
    const int before = m_value;
    const auto written = Trim(text);
    const auto number = written.empty() ? 1 : ToNumber<int>(written);
    const bool fits = number && *number >= 1 && *number <= m_most;
    if (!fits)
        ToolScene::Refuse(m_what + " is a whole number from 1 to " + std::to_string(m_most) + ", not \"" +
                          std::string(written) + "\". It stays " + std::to_string(before) + ".");
    // The text is written back even when refused, so field and m_value agree. With 5 before and a
    // most of 20, "25" leaves 5 and raises nothing, while an empty field gives 1 and raises
    // OnChange.
    SetValue(fits ? *number : before);
    if (m_value != before) OnChange.Raise();
}

}  // namespace tundrel
