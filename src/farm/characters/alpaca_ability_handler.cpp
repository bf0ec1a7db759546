#include "farm/characters/alpaca_ability_handler.h"

#include "engine/scene/type.h"

namespace tundrel {

namespace {

const engine::KnownType<AlpacaAbilityContainer> knownAbility;
const engine::KnownType<AlpacaAbilityHandler> knownHandler;

}  // namespace

void AlpacaAbilityHandler::Started() {
    for (const auto& ability : m_alpacaAbilities)
        if (ability) m_sprites[ability->m_abilityName] = ability->m_abilitySprite;
}

std::string AlpacaAbilityHandler::GetSprite(const std::string& ability) const {
    const auto found = m_sprites.find(ability);
    return found == m_sprites.end() ? "" : found->second;
}

}  // namespace tundrel
