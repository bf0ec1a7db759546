#pragma once

#include <boost/describe.hpp>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/scene/object.h"

namespace tundrel {

/// What an alpaca can do in a match, as panels show it.
class AlpacaAbilityContainer : public engine::Component {
public:
    std::string m_abilityName, m_abilityDescription, m_abilitySprite;

    BOOST_DESCRIBE_CLASS(AlpacaAbilityContainer, (engine::Component),
                         (m_abilityName, m_abilityDescription, m_abilitySprite), (), ())
};

/// Finds the picture of an ability.
class AlpacaAbilityHandler : public engine::Component {
public:
    static constexpr const char *ABILITY_KEY_INSTANT_BASE_DMG = "Salto", *ABILITY_KEY_INSTANT_ECO_DMG = "EcoSalto";

    std::string GetSprite(const std::string& ability) const;  ///< "" for an unknown one

    std::vector<engine::Ref<AlpacaAbilityContainer>> m_alpacaAbilities;

private:
    void Started() override;

    std::unordered_map<std::string, std::string> m_sprites;

    BOOST_DESCRIBE_CLASS(AlpacaAbilityHandler, (engine::Component), (m_alpacaAbilities), (), ())
};

}  // namespace tundrel
