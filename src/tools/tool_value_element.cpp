/*
 * Shows a value with its two buttons and passes clicks on as -1 or 1 to the callback from the
 * latest Show. Clicks need a Show first, as m_change starts empty.
 */
#include "tools/tool_value_element.h"

#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<Tool_ValueElement> known;

void Tool_ValueElement::Created() {
    const auto change = [this](int direction) {
        // The callback may call Show, which replaces m_change; the copy keeps the running function
        // alive until it returns.
        const auto call = m_change;  // it shows the value anew
        call(direction);
    };
    MinusButton->OnClick.Add(*this, [change] { change(-1); });
    PlusButton->OnClick.Add(*this, [change] { change(1); });
}

void Tool_ValueElement::Show(const std::string& text, State state, std::function<void(int)> change) {
    // Indexed by State, so the order must follow the enum.
    constexpr Color Colors[] = {Color::Hex(0x5B3129), Color::Hex(0x17898B), Color::Hex(0xC94B3B)};
    m_change = std::move(change);
    ValueText->SetText(text);
    ValueText->SetColor(Colors[int(state)]);
    MinusButton->object().SetActive(state != State::Locked);
    PlusButton->object().SetActive(state != State::Locked);
    PlusButton->SetNotYet(state == State::Full);
}

}  // namespace tundrel
