#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/services/remote_backend.h"
#include "engine/services/services.h"
#include "game.h"
#include "game/game_data_manager.h"
#include "items/kinds/lootbox.h"
#include "online/firebase_manager.h"
#include "online/phones.h"
#include "support/answers.h"
#include "support/far_side.h"

using namespace tundrel;

namespace {

/// Each phone is a process of its own, which plays one of the tests below.
struct TwoPhones : testing::Test {
    const std::filesystem::path home = engine::app::HomeFolder();

    void SetUp() override { std::filesystem::create_directories(home); }

    /// Anna signs in, as she would with her other account.
    std::string SignIn(const std::string& phone) const {
        engine::RemoteBackend backend({FarSideProcess::Get().Address(), {}}, home / phone / "backend" / "login");
        return AnswerTo(backend.GetAccounts().SignIn(FarSideProcess::SignIn("hanna"))).value.id;
    }

    void Play(const std::string& phone, const std::string& what, int expected = 0) const {
        const int child = fork();
        if (child == 0) {
            setenv("PHONE", (home / phone).c_str(), 1);
            setenv("FAR_SIDE", FarSideProcess::Get().Address().c_str(), 1);
            setenv("EXPECTED", std::to_string(expected).c_str(), 1);
            const std::string filter = "--gtest_filter=OnePhone.DISABLED_" + what;
            execl("/proc/self/exe", "tundrel_tests", "--gtest_also_run_disabled_tests", "--gtest_brief=1",
                  filter.c_str(), nullptr);
            _exit(127);
        }
        int result = 0;
        waitpid(child, &result, 0);
        EXPECT_EQ(result, 0) << what << " on the " << phone;
    }
};

/// What goes on inside of one of these processes.
struct OnePhone : testing::Test {
    std::optional<Game> game;

    void SetUp() override {
        if (!getenv("PHONE")) GTEST_SKIP() << "this is played by TwoPhones";
        engine::app::SetHomeFolder(getenv("PHONE"));
        engine::app::Pretend().online = true;
        engine::Services::UseServer(getenv("FAR_SIDE"));
        game.emplace();
        GameDataManager::IsFarmLoadedAndStyled = [] { return std::optional(true); };
        auto& inventory = game->inventory();
        if (inventory.GetItemByName("Mystery Box").empty())  // a save without anything is no farm
            LootboxItem::Create(0, 1, "Mystery Box", true, InventoryOwner::Me, 1);
        inventory.SaveInventory(true);
        Wait([] { return FirebaseManager::Instance->ratingSet.has_value(); });
    }
    void TearDown() override {
        FileBasedPrefs::ManualySave();
        FileBasedPrefs::WaitForWriter();
        engine::Services::UseServer("");
    }

    /// A server takes its time, whatever the game's clock says.
    static void Wait(const std::function<bool()>& condition) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!condition() && std::chrono::steady_clock::now() < end) {
            PlayFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        EXPECT_TRUE(condition());
    }
    static int Played() { return ProgressManager::Instance->GetRawValue("PlayedTime").AllTimeCollectedAmount(); }
    static void PlayAndSave(int seconds) {
        ProgressManager::Instance->ChangeValue(FilterCategory::Time, "PlayedTime", seconds);
        const int played = Played();
        auto& client = *FirebaseManager::Instance;
        Wait([&] {
            client.SubmitDataToFirebase(false);  // which does nothing while it is still busy
            return client.ratingSet && client.ratingSet->PlayedTime >= played;
        });
    }
};

}  // namespace

TEST_F(OnePhone, DISABLED_Begins) { PlayAndSave(100); }

TEST_F(OnePhone, DISABLED_GoesOn) {
    auto& client = *FirebaseManager::Instance;
    Wait([&] { return client.offeredSave.has_value(); });
    ASSERT_TRUE(AcceptFarm(client));
    EXPECT_EQ(Played(), std::stoi(getenv("EXPECTED")));
    PlayAndSave(50);
}

TEST_F(TwoPhones, AreOneFarm) {
    const std::string id = SignIn("old phone");
    ASSERT_EQ(SignIn("new phone"), id);
    Play("old phone", "Begins");
    Play("new phone", "GoesOn", 100);
    FarSideProcess::Get().KillServer();
    FarSideProcess::Get().StartServer();
    Play("old phone", "GoesOn", 150);
    EXPECT_EQ(FarSideProcess::Get().Ask("SELECT value FROM tree WHERE path = 'PlayerRating/" + id + "/PlayedTime/'"),
              "\"200\"");
}
