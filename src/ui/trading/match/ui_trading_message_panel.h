#pragma once

#include <string>

#include "engine/ui/text.h"
#include "framework/ui_panel.h"

namespace tundrel {

/// Calls out that the market opens and closes.
class UI_TradingMessagePanel : public UIPanel {
public:
    void displayMessage(const std::string& message, float seconds);

private:
    void Created() override;
    void Opened();
    void Closed();

    engine::Ref<engine::Text> messageText;
    engine::Ref<engine::Object> messageObject;

    BOOST_DESCRIBE_CLASS(UI_TradingMessagePanel, (UIPanel), (), (), (messageText, messageObject))
};

}  // namespace tundrel
