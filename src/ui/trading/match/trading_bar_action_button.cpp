#include "ui/trading/match/trading_bar_action_button.h"

#include <algorithm>

#include "core/loca_helper.h"
#include "data/goods.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "scenes/item_factory.h"
#include "ui/trading/match/ui_trading_action_bar.h"

namespace tundrel {

using namespace engine;

static const KnownType<TradingBarActionButton> known("TradingBarActionButton");

void TradingBarActionButton::Init(const std::string& itemType) {
    m_trick = itemType;
    m_icon->SetSprite(ItemFactory::GetItemSprite(itemType));
    Write(LocaHelper::GetUseableName(itemType));
}

/// No name covers its neighbour's: a long one makes room for itself, a very long one is written smaller.
void TradingBarActionButton::Write(const std::string& name) {
    constexpr float Sides = 32, Widest = 165, Smallest = 14;
    auto& place = *object().Get<Rect>();
    auto& word = *m_word->GetInChildren<Text>(true);
    m_name = name;
    word.SetText(name);
    const float most = std::max(Widest, place.Width());
    while (word.PreferredSize().x + Sides > most && word.FontSize() > Smallest) word.SetFontSize(word.FontSize() - 1);
    place.SetWidth(std::max(place.Width(), word.PreferredSize().x + Sides));
}

void TradingBarActionButton::Init(int heroIdx) {
    const auto& hero = ItemFactory::Instance->GetHeroSet(heroIdx);
    m_icon->SetSprite(hero.AbilitySprite);
    m_word->GetInChildren<Text>(true)->SetText("");
    constexpr float Nameless = 104;
    object().Get<Rect>()->SetWidth(Nameless);
}

void TradingBarActionButton::Frame() {
    const bool isReady = button().IsInteractable();
    m_icon->SetAlpha(isReady ? 1 : 0.3f);
    m_word->SetActive(isReady && !m_word->GetInChildren<Text>(true)->GetText().empty());
}

void TradingBarActionButton::Call(bool on) {
    constexpr float Up = 10, Larger = 1.1f, Half = 0.25f, Pause = 1.5f;
    if (on == m_isCalling) return;
    m_isCalling = on;
    m_call->SetActive(on);
    if (!m_name.empty()) m_word->GetInChildren<Text>(true)->SetText(on ? LocaHelper::GetPhrase("TrickNow") : m_name);
    if (m_hops) m_hops.Kill();
    m_hops = {};
    m_body->SetScale(Vec3(1));
    auto& place = *m_body->Get<Rect>();
    place.SetPosition({0, on ? Up : 0});
    if (!on) return;
    m_hops = Tween::Sequence()
                 .Append(Tween::Scale(*m_body, Larger, Half))
                 .Join(Tween::Move(place, {0, 2 * Up}, Half))
                 .Append(Tween::Scale(*m_body, 1, Half))
                 .Join(Tween::Move(place, {0, Up}, Half))
                 .Interval(Pause)
                 .RealTime()
                 .Loop();
}

void TradingBarActionButton::PremiumExtension() {
    const int count = Inventory::Instance().GetCountByType(goods::GoldenMegaphone);
    PremiumCount->SetText(count < 1 ? "" : std::to_string(count));
    InactivPanel->SetActive(count < 1);
    ActivPanel->SetActive(count >= 1);
    button().SetInteractable(true);
}

}  // namespace tundrel
