#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "core/event_bus.h"
#include "core/texts.h"
#include "economy/gamedata_handler.h"
#include "engine/app/headless.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "engine/render/rig.h"
#include "engine/scene/world.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/human_model.h"
#include "game.h"
#include "items/booth_table.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/worker.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/expected_team.h"
#include "trading/trading.h"

namespace tundrel {

namespace {

/// A match of the first area between two equal teams, with a diary of all hits.
struct Diary : TradingMatch {
    explicit Diary(int mission = 4, std::uint64_t seed = 1) {
        auto sequence = std::make_shared<TradingSequence>(*TradingLoadingManager::Mission(0, mission));
        sequence->PlayerTraidingSet = sequence->EnemyTraidingSet;
        Begin(TradingType::Mission, sequence, seed);
    }
    void Hit(const CombatLogEventData& hit, engine::Vec3) override {
        damage[std::size_t(hit.DecidedSide)] += hit.DamageValue;
        lines.push_back(passedSeconds * 100000 + hit.DecidedSide * 50000 + hit.DamageValue);
    }
    void Announce(EventName event) override {
        ends += event == EventName::FinishTrading;
        if (event == EventName::FinishTrading) ended = Now();
    }
    void PointFlies(int, engine::Vec3, float) override { decided = Now(); }
    void Sold(const TradingPoduct&, int) override { ++sold; }
    void RunFor(float seconds) {
        for (const double end = Now() + double(seconds); Now() < end;) Step();
    }
    void RunToFirstGuest() {
        while (attractionCustomers.empty()) Step();
    }
    int damage[2] = {0, 0}, ends = 0, sold = 0;
    double decided = 0, ended = 0;  // the last guest, and the match
    std::vector<int> lines;
};

}  // namespace

TEST(Match, TheSameSeedIsTheSameMatchHoweverFastThePhoneIs) {
    Game game;
    Diary slow, fast, other(4, 2);
    while (!slow.runningSimulationComplete) slow.Advance(1.0f / 20);
    while (!fast.runningSimulationComplete) fast.Advance(1.0f / 120);
    while (!other.runningSimulationComplete) other.Step();
    EXPECT_EQ(slow.lines, fast.lines);
    EXPECT_EQ(slow.PlayerBooth.WonCustomer, fast.PlayerBooth.WonCustomer);
    EXPECT_NE(slow.lines, other.lines);
}

TEST(Match, RunsAtTheSpeedThatWasChosenBeforeItOpened) {
    Game game;
    Diary match;
    match.CombatSpeed = 2;  // as he left it
    match.ChooseSpeed(0);
    match.RunToFirstGuest();
    const float slow = match.TimeScale();
    match.SetTradingState(true);
    match.ChooseSpeed(1);
    match.SetTradingState(false);
    EXPECT_FLOAT_EQ(slow, 1.4f);
    EXPECT_FLOAT_EQ(match.TimeScale(), 1.8f) << "chosen while it waited";
}

TEST(Match, NothingHappensWhileItWaits) {
    Game game;
    Diary match;
    match.RunToFirstGuest();
    match.RunFor(2);
    match.SetTradingState(true);
    const auto lines = match.lines;
    const int seconds = match.passedSeconds;
    match.RunFor(10);
    EXPECT_EQ(match.lines, lines);
    EXPECT_EQ(match.passedSeconds, seconds);
    match.SetTradingState(false);
    match.RunFor(5);
    EXPECT_GT(match.lines.size(), lines.size());
}

TEST(Match, EndsOnceAndWithWhatWasReached) {
    Game game;
    Diary match;
    match.RunToFirstGuest();
    match.PlayerBooth.WonCustomer = match.tradingSequence->RequiredCustomer;
    match.FinishInistantTrade();
    match.FinishInistantTrade();
    match.RunFor(10);
    EXPECT_EQ(match.ends, 1);
    EXPECT_EQ(match.endingCondition, TradingMatch::EndingCondition::Won);
    EXPECT_TRUE(game.inventory().GetItemsByOwner(InventoryOwner::TradingObjects).empty());
}

TEST(Match, ToolsDoWhatTheySay) {
    Game game;
    Diary match;
    match.RunToFirstGuest();
    const auto& row = GamedataHandler::GetUseableParameter("Megaphone");
    const int before = match.damage[0];
    match.PlayerBooth.useUseable("Megaphone");
    EXPECT_EQ(match.damage[0] - before, int(row.Value1 / 100 * float(match.tradingSequence->HumanHealth)));

    match.PlayerBooth.useUseable("SleepingPowder");
    const auto sleeper = match.EnemyBooth.GetTradingEntity(TradingElementContainer::TradingEntityType::Alpaca)[0];
    EXPECT_EQ(sleeper->State(), TradingElementContainer::TradingEntityState::Sleeping);
    match.RunFor(GamedataHandler::GetUseableParameter("SleepingPowder").Value1 + 0.1f);
    EXPECT_EQ(sleeper->State(), TradingElementContainer::TradingEntityState::None);
}

TEST(Match, WhoNapsAndWatchesAHeroActsAfterTheLast) {
    Game game;
    using State = TradingElementContainer::TradingEntityState;
    Diary match;
    match.RunToFirstGuest();
    const auto sleeper = match.EnemyBooth.GetTradingEntity(TradingElementContainer::TradingEntityType::Alpaca)[0];
    sleeper->SetEntityState(State::Sleeping, 18);
    sleeper->SetEntityState(State::SlowMo, 2);
    match.RunFor(1);
    sleeper->SetEntityState(State::SlowMo, 20);
    match.RunFor(16.5f);
    EXPECT_EQ(sleeper->State(), State::Sleeping);
    match.RunFor(2);
    EXPECT_EQ(sleeper->State(), State::SlowMo);
    match.RunFor(2);
    EXPECT_EQ(sleeper->State(), State::None);
}

TEST(Match, TricksWaitWithTheMatch) {
    Game game;
    using State = TradingElementContainer::TradingEntityState;
    Diary match;
    match.RunToFirstGuest();
    match.PlayerBooth.useUseable("Confetti");
    match.PlayerBooth.useUseable("SleepingPowder");
    const auto sleeper = match.EnemyBooth.GetTradingEntity(TradingElementContainer::TradingEntityType::Alpaca)[0];
    const auto guest = match.attractionCustomers.front();
    match.RunFor(0.5f);
    const int health = guest->PlayerHealth();
    match.SetTradingState(true);
    match.RunFor(30);  // behind an offer
    EXPECT_EQ(guest->PlayerHealth(), health);
    EXPECT_EQ(sleeper->State(), State::Sleeping);
    match.SetTradingState(false);
    match.RunFor(GamedataHandler::GetUseableParameter("SleepingPowder").Value1 - 1);
    EXPECT_EQ(sleeper->State(), State::Sleeping);
    match.RunFor(1);
    EXPECT_EQ(sleeper->State(), State::None);
}

/// In percent of what it takes to win him.
TEST(Match, ATrickIsAskedForWhileItTurnsAGuest) {
    Game game;
    const struct {
        int ours, theirs;
        bool isAsked;
        const char* why;
    } moments[] = {{2, 6, false, "it has only begun"},     {45, 50, false, "this one is open"},
                   {30, 50, true, "lost without a trick"}, {5, 50, false, "he is lost anyway"},
                   {60, 40, false, "he is won"},           {90, 110, false, "he has decided, and is on his way"}};
    for (const auto& [ours, theirs, isAsked, why] : moments) {
        Diary match;
        match.RunToFirstGuest();
        const auto guest = match.attractionCustomers.front();
        guest->DoDamage(guest->MaxHealth() * ours / 100, CustomerBehaviour::DecidedSide::Player, false, 0, {}, false,
                        false);
        guest->DoDamage(guest->MaxHealth() * theirs / 100, CustomerBehaviour::DecidedSide::Enemy, false, 0, {}, false,
                        false);
        EXPECT_EQ(match.IsTrickNeeded(), isAsked) << why;
    }
}

TEST(Match, IsNamedInThePlayersLanguage) {
    Game game;
    const auto mission = TradingLoadingManager::Mission(0, 8);
    EXPECT_EQ(mission->Name(), "The Great Potato Race");
    texts::SetLanguage("pt");
    EXPECT_EQ(mission->Name(), "A grande corrida de batatas");
    texts::SetLanguage("en");
    EXPECT_EQ(TradingSequence().Name(), "NO Name");
}

TEST(Match, ABossGivesAPointInEachRound) {
    Game game;
    const int last = int(TradingLoadingManager::TradingBioms()[0].tradingLevel.size()) - 1;
    Diary match(last);
    while (!match.runningSimulationComplete) match.Step();
    EXPECT_EQ(std::max(match.PlayerBooth.WonCustomer, match.EnemyBooth.WonCustomer),
              match.tradingSequence->RequiredCustomer);
    EXPECT_GT(match.sold, 2) << "those who came with him believe him, and buy";
}

TEST(Match, WhoDecidesItStandsAloneInTheLight) {
    Game game;
    const int boss = int(TradingLoadingManager::TradingBioms()[0].tradingLevel.size()) - 1;
    for (const int mission : {4, boss}) {
        Diary match(mission);
        while (!match.runningSimulationComplete) match.Step();
        EXPECT_NEAR(match.ended - match.decided, 1, 0.1) << "as soon as his coin has arrived";
        const auto isInLight = [](const auto& guest) {
            return guest->customerState == CustomerBehaviour::CustomerState::Attraction;
        };
        EXPECT_EQ(std::ranges::count_if(match.allCustomer, isInLight), 1);
    }
}

TEST(Match, AngelsAndDevilsTakeBackWhatTheRivalHasWon) {
    Game game;
    for (const auto hero : {HeroAbility::Devil, HeroAbility::Angel}) {
        auto mission = std::make_shared<TradingSequence>(*TradingLoadingManager::Mission(0, 4));
        mission->PlayerTraidingSet = TradingSet();
        EquippableSpawnElement alpaca;
        alpaca.TradingElementType = TradingElementType::Alpaca;
        alpaca.TypeName = "Alpaca";
        alpaca.SpecialIndex = int(hero);
        mission->PlayerTraidingSet.spawnElements = {mission->EnemyTraidingSet.spawnElements[0], alpaca};
        TradingMatch match;
        match.Begin(TradingType::Mission, mission, 3);
        while (!match.runningSimulationComplete) match.Step();
        const bool isDevil = hero == HeroAbility::Devil;
        EXPECT_EQ(isDevil ? match.PlayerBooth.hasUsedDevilAbility : match.PlayerBooth.hasUsedAngelAbility, true);
        if (!isDevil) EXPECT_GE(match.PlayerBooth.WonCustomer, 1);
    }
}

TEST(Match, TheGoldenMegaphoneBringsThreeGuests) {
    Game game;
    Diary match;
    match.RunToFirstGuest();
    const int before = match.PlayerBooth.WonCustomer;
    match.UsePremiumUseable();
    EXPECT_TRUE(match.StoppedSimulation);
    for (const double end = match.Now() + 30; match.StoppedSimulation && match.Now() < end;) match.Step();
    EXPECT_FALSE(match.StoppedSimulation);
    match.RunFor(2);  // the coins arrive
    EXPECT_GE(match.PlayerBooth.WonCustomer + int(match.runningSimulationComplete), before + 3);
}

TEST(Match, BusesComeUntilTheTimeIsUp) {
    Game game;
    auto mission = std::make_shared<TradingSequence>(*TradingLoadingManager::Mission(0, 4));
    mission->PlayerTraidingSet = mission->EnemyTraidingSet;
    struct : TradingMatch {
        void Announce(EventName event) override { buses += event == EventName::ResetBusWaveUI; }
        int buses = 0;
    } match;
    match.Begin(TradingType::Endless, mission, 5);
    int points = 0, balloons = 0;
    while (!match.runningSimulationComplete) {
        match.Step();
        EXPECT_GE(match.GetEndlessPointValue(), points) << "points are never taken away";
        points = match.GetEndlessPointValue();
        if (match.collectableBallons.empty()) continue;
        match.UseBallon(0);
        ++balloons;
    }
    EXPECT_EQ(match.passedSeconds, match.BusModeTime);
    EXPECT_GT(match.BusModeTime, match.endlessModeSetup.StartTime);  // the first balloon brings time
    EXPECT_GT(match.waveCount, match.startWaveCount);
    EXPECT_EQ(match.buses, match.waveCount - match.startWaveCount + 1) << "each shows its seats";
    EXPECT_GT(points, 0);
    EXPECT_GT(balloons, 2);
}

TEST(Match, EveryMissionFitsItsTableAndNamesOnlyWhatThereIs) {
    Game game;
    const auto& areas = TradingLoadingManager::TradingBioms();
    ASSERT_EQ(areas.size(), 10u);
    for (std::size_t area = 0; area < areas.size(); ++area)
        for (std::size_t number = 0; number < areas[area].tradingLevel.size(); ++number) {
            SCOPED_TRACE(std::to_string(area + 1) + "-" + std::to_string(number + 1));
            const auto& mission = *areas[area].tradingLevel[number].TradingSequence;
            const auto& row = GamedataHandler::GetTradingMissionInfoData(uint(area + 1), uint(number + 1));
            EXPECT_EQ(mission.HumanHealth, row.HumanHealth);
            EXPECT_EQ(mission.RequiredCustomer, row.RequiredCustomer);
            EXPECT_EQ(mission.customerTrend, row.customerTrend);
            EXPECT_EQ(mission.IsBossMission(), mission.Boss() == "Boss" + std::to_string(area + 1));
            EXPECT_FALSE(mission.Reward.empty());
            const auto& team = mission.EnemyTraidingSet.spawnElements;
            EXPECT_TRUE(team.size() >= 3 && team.size() <= 6) << "a booth and up to five";
            for (const auto& member : team) {
                EXPECT_TRUE(game.inventory().IsAllowed(member.TypeName)) << member.TypeName;
                for (const auto& thing : member.equipedSpawnElements)
                    EXPECT_TRUE(game.inventory().IsAllowed(thing.TypeName)) << thing.TypeName;
            }
        }
}

TEST(Match, TheSceneShowsItFromTheFirstGuestToTheResult) {
    engine::Headless game;
    const char* pictures = std::getenv("PICTURES");  // a folder
    if (pictures) game.PrepareScreen();
    game.Open("scenes/Trading");
    game.RunUntil([] { return Trading::Instance && Trading::Instance->IsRunning(); }, 20);
    game.RunUntil([] { return !Trading::Instance->attractionCustomers.empty(); }, 20);
    if (pictures) {
        game.Run(2);
        game.Picture(std::filesystem::path(pictures) / "match.png");
        Trading::Instance->PlayerBooth.useUseable("Confetti");
        game.Run(4);
        game.Picture(std::filesystem::path(pictures) / "match-later.png");
    }
    game.RunUntil([] { return Trading::Instance->IsResultReady(); }, 600);
    EXPECT_NE(Trading::Instance->endingCondition, TradingMatch::EndingCondition::Draw);
}

TEST(Match, ATeamBecomesItemsAndIsTheSameAgain) {
    Game game;
    const auto mission = TradingLoadingManager::Mission(4, 10);
    const TradingSet& team = mission->EnemyTraidingSet;
    const BoothTable table = GetBoothTable(team, InventoryOwner::TradingObjects);
    TradingSet again;
    setBooth(again, *table.Booth);
    setWorker(again, table.Worker);
    setAlpaca(again, table.Alpacas);
    ASSERT_EQ(again.spawnElements.size(), team.spawnElements.size());
    EXPECT_EQ(table.Alpacas.back()->Name, team.spawnElements.back().Name);
    EXPECT_EQ(GetTrendAffinity(again, mission->customerTrend), GetTrendAffinity(team, mission->customerTrend));
    EXPECT_GT(GetSumOfPowerEstimates(again), 0);
}

TEST(Match, NumbersDontCoverEachOther) {
    engine::Headless game;
    game.Open("scenes/Trading");
    game.RunUntil([] { return Trading::Instance && !Trading::Instance->attractionCustomers.empty(); }, 120);
    Bus::TriggerEvent(EventName::ToggleCombatLog);
    game.Run(3);
    int seen = 0;
    for (int i = 0; i < 40; ++i) {
        game.Run(0.1);
        std::vector<engine::Vec3> numbers;
        for (const auto* sign : game.Find("CombatLog").Children())
            if (sign->IsActive()) numbers.push_back(sign->Position());
        for (std::size_t a = 0; a < numbers.size(); ++a)
            for (std::size_t b = 0; b < a; ++b) EXPECT_GT(glm::distance(numbers[a], numbers[b]), 50);
        seen = std::max(seen, int(numbers.size()));
    }
    EXPECT_GT(seen, 2);
}

TEST(Match, WhoIsTappedHops) {
    engine::Headless game;
    game.Open("scenes/Trading");
    game.RunUntil([] { return Trading::Instance && !Trading::Instance->attractionCustomers.empty(); }, 120);
    const auto alpaca = engine::world::Find<AlpacaModel>();
    const auto rig = alpaca->object().GetInChildren<engine::Rig>();
    const auto [low, high] = alpaca->ClickCollider()->Bounds();
    const engine::Vec2 at(engine::Camera::Main()->WorldToScreen((low + high) * 0.5f));
    const float ground = rig->object().Position().y;
    float highest = ground;
    game.Tap(at.x, at.y);
    for (int i = 0; i < 30; ++i, game.Frame()) highest = std::max(highest, rig->object().Position().y);
    EXPECT_GT(highest, ground + 0.1f);
}

/// Only who decides, or is still glad that he has, is cut out with a rim.
TEST(Match, NobodyStandsBeforeWhoIsGladOfHisChoice) {
    engine::Headless game;
    game.Open("scenes/Trading");
    int together = 0;
    for (int i = 0; i < 1200 && together < 60; ++i, game.Run(0.05)) {
        std::vector<engine::Ref<engine::Rig>> rimmed;
        for (const engine::Object* root : engine::world::Roots())
            for (const auto& guest : root->GetAllInChildren<HumanModel>())
                if (const auto rig = guest->object().GetInChildren<engine::Rig>(); rig && rig->Coat)
                    rimmed.push_back(rig);
        if (rimmed.size() < 2) continue;
        ++together;
        std::ranges::sort(rimmed, {}, [](const auto& rig) { return rig->object().WorldPosition().y; });
        EXPECT_GT(rimmed[0]->Order, rimmed[1]->Order);
    }
    EXPECT_GT(together, 10);
}

TEST(Match, GuestsWhoListenShowWhatTheyFeel) {
    engine::Headless game;
    game.Open("scenes/Trading");
    game.RunUntil([] { return Trading::Instance && !Trading::Instance->attractionCustomers.empty(); }, 120);
    Bus::TriggerEventWithID(EventName::TriggerEmote, 2);
    game.Run(0.5);
    const auto bubble = &game.Find("SpeechBubble");
    EXPECT_TRUE(bubble->IsActive());
    game.Run(3);
    EXPECT_FALSE(bubble->IsActive()) << "it goes after three seconds";
}

}  // namespace tundrel
