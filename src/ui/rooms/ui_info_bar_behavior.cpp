#include "ui/rooms/ui_info_bar_behavior.h"

#include "economy/base_ressources_manager.h"
#include "engine/scene/type.h"
#include "ui/rooms/growing_row.h"
#include "ui/rooms/room_values.h"

namespace tundrel {

static const engine::KnownType<UI_InfoBarBehavior> known("UI_InfoBarBehavior");

void UI_InfoBarBehavior::Fill(float now, float next, float most) {
    m_fillImage->SetValue(most == 0 ? 0 : now / most);
    m_secondFillImage->SetValue(most == 0 ? 0 : next / most);
}

/// A bar that would hardly be seen gives way to a row of things, if those find room.
void UI_InfoBarBehavior::Show(const RoomValue& value, bool isCrowded) {
    constexpr float HardlySeen = 0.1f;
    m_icon->SetSprite(value.icon);
    m_titleText->SetText(value.title);
    m_fillText->SetText(WriteValue(value.now));
    const float more = value.next - value.now;
    m_additionalTitleText->SetText("+" + WriteValue(more, value.now));
    m_additionalTitleText->object().SetActive(more > 0);
    Fill(value.now, value.next, value.most);
    const bool hasRow = more > 0 && !isCrowded && value.next < value.most * HardlySeen;
    m_bars->SetActive(!hasRow);
    m_row->object().SetActive(hasRow);
    m_icon->object().SetActive(!hasRow);
    if (hasRow) m_row->Show(value.icon, value.now, value.next);
}

void UI_InfoBarBehavior::ShowFill(const std::string& icon, const std::string& title, int amount, int most) {
    m_icon->SetSprite(icon);
    m_titleText->SetText(title);
    using Manager = BaseRessourcesManager;
    m_fillText->SetText(Manager::RessourceFormating(amount) + " / " + Manager::RessourceFormating(most));
    m_additionalTitleText->object().SetActive(false);
    Fill(float(amount), float(most), float(most));
    m_secondFillImage->SetValue(0);
    m_bars->SetActive(true);
    m_row->object().SetActive(false);
    m_icon->object().SetActive(true);
}

}  // namespace tundrel
