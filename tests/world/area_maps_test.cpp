#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "economy/progress_manager.h"
#include "engine/app/headless.h"
#include "engine/scene/template.h"
#include "farm/scene/farm_scene.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "tutorials/tutorial_manager.h"
#include "world/areas/area_map_behavior.h"
#include "world/map/map_camera.h"

namespace tundrel {
namespace {

TEST(AreaMaps, Look) {
    const char* folder = std::getenv("PICTURES");
    if (!folder) GTEST_SKIP();
    const char* size = std::getenv("SIZE");
    engine::Vec2 pixels(1280, 720);
    if (size) sscanf(size, "%fx%f", &pixels.x, &pixels.y);
    engine::Headless game(pixels);
    game.PrepareScreen();
    game.Open("scenes/MainMenu");
    game.RunUntil([] { return FarmScene::Instance && FarmScene::Instance->IsOpen(); }, 30);
    game.Run(0.5);
    const auto showcase = engine::Cast<Building>(Inventory::Instance().GetFirstItem("BoothShowcase"));
    const auto alpaca = Inventory::Instance().GetAlpacas(false, InventoryOwner::All).at(0);
    alpaca->ChangeOwner(InventoryOwner::Me, true);
    alpaca->GridID = showcase->GridID;
    alpaca->GridCellIndex = showcase->GetRoomID();
    TutorialManager::Instance->tutorialSave.completedTutorials.push_back(8);
    const std::string only = std::getenv("AREA") ? std::getenv("AREA") : "";
    const char* at = std::getenv("AT");
    for (int area = 0; area < 10; ++area) {
        if (!only.empty() && only != std::to_string(area + 1)) continue;
        const std::string number = std::to_string(area + 1);
        auto& stage =
            engine::ReadTemplate(
                "<object name='Stage' position='0,500'><object name='Eye' position='0,0,-10' active='false'> <Camera "
                "orthographic='true' depth='10' background='#A3CDE3'/> <OverWorldCamera "
                "spriteBackgroundBounds_4_3='4.8'/></object><object name='Map' active='false'><AreaMapBehavior "
                "loadedAreaMap='AreaMap" +
                    number + "'/></object></object>",
                "stage")
                .Copy();
        auto& map = *stage.Find("Map")->Get<AreaMapBehavior>();
        const int next = at ? atoi(at) : std::min(map.ButtonCount() - 1, area < 6 ? area * 3 + 4 : 13);
        for (int i = 0; i < map.ButtonCount(); ++i)
            map.Button(i).init(i == next               ? MapButtonState::Current
                               : i == 3 || i == 9      ? MapButtonState::ReplayFlagged
                               : area == 9 && i == 100 ? MapButtonState::ComingSoon
                               : i < next              ? MapButtonState::Completed
                                                       : MapButtonState::Locked,
                               i == map.ButtonCount() - (area == 9 ? 2 : 1), false);
        map.LoadMap();
        game.RunUntil([&] { return map.IsLoaded(); });
        stage.Find("Eye")->SetActive(true);
        const auto eye = stage.Find("Eye")->Get<OverWorldCamera>();
        eye->SetBiomIdx(area, next, map.LastScreen());
        if (at) eye->SetX(map.Button(next).object().Position().x);
        map.object().SetActive(true);
        game.Run(1.5);
        game.Picture(std::filesystem::path(folder) / ("area-" + number + ".png"));
        stage.DestroyNow();
        game.Run(0.1);
    }
}

}  // namespace
}  // namespace tundrel
