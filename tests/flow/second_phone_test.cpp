#include <gtest/gtest.h>

#include <filesystem>
#include <optional>

#include "core/file_based_prefs.h"
#include "core/loca_helper.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/app/headless.h"
#include "engine/app/system.h"
#include "engine/services/local_backend.h"
#include "engine/services/services.h"
#include "engine/ui/rect.h"
#include "online/firebase_manager.h"
#include "online/rules.h"
#include "support/new_farm.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

/// Anna plays on two phones, with everything that she sees on them.
struct SecondPhone : testing::Test {
    std::shared_ptr<LocalServer> server = std::make_shared<LocalServer>();
    const std::filesystem::path homes = app::HomeFolder() / "phones";
    std::optional<Headless> game;

    SecondPhone() { server->rules = FarSide().Rules(); }
    ~SecondPhone() override { PutAway(); }

    void PutAway() {
        if (!game) return;
        FileBasedPrefs::ManualySave();
        FileBasedPrefs::WaitForWriter();
        game.reset();
    }
    void Take(const std::string& phone) {
        PutAway();
        game.emplace(Vec2{1280, 720}, homes / phone);
        app::Pretend().online = true;
        Services::Get().backend = std::make_unique<LocalBackend>(server, homes / phone / "user");
        OpenFarm(*game);
        LearnEverything();
        game->Run(3);
    }
    void SignIn() {
        FirebaseManager::Instance->CheckSignIn({"apple.com", "anna"});
        game->Run(2);
    }
    void Play(int seconds) {
        ProgressManager::Instance->ChangeValue(FilterCategory::Time, "PlayedTime", seconds);
        FirebaseManager::Instance->SubmitDataToFirebase(false);
        game->Run(5);
    }
    static bool IsAsked() {
        const auto& ui = UI_Director::Get();
        return ui.IsShown(ui.RedeemPopupPanel);
    }
    /// Says yes to the next thing that the far side has for her: its headline.
    std::string SayYes() {
        game->RunUntil(IsAsked, 90);
        game->Run(1);
        const std::string title = game->TextOf("RedeemPopup/Title");
        game->Press("Main");
        game->Run(10);
        return title;
    }
    static int Diamonds() { return BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins; }
};

}  // namespace

TEST_F(SecondPhone, AGiftComesToTheFarmThatGoesOn) {
    Take("old");
    const std::string newerFarm = LocaHelper::GetFeedbackMessageHeader("NewerSaveFileSync");
    SignIn();
    Play(100);
    Take("new");
    SignIn();
    EXPECT_EQ(SayYes(), newerFarm);
    Take("old");
    if (FirebaseManager::Instance->offeredSave) SayYes();
    Play(1000);
    const int before = Diamonds();

    const std::string id = FirebaseManager::GetFirebaseID(), progress = "PlayerRating/" + id;
    server->data.Set("RedeemCode/New/" + id,
                     *Value::FromJson(R"({"Gems":500,"ItemList":"empty","DatumTime":"today","SaveGame":"empty"})"));
    const Value known = server->data.At(progress);
    server->data.Set(progress, "nobody can read this now");
    Take("new");
    game->Run(15);
    EXPECT_FALSE(IsAsked());
    server->data.Set(progress, known);
    EXPECT_EQ(SayYes(), newerFarm);
    EXPECT_EQ(SayYes(), LocaHelper::GetSingleWord("RedeemHeader"));
    EXPECT_EQ(Diamonds(), before + 500);
}

/// The one in the cloud is another one, but not always the one that she wants.
TEST_F(SecondPhone, SheSeesHowFarBothFarmsAreBeforeSheChooses) {
    Take("small");
    SignIn();
    Play(100);
    Take("large");
    auto& progress = *ProgressManager::Instance;
    for (int market = 0; market < progress.MissionCountByBiom(0); ++market) {
        progress.SetLastTriedLevel(0, market);
        progress.CompleteLevel();
    }
    const int level = GamedataHandler::GetPlayerLevel().Level;
    ASSERT_GT(level, 1);
    SignIn();
    game->RunUntil(IsAsked, 90);
    game->Run(1);
    EXPECT_EQ(game->TextOf("Stay/Level"), "Level " + std::to_string(level));
    EXPECT_EQ(game->TextOf("RedeemPopup/Main/Level"), "Level 1");
    EXPECT_EQ(game->Find("Stay").Get<Rect>()->Size(), game->Find("RedeemPopup/Main").Get<Rect>()->Size());
    game->Press("Stay");
    game->Run(30);
    EXPECT_EQ(GamedataHandler::GetPlayerLevel().Level, level);
    Take("small");
    SayYes();
    EXPECT_EQ(GamedataHandler::GetPlayerLevel().Level, level);
}

/// The game was never closed here, and she has played on the other phone meanwhile.
TEST_F(SecondPhone, WhoComesBackIsAskedBeforeAnythingIsHandedOut) {
    Take("new");
    SignIn();
    Play(100);
    const int before = Diamonds();
    game->Pause();
    game->Run(1);
    const std::string progress = "PlayerRating/" + FirebaseManager::GetFirebaseID();
    server->data.Set(progress, *Value::FromJson(R"({"PlayedTime":"90000","PlayerXP":"90000"})"));
    Services::Get().publisher->Buy("com.quillmere.tundrel.diamondpackage2");
    game->Resume(3600);
    game->RunUntil(IsAsked, 90);
    EXPECT_EQ(Diamonds(), before);
    SayYes();
    EXPECT_EQ(Diamonds(), before + 750);
}

}  // namespace tundrel
