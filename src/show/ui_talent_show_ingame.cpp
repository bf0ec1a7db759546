#include "show/ui_talent_show_ingame.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/feel.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "items/kinds/alpaca.h"
#include "scenes/play_sound.h"
#include "ui/characters/widgets/moment.h"

namespace tundrel {

using namespace engine;
using talent_show::CannotDoIt;

static const KnownType<AlpacaTalentAction> knownCard;
static const KnownType<UI_TalentShowIngame> known;

/// What is written on a sign; nothing for who cannot do it.
static std::string WordsFor(const talent_show::TalentShowCategory& turn, int value) {
    if (turn.AsksForRarity()) return LocaHelper::GetSingleWord(NameOf(Rarity(value)));
    return value == CannotDoIt ? "" : BaseRessourcesManager::RessourceFormating(value);
}

// --- A card

void AlpacaTalentAction::initButton(const Shared<Alpaca>& alpaca) {
    m_alpaca = alpaca;
    disableStat();
    m_islocked = false;
}

void AlpacaTalentAction::Shown() {
    if (m_alpaca) m_face->SetAlpaca(m_alpaca);
}

/// He rests. His place stays, without him.
void AlpacaTalentAction::lockSelection() {
    m_islocked = true;
    m_free->SetActive(false);
    m_rests->SetActive(true);
}

void AlpacaTalentAction::unlockSelection() {
    m_islocked = false;
    const bool hasBeenAway = m_rests->IsActiveSelf();
    m_rests->SetActive(false);
    m_free->SetActive(true);
    if (hasBeenAway) m_face->SetAlpaca(m_alpaca);
}

void AlpacaTalentAction::disableStat() { m_stat->SetActive(false); }

void AlpacaTalentAction::viewStat(const talent_show::TalentShowCategory& turn) {
    const int value = turn.GetModeValue(talent_show::TalentsOf(*m_alpaca));
    const bool isRarity = turn.AsksForRarity();
    m_stat->SetActive(true);
    StatImage->object().SetActive(!isRarity);
    m_rarity->object().SetActive(isRarity);
    StatText->object().SetActive(!isRarity && value != CannotDoIt);
    NoTrend->SetActive(!isRarity && value == CannotDoIt);
    StatImage->SetSprite(turn.StatIcon());
    StatText->SetText(BaseRessourcesManager::RessourceFormating(value));
    if (isRarity) m_rarity->SetRarity(Rarity(value));
}

// --- The evening

void UI_TalentShowIngame::Created() {
    Bus::StartListening(EventName::InitTalentMode, this, &UI_TalentShowIngame::InitTalentMode);
    Bus::StartListening(EventName::RolloutNewCategory, this, &UI_TalentShowIngame::RolloutNewCategory);
    for (std::size_t i = 0; i < alpacaTalentActionButtons.size(); ++i) {
        auto& card = alpacaTalentActionButtons[i]->object();
        card.Get<Button>()->OnClick.Add(*this, [this, i] { PressAlapacaButton(int(i)); });
        card.SetActive(false);
    }
    for (const auto& part : {CategoryPanel, AnimatedObject, m_who, m_playerTag, m_enemyTag, m_star, m_paperRain})
        part->SetActive(false);
    for (const auto& text : {CategoryIconText, StatValuePlayer, StatValueEnemy}) text->SetText("");
}

void UI_TalentShowIngame::InitTalentMode() { Start(Enter()); }
void UI_TalentShowIngame::RolloutNewCategory() { Start(BeginTurn()); }

/// One after the other they look over the edge of the stage.
Routine UI_TalentShowIngame::Enter() {
    constexpr float AllOfThem = 2;
    CategoryPanel->SetActive(true);
    const auto& team = ShowManager::Instance->GetPlayerAlpaca();
    for (std::size_t i = 0; i < alpacaTalentActionButtons.size(); ++i) {
        alpacaTalentActionButtons[i]->initButton(team.at(i));
        alpacaTalentActionButtons[i]->m_islocked = true;
    }
    for (const auto& card : alpacaTalentActionButtons) {
        Moment::PopUp(card->object());
        co_await Seconds(AllOfThem / float(alpacaTalentActionButtons.size()));
    }
    for (const auto& card : alpacaTalentActionButtons) card->unlockSelection();
}

// --- A turn

Routine UI_TalentShowIngame::BeginTurn() {
    constexpr float TillRivalStands = 0.5f;
    m_playerTag->SetActive(false);
    m_enemyTag->SetActive(false);
    ShowPoints();
    co_await Seconds(TillRivalStands);
    auto& show = *ShowManager::Instance;
    currentshowCategory = show.GetCurrentCategory();
    show.currentRolledStat = currentshowCategory.StatValue;
    StatValuePlayer->SetText("");
    NoTrend->SetActive(false);
    ShowQuestion();

    StatValueEnemy->SetText(WordsFor(currentshowCategory, show.GetAlpacaValue(false)));
    Moment::Stamp(*m_enemyTag);
    Moment::PopUp(*m_who, 0.2f);
    for (const auto& card : alpacaTalentActionButtons) card->viewStat(currentshowCategory);
    show.Islocked = false;
}

/// The sign on the jury's table turns.
void UI_TalentShowIngame::ShowQuestion() {
    constexpr Color More = Color::Hex(0x5D8546), Less = Color::Hex(0xC94B3B);
    const bool isMore = currentshowCategory.AsksForMore();
    CategoryIcon->SetSprite(currentshowCategory.StatIcon());
    CategoryIconText->SetText(" " + LocaHelper::GetPhrase(isMore ? "AskForMore" : "AskForLess"));
    CategoryIconText->SetColor(isMore ? More : Less);
    m_arrow->SetSprite(isMore ? "ask-more" : "ask-less");
    AnimatedObject->SetActive(false);
    AnimatedObject->SetActive(true);
    AnimatedObject->SetScale({1, 0.01f, 1});
    Tween::Scale(*AnimatedObject, 1, 0.3f).Ease(Ease::OutBack);
}

void UI_TalentShowIngame::PressAlapacaButton(int i) {
    auto& show = *ShowManager::Instance;
    auto& card = *alpacaTalentActionButtons.at(std::size_t(i));
    if (card.m_islocked || show.Islocked) return;
    for (const auto& other : alpacaTalentActionButtons) other->unlockSelection();
    card.lockSelection();
    show.SelectAlpacaForCategory(card.m_alpaca);

    const int value = show.GetAlpacaValue(true);
    NoTrend->SetActive(!currentshowCategory.AsksForRarity() && value == CannotDoIt);
    StatValuePlayer->SetText(WordsFor(currentshowCategory, value));
    m_who->SetActive(false);
    Moment::Stamp(*m_playerTag, 0.3f);
    Start(PointSequence());
    PlaySound(SoundType::Swoosh_1);
}

Routine UI_TalentShowIngame::PointSequence() {
    auto& show = *ShowManager::Instance;
    co_await Seconds(1);
    show.SpawnPrePointFX();
    co_await Seconds(0.3);
    PlaySound(SoundType::Talent_Show_Applaus);
    co_await Seconds(0.7);
    show.GivePoint();
    Start(FlyStar(show.decided.back(), show.decided.size() - 1));
}

// --- Points

/// It grows over whoever has won it, and flies to its place on the cloth.
Routine UI_TalentShowIngame::FlyStar(bool isPlayers, std::size_t turn) {
    constexpr float Aside = 516, Above = 588, Admired = 0.9f, Flight = 0.5f;
    const auto& place = m_turns.at(turn);
    m_star->SetPosition({isPlayers ? -Aside : Aside, Above, 0});
    m_star->Get<Image>()->SetSprite(isPlayers ? "star-token" : "star-token-rival");
    m_paperRain->SetActive(isPlayers);
    Moment::PopUp(*m_star);
    co_await Seconds(Admired);
    Tween::MoveWorld(*m_star, place->object().WorldPosition(), Flight).Ease(Ease::InOutCubic);
    Tween::Scale(*m_star, 0.4f, Flight);
    co_await Seconds(Flight);
    m_star->SetActive(false);
    ShowPoints();
    feel::Squash(place->object());
    co_await Seconds(1.5);
    m_paperRain->SetActive(false);
}

void UI_TalentShowIngame::ShowPoints() {
    const auto& show = *ShowManager::Instance;
    PlayerPoints->SetText(std::to_string(show.playerPoints));
    EnemyPoints->SetText(std::to_string(show.enemyPoints));
    const auto& decided = show.decided;
    for (std::size_t i = 0; i < m_turns.size(); ++i)
        m_turns[i]->SetSprite(i < decided.size()    ? decided[i] ? "turn-player" : "turn-rival"
                              : i == decided.size() ? "turn-now"
                                                    : "turn-open");
}

}  // namespace tundrel
