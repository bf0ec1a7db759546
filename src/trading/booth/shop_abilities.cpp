/*
 * Carries out what a player's tool or hero does in a match. useUseable finds the tool by name, and
 * useAlpacaAbility chooses by hero; both mostly work through the elements of a booth, by their
 * timed effects and states, or charm the guests through the match. Helpful effects go to this
 * shop's own elements, harmful ones to Other(). Tool strength comes from the game data, hero
 * strength from constants here.
 */
#include <algorithm>

#include "economy/gamedata_handler.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "items/kinds/alpaca.h"
#include "trading/booth/trading_shop.h"
#include "trading/match/trading_match.h"

/// Tools that the player brought, and the gifts of his heroes.
namespace tundrel {

using engine::ToInt;

namespace {

/// How strong a tool is, and for how long.
struct Power {
    int percent;
    float seconds;

    // Value1 is the strength in percent and Value2 the time in seconds; SleepingPowder has its
    // seconds in Value1 and so reads the row itself.
    explicit Power(const char* tool) {
        const auto row = GamedataHandler::GetUseableParameter(tool);
        percent = ToInt(row.Value1);
        seconds = row.Value2;
    }
};

}  // namespace

// The sides are 0 and 1, so 1 minus the own index is the rival.
TradingShop& TradingShop::Other() const { return m_match.Booth(1 - m_playerIdx); }

engine::Shared<TradingElementContainer> TradingShop::First(EntityType type) const {
    // The order of the containers decides which one is first; without a match the result is null,
    // which callers have to check.
    const auto found = std::ranges::find(tradingElementContainers, type, [](const auto& e) { return e->EntityType(); });
    return found == tradingElementContainers.end() ? nullptr : *found;
}

void TradingShop::ShowEffect(const char* tag, EntityType over, engine::Vec3 offset, float seconds) const {
    if (const auto entity = First(over)) m_match.ShowEffect(tag, entity->GetEntityWorldPos() + offset, seconds);
}

void TradingShop::LowerAttraction(float share, float seconds) {
    // The minus turns a share into a loss: 0.9 leaves a tenth of the charm. It reaches the
    // elements that stand in the booth now and wears off by their own timers.
    for (const auto& entity : tradingElementContainers)
        entity->specialEffect_TemporaryIncreaseStatByPercentage(StatType::BaseAttraction, -share, seconds);
}

// --- Tools

void TradingShop::useUseable(const std::string& name) {
    const struct {
        const char *name, *statistic;
        void (TradingShop::*use)();
    } tools[] = {{"Confetti", "UCON", &TradingShop::useConfetti},
                 {"Megaphone", "UMPH", &TradingShop::useMegaphone},
                 {"RainCloud", "URAI", &TradingShop::useRainCloud},
                 {"SleepingPowder", "USLE", &TradingShop::useSleepingPowder},
                 {"Treats", "UTRE", &TradingShop::useTreats}};
    // Names must match exactly; an unknown one does nothing and isn't counted.
    for (const auto& tool : tools) {
        if (name != tool.name) continue;
        (this->*tool.use)();
        m_match.Count(tool.statistic);
    }
}

void TradingShop::useConfetti() {
    const auto booth = First(EntityType::Booth);
    // The booth carries the repeated hits, so without one there is no confetti.
    if (!booth) return;
    const Power power("Confetti");
    // The percentage is meant per second: 5 percent of a health of 200 is 10, over 10 seconds a
    // total of 100, which the booth deals as 10 each second. Health is read once, now. The true
    // below lets the hits go on with new guests when old ones leave.
    const int total = ToInt(power.seconds * (float(power.percent) / 100 * float(m_match.GetCurrentHumanHealth())));
    booth->specialEffect_DamageOverTime(1, power.seconds, total, true, 0);
    ShowEffect("FX_Useable_Confetti", EntityType::Alpaca, {0, 5, 0}, power.seconds);
    m_match.PlaySound(SoundType::Useable_Confetti);
}

void TradingShop::useMegaphone() {
    constexpr int Buy = 2;
    const Power power("Megaphone");
    m_match.Announce(EventName::TriggerEmote, Buy);
    // The whole share lands in one blow: 20 percent of a health of 200 charms for 40.
    m_match.DoExternalDamageToCustomers(ToInt(float(power.percent) / 100 * float(m_match.GetCurrentHumanHealth())),
                                        CustomerBehaviour::DecidedSide(m_playerIdx), {0, 0, 0});
    ShowEffect("FX_Useable_Megaphone", EntityType::Booth, {0, 3, 0}, -1);
    m_match.PlaySound(SoundType::Useable_Whistle);
}

void TradingShop::useRainCloud() {
    const Power power("RainCloud");
    // Both calls go through the rival, so the cloud hangs over the booth whose charm it weakens.
    Other().LowerAttraction(float(power.percent) / 100, power.seconds);
    Other().ShowEffect("FX_Useable_RainCloud", EntityType::Booth, {-1, 5, 0}, power.seconds);
    m_match.PlaySound(SoundType::Useable_Raincloud);
}

void TradingShop::useSleepingPowder() {
    const float seconds = GamedataHandler::GetUseableParameter("SleepingPowder").Value1;
    Other().SetRandomAlpacaAsleep(seconds);
    m_match.PlaySound(SoundType::Useable_SleepingPowder);
}

/// Few alpacas have Speed that could grow: so the whole team is quicker by a share of its pace.
void TradingShop::useTreats() {
    constexpr float Quicker = 0.35f;  // as good as a rain cloud: `./test 'MatchBalanceNumbers.Treats*'`
    const Power power("Treats");
    // Adds to the Speed stat of the alpacas, in proportion to what each has; the loop below
    // reaches every element. 0.35 shortens an interval to 1/1.35, about 0.74 of it.
    ApplySpeedBuff(power.percent, power.seconds);
    for (const auto& entity : tradingElementContainers)
        entity->specialEffect_TemporaryIncreaseStatByPercentage(StatType::AttractionSpeed, Quicker, power.seconds);
    ShowEffect("FX_Useable_Treat", EntityType::Alpaca, {0, 3, 0}, power.seconds);
    m_match.PlaySound(SoundType::Useable_Treats);
}

void TradingShop::SetRandomAlpacaAsleep(float seconds) {
    const auto all = GetTradingEntity(EntityType::Alpaca);
    // The draw below needs at least one alpaca to choose an index from.
    if (all.empty()) return;
    all[std::size_t(m_match.luck.Range(0, int(all.size())))]->SetEntityState(
        TradingElementContainer::TradingEntityState::Sleeping, seconds);
}

void TradingShop::ApplySpeedBuff(int percent, float duration) {
    for (const auto& alpaca : GetTradingEntity(EntityType::Alpaca))
        alpaca->AddTemporaryBuff_Speed(ToInt(float(percent * alpaca->AttackSpeed()) / 100), duration);
}

bool TradingShop::HasRunningBuff() const {
    return std::ranges::any_of(GetTradingEntity(EntityType::Alpaca), [](const auto& a) { return a->HasRunningBuff(); });
}

// --- Heroes

bool TradingShop::HasHero(HeroAbility hero) const { return std::ranges::count(heroIndicies, int(hero)) > 0; }

int TradingShop::GetHeroIdx(HeroAbility hero) const {
    // The result is a place in alpacas, not the hero's own number; -1 means that none has that
    // HeroIndex.
    const auto found = std::ranges::find(alpacas, int(hero), [](const auto& alpaca) { return alpaca->HeroIndex; });
    if (found != alpacas.end()) return int(found - alpacas.begin());
    engine::log::Error("Alpaca Idx Issue");
    return -1;
}

void TradingShop::useAlpacaAbility(int alpaca, HeroAbility ability) {
    const auto all = GetTradingEntity(EntityType::Alpaca);
    // The index counts among the alpacas on stage, not among all elements of the shop.
    if (!First(EntityType::Booth) || alpaca < 0 || alpaca >= int(all.size())) return;
    const auto& hero = all[std::size_t(alpaca)];
    float slowMotion = 0;
    switch (ability) {
        case HeroAbility::Robot: {
            constexpr float Interval = 0.33f, Duration = 4, Part = 0.25f, TillLaser = 3;
            // Part times Duration is 1, so the total equals the current health. It is spread over
            // twelve hits, the first one an interval after TillLaser has passed.
            hero->specialEffect_DamageOverTime(
                Interval, Duration, ToInt(float(m_match.GetCurrentHumanHealth()) * Part * Duration), true, TillLaser);
            slowMotion = 10;
            break;
        }
        case HeroAbility::Angel:
            slowMotion = 8;
            break;
        case HeroAbility::Devil:
            slowMotion = 7;
            break;
        case HeroAbility::Vampire:
            Other().LowerAttraction(0.9f, 15);
            slowMotion = 2;
            break;
        default:
            // An ability without a case leaves before anybody is slowed or the match hears of it.
            return;
    }
    // Both booths hold still except for the hero: an element in slow motion makes no hits of its
    // own in CalculateBoothDmgTick. Repeated hits such as the Robot's run on the clock and go on.
    for (const int side : {0, 1}) m_match.Booth(side).SetAllTradingElementsSlowMo({hero}, slowMotion);
    m_match.HeroActs(*hero, int(ability));
}

void TradingShop::useSaltoAbility(int alpaca) {
    constexpr float SaltoLasts = 1.1f;
    constexpr int Damage = 100;
    // The charm comes when the jump is over, for whichever guests are there by then.
    m_match.CharmClock.Later(SaltoLasts, [this] {
        m_match.DoExternalDamageToCustomers(Damage, CustomerBehaviour::DecidedSide(m_playerIdx), {0, 0, 0});
    });
}

void TradingShop::SetAllTradingElementsSlowMo(const Entities& exceptThese, float seconds) {
    // SetEntityState keeps the later end, so a longer slow motion that is already running stays.
    for (const auto& entity : tradingElementContainers)
        if (std::ranges::count(exceptThese, entity) == 0)
            entity->SetEntityState(TradingElementContainer::TradingEntityState::SlowMo, seconds);
}

}  // namespace tundrel
