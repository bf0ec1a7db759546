#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "engine/app/headless.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/worker.h"
#include "support/new_farm.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/match/trading_match.h"

namespace tundrel {

/// Who begins today and goes straight to the market finds a team at his booth, and wins the first three with it.
TEST(FirstMarket, IsWonByANewFarm) {
    engine::Headless game;
    OpenFarm(game);
    for (int number = 0; number < 3; ++number) {
        const auto mission = TradingLoadingManager::Mission(0, number);
        Bus::TriggerEventGeneric(EventName::OpenTradingMissionInfoUI,
                                 {EventArgSpec(TradingLevel{mission}, {.ID = 0, .valueInt = number})});
        game.Run(0.7);
        EXPECT_EQ(Booth::GetBoothAlpaca().size(), 1u);
        EXPECT_EQ(Booth::GetBoothWorker().size(), 1u);
        constexpr int Matches = 15;
        int won = 0;
        for (int seed = 0; seed < Matches; ++seed) {
            TradingMatch match;
            match.Begin(TradingType::Mission, std::make_shared<TradingSequence>(*mission), std::uint64_t(seed));
            while (!match.runningSimulationComplete) match.Step();
            won += match.endingCondition == TradingMatch::EndingCondition::Won;
        }
        EXPECT_EQ(won, Matches) << "mission " << number + 1;
    }
}

}  // namespace tundrel
