#pragma once

namespace tundrel {

/// The shelves of the diamond shop. It opens on a list of them, the first one in front.
enum class ShopLayer : int { AllLayer, NotIncluded, Diamonds, Ressources, Pets, PremiumUseables, Linking, Berries };

}  // namespace tundrel
