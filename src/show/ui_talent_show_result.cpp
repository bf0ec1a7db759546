#include "show/ui_talent_show_result.h"

#include <algorithm>
#include <span>
#include <utility>

#include "core/event_bus.h"
#include "core/fallback_state.h"
#include "core/file_based_prefs.h"
#include "core/report.h"
#include "economy/progress_manager.h"
#include "economy/reward_lookups.h"
#include "engine/base/clock.h"
#include "engine/scene/feel.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "online/google_mobile_ads_manager.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "show/show_manager.h"
#include "trading/outcome/paid_match.h"
#include "ui/characters/widgets/moment.h"
#include "ui/characters/widgets/rarity_card.h"
#include "ui/farm/fly_home.h"
#include "ui/ui_director_trading.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<UI_TalentShowRewardCard> knownCard;
const auto known = KnownType<UI_TalentShowResult>()
                       .Call<&UI_TalentShowResult::OnExitButtonClick>()
                       .Call<&UI_TalentShowResult::ClaimLockedRewardByAds>();

const PanelEvent<UI_DirectorTalentShow> opens(EventName::OpenTradingResultUI, &ShowResult<UI_DirectorTalentShow>);

}  // namespace

// --- A card

void UI_TalentShowRewardCard::SetCardInfo(TalentReward reward, bool wasPlayerPicked) {
    talentReward = reward;
    m_cardIcon->SetSprite(ItemFactory::GetItemSprite(talent_show::TypeOf(reward)));
    m_cardText->SetText(ShortAmount(talent_show::AmountOf(reward)));
    FrameRarity->SetColor(RarityCard::ColorOf(talent_show::RarityOf(reward)));
    FrameRarity->object().SetActive(wasPlayerPicked);
    SetCardState(false);
}

void UI_TalentShowRewardCard::SetCardState(bool hidden) {
    m_HiddenCard->SetActive(hidden);
    m_RevealedCard->SetActive(!hidden);
}

void UI_TalentShowRewardCard::SetNoReward() { NoRewardDarkBG->SetActive(true); }

void UI_TalentShowRewardCard::StartFX() {
    FlyHome(object().WorldPosition(), talent_show::TypeOf(talentReward), talent_show::PiecesOf(talentReward),
            object().WorldPosition() + Vec3(0, 900, 0));
    feel::Squash(object());
}

// --- What the evening has brought

void UI_TalentShowResult::initResultUI() {
    if (!ShowManager::Instance || std::exchange(m_isFilled, true)) return;
    auto& show = *ShowManager::Instance;
    show.ClearStage();
    PaidMatch::End();
    rewardTokens = CountPoints();
    if (const auto progress = ProgressManager::Instance) {
        progress->ChangeValue(FilterCategory::Amount, "PTBRM", 1);
        progress->ChangeValue(FilterCategory::Amount, "WTSM", rewardTokens);
    }
    rewardOrder = talent_show::RollLootTable(RewardLookups::GetTalentShowRewardInfoData(), rewardTokens,
                                             talent_show::KnownThings::OfPlayer());
    KeepOpenCards();
    FileBasedPrefs::ManualySave();  // the pass is paid, and what it has brought is his
    currentLockTime = LOCK_TIME;
    for (std::size_t i = 0; i < m_turns.size(); ++i)
        m_turns[i]->SetSprite(i >= show.decided.size() ? "turn-open" : show.decided[i] ? "turn-player" : "turn-rival");
    AdTokenButton->SetActive(GoogleMobileAdsManager::Offers(AdType::AddTalentRewardToken));
    for (std::size_t i = 0; i < m_rewardCards.size(); ++i) {
        auto& button = m_rewardCards[i]->RewardButton();
        button.OnClick.RemoveAll();
        button.OnClick.Add(*this, [this, i] { clickOnRewardCard(int(i)); });
    }
    Shown();
    FallbackState::Change([](FallbackState& hints) {
        hints.BiggestLosingSeries = std::max(hints.BiggestLosingSeries, hints.LosesTillLastWon);
        hints.LosesTillLastWon = 0;
        hints.TriggeredBetterDeco = hints.TriggeredBetterAlpaca = hints.TriggeredBetterProduct =
            hints.TriggeredLootboxCheck = false;
    });
    Start(Deal());
}

/// Whoever of ours has opened the evening is feasted.
void UI_TalentShowResult::Shown() {
    if (m_isFilled) m_star->SetAlpaca(ShowManager::Instance->playerAlpaca.front());
}

/// Nobody goes without a star, and a princess brings one more.
int UI_TalentShowResult::CountPoints() {
    auto& show = *ShowManager::Instance;
    afterModePoints = show.playerPoints;
    const bool hasPrincess = show.HasHero(ItemFactory::PRINCESS_HERO_INDEX);
    const bool isPitied = show.playerPoints == 0 && !hasPrincess;
    m_TokenText->SetText(std::to_string(afterModePoints));
    ClaimButton->SetInteractable(false);
    if (isPitied || hasPrincess) {
        ++show.playerPoints;
        m_pity->SetActive(isPitied);
        m_princess->SetActive(hasPrincess);
        Start(FlyInHeroStar());
    }
    return show.playerPoints;
}

void UI_TalentShowResult::KeepOpenCards() const {
    const auto left = std::span(rewardOrder).subspan(rewardIndex);
    const auto turned = left.first(std::min(left.size(), std::size_t(rewardTokens)));
    talent_show::OpenCards{{turned.begin(), turned.end()}}.Store();
}

void UI_TalentShowResult::ShowTokens() {
    m_TokenText->SetText(std::to_string(rewardTokens));
    ClaimButton->SetInteractable(rewardTokens == 0);
}

/// The hen, or the princess, brings it when all cards lie there.
Routine UI_TalentShowResult::FlyInHeroStar() {
    constexpr float Flight = 0.7f;
    m_tokenStar->SetActive(false);
    co_await Seconds(LOCK_TIME - Flight - 0.2f);
    const Vec3 home = m_tokenStar->Position();
    m_tokenStar->SetActive(true);
    m_tokenStar->SetPosition(home + Vec3(-240, 260, 0));
    Tween::Jump(*m_tokenStar, home, 160, Flight);
    co_await Seconds(Flight);
    PlaySound(SoundType::Talent_Show_PointAdd);
    ShowTokens();
}

Routine UI_TalentShowResult::Deal() {
    constexpr float Each = 0.3f;
    for (const auto& card : m_rewardCards) {
        card->SetCardState(true);
        card->object().SetActive(false);
    }
    co_await Seconds(0.5);
    for (const auto& card : m_rewardCards) {
        Moment::Stamp(card->object());
        PlaySound(SoundType::UI_Click);
        co_await Seconds(Each);
    }
}

void UI_TalentShowResult::Frame() {
    if (currentLockTime <= 0) return;
    currentLockTime -= clock::Delta();
    if (currentLockTime <= 0) ShowTokens();
}

// --- Cards are turned

void UI_TalentShowResult::clickOnRewardCard(int cardIdx) {
    auto& card = *m_rewardCards.at(std::size_t(cardIdx));
    if (currentLockTime > 0 || rewardTokens == 0 || card.IsClaimed || ExitMode) return;
    if (rewardIndex >= rewardOrder.size()) return;
    card.IsClaimed = true;
    rewardTokens = std::min(rewardTokens, int(rewardOrder.size() - rewardIndex)) - 1;  // no star is left without a card
    ShowTokens();
    const TalentReward reward = rewardOrder[rewardIndex];
    flipRewardCard(cardIdx, true);
    KeepOpenCards();  // in the same save as what this one brings
    talent_show::Pay(reward);
    PlaySound(talent_show::SoundOf(reward));
}

/// It turns to its end even while a film lies over it.
void UI_TalentShowResult::flipRewardCard(int cardIdx, bool wasPlayer) {
    constexpr float Half = 0.2f;
    if (rewardIndex >= rewardOrder.size()) return;
    const auto card = m_rewardCards.at(std::size_t(cardIdx));
    Tween::Sequence()
        .Append(Tween::ScaleX(card->object(), 0.01f, Half))
        .Append(Tween::Call([card, wasPlayer, reward = rewardOrder[rewardIndex++]] {
            if (card) card->SetCardInfo(reward, wasPlayer);
        }))
        .Append(Tween::ScaleX(card->object(), 1, Half));
}

/// The film may end after the player has gone: then there is nothing to turn any more.
void UI_TalentShowResult::ClaimLockedRewardByAds() {
    if (currentLockTime > 0 || ExitMode) return;
    const auto give = [panel = Ref(this)] {
        if (!panel || panel->ExitMode || !panel->AdTokenButton->IsActiveSelf()) return;
        panel->AdTokenButton->SetActive(false);
        ++panel->rewardTokens;
        panel->KeepOpenCards();
        panel->ShowTokens();
    };
    GoogleMobileAdsManager::Instance->ShowRewardedAd(give, AdType::AddTalentRewardToken);
}

// --- Back to the farm

void UI_TalentShowResult::OnExitButtonClick() {
    if (rewardTokens > 0 || currentLockTime > 0 || std::exchange(ExitMode, true)) return;
    ClaimButton->object().SetActive(false);
    AdTokenButton->SetActive(false);
    Report("talent_show_ended", {{"talent_badges", afterModePoints}});
    Inventory::Instance().SaveInventory(true);
    PlaySound(SoundType::Talent_Show_Applaus);
    Start(Leave());
}

/// What was won flies off; then everybody sees what the others would have brought.
Routine UI_TalentShowResult::Leave() {
    for (const auto& card : m_rewardCards)
        if (card->IsClaimed) {
            card->StartFX();
            co_await Seconds(0.2);
        }
    co_await Seconds(1);
    for (std::size_t i = 0; i < m_rewardCards.size(); ++i)
        if (m_rewardCards[i]->IsHidden()) flipRewardCard(int(i), false);
    co_await Seconds(0.2);
    for (const auto& card : m_rewardCards)
        if (!card->IsClaimed) card->SetNoReward();
    co_await Seconds(2);
    Bus::TriggerEvent(EventName::ExitLevel);
}

}  // namespace tundrel
