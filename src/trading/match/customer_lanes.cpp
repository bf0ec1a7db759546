/*
 * Keeps the lists of waiting and charmed guests and turns decisions into points. Places in the
 * waiting area pass from a pool to a guest and back through FreeAreaPos. A guest enters the stage
 * through AddCustomerToAttractionPhase and leaves it through RemoveCustomerToAttractionPhase.
 * GivePoint books the point as a flying coin first and passes it to the booth when it lands, so
 * IsDecided adds up both.
 */
#include <algorithm>

#include "economy/gamedata_handler.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "scenes/item_factory.h"
#include "trading/match/trading_match.h"

/// Who waits, who is won over, and what a decision brings.
namespace tundrel {

namespace {

// Compares addresses and does nothing if the guest isn't listed. Erasing may release his last
// owner, so the reference shouldn't be used afterwards unless something else holds him.
void Take(TradingMatch::Customers& list, const CustomerBehaviour& customer) {
    std::erase_if(list, [&](const auto& other) { return other.get() == &customer; });
}

}  // namespace

const Place* TradingMatch::GetNextInAreaStartPosTransform() {
    if (m_unusedInAreaStartPos.empty()) {
        engine::log::Error("fail no pos free");
        return &places.AttractionInitPos;  // not one of those that are given back
    }
    const auto at = m_unusedInAreaStartPos.begin() + luck.Range(0, int(m_unusedInAreaStartPos.size()));
    const Place* place = *at;
    m_unusedInAreaStartPos.erase(at);
    return place;
}

void TradingMatch::FreeAreaPos(const Place* place) {
    const auto& own = places.InAreaStartPos;
    // The range check keeps out places that were never in the pool, such as those for entering. A
    // place returned twice would be listed twice, so callers must replace or clear their pointer
    // afterwards.
    if (place >= own.data() && place < own.data() + own.size()) m_unusedInAreaStartPos.push_back(place);
}

void TradingMatch::AddCustomerToAttractionPhase(CustomerBehaviour& customer) {
    attractionCustomers.push_back(customer.shared_from_this());
    CustomerOnStage(customer, m_attractionBar);
    m_attractionBar = 1 - m_attractionBar;
    // Comes after the push, so the guest has an owner throughout. A boss returning for his next
    // round is no longer in this list, and nothing happens.
    Take(startAreaHuman, customer);
    if (attractionCustomers.size() == 1) FirstOnStage();
}

void TradingMatch::RemoveCustomerToAttractionPhase(CustomerBehaviour& customer) {
    // The bar was switched when he was added, so this gives his own: added with 0, the member
    // became 1, and 1 - 1 is 0 again.
    CustomerDecided(customer, 1 - m_attractionBar);
    PlaySound(SoundType::Trading_Sale);
    Take(attractionCustomers, customer);
}

void TradingMatch::DoExternalDamageToCustomers(int damage, DecidedSide side, engine::Vec3 position) {
    for (const auto& customer : attractionCustomers) customer->DoDamage(damage, side, false, 0, position, false, false);
}

void TradingMatch::CheckUseableEndstate(DecidedSide side) {
    // Callers ask before GivePoint, so the current point isn't included. With 10 required, 8 won
    // still allows it and 9 doesn't.
    CanUseUseable = Booth(int(side)).WonCustomer < tradingSequence->RequiredCustomer - 1 || IsEndless();
    if (side != DecidedSide::Player) return;
    for (const int hero : PlayerBooth.heroIndicies) {
        if (hero != ItemFactory::PRIRATE_HERO_INDEX) continue;
        if (luck.Range(0.0, 100.0) < ItemFactory::Instance->GetHeroSet(hero).AbilityChance)
            Collectables.SpawnCollectedable(0, true, TradingCollectableType::Dollar);
    }
}

const CustomerBehaviour* TradingMatch::Undecided() const {
    if (attractionCustomers.empty() || attractionCustomers.front()->CheckHumanLifeIsEmpty()) return nullptr;
    return attractionCustomers.front().get();
}

/// As soon as it is clear that this one is being lost, and only if one shout turns him.
bool TradingMatch::IsTrickNeeded() const {
    constexpr float Clearly = 0.12f, Surely = 1.3f;
    const auto guest = Undecided();
    if (!guest) return false;
    // At least 1, so that a guest without health doesn't cause a division by zero.
    const float whole = float(std::max(1, guest->MaxHealth()));
    const float ours = 1 - float(guest->PlayerHealth()) / whole, theirs = 1 - float(guest->EnemyHealth()) / whole;
    const float shout = GamedataHandler::GetUseableParameter("Megaphone").Value1 / 100;
    // If Value1 were 50, the factor would be 1.3 * 0.5 = 0.65: at 0.6 for them, 0.4 for us is
    // enough (above 0.39), but 0.3 is too far behind.
    return theirs - ours > Clearly && ours > Surely * (1 - shout) * theirs;
}

void TradingMatch::ShoppingAction(CustomerBehaviour& customer, DecidedSide side, bool shopAll) {
    TradingShop& booth = Booth(int(side));
    booth.ShoppingAction(customer, shopAll);
    if (booth.WonCustomer < tradingSequence->RequiredCustomer)
        Collectables.SpawnCollectedable(int(side), false, TradingCollectableType::Effort);
}

void TradingMatch::GivePoint(DecidedSide side, engine::Vec3 from, int busSize) {
    constexpr float CoinFlight = 1;
    // Counted at once, so that IsDecided knows of the point during the second its coin is in the
    // air.
    ++m_flyingCoins[int(side)];
    PointFlies(int(side), from, CoinFlight);
    Later(CoinFlight, [this, side, busSize] {
        --m_flyingCoins[int(side)];
        Booth(int(side)).wonCustomerLogic();
        if (IsEndless()) AddEndlessPointValue(busSize);
        Announce(EventName::Trading_CustomerDecideForSide, int(side));
        if (side == DecidedSide::Player) TutorialStep(Trigger::TRIGGERMAPBUTTON);
    });
}

bool TradingMatch::IsDecided() const {
    const int required = tradingSequence->RequiredCustomer;
    // With 10 required, 8 won and 2 flying already decide the match.
    return !IsEndless() && (PlayerBooth.WonCustomer + m_flyingCoins[0] >= required ||
                            EnemyBooth.WonCustomer + m_flyingCoins[1] >= required);
}

void TradingMatch::BelieveBoss(DecidedSide side) {
    if (IsEndless()) return;
    const auto next = std::ranges::find_if(startAreaHuman, [](const auto& guest) { return guest->BossNumber() == 0; });
    if (next == startAreaHuman.end()) return;
    // Copied before the erase, which destroys the list's pointer and makes the iterator invalid.
    const auto guest = *next;
    startAreaHuman.erase(next);
    guest->GoAndBuy(side);
}

}  // namespace tundrel
