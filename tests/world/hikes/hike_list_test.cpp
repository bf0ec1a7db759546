#include <gtest/gtest.h>

#include "engine/app/headless.h"
#include "engine/base/clock.h"
#include "farm/jobs/process_manager.h"
#include "farm/scene/farm_scene.h"
#include "framework/panel_example.h"
#include "framework/panel_navigator.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "world/hikes/hike_button_behavior.h"
#include "world/hikes/ui_alpaca_hike_panel.h"
#include "world/hikes/ui_hike.h"

namespace tundrel {

using namespace engine;

TEST(HikeList, SendsOneOfTheHerdAndBringsHerBack) {
    Headless game;
    game.Open("scenes/MainMenu");
    game.RunUntil([] { return FarmScene::Instance && FarmScene::Instance->IsOpen(); });
    PanelExample::Find("AlpacaHike")->Open();
    game.Run(1);
    auto& panel = dynamic_cast<UI_AlpacaHikePanel&>(*PanelNavigator::Instance->currentActivePanel);
    const auto hikes = panel.object().GetAllInChildren<HikeButtonBehavior>();
    ASSERT_EQ(hikes.size(), 1u) << "the first land has one hike";
    const auto candidates = [&] {
        hikes[0]->OnClickLogic();
        if (!panel.object().Find("Choice")->IsActiveSelf()) panel.openAlpacaSelection(2);
        game.Run(0.2);
        return panel.object().GetAllInChildren<UIAlpacaHikeButton>().size();
    };
    const auto before = candidates();
    ASSERT_GE(before, 1u);
    panel.onAlpacaButtonClick(0);
    panel.OnStartHikeButtonClick();
    game.Run(0.2);
    EXPECT_TRUE(hikes[0]->isRunning());
    const auto hikers = Inventory::Instance().GetAlpacas(true, InventoryOwner::Hikeing);
    ASSERT_EQ(hikers.size(), 1u);
    EXPECT_FALSE(hikers[0]->SpawnedMesh) << "she has left the farm";
    EXPECT_EQ(candidates(), before - 1);
    panel.cancelAlpacaSelection();

    clock::Sleep(30 * 86'400);
    game.Run(0.5);
    EXPECT_TRUE(hikes[0]->isCompleted());
    hikes[0]->ClaimRewardAndResetHikeButton();
    game.Run(1);
    EXPECT_EQ(hikers[0]->Owner(), InventoryOwner::Me);
}

}  // namespace tundrel
