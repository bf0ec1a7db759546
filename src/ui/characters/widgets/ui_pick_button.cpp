/*
 * Puts an item on a cell, sets its index back to 0 and adds the click handler if one is given.
 */
#include "ui/characters/widgets/ui_pick_button.h"

#include <utility>

#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<UI_PickButton> known;

void UI_PickButton::SetIcon(const engine::Shared<Item>& item, std::function<void()> click) {
    selectIndex = 0;
    itemUIElement().SetSprite(item);
    if (click) button().OnClick.Add(std::move(click));
}

}  // namespace tundrel
