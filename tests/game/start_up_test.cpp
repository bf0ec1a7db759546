/*
 * Brings a GameDataManager up on prepared preferences and downloaded files and checks what the
 * start makes of them: options and language, old tutorial records, item types and loading bars.
 * Most tests talk to the game through FileBasedPrefs, so a record has to be stored before the
 * migration or the start that should see it. The loading test sets static hooks of GameDataManager
 * instead and has to clear them again.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "core/file_based_prefs.h"
#include "core/quest_progress.h"
#include "core/texts.h"
#include "core/unbiased_time.h"
#include "economy/progress_manager.h"
#include "engine/app/system.h"
#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/data/files.h"
#include "game/game_data_manager.h"
#include "game/save_migration.h"
#include "items/inventory.h"
#include "support/frames.h"
#include "tutorials/tutorial_manager.h"

using namespace tundrel;
using testing::ElementsAre;
using Language = OptionsSettings::LanguageOption;

namespace {

GameDataManager& StartGame() {
    engine::Object::Make("Clock").Add<UnbiasedTime>();
    return engine::Object::Make("Game").Add<GameDataManager>();
}

// Level -1 stands for a story in which nothing is completed yet; the migration looks at this
// record as well as at the tutorials.
void StoreStory(int biom, int level) {
    FileBasedPrefs::Store("PSK", ProgressProfil{.CompletedLevel = {biom, level}}, false);
}

TutorialSave StoredTutorials() { return FileBasedPrefs::Load<TutorialSave>("TUTS").value(); }

/// A bundle with one text, as the server would send it.
void Download(const std::string& file, const std::string& text) {
    std::filesystem::create_directories(engine::bundles::DownloadsPath());
    const auto bytes = engine::archive::Write({{"types", engine::archive::Kind::Text, text}});
    engine::ReplaceFile(std::filesystem::path(engine::bundles::DownloadsPath()) / file, bytes);
}

}  // namespace

TEST(StartUp, AFreshInstallSpeaksTheDevicesLanguage) {
    // A region in brackets does not hinder the match, and a language without an option of its own
    // falls back to English.
    const std::pair<const char*, Language> devices[] = {{"German", Language::DE},
                                                        {"Portuguese (Brazil)", Language::PT},
                                                        {"Klingon", Language::EN},
                                                        {"Russian", Language::RU}};
    for (const auto& [device, language] : devices) EXPECT_EQ(OptionsSettings::GetInitLanguageOption(device), language);

    // The start picks the language when it finds no stored options, so the device has to be set up
    // first.
    engine::app::Pretend().language = "German";
    auto& game = StartGame();
    EXPECT_EQ(game.OptionsSetting().Language, Language::DE);
    EXPECT_EQ(texts::Language(), "de");
    EXPECT_EQ(
        FileBasedPrefs::GetString("options"),
        R"({"MusicVolume":true,"SFXVolume":true,"Language":1,"ViewCombat":false,"CombatSpeed":0,"SAVEGAME_VERSION":1})");
    EXPECT_FALSE(FileBasedPrefs::HasKey("TUTS"));
}

TEST(StartUp, TheGameHasOneManagerForAllScenes) {
    auto& game = StartGame();
    // The second manager gives way while it is being added: its component is dead afterwards, and
    // Instance still points to the first one, even across a change of scene.
    auto& second = engine::Object::Make("Second").Add<GameDataManager>();
    EXPECT_FALSE(second.IsAlive());
    engine::world::BeginScene("Trading");
    EXPECT_EQ(GameDataManager::Instance, &game);
    PlayFrames(3);
    EXPECT_TRUE(game.InitLoaded());  // also where nothing can be downloaded
    EXPECT_TRUE(Inventory::Instance().IsAllowed("Socks"));
}

TEST(StartUp, OptionsAreStoredAndReadBack) {
    auto& game = StartGame();
    auto options = game.OptionsSetting();
    options.Language = Language::FR;
    options.MusicVolume = false;
    game.setOptions(options);
    game.ResetOptions(false);
    EXPECT_EQ(texts::Language(), "fr");
    EXPECT_FALSE(game.OptionsSetting().MusicVolume);
    // A text that cannot be parsed gives the defaults: the music, stored as off, is on again.
    FileBasedPrefs::SetString("options", "{broken", false);
    game.ResetOptions(false);
    EXPECT_TRUE(game.OptionsSetting().MusicVolume);
}

TEST(StartUp, TheStoryIsAtOrBeyondAMission) {
    EXPECT_FALSE(GameDataManager::AllreadyCompleted(0, 0));
    StoreStory(1, 2);
    // The biom is compared before the level: with {1, 2} stored, {0, 9} is done although 9 is
    // above 2, and {2, 0} is not.
    for (const auto& [biom, level, isDone] :
         {std::tuple{1, 2, true}, {1, 1, true}, {0, 9, true}, {1, 3, false}, {2, 0, false}})
        EXPECT_EQ(GameDataManager::AllreadyCompleted(biom, level), isDone) << biom << "," << level;
}

// State 1 is raised to 2 and the steps get new numbers: the running step 20 becomes 8. The list
// comes out sorted and can grow, here from four entries to five. The second call has to leave
// state 2 alone, because numbers moved twice would name other steps.
TEST(OldSaves, GuidedStepsAreRenumbered) {
    StoreStory(0, 5);
    FileBasedPrefs::Store(
        "TUTS",
        TutorialSave{
            .isRunning = true, .TutorialIndex = 20, .completedTutorials = {7, 10, 20, 23}, .TutorialSaveState = 1},
        false);
    EXPECT_EQ(MigrateTutorialSave(true), OldSave::Converted);
    EXPECT_THAT(StoredTutorials().completedTutorials, ElementsAre(6, 7, 8, 20, 22));
    EXPECT_EQ(StoredTutorials().TutorialIndex, 8);
    EXPECT_EQ(StoredTutorials().TutorialSaveState, 2);
    EXPECT_TRUE(StoredTutorials().isRunning);
    EXPECT_EQ(MigrateTutorialSave(true), OldSave::Current);
}

TEST(OldSaves, WhoHasDoneTheBasicsHasDoneTheirTasks) {
    // QUID and QUV belong together by position. Dropping the ids 9 and 10 has to drop their values
    // 2 and 4 too, which leaves 3 with 1 and 12 with 3.
    QuestProgress progress;
    progress.QUID = {3, 9, 12, 10};
    progress.QUV = {1, 2, 3, 4};
    FileBasedPrefs::Store("QPSK", progress, false);
    FileBasedPrefs::Store(
        "TUTS",
        TutorialSave{
            .isRunning = true, .TutorialIndex = 4, .completedTutorials = {0, 5, 8, 99}, .TutorialSaveState = 1},
        false);
    // The result fills the gap from 1 to 4 and drops 99. The running step 4 is thereby done, so
    // the index is 5 and nothing runs any more.
    MigrateTutorialSave(true);
    EXPECT_THAT(StoredTutorials().completedTutorials, ElementsAre(0, 1, 2, 3, 4, 5, 9));
    EXPECT_EQ(StoredTutorials().TutorialIndex, 5);
    EXPECT_FALSE(StoredTutorials().isRunning);
    progress = FileBasedPrefs::Load<QuestProgress>("QPSK").value();
    EXPECT_THAT(progress.QUID, ElementsAre(3, 12));
    EXPECT_THAT(progress.QUV, ElementsAre(1, 3));
}

TEST(OldSaves, OnlyThoseThatNeverGotPastTheFirstStepsAreAbandoned) {
    struct Case {
        int state;
        std::vector<int> completed;
        int level;
        bool rootStarted;
        OldSave result;
    };
    // The first row is abandoned: state 0, no completed step, level -1 and a started root. Each of
    // the next three rows changes one of these and is converted instead. With state 1, step 3 and
    // level 3 are still too little, and state 2 is current even with nothing completed.
    const Case cases[] = {{0, {}, -1, true, OldSave::Abandoned},  {0, {}, -1, false, OldSave::Converted},
                          {0, {3}, -1, true, OldSave::Converted}, {0, {}, 4, true, OldSave::Converted},
                          {1, {3}, 3, true, OldSave::Abandoned},  {2, {}, -1, true, OldSave::Current}};
    for (const auto& [state, completed, level, rootStarted, result] : cases) {
        StoreStory(0, level);
        FileBasedPrefs::Store("TUTS", TutorialSave{.completedTutorials = completed, .TutorialSaveState = state}, false);
        EXPECT_EQ(MigrateTutorialSave(rootStarted), result) << state << " " << level;
    }

    // An empty record goes through a whole start this time. The reset has to reach other records
    // too, hence the marker in ACHS.
    FileBasedPrefs::Store("TUTS", TutorialSave{}, false);
    FileBasedPrefs::SetString("ACHS", "old", false);
    StoreStory(0, -1);
    engine::log::Capture log;
    StartGame();
    EXPECT_TRUE(log.Has("ResetSavegame"));
    EXPECT_EQ(StoredTutorials().TutorialSaveState, 2);
    EXPECT_NE(FileBasedPrefs::GetString("ACHS"), "old");
}

TEST(DownloadedTypes, TakeThePlaceOfShippedOnesWhenTheirFilesAreHere) {
    const auto type = [](const std::string& name, const std::string& file, int stack) {
        return R"({"Name":")" + name + R"(","MaxStackSize":)" + std::to_string(stack) +
               R"(,"AssetBundleDataConversion":")" + file + "\"}";
    };
    // Only the socks have their bundle on disk. The type spells its name with capitals, so the
    // comparison has to ignore case. The bundle of the gloves is missing, and their shipped type
    // stays in force.
    Download("1.0.52_kvritem_socks.kvr", "picture");
    Download("1.0.52_kvrinfotypeproducts.kvr", R"({"items":[)" + type("Socks", "1.0.52_KVRItem_Socks", 77) + "," +
                                                   type("Gloves", "1.0.52_kvritem_gloves", 77) + "]}");
    // This archive can be opened but holds no list of types: the shipped pets stay, and the file
    // is deleted.
    Download("1.0.52_kvrinfotypepets.kvr", "no types");
    engine::ReplaceFile(
        engine::app::HomeFolder() / "AssetVersion.config",
        engine::json::Write(AssetBundleVersionSetup{{{"kvritem_socks", "1.0.52_kvritem_socks", "1.0.52"}}}));
    StartGame();
    PlayFrames(5);
    EXPECT_EQ(Inventory::Instance().GetTypeSlotSize("Socks"), 77);
    EXPECT_NE(Inventory::Instance().GetTypeSlotSize("Gloves"), 77);
    EXPECT_TRUE(Inventory::Instance().IsAllowed("Cat"));
    EXPECT_FALSE(std::filesystem::exists(engine::bundles::DownloadsPath() + "/1.0.52_kvrinfotypepets.kvr"));
}

TEST(LoadingProgress, SavingAndTheBarFollowWhatIsLoaded) {
    struct Loader : engine::Component, SceneLoading {
        bool AllIsLoaded() const override { return false; }
        float BundleProgress() const override { return 1; }
        float SceneProgress() const override { return 0.5f; }
        std::vector<float> ObjectProgress() const override { return {1, 0.5f, 0}; }
    };
    EXPECT_EQ(GameDataManager::GetSceneLoadingBarElement().Percentage, -1);
    GameDataManager::Scene = &engine::Object::Make("Loader").Add<Loader>();
    // The mean of bundle and scene progress: (1 + 0.5) / 2. The objects give (1 + 0.5 + 0) / 3 =
    // 0.5.
    EXPECT_EQ(GameDataManager::GetSceneLoadingBarElement().Percentage, 0.75f);
    EXPECT_EQ(GameDataManager::GetSceneObjectBarElement().Percentage, 0.5f);
    EXPECT_FALSE(GameDataManager::AllIsLoaded());

    using Elements = LoadingProgress::Elements;
    Elements match{{"booth", "crowd"}, {"booth"}};
    GameDataManager::Grids = [] { return Elements{{"barn"}, {"barn"}}; };
    GameDataManager::IsFarmLoadedAndStyled = [] { return std::optional(true); };
    EXPECT_EQ(GameDataManager::GetObjectBarElement().Percentage, 0.5f);  // the characters are still to come
    EXPECT_TRUE(GameDataManager::CanSaveState());
    // The hook captures match by reference, so the crowd added below is seen without setting the
    // hook again.
    GameDataManager::Trading = [&] { return match; };
    EXPECT_EQ(GameDataManager::GetObjectBarElement().Percentage, 0.5f);
    EXPECT_FALSE(GameDataManager::CanSaveState());
    match.loaded.push_back("crowd");
    EXPECT_TRUE(GameDataManager::CanSaveState());
    // The hooks are static and one of them refers to the local match; left in place, it would
    // reach into a dead variable in later tests.
    GameDataManager::Trading = GameDataManager::Grids = nullptr;
    GameDataManager::IsFarmLoadedAndStyled = nullptr;
}
