#pragma once

#include <functional>
#include <string>

#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace tundrel {

/// A value between a minus and a plus.
class Tool_ValueElement : public engine::Component {
public:
    enum class State { Free, Full, Locked };

    /// `change` hears which way: -1 or 1.
    void Show(const std::string& text, State state, std::function<void(int direction)> change);

private:
    void Created() override;

    std::function<void(int)> m_change;
    engine::Ref<engine::Button> MinusButton, PlusButton;
    engine::Ref<engine::Text> ValueText;

    BOOST_DESCRIBE_CLASS(Tool_ValueElement, (engine::Component), (), (), (MinusButton, PlusButton, ValueText))
};

}  // namespace tundrel
