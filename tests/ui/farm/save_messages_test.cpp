#include <gtest/gtest.h>

#include <filesystem>

#include "core/file_based_prefs.h"
#include "engine/app/headless.h"
#include "engine/app/system.h"
#include "engine/data/files.h"
#include "items/inventory.h"
#include "scenes/start_problem.h"
#include "support/new_farm.h"

namespace tundrel {

using namespace engine;

TEST(SaveMessages, ThePlayerHearsAsLongAsTheFarmCantBeSaved) {
    Headless game;
    OpenFarm(game);
    FileBasedPrefs::WaitForWriter();
    EXPECT_THROW(game.Find("Notice"), StepFailed);

    const auto file = app::HomeFolder() / FileBasedPrefs::SaveFileName;
    std::filesystem::remove(file);
    std::filesystem::create_directories(file / "in the way");
    FileBasedPrefs::ManualySave();
    FileBasedPrefs::WaitForWriter();
    game.Frame();
    game.Frame();
    EXPECT_EQ(game.TextOf("Notice"), "Not saved yet");

    std::filesystem::remove_all(file);
    game.Run(2);
    FileBasedPrefs::WaitForWriter();
    game.Frame();
    game.Frame();
    EXPECT_THROW(game.Find("Notice"), StepFailed);
    EXPECT_TRUE(std::filesystem::is_regular_file(file));
}

TEST(SaveMessages, AFarmThatCantBeOpenedIsNotReplaced) {
    const auto file = app::HomeFolder() / FileBasedPrefs::SaveFileName;
    std::filesystem::create_directories(file / "unreadable");
    StartProblem::Message = StartProblem::Find();
    EXPECT_EQ(StartProblem::Message, "FarmIsUnreadable");

    Headless game({1280, 720}, app::HomeFolder());
    app::Pretend().language = "German";
    game.Open("panels/StartProblem");
    game.Expect("Title", "Das Tor klemmt");
    game.Press("Leave");
    EXPECT_TRUE(app::IsQuitting());
    EXPECT_TRUE(std::filesystem::exists(file / "unreadable"));
}

/// Many of them change the farm to have something to show.
TEST(Examples, LeaveThePlayersFarmAlone) {
    const auto home = app::HomeFolder();
    {
        Headless game({1280, 720}, home);
        OpenFarm(game);
    }
    const auto save = ReadFile(home / FileBasedPrefs::SaveFileName);
    for (const char* scene : {"panels/BaseEditing", "lessons/BaseSkinning"}) {
        {
            Headless game({1280, 720}, home);
            game.Open(scene);
            game.Run(3);
            EXPECT_GT(Inventory::Instance().GetHQLevel(), 1u) << "that is not in the save";
        }
        EXPECT_EQ(ReadFile(home / FileBasedPrefs::SaveFileName), save) << scene;
    }
}

}  // namespace tundrel
