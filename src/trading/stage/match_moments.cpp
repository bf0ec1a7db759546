#include "trading/stage/match_moments.h"

#include <utility>

#include "core/event_bus.h"
#include "engine/scene/type.h"
#include "scenes/loading_manager.h"
#include "scenes/play_sound.h"
#include "trading/stage/match_team.h"
#include "trading/trading.h"

namespace tundrel {

using namespace engine;
using Mood = MatchTeam::Mood;

static const KnownType<MatchMoments> known;

void MatchMoments::Created() {
    Bus::StartIDListening(EventName::Trading_CustomerDecideForSide, this, &MatchMoments::CoinArrived);
    Bus::StartListening(EventName::FinishTrading, this, &MatchMoments::Closed);
}

void MatchMoments::Started() {
    Trading::Instance->ShowPoint = [this](int side, Vec3 at) { GuestWon(side, at); };
    Start(Open());
}

/// Both teams show themselves, the guests wave, and nobody stands still until the market opens.
Routine MatchMoments::Open() {
    constexpr float First = 0.1f, Next = 0.9f, Greets = 2, Apart = 0.12f, Together = 0.06f;
    co_await Until([this] { return m_stage->Team(0) && !LoadingManager::Instance; });  // now one sees them
    co_await RealSeconds(First);
    for (const int side : {0, 1}) {
        const auto team = m_stage->Team(side);
        if (!team) continue;
        team->Feel(Mood::Greeting, Greets);
        team->Hop(Apart);
        PlaySound(side == 0 ? SoundType::Alpaca_Buy : SoundType::Alpaca_Taunt);
        co_await RealSeconds(Next);
    }
    while (!Trading::Instance->IsRunning()) {
        m_stage->WaveFromHill(Greets);
        co_await RealSeconds(Next);
        for (const int side : {0, 1})
            if (const auto team = m_stage->Team(side); team && !Trading::Instance->IsRunning()) {
                team->Feel(Mood::Greeting, Next);
                team->Hop(Together, 0.7f);
            }
        co_await RealSeconds(Next);
    }
}

/// One team jumps, the other hangs its ears, and hearts fly to where he goes.
void MatchMoments::GuestWon(int side, Vec3 at) {
    constexpr float Glad = 1.7f, Sorry = 2, ForGood = 1e6f, Apart = 0.1f;
    constexpr Vec3 Hands{0.7f, 1.3f, 0};
    const auto winner = m_stage->Team(side), loser = m_stage->Team(1 - side);
    if (!winner || !loser) return;  // in the bus rush they come too fast
    const bool isLast = Trading::Instance->IsDecided();
    winner->Feel(isLast ? Mood::Winning : Mood::Glad, isLast ? ForGood : Glad);
    winner->Hop(Apart);
    loser->Feel(Mood::Sorry, isLast ? ForGood : Sorry);
    Trading::Instance->Appear(side == 0 ? "FX_HeartsPlayer" : "FX_HeartsRival",
                              at + Vec3(side == 0 ? -Hands.x : Hands.x, Hands.y, 0), 2);
    PlaySound(side == 0 ? SoundType::Alpaca_Buy : SoundType::Alpaca_Taunt);
    m_stage->BossLikes(side);
}

void MatchMoments::CoinArrived(int side) {
    constexpr float Cheers = 2.2f;
    constexpr Vec3 Sky{0, 6, 0};
    const auto& match = *Trading::Instance;
    const int ours = match.PlayerBooth.WonCustomer, theirs = match.EnemyBooth.WonCustomer;
    if (match.IsEndless() || ours == theirs) return;
    const int leader = ours > theirs ? 0 : 1, before = std::exchange(m_leader, leader);
    if (before < 0 || before == leader || match.AnyPlayerIsFinish()) return;
    m_stage->CheerFromHill(leader, Cheers);
    m_stage->Team(leader)->Feel(Mood::Glad, Cheers);
    m_stage->Team(leader)->Hop(0);
    Trading::Instance->Appear(leader == 0 ? "FX_LeadPlayer" : "FX_LeadRival", Sky, 4);
    Start(Shout(leader));
}

/// Many cheers for us; for the rival a surprised "oh", and he teases.
Routine MatchMoments::Shout(int side) {
    constexpr float Apart = 0.09f;
    constexpr int Voices = 6;
    const bool isOurs = side == 0;
    const auto woman = isOurs ? SoundType::Humans_FemaleCheer : SoundType::Humans_FemaleReaction;
    const auto man = isOurs ? SoundType::Humans_MaleCheer : SoundType::Humans_MaleReaction;
    PlaySound(SoundType::Useable_Confetti);
    PlaySound(isOurs ? SoundType::Alpaca_Buy : SoundType::Alpaca_Taunt);
    for (int voice = 0; voice < Voices; ++voice) {
        PlaySound(voice % 2 == 0 ? woman : man);
        co_await RealSeconds(Apart);
    }
}

void MatchMoments::Closed() {
    constexpr float TillResult = 4;
    const auto& match = *Trading::Instance;
    if (match.IsEndless()) return;
    const int winner = match.endingCondition == TradingMatch::EndingCondition::Won ? 0 : 1;
    m_stage->CheerFromHill(winner, TillResult);
}

}  // namespace tundrel
