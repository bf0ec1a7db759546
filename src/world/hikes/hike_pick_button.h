#pragma once

#include <functional>

#include "engine/base/shared.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "framework/ui_animator.h"

namespace tundrel {

class Item;
class ItemUIElement;

/// A pin over a stone of the way: what lies there, and whether it can be picked up.
class HikePickButton : public engine::Component {
public:
    void SetButton(const engine::Shared<Item>& item, std::function<void()> clickAction);
    void SetRewardClaimAble(int rewardState);                              ///< 1: shines and hops; 2: is gone
    void EnableAdventureCatchSkin() { AdventureObject->SetActive(true); }  ///< found beside the way

private:
    void SetImage(const ItemUIElement& itemUIElement);
    void Pulse(bool on);

    engine::Shared<Item> m_item;
    engine::Ref<UIAnimator> animateScale, animateBGScale;
    engine::Ref<engine::Object> ProxyImage;  // until the picture has come
    engine::Ref<engine::Image> IconImage, RarityBG, Pin;
    engine::Ref<engine::Button> ClickButton;
    engine::Ref<engine::Object> ClaimableObject, AdventureObject;

    BOOST_DESCRIBE_CLASS(HikePickButton, (engine::Component), (), (),
                         (animateScale, animateBGScale, ProxyImage, IconImage, RarityBG, Pin, ClickButton,
                          ClaimableObject, AdventureObject))
};

}  // namespace tundrel
