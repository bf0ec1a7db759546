#pragma once

#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "ui/characters/items/box_picture.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/moment.h"
#include "ui/characters/widgets/ui_inventory_container.h"

namespace tundrel {

/// What the player has just got. A chest lands, can hardly wait, and flies open; what is in it leaps out one after the
/// other, each tap brings it sooner. He owns all of it already: this only shows where it goes, and may offer the same
/// once more for a film.
class UI_OpenRewardPanel : public Moment {
public:
    using Rewards = std::vector<engine::Shared<Item>>;
    void init(const Rewards& rewards, const std::string& box, bool AdExtended, bool preventScreenCancelOnBG);

    void ClaimLockedRewardByAds();
    void Finish();  ///< all of it flies into the purse and the bag

private:
    void Shown() override;
    void Hidden() override;
    void CloseChest();
    void InviteFriend();
    void InviteGuest();
    engine::Routine Reveal(std::string box);
    engine::Routine ShakeBox(int quality);
    void Burst(int quality);
    void ShowReward(UI_PickButton& cell, engine::Vec3 place);
    engine::Vec3 PlaceOf(const engine::Object& cell) const;
    engine::Routine FlyHome();
    engine::Object& HomeOf(const Item& item);

    engine::Shared<Alpaca> m_curious;  // one of the herd
    int m_showing = 0;                 // counts them: a film may end long after its rewards
    bool m_isRevealed = false, m_flies = false;
    Rewards lockedByAds;
    engine::Tween m_hop;
    std::vector<engine::Ref<engine::Object>> m_spawnedFx;

    engine::Ref<UI_InventoryContainer> reward_pickMaterial;
    engine::Ref<engine::Text> m_RewardText;
    engine::Ref<engine::Image> m_flash;
    engine::Ref<AlpacaUIRendererBehavior> m_guest, m_friend;  // in the chest, and before that beside it
    engine::Ref<BoxPicture> m_chest;
    engine::Ref<engine::Object> m_paper, m_shadow, m_lid, m_opened, m_burst, m_rain, m_doubleRewardButton,
        m_CloseButton, m_bag, m_purse, m_called;

    BOOST_DESCRIBE_CLASS(UI_OpenRewardPanel, (Moment), (), (),
                         (reward_pickMaterial, m_shadow, m_RewardText, m_flash, m_guest, m_friend, m_paper, m_chest,
                          m_lid, m_opened, m_burst, m_rain, m_doubleRewardButton, m_CloseButton, m_bag, m_purse,
                          m_called))
};

}  // namespace tundrel
