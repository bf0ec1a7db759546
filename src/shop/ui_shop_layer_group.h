#pragma once

#include <boost/describe/enum.hpp>
#include <vector>

#include "data/shop_layer.h"
#include "engine/scene/object.h"

namespace tundrel {

BOOST_DESCRIBE_ENUM(ShopLayer, AllLayer, NotIncluded, Diamonds, Ressources, Pets, PremiumUseables, Linking, Berries)

enum class PremiumState { Activ, Disabled, Locked };  ///< can be had; not offered; the player has it already

/// Something that can be had in the diamond shop.
class UI_PremiumShop_Button : public engine::Component {
public:
    virtual void InitButton() = 0;  ///< writes what it gives and takes
    virtual PremiumState CheckPremiumState() const { return PremiumState::Activ; }
    virtual void ShowTime() {}  ///< once a second: how long one has to wait, or has left

    BOOST_DESCRIBE_CLASS(UI_PremiumShop_Button, (), (), (), ())
};

/// What stands together on a shelf of the shop. Something that isn't offered takes its whole group away, but for
/// supplies, which are hidden one by one.
class UI_ShopLayerGroup : public engine::Component {
public:
    ShopLayer Layer() const { return PossibleLayer; }
    bool IsOnEnd() const { return OnEnd; }  ///< the player has its last thing: it stands behind the others

    void Activate();
    void Deactivate() { object().SetActive(false); }
    void ShowTime();

private:
    std::vector<engine::Ref<UI_PremiumShop_Button>> Buttons() const {
        return object().GetAllInChildren<UI_PremiumShop_Button>(true);
    }

    ShopLayer PossibleLayer = ShopLayer::AllLayer;
    bool OnEnd = false;

    BOOST_DESCRIBE_CLASS(UI_ShopLayerGroup, (engine::Component), (), (), (PossibleLayer))
};

}  // namespace tundrel
