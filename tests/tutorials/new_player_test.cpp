#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <random>

#include "economy/base_ressources_manager.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/on_screen.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/input/base_handler.h"
#include "farm/scene/farm_scene.h"
#include "trading/trading.h"
#include "tutorials/obedient_player.h"
#include "tutorials/target.h"
#include "tutorials/tutorial_manager.h"
#include "ui/framework/panel_navigator.h"

namespace tundrel {

using namespace engine;
using State = BaseHandler::BaseUpdateState;

namespace {

/// From the first picture to the second land. He does what he is shown; shown nothing, he collects what is ready, takes
/// what his tasks give, and goes to the next market. Once his battery is empty. It takes minutes for all:
/// `GTEST_ALSO_RUN_DISABLED_TESTS=1 build/play/tundrel_tests --gtest_filter='*NewPlayer*'`
struct NewPlayer : testing::TestWithParam<std::tuple<Vec2, int>> {
    using Stop = std::pair<int, int>;

    ObedientPlayer player{std::get<0>(GetParam())};
    std::mt19937 luck{unsigned(std::get<1>(GetParam()))};
    int tries = 0, breaks = 0;

    static Stop Next() { return ProgressManager::Instance->GetNextLevel(); }
    static bool IsThere() {
        return FarmScene::Instance && BaseHandler::Instance->CurrentBaseUpdateState() == State::AreaMapUpdate &&
               Next().first >= 1 && Market(1, 0)->Look();
    }

    bool AnswerPanel() {
        const auto panels = PanelNavigator::Instance;
        if (!panels || !panels->HasOpenPanels() || !panels->currentActivePanel) return false;
        for (const char* button : {"OpenReward/Main", "Collect", "QuestLog/ClaimRewardButton", "RewardPanel/Main"})
            if (player.Tap(button)) return true;
        if (ui::FindShown("TradingMissionInfo/Start")) return SetOut();
        const auto cross = panels->currentActivePanel->object().GetInChildren<UICloseButton>();
        if (const auto area = cross ? ui::AreaOf(cross->object()) : std::nullopt)
            player.game->Tap(area->center().x, area->center().y);
        else
            player.game->Key("Escape");
        return true;
    }
    /// Without food for it he looks after his farm, and comes back in an hour.
    bool SetOut() {
        if (player.Tap("TradingMissionInfo/Start")) ++tries;
        player.LookOn(2);
        if (!FarmScene::Instance || !ui::FindShown("TradingMissionInfo/Start")) return true;
        player.game->Key("Escape");
        player.LookOn(0.5);
        ++breaks;
        player.game->Pause();
        player.game->Resume(3600);
        if (const auto panels = PanelNavigator::Instance; panels && panels->HasOpenPanels()) player.game->Key("Escape");
        player.Tap("MapButton");
        return true;
    }
    bool CollectWhatIsReady() {
        const auto bubbles = PressableButtonSubmitManager::Instance;
        if (!bubbles || BaseHandler::Instance->CurrentBaseUpdateState() != State::BaseSimulationUpdate) return false;
        const Box screen{Vec2(0), ui::ScreenSize()};
        for (const auto& bubble : bubbles->PressButtonUIs())
            if (const auto area = ui::AreaOf(bubble->object());
                area && screen.Contains(area->center()) && !ui::TopmostAt(area->center())) {
                player.game->Tap(area->center().x, area->center().y);
                return luck() % 4 > 0;  // one of them may not want to be tapped
            }
        return false;
    }
    void GoOn() {
        const Target market = Market(Next().first, Next().second);
        if (player.Tap(market)) return;
        for (auto way = market->Way(); way; way = (*way)->Way())
            if (player.Tap(*way)) return;
    }
};

}  // namespace

TEST_P(NewPlayer, DISABLED_ReachesTheSecondLand) {
    constexpr double Patience = 6 * 3600;
    const auto [screen, number] = GetParam();
    const int killedAt = 30 + int(luck() % 400);
    player.isLedOn = true;
    player.OpenAsPlayersDo();
    random::Seed(std::uint64_t(number));
    const double start = clock::UnscaledNow();
    std::string killed;
    Stop stop{-1, -1};
    int steps = 0, since = 0;
    for (; !IsThere() && !HasFailure(); ++steps) {
        if (steps == killedAt) {
            killed = player.Where();
            player.Kill();
            player.OpenAsPlayersDo();
        }
        if (!FarmScene::Instance || IsTaught()) {
            player.DoWhatIsShown();
        } else if (!player.DoWhatIsShown() && !AnswerPanel() && !CollectWhatIsReady()) {
            GoOn();
        }
        player.LookOn(FarmScene::Instance ? 0.5 : 2);
        if (FarmScene::Instance && std::exchange(stop, Next()) != Next()) since = steps;
        if (steps - since > 3000 || clock::UnscaledNow() - start > Patience) {
            player.game->Picture(std::filesystem::temp_directory_path() / "new-player-stuck.png");
            ADD_FAILURE() << "stuck before market " << stop.first + 1 << "-" << stop.second + 1 << ", "
                          << player.Where();
        }
    }
    std::printf("%4.0f x %4.0f, luck %d: %s after %.0f minutes, %d matches, %d breaks; killed at %s\n", screen.x,
                screen.y, number, HasFailure() ? "stuck" : "there", (clock::UnscaledNow() - start) / 60, tries, breaks,
                killed.c_str());
}

INSTANTIATE_TEST_SUITE_P(Players, NewPlayer,
                         testing::Combine(testing::ValuesIn(ObedientPlayer::Screens), testing::Range(0, 10)));

}  // namespace tundrel
