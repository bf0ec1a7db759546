#pragma once

#include <functional>

#include "engine/ui/button.h"
#include "scenes/views/item_ui_element.h"

namespace tundrel {

/// A cell to tap.
class UI_PickButton : public engine::Component {
public:
    void SetIcon(const engine::Shared<Item>& item, std::function<void()> click = {});  ///< the click comes on top
    const engine::Shared<Item>& GetItem() const { return itemUIElement().m_item; }

    tundrel::ItemUIElement& itemUIElement() const { return *object().Get<tundrel::ItemUIElement>(); }
    engine::Button& button() const { return *object().Get<engine::Button>(); }

    int selectIndex = 0;  // given by whoever leads the player here

private:
    BOOST_DESCRIBE_CLASS(UI_PickButton, (engine::Component), (), (), ())
};

}  // namespace tundrel
