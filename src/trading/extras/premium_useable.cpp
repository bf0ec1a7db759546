/*
 * Runs the megaphone call from tap to departure. UsePremiumUseable switches the trading state on,
 * creates the crowd and registers MoveCrowd as a repeated step; MoveCrowd returns true while it
 * needs more steps. Its last step drops premiumCustomer and switches the trading state off again.
 */
#include "trading/match/trading_match.h"

/// The golden megaphone calls a whole crowd to the player's booth.
namespace tundrel {

bool TradingMatch::CheckPremiumUseableCondition(bool ignoreStart) const {
    return (ignoreStart || passedSeconds != 0) && !AnyPlayerIsFinish();
}

void TradingMatch::UsePremiumUseable() {
    constexpr float CallLasts = 1.75f, TillCrowdComes = 0.1f;
    PlaySound(SoundType::Premium_Megaphone);
    SetTradingState(true);
    Announce(EventName::TriggerPremiumUseable);
    Later(CallLasts, [this] { Announce(EventName::TriggerPremiumUseable); });
    // It is there at once: whoever taps again meanwhile would pay for a second one.
    premiumCustomer = std::make_shared<PremiumCrowd>(
        PremiumCrowd{.position = places.CustomerPremiumSpawn.position, .waitsUntil = Now() + double(TillCrowdComes)});
    // The captured copy keeps the crowd alive while MoveCrowd, which holds it only by reference,
    // sets premiumCustomer to null.
    Each([this, crowd = premiumCustomer] { return MoveCrowd(*crowd); });
}

/// Runs to the booth, buys, and leaves; meanwhile the match waits.
bool TradingMatch::MoveCrowd(PremiumCrowd& crowd) {
    constexpr float InAHurry = 1.7f, BuysFrom = 2.5f, TimeToBuy = 1.2f, BetweenCoins = 0.3f;
    if (Now() < crowd.waitsUntil) return true;
    const auto& own = places.sides[0];
    const engine::Vec3 target = crowd.isLeaving ? own.LeavingPos.position : own.CustomerBoothPoints[2].position;
    crowd.position = engine::MoveTowards(crowd.position, target, MOVESPEEDRUN * InAHurry * StepSeconds);
    if (glm::distance(crowd.position, target) <= BuysFrom) crowd.isBuying = true;
    // Exact comparison is enough only because MoveTowards ends on the target itself instead of
    // stepping past it.
    if (crowd.position != target) return true;

    if (!crowd.isLeaving) {
        crowd.isLeaving = true;
        crowd.waitsUntil = Now() + double(TimeToBuy);
        Collectables.SpawnCollectedable(0, false, TradingCollectableType::Effort);
        // The coins start after 0, 0.3 and 0.6 seconds, within the 1.2 seconds of buying. The
        // position is captured by value because the crowd walks on afterwards.
        for (int coin = 0; coin < 3; ++coin)
            Later(BetweenCoins * float(coin), [this, from = crowd.position] {
                CheckUseableEndstate(DecidedSide::Player);
                GivePoint(DecidedSide::Player, from + engine::Vec3(0, 1, 0), GetBusHumanAmount());
            });
        return true;
    }
    PlaySound(SoundType::Trading_Sale);
    premiumCustomer = nullptr;
    SetTradingState(false);
    return false;
}

}  // namespace tundrel
