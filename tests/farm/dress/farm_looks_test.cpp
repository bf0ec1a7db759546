#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "engine/app/headless.h"
#include "engine/app/system.h"
#include "engine/assets/bundles.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/world.h"
#include "farm/dress/farm_dress.h"
#include "farm/dress/style_factory.h"
#include "farm/scene/farm_scene.h"
#include "farm/scene/full_farm.h"
#include "game/game_data_manager.h"
#include "online/farm_snapshot.h"
#include "online/online_manager.h"
#include "scenes/scene_cover.h"

namespace tundrel {

using namespace engine;

namespace {

void OpenFarm(Headless& game) {
    game.Open("scenes/MainMenu");
    game.RunUntil([] { return FarmScene::Instance && FarmScene::Instance->IsOpen(); }, 60);
}

void TryOn(const std::string& category, const std::string& skin) {
    Bus::TriggerEventGeneric(EventName::SetBaseSkin,
                             {EventArg{.valueString = category}, EventArg{.valueString = skin}});
}

/// Of those pictures that belong to looks, all that one sees now.
bool IsSeen(const std::string& piece) {
    for (const auto& picture : FarmScene::Instance->Dress()->object().GetAllInChildren<SpriteRenderer>())
        if (picture->SpriteName() == piece) return true;
    return false;
}

std::vector<std::string> OpenLooks() {
    std::vector<std::string> open;
    for (const auto& [category, styles] : StyleFactory::Instance->styleDatas)
        for (const auto& style : styles)
            if (bundles::IsOpen("KVRStyle_" + category + style.SkinName)) open.push_back(style.SkinName);
    return open;
}

const std::vector<std::string> Standard = {"BStandardRed", "EStandard", "GAStandard",
                                           "GStandard",    "HStandard", "WStandard"};

}  // namespace

/// Nothing is missing in any look, on the first farm and on one that is full to the edges; what was taken off is gone.
TEST(FarmLooks, EachIsWholeOnSmallAndLargeFarms) {
    for (const bool isLarge : {false, true}) {
        Headless game;
        OpenFarm(game);
        if (isLarge) {
            FillTheFarm();
            OpenFarm(game);
        }
        EXPECT_EQ(OpenLooks(), Standard);
        auto& looks = *StyleFactory::Instance;
        for (const auto& [category, styles] : looks.styleDatas) {
            for (const auto& [skin, icon] : styles) {
                EXPECT_TRUE(sprites::Find(icon)) << skin;
                TryOn(category, skin);
                game.RunUntil([] { return FarmScene::Instance->Dress()->IsDressed(); }, 0.3);
                for (const auto& picture : FarmScene::Instance->object().GetAllInChildren<SpriteRenderer>())
                    EXPECT_TRUE(picture->GetSprite()) << skin << ": " << picture->object().Name() << " shows nothing";
                game.Run(1);
                EXPECT_EQ(OpenLooks().size(), Standard.size()) << skin;
                if (const char* folder = std::getenv("PICTURES"))
                    game.Picture(std::string(folder) + "/" + skin + (isLarge ? "-large.png" : ".png"));
            }
            TryOn(category, StyleFactory::GetStandardItem(category));
            game.Run(1);
        }
        EXPECT_EQ(OpenLooks(), Standard);
    }
}

TEST(FarmLooks, OfTwoQuickChoicesTheLastOneStays) {
    Headless game;
    OpenFarm(game);
    TryOn("house", "HBeachSkin");
    TryOn("house", "HStonehengeSkin");
    game.Run(2);
    EXPECT_TRUE(IsSeen("HStonehengeSkin-frame-room"));
    EXPECT_FALSE(IsSeen("HBeachSkin-frame-room"));
    TryOn("house", "HBeachSkin");
    game.Frame();
    TryOn("house", "HStonehengeSkin");
    game.Run(2);
    EXPECT_FALSE(IsSeen("HBeachSkin-frame-room"));
    TryOn("house", "HBeachSkin");
    Bus::TriggerEvent(EventName::UpdateStyle);  // and a room is ready in the same moment
    game.Run(2);
    EXPECT_TRUE(IsSeen("HBeachSkin-frame-room"));
    EXPECT_FALSE(IsSeen("HStonehengeSkin-frame-room"));
}

/// The game ends while something is only tried on, and begins with a save that names looks of another game.
TEST(FarmLooks, WhatWasTriedOnIsNotKept) {
    const auto home = std::filesystem::temp_directory_path() / "looks";
    {
        Headless game({1280, 720}, home);
        OpenFarm(game);
        StyleFactory::Instance->Choose("gate", "GCandySkin");
        StyleFactory::Instance->ActivateChanging();
        TryOn("house", "HBeachSkin");
        Bus::TriggerEvent(EventName::UpdateStyle);
        game.Run(2);
        EXPECT_TRUE(IsSeen("HBeachSkin-frame-room"));
    }
    {
        Headless game({1280, 720}, home);
        OpenFarm(game);
        EXPECT_TRUE(IsSeen("GCandySkin-gate"));
        EXPECT_FALSE(IsSeen("HBeachSkin-frame-room"));
        FileBasedPrefs::Store(
            StyleTableSave::Key,
            StyleTableSave{{{"gate", "GOfTomorrow"}, {"kvrcategorystylehouse", "x"}, {"barn", "Standard"}}}, true);
        game.Run(2);
    }
    Headless game({1280, 720}, home);
    OpenFarm(game);
    EXPECT_EQ(StyleFactory::Instance->GetCurrentSelectedSkind("gate"), "GStandard");
    EXPECT_EQ(StyleFactory::Instance->GetCurrentSelectedSkind("barn"), "BStandardRed");
    EXPECT_EQ(FileBasedPrefs::LoadOrNew<StyleTableSave>(StyleTableSave::Key).intiStyles.size(), 6u);
    std::filesystem::remove_all(home);
}

TEST(FarmLooks, OthersAreVisitedInTheirDress) {
    Headless game;
    OpenFarm(game);
    StyleFactory::Instance->Choose("house", "HBeachSkin");
    StyleFactory::Instance->Choose("garden", "GAWindmill");
    const auto save = std::make_shared<OnlinePlayerSave>(FarmSnapshot::Read(FarmSnapshot::OfOwnFarm()));
    StyleFactory::Instance->Choose("house", "HStandard");
    OnlineManager::Instance->VisitFarm({save});
    game.RunUntil([] { return world::SceneName() == "Multi" && !SceneCover::Instance; });
    game.Run(1);
    std::set<std::string> seen;
    for (const auto& picture : world::Find<FarmDress>()->object().GetAllInChildren<SpriteRenderer>())
        seen.insert(picture->SpriteName());
    for (const char* piece : {"HBeachSkin-frame-room", "GAWindmill-windmill-sails", "gate"})
        EXPECT_TRUE(seen.contains(piece)) << piece;
}

/// The same cells have the same flowers, whatever is built elsewhere.
TEST(FarmLooks, WhatIsTriedOnStaysWhileTheFarmChanges) {
    Headless game;
    OpenFarm(game);
    StyleFactory::Instance->ActivateChanging();
    TryOn("garden", "GACandySkin");
    game.Run(1);
    BaseGridSystem::Instance->GrowArea(BuildingType::Both, 2);
    game.Run(0.1);
    EXPECT_TRUE(IsSeen("GACandySkin-room-Field-front"));
    StyleFactory::Instance->CancelStyling();
    game.Run(1);
    EXPECT_FALSE(IsSeen("GACandySkin-room-Field-front"));
}

}  // namespace tundrel
