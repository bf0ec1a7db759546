#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <deque>
#include <random>

#include "core/file_based_prefs.h"
#include "core/hints.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "economy/progress_manager.h"
#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/input/pointer.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/events.h"
#include "engine/ui/on_screen.h"
#include "farm/base_grid_system.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/input/base_handler.h"
#include "farm/scene/farm_scene.h"
#include "framework/panel_navigator.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"
#include "support/wanted.h"
#include "trading/trading.h"
#include "tutorials/acts.h"
#include "tutorials/obedient_player.h"
#include "tutorials/tutorial_manager.h"

/// Each number is the luck of one life. A hundred others are played best in a release build:
/// `SEEDS=100-199 build/play/tundrel_tests --gtest_filter='Life/*'`
namespace tundrel {

using namespace engine;

namespace {

Ref<UIPanel> TopPanel() {
    const auto panels = PanelNavigator::Instance;
    return panels && panels->HasOpenPanels() ? panels->currentActivePanel : nullptr;
}
bool IsOnFarm() { return BaseHandler::Instance && BaseHandler::Instance->IsOnFarm(); }
bool IsBuilding() { return BaseGridSystem::Instance && BaseGridSystem::Instance->baseState != BaseState::BaseIdle; }

/// He sees his farm, and may go wherever he likes.
bool IsAtHome() {
    const auto map = Target("MapButton")->Look();
    return FarmScene::Instance && FarmScene::Instance->IsOpen() && IsOnFarm() && !IsTaught() && !IsBuilding() &&
           !TopPanel() && map && map->isInReach;
}

/// His people, or his rooms, as far as a finger reaches them.
template <class Kind>
std::vector<Vec2> OnTheFarm() {
    std::vector<Vec2> places;
    if (!FarmScene::Instance) return places;
    const Box screen{Vec2(0), ui::ScreenSize()};
    for (const auto& item : Inventory::Instance().GetItemsByOwner(InventoryOwner::Me)) {
        const auto thing = Cast<Kind>(item);
        const auto area = thing && thing->SpawnedMesh ? ui::AreaOf(*thing->SpawnedMesh) : std::nullopt;
        if (area && screen.Contains(area->center()) && !ui::TopmostAt(area->center())) places.push_back(area->center());
    }
    return places;
}

/// He does what he is shown; shown nothing, he collects what is ready, takes what his tasks give, and goes to the next
/// market. When he has lost there, he goes where the game sends him.
struct NewPlayer : ObedientPlayer {
    bool isFair = true;  ///< his matches end as they end, else as his luck wants it
    int matches = 0, losses = 0, breaks = 0;

    explicit NewPlayer(int life, Vec2 screen = {1280, 720}) : ObedientPlayer(screen), m_luck(unsigned(life)) {
        isLedOn = true;
    }

    int Pick(int count) { return int(m_luck() % unsigned(count)); }
    template <class Thing>
    const Thing& PickOf(const std::vector<Thing>& things) {
        return things[std::size_t(Pick(int(things.size())))];
    }

    double Played() const { return m_playedBefore + clock::UnscaledNow(); }
    /// The game has other luck each time.
    void Open() {
        OpenAsPlayersDo();
        random::Seed(m_luck());
    }
    /// The phone needs the memory, and he opens the game again.
    void LoseGame() {
        m_playedBefore = Played();
        Kill();
        Open();
    }

    // --- What he tells

    /// What he does over and over is told twice.
    void Note(const std::string& deed) {
        constexpr std::size_t Remembered = 25;
        const auto panel = TopPanel();
        const std::string line = (FarmScene::Instance ? "" : "away, ") + Where() +
                                 (panel ? ", " + panel->object().Name() : "") + ": " + deed;
        if (std::ranges::count(m_diary, line, &Deed::second) > 1) return;
        m_diary.emplace_back(int(Played()), line);
        if (m_diary.size() > Remembered) m_diary.pop_front();
    }
    /// What he did last, where he is, and a picture of it.
    std::string Story() {
        std::string name = testing::UnitTest::GetInstance()->current_test_info()->name();
        std::ranges::replace(name, '/', '-');
        Note("is there now, see " + KeepView(name).string());
        std::string story;
        for (const auto& [second, line] : m_diary) story += "\n  " + std::to_string(second) + " s, " + line;
        return story;
    }

    // --- What he does

    void Live() {
        if (!FarmScene::Instance)
            PlayMatch();
        else if (IsTaught())
            Follow();
        else if (!PlaceRoom() && !Follow() && !AnswerPanel() && !DoChore())
            GoOn();
        LookOn(FarmScene::Instance ? 0.5 : 2);
    }
    bool Press(const Target& thing, const std::string& name) {
        const auto sight = thing->Look();
        if (!sight || !sight->isInReach) return false;
        Note("presses " + name);
        return Tap(thing);
    }
    bool Press(const char* button) { return Press(button, button); }
    bool Follow() {
        if (PressOneOf({"Message/Main", "VideoAd/Take"})) return true;  // they lie over all else
        const std::string shown = Shown();
        if (!DoWhatIsShown()) return false;
        Note("follows " + shown);
        return true;
    }
    /// Where he has lost, the game says why, and leads him to what would help.
    void PlayMatch() {
        constexpr int TapsForAdvice = 8;
        if (ui::FindShown("TradingResult/Why/Go") && Press("TradingResult/Why")) {
            ++losses;
            m_advised = TapsForAdvice;
        } else if (!Follow()) {
            const auto panel = TopPanel();
            panel && panel->object().Name() != "TradingResult" ? GoBack() : EndMatch();
        }
    }
    void EndMatch() {
        const auto match = Trading::Instance;
        if (isFair || !match || !match->IsRunning() || match->Outcome || match->IsEndless() || Pick(4)) return;
        const bool isWon = Pick(5) < 3;
        Note(isWon ? "wins" : "loses");
        match->Booth(isWon ? 0 : 1).WonCustomer = match->tradingSequence->RequiredCustomer;
    }
    bool PressOneOf(std::initializer_list<const char*> buttons) {
        return std::ranges::any_of(buttons, [&](const char* button) { return Press(button); });
    }
    bool TakePresent() {
        return PressOneOf({"ValidationPopup/Main",  // also where not all finds room
                           "OpenReward/Main", "Collect", "BreedingResult/Main", "OfficeUpgradeReward/Main"});
    }
    bool AnswerPanel() {
        if (!TopPanel()) return false;
        if (TakePresent() || PressOneOf({"QuestLog/ClaimRewardButton", "Lootbox/OpenButton"})) return true;
        if (m_advised > 0 && m_advised-- &&
            (PressOneOf({"Crafting/Main", "UseablesCrafting/Main", "DecorationCrafting/CraftButton",
                         "Alpaca/InfusePowerButton", "QuestLog/GoToButton", "EquipItem/EquipButton"}) ||
             LookForBetterPiece()))
            return true;
        if (ui::FindShown("TradingMissionInfo/Start") && m_chores == 0) return SetOut();
        GoBack();
        return true;
    }
    /// A green arrow stands beside what could be better in his booth.
    bool LookForBetterPiece() {
        for (const std::string place : {"Booth/Place0", "Booth/Place1", "Booth/Place2", "Booth/Place3"})
            if (ui::FindShown(place + "/GainUp") && Press((place + "/Names").c_str())) return true;
        return false;
    }
    /// Without food for it he comes back in an hour, and looks after his farm.
    bool SetOut() {
        LookOn(1);  // a price wants to be read
        Press("TradingMissionInfo/Start");
        LookOn(2);
        m_chores = 12;
        if (!FarmScene::Instance || !ui::FindShown("TradingMissionInfo/Start")) return ++matches > 0;
        ++breaks;
        Leave(3600);
        return true;
    }
    /// On the first place with a plus that he sees.
    bool PlaceRoom() {
        const auto grids = BaseGridSystem::Instance;
        if (!grids || grids->baseState != BaseState::Building) return false;
        for (const auto& grid : grids->gridSystems)
            for (const auto& space : grids->GetSlotSpaces(GridId(grid->GridID))) {
                const Vec3 middle = grids->GetPossibleSlotspaceCenter(GridId(grid->GridID), space);
                const auto place = ui::PlaceOf(grid->object(), middle);
                if (!place || ui::TopmostAt(*place)) continue;
                Note("puts the room there");
                game->Tap(place->x, place->y);
                return true;
            }
        GoBack();
        return true;
    }
    /// He looks round for what is ready, and whether a task is done.
    bool DoChore() {
        if (m_chores == 0) return false;
        if (!IsOnFarm()) return Press("MapButton");
        if (CollectWhatIsReady()) return true;
        --m_chores;
        if (m_chores % 6 == 0) return Press("QuestLogButton");
        if (m_chores % 6 == 1) return Press("LootBoxButton");
        const Vec2 middle = ui::ScreenSize() * 0.5f;
        const Vec2 way = middle * Vec2(Pick(2) ? 0.8f : -0.8f, 0.4f * float(Pick(3) - 1));
        game->Drag(middle - way * 0.5f, middle + way * 0.5f);
        return true;
    }
    bool CollectWhatIsReady() {
        const auto bubbles = PressableButtonSubmitManager::Instance;
        if (!bubbles) return false;
        const Box screen{Vec2(0), ui::ScreenSize()};
        for (const auto& bubble : bubbles->PressButtonUIs())
            if (const auto area = ui::AreaOf(bubble->object());
                area && screen.Contains(area->center()) && !ui::TopmostAt(area->center())) {
                Note("takes what is ready");
                game->Tap(area->center().x, area->center().y);
                return Pick(4) > 0;  // one of them may not want to be tapped
            }
        return false;
    }
    void GoOn() {
        const auto [land, number] = ProgressManager::Instance->GetNextLevel();
        const Target market = Market(land, number);
        if (Press(market, "the next market")) return;
        for (auto way = market->Way(); way; way = (*way)->Way())
            if (Press(*way, "the way to the market")) return;
    }
    void GoBack() {
        const auto panel = TopPanel();
        const auto cross = panel ? panel->object().GetInChildren<UICloseButton>() : nullptr;
        const auto area = cross ? ui::AreaOf(cross->object()) : std::nullopt;
        Note(area ? "closes it" : "goes back");
        area ? game->Tap(area->center().x, area->center().y) : game->Key("Escape");
    }
    void Leave(double seconds) {
        Note("leaves for " + std::to_string(int(seconds / 60)) + " minutes");
        game->Pause();
        game->Resume(seconds);
    }

    // --- Aside: something else, at any moment

    void StepAside() {
        constexpr const char* Buttons[] = {"QuestLogButton", "LootBoxButton",   "BuildingButton", "MenuButton",
                                           "MapButton",      "InventoryButton", "PremiumButton"};
        LookOn(0.02 * Pick(60));
        switch (Pick(14)) {
            case 0:
                Press(Buttons[Pick(int(std::size(Buttons)))]);
                break;
            case 1:
                GoBack();
                break;
            case 2:
                Note("presses back"), game->Key("Escape");
                break;
            case 3:
                CarrySomebody();
                break;
            case 4:
                Leave(Pick(60));
                break;
            case 5:
                Leave(600 * (1 + Pick(90)));
                break;
            case 6:
                Leave(Pick(2) ? 0 : 600 * Pick(90)), Note("has lost the game meanwhile"), LoseGame();
                break;
            case 7:
                Note("loses the game"), LoseGame();
                break;
            case 8:
                Note("gets a message"), TellInPanel("Hello", "A word from those who run the game");
                break;
            case 9:
                Note("rests"), LookOn(5 + Pick(40));
                break;
            case 10: {
                auto& isOnline = app::Pretend().online;
                isOnline = !isOnline.value_or(true);
                Note(*isOnline ? "has a line again" : "has no line");
                break;
            }
            default:
                PressAnything();
        }
        LookOn(0.05 * Pick(30));
    }
    void PressAnything() {
        std::vector<std::pair<Vec2, std::string>> things;
        for (const Object* root : world::Roots())
            for (const auto& button : root->GetAllInChildren<Button>())
                if (const auto& thing = button->object(); thing.Get<Rect>() && ui::WhyNotPressable(thing).empty())
                    things.emplace_back(thing.Get<Rect>()->ScreenCenter(), thing.Name());
        for (const Vec2 place : OnTheFarm<Character>()) things.emplace_back(place, "somebody");
        for (const Vec2 place : OnTheFarm<Building>()) things.emplace_back(place, "a room");
        if (things.empty()) return;
        const auto& [place, name] = PickOf(things);
        Note("presses " + name + ", just so");
        game->Tap(place.x, place.y);
    }
    void CarrySomebody() {
        const auto people = OnTheFarm<Character>(), rooms = OnTheFarm<Building>();
        if (people.empty() || rooms.empty()) return;
        Note("carries somebody elsewhere");
        game->Drag(PickOf(people), PickOf(rooms), 0.3 + 0.1 * Pick(6), 0.45);
    }

    /// Within a minute of play, by sensible taps. A lesson that goes on and a market have their own time.
    bool FindsHome() {
        constexpr double Patience = 60, AtMarket = 400, Confused = 25;
        std::string place;
        double since = Played();
        for (int i = 0; !IsAtHome(); ++i) {
            const std::string now = FarmScene::Instance ? Where() : "market";
            if (std::exchange(place, now) != now) since = Played();
            const double waited = Played() - since;
            if (waited > (FarmScene::Instance ? Patience : AtMarket)) return false;
            if (!FarmScene::Instance)
                PlayMatch();
            else if (waited > Confused && i % 2)
                GoBack();
            else if (!Follow() && !IsTaught() && !TakePresent())
                TopPanel() || IsBuilding() ? GoBack() : void(Press("MapButton"));
            LookOn(0.5);
        }
        return true;
    }

private:
    using Deed = std::pair<int, std::string>;  // the second of his play

    std::mt19937 m_luck;
    std::deque<Deed> m_diary;
    int m_chores = 0;   // on the farm, before he leaves it again
    int m_advised = 0;  // taps that he spends on what would help
    double m_playedBefore = 0;
};

}  // namespace

// --- Straight on

struct FirstDays : testing::TestWithParam<int> {};

static bool IsInSecondLand() {
    return FarmScene::Instance && ProgressManager::Instance->GetNextLevel().first >= 1 && BaseHandler::Instance &&
           BaseHandler::Instance->IsOnMap() && Market(1, 0)->Look();
}

/// From the first picture on, with nothing but what he is shown; once the phone takes the game away.
TEST_P(FirstDays, LeadToTheSecondLand) {
    constexpr double Patience = 2 * 3600;
    const Vec2 screen = ObedientPlayer::Screens[std::size_t(GetParam()) % std::size(ObedientPlayer::Screens)];
    NewPlayer player(GetParam(), screen);
    player.Open();
    const int killedAt = 30 + player.Pick(400);
    for (int step = 0; !IsInSecondLand(); ++step) {
        if (step == killedAt) player.LoseGame();
        player.Live();
        ASSERT_LT(player.Played(), Patience) << "is not there yet:" << player.Story();
    }
    std::printf("%.0f x %.0f: there after %.0f minutes, %d matches, %d of them lost, %d breaks\n", screen.x, screen.y,
                player.Played() / 60, player.matches, player.losses, player.breaks);
}

// --- Wherever he goes

struct Wandering : testing::TestWithParam<int> {
    NewPlayer player{GetParam()};

    /// A farm on which the opening is over; some markets are won, and lessons wait that come about by and by.
    void BeginLater() {
        constexpr Lesson Due[] = {Lesson::BetterShearingAlpaca, Lesson::GrowUp, Lesson::Training, Lesson::BaseSkinning};
        player.OpenFarm();
        for (int opening = 0; opening <= int(Lesson::Decoration); ++opening)
            if (const auto& repair = Tutorial::Find(Lesson(opening))->repair) repair();
        const auto next = [] { return ProgressManager::Instance->GetNextLevel(); };
        for (const std::pair goal(player.Pick(4), player.Pick(9)); next() < goal;)
            CompleteMission(next().first, next().second);
        for (const Lesson lesson : Due)
            if (player.Pick(2)) Tutorial::Find(lesson)->prepare();
        Inventory::Instance().SaveInventory(true);
        FileBasedPrefs::ManualySave();
        player.LoseGame();
    }
    void Begin() {
        if (GetParam() % 3 == 0) return BeginLater();
        player.Open();
        if (GetParam() % 3 == 1) return;
        input::TouchDown(0, {640, 360});  // skips the opening
        player.game->Run(31);
        input::TouchUp(0, {640, 360});
        player.game->Run(1);
    }
    /// Of a lesson or a hint that is over.
    static std::string WhatIsLeft() {
        using Gate = UIInputControllerBehaviour;
        if (IsTaught() || IsHintRunning()) return "";
        if (!Gate::LockedAllowedUIElement.empty() || !Gate::AllowedUniqueInterAction.empty()) return "a gate";
        if (Gate::DisableCameraMovement || Gate::DisableBaseEditing || Gate::DisableSpecialEvent) return "a ban";
        if (FileBasedPrefs::IsPaused()) return "a pause of saving";
        if (BaseRessourcesManager::IsTutorialFree()) return "prices of a lesson";
        return "";
    }
};

/// He wins and loses, and steps aside at random moments. HOURS=8 goes on for longer.
TEST_P(Wandering, LeadsHomeWithinAMinute) {
    const double end = Wanted("HOURS", 1) * 3600;
    player.isFair = false;
    const log::Capture log;
    for (Begin(); player.Played() < end;) {
        player.Live();
        if (player.Pick(14)) continue;
        for (int whims = 1 + player.Pick(3); whims > 0; --whims) player.StepAside();
        ASSERT_TRUE(player.FindsHome()) << "has not found home:" << player.Story();
        player.LookOn(1.5);
        ASSERT_EQ(WhatIsLeft(), "") << player.Story();
        for (const auto& line : log.lines())
            if (line.text != "fail no pos free")  // guests crowd at a market
                ASSERT_NE(line.level, log::Level::Error) << line.text << player.Story();
    }
}

INSTANTIATE_TEST_SUITE_P(Life, FirstDays, testing::ValuesIn(WantedSeeds(1, 6)), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(Life, Wandering, testing::ValuesIn(WantedSeeds(1, 6)), testing::PrintToStringParamName());

}  // namespace tundrel
