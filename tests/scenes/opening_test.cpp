#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <optional>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "engine/app/headless.h"
#include "engine/app/scenes.h"
#include "engine/base/log.h"
#include "engine/render/device.h"
#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "engine/scene/world.h"
#include "engine/services/local_backend.h"
#include "engine/services/services.h"
#include "game/game_data_manager.h"
#include "scenes/audio_manager.h"
#include "scenes/first_picture.h"
#include "scenes/intro_animation_click_behavior.h"
#include "scenes/loading_bar_behavior.h"
#include "scenes/painted_farm.h"
#include "scenes/scene_loader_object.h"
#include "scenes/scene_management.h"
#include "scenes/sequence_animation_manager.h"
#include "scenes/videoplayer_stream.h"
#include "support/new_farm.h"
#include "support/shorthands.h"

namespace tundrel {

using namespace engine;

namespace {

struct Opening : testing::Test {
    std::filesystem::path home = std::filesystem::temp_directory_path() / "opening";
    std::optional<Headless> game;

    Opening() { std::filesystem::create_directories(home); }
    ~Opening() override {
        game.reset();
        std::error_code ignored;
        std::filesystem::remove_all(home, ignored);
    }
    /// The game as a player starts it. Nobody out there ever answers.
    void Start(Vec2 screen = {1280, 720}) {
        game.reset();
        game.emplace(screen, home);
        constexpr double Never = 1e9;
        dynamic_cast<LocalBackend&>(*Services::Get().backend).GetLine().SetDelay(Never);
        dynamic_cast<LocalPublisher&>(*Services::Get().publisher).GetLine().SetDelay(Never);
        game->Open("scenes/Start");
    }
};

}  // namespace

TEST_F(Opening, TheFirstStoryIsTappedThroughAndSeenOnce) {
    Start();
    game->RunUntil([] { return IsOnFarm() && SequenceAnimationManager::Instance->IsSpawned(); });
    EXPECT_FALSE(FileBasedPrefs::MaySave()) << "whoever leaves now begins anew";
    int taps = 0;
    for (; !SequenceAnimationManager::Instance->isIntroAnimationDone() && taps < 40; ++taps) {
        game->Tap(640, 300);
        game->Run(0.9);
    }
    EXPECT_LT(taps, 20) << "six pages and a cover, each left at the second tap at the latest";
    game->RunUntil([] { return Ui().IsOnTop(Ui().DialogUIPanel); });
    EXPECT_FALSE(SequenceAnimationManager::Instance->IsSpawned());
    for (int i = 0; i < 8 && Ui().IsOnTop(Ui().DialogUIPanel); ++i) {
        game->Tap(640, 100);
        game->Run(0.2);
    }
    game->Run(1);
    EXPECT_TRUE(HasLearned(Lesson::Intro));
    EXPECT_TRUE(IsLearning(Lesson::Crafting)) << "the next one follows";

    Start();
    game->RunUntil(IsOnFarm, 5);
    EXPECT_TRUE(world::Find<FirstPicture>()) << "the farm answers while the picture still sinks";
    EXPECT_TRUE(HasLearned(Lesson::Intro));
    EXPECT_TRUE(IsLearning(Lesson::Crafting));
    EXPECT_FALSE(SequenceAnimationManager::Instance->IsSpawned());
}

/// Paper becomes farm without a jump, whatever the shape of the screen.
TEST_F(Opening, TheLastPageIsTheFarmOfThePlayer) {
    for (const Vec2 screen : {Vec2(1280, 720), Vec2(1600, 720), Vec2(1024, 768)}) {
        std::filesystem::remove_all(home);
        std::filesystem::create_directories(home);
        Start(screen);
        if (!game->PrepareScreen()) GTEST_SKIP() << "nothing here can draw";
        game->RunUntil([] { return IsOnFarm() && SequenceAnimationManager::Instance->IsSpawned(); });
        const Ref story = world::Find<IntroAnimationClickBehavior>();
        game->Run(3);
        game->Pause();
        device::Restore();  // phones forget all pictures while one is away
        game->Resume(60);
        game->Run(0.2);
        while (!story->AnimationIsCompleted) {
            game->Tap(640, 300);
            game->Run(0.9);
        }
        game->RunUntil([&] { return story->HasArrived; });
        const auto look = [&] {
            game->Picture(home / "view.png");
            return device::Read();
        };
        const Picture page = look();
        game->RunUntil([&] { return !story; });
        game->Frame();
        const Picture farm = look();
        int others = 0;
        for (std::size_t i = 0; i < farm.pixels.size(); ++i) others += std::abs(farm.pixels[i] - page.pixels[i]) > 40;
        constexpr double CloudsHavePassed = 0.03;
        EXPECT_LT(double(others) / double(farm.pixels.size()), CloudsHavePassed) << screen.x;
        EXPECT_FALSE(Ui().IsOnTop(Ui().DialogUIPanel)) << "first one looks";
    }
}

TEST_F(Opening, WhoeverSkipsTheStoryIsOnTheFarm) {
    Start();
    game->RunUntil([] { return IsOnFarm() && SequenceAnimationManager::Instance->IsSpawned(); });
    game->Run(3);
    SequenceAnimationManager::Instance->SetAnimation(-1);
    game->Run(1);
    EXPECT_FALSE(world::Find<IntroAnimationClickBehavior>(true));
    EXPECT_FALSE(world::FindByName("LastPage"));
    for (const auto& who : PaintedFarm::WhoIsAtHome())
        EXPECT_TRUE(who->object().GetInParents<Animator>()->IsEnabled()) << who->object().Name() << " stands stiff";
}

TEST_F(Opening, ThePhonesBackButtonTurnsThePage) {
    Start();
    game->RunUntil([] { return IsOnFarm() && SequenceAnimationManager::Instance->IsSpawned(); });
    game->Run(4);
    EXPECT_TRUE(IsTaught()) << "no notice may open behind it";
    int turns = 0;
    for (; !SequenceAnimationManager::Instance->isIntroAnimationDone() && turns < 20; ++turns) {
        game->Key("Escape");
        game->Run(0.9);
    }
    EXPECT_GT(turns, 5) << "nobody loses the story by it";
    EXPECT_LT(turns, 20);
    game->RunUntil([] { return Ui().IsOnTop(Ui().DialogUIPanel); });
}

TEST_F(Opening, AFarmThatIsMissingInThePackageIsANotice) {
    Start();
    const log::Capture lines;
    for (auto& scene : SceneManagement::Instance->m_allScenes) scene.assetBundlePath = "nowhere";
    game->RunUntil([] { return world::SceneName() == "StartProblem"; });
    game->Run(0.5);
    EXPECT_FALSE(FirstPicture::Instance) << "it can be read";
    game->Press("Leave");
}

TEST_F(Opening, TheCurtainFallsOnTheWayToTheMarketAndBack) {
    game.emplace(Vec2(1280, 720), home);
    game->Open("scenes/MainMenu");
    game->RunUntil(IsOnFarm);
    game->Run(0.5);
    const auto travel = [&](const char* scene) {
        game->Frame();
        EXPECT_TRUE(SceneCover::Instance) << scene;
        game->RunUntil([] { return !SceneCover::Instance; }, 5);
        EXPECT_EQ(world::SceneName(), scene);
    };
    Bus::TriggerIdValueEvent(EventName::LoadLevel, 0, 0);
    travel("Trading");
    game->Run(1);
    Bus::TriggerEvent(EventName::ExitLevel);
    travel("MainMenu");
    game->RunUntil(IsOnFarm);
}

TEST_F(Opening, TheWayToAPlaceThatIsDamagedLeadsBackWithAWord) {
    game.emplace(Vec2(1280, 720), home);
    game->Open("scenes/MainMenu");
    game->RunUntil(IsOnFarm);
    game->Run(0.5);
    const log::Capture lines;
    auto& scenes = *SceneManagement::Instance;
    scenes.m_allScenes[1].assetBundlePath = "nowhere";
    ASSERT_TRUE(scenes.LoadBehindPicture(scenes.m_allScenes[1].m_windowName));
    game->Frame();
    EXPECT_TRUE(SceneCover::Instance);
    game->RunUntil([] { return !world::Find<SceneCover>(); });
    game->Run(0.3);
    EXPECT_TRUE(Ui().IsOnTop(Ui().MessageUIPanel));
}

TEST_F(Opening, ASceneGoesOnWithoutABundleThatNeverComes) {
    game.emplace(Vec2(1280, 720), home);
    game->Open("scenes/MainMenu");
    game->RunUntil(IsOnFarm);
    const log::Capture lines;
    GameDataManager::Instance->DynamicBundles = {"nowhere", "kvritem_cat"};
    const auto loader = Ref(&Object::Make("Loader").Add<SceneLoaderObject>());
    game->Frame();
    EXPECT_FALSE(loader->AllIsLoaded());
    game->RunUntil([&] { return loader->AllIsLoaded(); });
    EXPECT_TRUE(lines.Has("goes on without nowhere"));
    EXPECT_EQ(loader->GetLoadedAssetbundlesForUnload().size(), 1u);
}

TEST(LoadingBar, TellsWhichThirdIsBeingDone) {
    struct Case {
        float scene, sceneObjects, objects;
        int download;
        bool mustDownload;
        std::string tag;  // none: no bar
        float share;
    };
    for (const auto& [scene, sceneObjects, objects, download, mustDownload, tag, share] :
         {Case{-1, 0, 0, 0, false, "", 0}, Case{0.6f, 0, 0, 0, false, "Scene", 0.2f},
          Case{1, 0.5f, 0, 0, false, "SceneObject", 0.5f}, Case{1, 1, 0.5f, 0, false, "Object", 0.8333f},
          Case{1, 1, 1, 40, true, "Download", 0.4f}, Case{1, 1, 1, 100, true, "", 0}, Case{1, 1, 1, 0, false, "", 0}}) {
        const auto bar = LoadingBarBehavior::Mix(scene, sceneObjects, objects, download, mustDownload);
        EXPECT_EQ(bar ? bar->Tag : "", tag);
        if (bar) EXPECT_NEAR(bar->Percentage, share, 0.001f) << tag;
    }
}

TEST_F(Opening, AFilmGivesBackOnlyTheSoundThatItTook) {
    game.emplace(Vec2(1280, 720), home);
    game->Open("scenes/MainMenu");
    game->RunUntil(IsOnFarm);
    auto& audio = *AudioManager::Instance;
    audio.MuteMusic(true);
    Object& film = Object::Make("Film");
    film.Add<VideoplayerStream>();
    film.SetActive(false);
    EXPECT_FALSE(audio.GetMuteStateSFX()) << "one that never began changes nothing";
    film.SetActive(true);
    game->RunUntil([&] { return film.Get<VideoplayerStream>()->IsPlaying(); });
    game->Frame();
    EXPECT_TRUE(audio.GetMuteStateSFX() && audio.GetMuteStateAmbience());
    film.SetActive(false);
    EXPECT_FALSE(audio.GetMuteStateSFX() || audio.GetMuteStateAmbience());
    EXPECT_TRUE(audio.GetMuteStateMusic()) << "the player had switched it off";
}

}  // namespace tundrel
