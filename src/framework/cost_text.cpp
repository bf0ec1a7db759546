#include "framework/cost_text.h"

#include "core/kvr_utils.h"
#include "economy/base_ressources_manager.h"

namespace tundrel {

/// What isn't a whole number stays as it is.
static std::string InGroups(const std::string& number) {
    constexpr std::size_t Longest = 9;
    const bool isWhole =
        !number.empty() && number.size() <= Longest && number.find_first_not_of("0123456789") == number.npos;
    return isWhole ? BaseRessourcesManager::RessourceFormating(std::stoi(number)) : number;
}

std::string ShortAmount(int amount) { return InGroups(KVRUtils::ConvertNumberToShortFormat(float(amount))); }

void ShowCost(engine::Text& text, const std::string& amount, bool isEnough) {
    const std::string cost = InGroups(amount);
    constexpr auto Milk = engine::Color::Hex(0xFFF9EE);
    text.SetText(isEnough ? cost : "<color=#C94B3B>" + cost + "</color>");
    text.SetOutline(Milk, isEnough ? 0 : 2);  // red letters alone can't be read on a teal button
}

}  // namespace tundrel
