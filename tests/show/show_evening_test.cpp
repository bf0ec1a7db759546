#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <optional>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "economy/base_ressources_manager.h"
#include "economy/progress_manager.h"
#include "engine/app/headless.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"
#include "engine/ui/on_screen.h"
#include "farm/jobs/process_manager.h"
#include "game/game_data_manager.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "scenes/item_factory.h"
#include "scenes/scene_management.h"
#include "show/show_entry.h"
#include "show/show_manager.h"
#include "show/ui_talent_show_result.h"
#include "support/killed_phone.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "tutorials/tutorial_manager.h"
#include "ui/ui_director_trading.h"
#include "world/map/over_world_manager.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr auto Me = InventoryOwner::Me;

/// PICTURES=folder shows the evening, SIZE=1600x720 on another screen.
struct ShowEvening : testing::Test {
    const std::filesystem::path home = std::filesystem::temp_directory_path() / "show";
    const char* const pictures = std::getenv("PICTURES");
    std::optional<Headless> game;

    void SetUp() override { Begin(home); }
    void TearDown() override {
        game.reset();
        for (const char* copy : {"", "-killed"}) std::filesystem::remove_all(home.string() + copy);
    }

    void Begin(const std::filesystem::path& where) {
        std::filesystem::create_directories(where);
        game.reset();
        game.emplace(WantedScreen(), where);
        if (pictures) game->PrepareScreen();
        OpenFarm(*game);
    }
    void Picture(const std::string& name) {
        if (pictures) game->Picture(std::filesystem::path(pictures) / (name + ".png"));
    }
    void Press(const char* element) {
        game->Press(element);
        game->Run(0.6);
    }
    static bool IsSeen(const char* element) { return bool(ui::FindShown(element)); }
    static int TicketsLeft() {
        return int(ProcessManager::Instance->GetExternalEventData(ExternalProcess::TalentTicketCounter, 0));
    }

    /// Five alpacas, and all lessons up to the show's own.
    static void GrowUp() {
        constexpr BiomLevel Story{2, 2};
        ProgressManager::Instance->ResetProgress(&Story, true);
        LearnEverything();
        TutorialManager::MayBegin = true;
        for (const auto& alpaca : GetAlpacas(talent_show::RollRivals(14), Me))
            alpaca->SetCombatStats({{StatType::BaseAttraction, 40}, {StatType::EntertainmentAttraction, 20}});
    }
    void GoBackstage() {
        Press("MapButton");
        game->RunUntil([] { return !world::Find<OverWorldManager>()->IsBlending(); });
        Press("TalentShow");
        game->RunUntil([] { return IsSeen("TalentShow/Start"); });
    }
    void ChooseTeam() {
        for (const char* place : {"TalentShow/Slot1", "TalentShow/Slot2", "TalentShow/Slot3"}) {
            Press(place);
            if (place == std::string("TalentShow/Slot3")) Picture("2-pick");
            Press("Choice/Alpaca1");
        }
    }
    void ListenToTheHost() {
        game->RunUntil([] { return IsSeen("Dialog/Next"); }, 20);
        while (IsSeen("Dialog")) {
            game->Tap(640, 100);
            game->Run(0.3);
        }
    }
    /// Sends the first one who doesn't rest, five times.
    void Perform() {
        for (int turn = 0; turn < talent_show::CategoryCount; ++turn) {
            const auto show = ShowManager::Instance;
            game->RunUntil([&] { return !show->Islocked && IsSeen("PlayerTag") == false && IsSeen("EnemyTag"); }, 20);
            game->Run(2.5);
            Picture("4-turn-" + std::to_string(turn));
            game->Press(turn % 2 == 0 ? "Card1" : "Card2");
            EXPECT_TRUE(show->Islocked);
            game->Press("Card3");  // one is enough
            game->Run(1);
            Picture("5-sent-" + std::to_string(turn));
            game->RunUntil([&] { return int(show->decided.size()) == turn + 1; });
            game->Run(0.7);
            Picture("6-decided-" + std::to_string(turn));
        }
    }
    UI_TalentShowResult& Cards() {
        game->RunUntil([] { return IsSeen("TalentShowResult"); });
        game->Run(UI_TalentShowResult::LOCK_TIME + 0.5);
        return *game->Find("TalentShowResult").Get<UI_TalentShowResult>();
    }
    void PlayShow() {
        GoBackstage();
        ChooseTeam();
        Picture("2-team");
        Press("TalentShow/Start");
        game->RunUntil([] { return bool(ShowManager::Instance); });
        ListenToTheHost();
        Perform();
        ListenToTheHost();
    }
};

TEST_F(ShowEvening, FromTheMapToTheCardsAndHome) {
    GrowUp();
    GoBackstage();
    Picture("1-backstage");
    Press("TalentShow/Start");
    EXPECT_TRUE(IsSeen("TalentShow/Start")) << "nobody comes along yet";
    EXPECT_EQ(TicketsLeft(), 3);
    ChooseTeam();
    Picture("2-team");
    Press("TalentShow/Start");
    game->RunUntil([] { return bool(ShowManager::Instance); });
    EXPECT_FALSE(GameDataManager::CanSaveState());
    game->RunUntil([] { return IsSeen("Dialog/Next"); }, 20);
    EXPECT_TRUE(GameDataManager::CanSaveState());
    game->Run(1);
    Picture("3-host");
    ListenToTheHost();
    Perform();
    ListenToTheHost();
    auto& show = *ShowManager::Instance;
    EXPECT_EQ(show.decided.size(), 5u);
    EXPECT_TRUE(HasLearned(Lesson::TalentShow));
    auto& result = Cards();
    Picture("7-cards");
    const int stars = result.RewardTokens();
    EXPECT_EQ(stars, show.playerPoints);
    EXPECT_GE(stars, 1);
    for (int card = 1; card <= stars + 1; ++card) Press(("Card" + std::to_string(card)).c_str());
    EXPECT_EQ(result.RewardTokens(), 0);
    Picture("8-turned");
    game->Key("Escape");
    game->Run(2);
    Picture("9-leaving");
    game->RunUntil(IsOnFarm, 60);
    game->Run(1);
    EXPECT_EQ(TicketsLeft(), 2);
    EXPECT_EQ(ProgressManager::Instance->GetRawValue("PTBRM").currentValue(), 1);
    EXPECT_TRUE(Inventory::Instance().GetItemsByOwner(InventoryOwner::TradingObjects).empty());
}

TEST_F(ShowEvening, ATurnedCardStaysPaidWhenTheAppIsKilled) {
    GrowUp();
    Purse().AlpacaCoins = Purse().GetAlpacaCoinLimit() - 10;
    PlayShow();
    auto& result = Cards();
    const auto reward = result.RewardOrder().front();
    const std::string type = talent_show::TypeOf(reward);
    const auto owned = [&] {
        return type == BaseRessourcesManager::ALPACACOINKEY    ? Purse().AlpacaCoins
               : type == BaseRessourcesManager::FOODKEY        ? Purse().Food
               : type == BaseRessourcesManager::PREMIUMCOINKEY ? Purse().PremiumCoins
                                                               : Inventory::Instance().GetCountByType(type);
    };
    const int before = owned();
    game->Press("Card5");
    FileBasedPrefs::WaitForWriter();
    const int after = owned(), starsLeft = result.RewardTokens();
    EXPECT_GT(after, before) << type;
    const auto saved = FileBasedPrefs::LoadOrNew<talent_show::OpenCards>(talent_show::OpenCards::SaveKey);
    EXPECT_EQ(int(saved.rewards.size()), starsLeft) << "the others are still his";
    const std::string killed = home.string() + "-killed";
    CopyKilledHome(home, killed);
    game.reset();
    std::filesystem::copy(home / "headless-clock.txt", killed);  // the day goes on all the same
    Begin(killed);
    EXPECT_EQ(owned(), after) << type;
    EXPECT_EQ(TicketsLeft(), 2) << "it has been seen to its end";
}

/// The battery dies while the cards lie there: pass and stars were gone.
TEST_F(ShowEvening, StarsThatAreLeftArePaidAtTheNextStart) {
    GrowUp();
    const int before = Purse().PremiumCoins;
    using enum TalentReward;
    talent_show::OpenCards{{LegendaryDiamonds, EpicDiamonds}}.Store();
    const int promised = talent_show::AmountOf(LegendaryDiamonds) + talent_show::AmountOf(EpicDiamonds);
    ASSERT_GT(promised, 0);
    FileBasedPrefs::ManualySave();
    FileBasedPrefs::WaitForWriter();
    for (int start = 0; start < 2; ++start) {
        Begin(home);
        EXPECT_EQ(Purse().PremiumCoins, before + promised) << "each star once";
    }
}

TEST_F(ShowEvening, GoesOnWithoutItsStage) {
    GrowUp();
    const log::Capture lines;
    auto herd = Inventory::Instance().GetAllFarmAlpacas(true);
    herd.resize(talent_show::TeamSize);
    talent_show::Prepare(herd);
    GameDataManager::Instance->DynamicBundles = {"nowhere"};
    Bus::TriggerIdValueEvent(EventName::LoadLevel, -1, -1);
    game->RunUntil([] { return bool(ShowManager::Instance); }, 20);
    ListenToTheHost();
    Perform();
    ListenToTheHost();
    EXPECT_GE(Cards().RewardTokens(), 1);
}

TEST_F(ShowEvening, AShowThatCannotBeReachedCostsNothing) {
    GrowUp();
    GoBackstage();
    const log::Capture lines;
    for (auto& scene : SceneManagement::Instance->m_allScenes)
        if (scene.m_windowName == "TalentShow") scene.assetBundlePath = "nowhere";
    for (int tries = 0; tries < 2; ++tries) {
        ChooseTeam();
        Press("TalentShow/Start");
        game->Run(3);
        EXPECT_FALSE(ShowManager::Instance);
        EXPECT_EQ(TicketsLeft(), 3);
        Bus::TriggerEvent(EventName::ScreenCancel);  // the message
        game->Run(0.6);
        Bus::TriggerEvent(EventName::ScreenCancel);
        game->Run(0.6);
        Bus::TriggerEvent(EventName::OpenTalentShowPanel);
        game->Run(0.6);
    }
}

/// Without a point the hen brings a star, and a princess always brings one more.
TEST(ShowResult, NobodyGoesWithoutAStar) {
    const struct {
        int points;
        bool hasPrincess;
        const char* shown;  // while the cards are dealt
        int stars;
    } evenings[] = {{0, false, "0", 1}, {0, true, "0", 1}, {5, true, "5", 6}};
    for (const auto& evening : evenings) {
        Headless game;
        game.Open("scenes/Theatre");
        game.RunUntil([] { return ShowManager::Instance && !ShowManager::Instance->playerAlpaca.empty(); });
        game.Run(0.5);
        auto& show = *ShowManager::Instance;
        show.playerPoints = evening.points;
        if (evening.hasPrincess) show.playerAlpaca.back()->HeroIndex = ItemFactory::PRINCESS_HERO_INDEX;
        Bus::TriggerEvent(EventName::OpenTradingResultUI);
        game.Run(1);
        game.Expect("Tokens/Count", evening.shown);
        auto& result = *game.Find("TalentShowResult").Get<UI_TalentShowResult>();
        game.Press("Card1");
        EXPECT_EQ(result.RewardTokens(), evening.stars) << "the cards are still being dealt";
        if (const char* pictures = std::getenv("PICTURES"))
            game.Picture(std::filesystem::path(pictures) / ("stars-" + std::to_string(evening.stars) + ".png"));
        game.Run(UI_TalentShowResult::LOCK_TIME);
        game.Expect("Tokens/Count", std::to_string(evening.stars));
        EXPECT_EQ(talent_show::RarityOf(result.RewardOrder().front()), Rarity::rare);
        game.Press("Card1");
        game.Press("Card1");
        EXPECT_EQ(result.RewardTokens(), evening.stars - 1);
    }
}

}  // namespace
}  // namespace tundrel
