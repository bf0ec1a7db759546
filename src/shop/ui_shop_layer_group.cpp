#include "shop/ui_shop_layer_group.h"

#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<UI_ShopLayerGroup> known;

void UI_ShopLayerGroup::Activate() {
    object().SetActive(true);
    OnEnd = false;
    int shown = 0;
    for (const auto& button : Buttons()) {
        const auto state = button->CheckPremiumState();
        if (PossibleLayer == ShopLayer::Ressources) button->object().SetActive(state == PremiumState::Activ);
        if (state == PremiumState::Disabled) {
            if (PossibleLayer != ShopLayer::Ressources) return Deactivate();
            continue;
        }
        button->InitButton();
        OnEnd = state == PremiumState::Locked;
        ++shown;
    }
    if (shown == 0) Deactivate();
}

void UI_ShopLayerGroup::ShowTime() {
    for (const auto& button : Buttons()) button->ShowTime();
}

}  // namespace tundrel
