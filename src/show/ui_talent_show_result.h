#pragma once

#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "show/show_rewards.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

/// A card with its face down, until a star turns it.
class UI_TalentShowRewardCard : public engine::Component {
public:
    bool IsClaimed = false;  ///< by a star of the player's
    TalentReward talentReward{};

    void SetCardInfo(TalentReward reward, bool wasPlayerPicked);
    void SetCardState(bool hidden);
    bool IsHidden() const { return m_HiddenCard->IsActiveSelf(); }
    void SetNoReward();
    void StartFX();  ///< what it has brought flies off
    engine::Button& RewardButton() const { return *m_RewardButton; }

private:
    engine::Ref<engine::Image> m_cardIcon, FrameRarity;
    engine::Ref<engine::Text> m_cardText;
    engine::Ref<engine::Object> m_HiddenCard, m_RevealedCard, NoRewardDarkBG;
    engine::Ref<engine::Button> m_RewardButton;
    BOOST_DESCRIBE_CLASS(UI_TalentShowRewardCard, (engine::Component), (), (),
                         (m_cardIcon, FrameRarity, m_cardText, m_HiddenCard, m_RevealedCard, NoRewardDarkBG,
                          m_RewardButton))
};

/// After the talent show: each star turns a card, and what it shows is the player's at once.
class UI_TalentShowResult : public UIPanel {
public:
    static constexpr float LOCK_TIME = 3.8f;  ///< while the cards are dealt

    void initResultUI();
    void clickOnRewardCard(int cardIdx);
    void ClaimLockedRewardByAds();
    void OnExitButtonClick();

    int RewardTokens() const { return rewardTokens; }
    const std::vector<TalentReward>& RewardOrder() const { return rewardOrder; }

private:
    void Shown() override;
    void Frame() override;
    int CountPoints();
    void ShowTokens();
    void KeepOpenCards() const;
    engine::Routine Deal();
    engine::Routine FlyInHeroStar();
    void flipRewardCard(int cardIdx, bool wasPlayer);
    engine::Routine Leave();

    int rewardTokens = 0, afterModePoints = 0;
    std::vector<TalentReward> rewardOrder;
    std::size_t rewardIndex = 0;
    float currentLockTime = 0;
    bool ExitMode = false, m_isFilled = false;

    std::vector<engine::Ref<UI_TalentShowRewardCard>> m_rewardCards;
    std::vector<engine::Ref<engine::Image>> m_turns;
    engine::Ref<engine::Text> m_TokenText;
    engine::Ref<engine::Button> ClaimButton;
    engine::Ref<engine::Object> AdTokenButton, m_pity, m_princess, m_tokenStar;
    engine::Ref<AlpacaUIRendererBehavior> m_star;
    BOOST_DESCRIBE_CLASS(UI_TalentShowResult, (UIPanel), (), (),
                         (m_rewardCards, m_turns, m_TokenText, ClaimButton, AdTokenButton, m_pity, m_princess,
                          m_tokenStar, m_star))
};

}  // namespace tundrel
