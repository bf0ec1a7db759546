#include "framework/cost_text.h"

namespace tundrel {

void ShowCost(engine::Text& text, const std::string& cost, bool isEnough) {
    constexpr auto Milk = engine::Color::Hex(0xFFF9EE);
    text.SetText(isEnough ? cost : "<color=#C94B3B>" + cost + "</color>");
    text.SetOutline(Milk, isEnough ? 0 : 2);  // red letters alone can't be read on a teal button
}

}  // namespace tundrel
