#include <gtest/gtest.h>

#include <cstdio>
#include <random>

#include "economy/base_ressources_manager.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/on_screen.h"
#include "farm/base_grid_system.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/input/base_handler.h"
#include "farm/scene/farm_scene.h"
#include "framework/panel_navigator.h"
#include "trading/trading.h"
#include "tutorials/obedient_player.h"
#include "tutorials/target.h"
#include "tutorials/tutorial_manager.h"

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
    bool followsTasks = false;  // since he has lost here several times
    int chores = 0;             // on the farm, before he leaves it again

    static constexpr Vec2 Looks[] = {{1, 0}, {1, 0}, {0, -1}, {1, 0}, {-1, 0}, {-1, 0}, {0, 1}, {-1, 0}, {-1, 0}};

    static Stop Next() { return ProgressManager::Instance->GetNextLevel(); }
    static bool IsThere() {
        return FarmScene::Instance && BaseHandler::Instance->CurrentBaseUpdateState() == State::AreaMapUpdate &&
               Next().first >= 1 && Market(1, 0)->Look();
    }

    bool Tap(const Target& thing) { return player.Tap(thing); }
    bool AnswerPanel() {
        const auto panels = PanelNavigator::Instance;
        if (!panels || !panels->HasOpenPanels() || !panels->currentActivePanel) return false;
        for (const char* button : {"OpenReward/Main", "Collect", "QuestLog/ClaimRewardButton", "Lootbox/OpenButton"})
            if (Tap(button)) return true;
        if (chores == 0 && followsTasks && Tap("QuestLog/GoToButton")) return true;
        if (ui::FindShown("TradingMissionInfo/Start") && chores == 0) return SetOut();
        const auto cross = panels->currentActivePanel->object().GetInChildren<UICloseButton>();
        if (const auto area = cross ? ui::AreaOf(cross->object()) : std::nullopt)
            player.game->Tap(area->center().x, area->center().y);
        else
            player.game->Key("Escape");
        return true;
    }
    /// Without food for it he comes back in an hour, and looks after his farm.
    bool SetOut() {
        Tap("TradingMissionInfo/Start");
        player.LookOn(2);
        chores = int(std::size(Looks)) + 2;
        if (!FarmScene::Instance || !ui::FindShown("TradingMissionInfo/Start")) return ++tries > 0;
        ++breaks;
        player.game->Pause();
        player.game->Resume(3600);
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
    /// He looks round for what is ready, and whether a task is done.
    bool DoChore() {
        if (chores == 0) return false;
        if (BaseHandler::Instance->CurrentBaseUpdateState() != State::BaseSimulationUpdate) return Tap("MapButton");
        if (CollectWhatIsReady()) return true;
        if (--chores > int(std::size(Looks))) return Tap("LootBoxButton");
        if (chores == 0 || chores == int(std::size(Looks))) return Tap("QuestLogButton");  // at last for what is to do
        const Vec2 screen = ui::ScreenSize(), from = screen * 0.5f;
        player.game->Drag(from, from - Looks[chores] * screen * 0.4f);
        return true;
    }
    /// On the first place with a plus that he sees.
    bool PlaceRoom() {
        auto& grids = *BaseGridSystem::Instance;
        if (grids.baseState != BaseState::Building) return false;
        for (const auto& grid : grids.gridSystems)
            for (const auto& space : grids.GetSlotSpaces(GridId(grid->GridID))) {
                const Vec3 middle = grids.GetPossibleSlotspaceCenter(GridId(grid->GridID), space);
                const auto place = ui::PlaceOf(grid->object(), middle);
                if (!place || ui::TopmostAt(*place)) continue;
                player.game->Tap(place->x, place->y);
                return true;
            }
        player.game->Key("Escape");
        return true;
    }
    void GoOn() {
        const Target market = Market(Next().first, Next().second);
        if (Tap(market)) return;
        for (auto way = market->Way(); way; way = (*way)->Way())
            if (Tap(*way)) return;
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
    int steps = 0, since = 0, triesBefore = 0;
    for (; !IsThere() && !HasFailure(); ++steps) {
        if (steps == killedAt) {
            killed = player.Where();
            player.Kill();
            player.OpenAsPlayersDo();
        }
        if (!FarmScene::Instance || IsTaught()) {
            player.DoWhatIsShown();
        } else if (!PlaceRoom() && !player.DoWhatIsShown() && !AnswerPanel() && !DoChore()) {
            GoOn();
        }
        player.LookOn(FarmScene::Instance ? 0.5 : 2);
        if (FarmScene::Instance && std::exchange(stop, Next()) != Next()) since = steps, triesBefore = tries;
        followsTasks = tries > triesBefore + 3;
        if (steps - since > 3000 || clock::UnscaledNow() - start > Patience) {
            ADD_FAILURE() << "stuck before market " << stop.first + 1 << "-" << stop.second + 1 << ", "
                          << player.Where() << "; see " << player.KeepView("new-player-stuck");
        }
    }
    std::printf("%4.0f x %4.0f, luck %d: %s after %.0f minutes, %d matches, %d breaks; killed at %s\n", screen.x,
                screen.y, number, HasFailure() ? "stuck" : "there", (clock::UnscaledNow() - start) / 60, tries, breaks,
                killed.c_str());
}

INSTANTIATE_TEST_SUITE_P(Players, NewPlayer,
                         testing::Combine(testing::ValuesIn(ObedientPlayer::Screens), testing::Range(0, 10)));

}  // namespace tundrel
