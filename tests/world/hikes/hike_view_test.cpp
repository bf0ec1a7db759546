#include <gtest/gtest.h>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/texts.h"
#include "economy/progress_manager.h"
#include "economy/resources.h"
#include "engine/app/headless.h"
#include "engine/scene/world.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/text.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "world/hikes/hike_map_behavior.h"
#include "world/map/over_world_manager.h"
#include "world/map/place_on_map.h"
#include "world/map/world_map_behavior.h"

namespace tundrel {

using namespace engine;

namespace {

/// A player who has come far enough for hikes, with taps alone.
struct HikeView : NewFarm {
    HikeView() {
        const BiomLevel story{3, 0};
        ProgressManager::Instance->ResetProgress(&story, true);
        for (int i = 0; i < 3; ++i) Alpaca::Create(0, 5, "Alpaca", true, Customview{}, InventoryOwner::Me);
        game.Run(0.5);
    }
    void WaitForClouds() {
        game.RunUntil([] { return !world::Find<OverWorldManager>()->IsBlending(); });
        game.Run(0.3);
    }
    void OpenHikes() {
        game.Press("MapButton");
        WaitForClouds();
        game.Press("Hikes");
        WaitForClouds();
    }
    static Ref<Object> Named(const char* name) { return world::FindByName(name); }
};

}  // namespace

TEST_F(HikeView, EveryNameFindsRoomOnItsTab) {
    OpenHikes();
    const auto words = game.Find("Hike0").Find("Words")->Get<Text>();
    for (const char* language : {"en", "de", "fr", "es", "it", "pt", "ru"}) {
        texts::SetLanguage(language);
        for (const char* hike : {"BerryHill", "FoggyPass", "RainbowEnd"}) {
            words->SetText(LocaHelper::GetHikeName(hike));
            EXPECT_TRUE(words->Fits()) << words->GetText();
        }
    }
    texts::SetLanguage("en");
}

/// A message or a lesson may lead there from anywhere.
TEST_F(HikeView, LeavesNothingBehindWhoIsLedStraightHome) {
    OpenHikes();
    EXPECT_TRUE(Named("HikeCamera")->IsActive());
    GoToFarm();
    WaitForClouds();
    EXPECT_FALSE(Named("HikeCamera")->IsActive()) << "its pins would be picked up by taps on the farm";
    EXPECT_FALSE(ui::FindShown("Hike0"));
}

TEST_F(HikeView, LeadsFromTheFarmToTheWayAndBack) {
    OpenHikes();
    game.Press("Way3");  // down along the brook
    const auto& shut = HikeMapBehavior::Instance->GetHikeSaveElement(0).CLS;
    EXPECT_EQ(shut.front(), 2);
    game.Press("Fork2");
    EXPECT_EQ(shut.front(), 3);
    game.Press("HintArrow");
    game.Run(0.5);
    game.Press("Hiker");
    game.Press("Go");
    game.Run(0.5);
    const int hiker = int(HikeMapBehavior::Instance->GetHikeSaveElement(0).AID);
    const auto alpaca = Inventory::Instance().GetItemByID(uint(hiker))->As<Alpaca>();
    EXPECT_EQ(alpaca->Owner(), InventoryOwner::Hikeing);
    EXPECT_FALSE(alpaca->SpawnedMesh) << "she has left the farm";

    game.Press("Hike1");  // the foggy pass is open by now
    game.Run(0.3);
    EXPECT_EQ(HikeMapBehavior::Instance->CurrentHike(), 1);
    game.Press("Hike2");
    game.Run(0.3);
    EXPECT_EQ(HikeMapBehavior::Instance->CurrentHike(), 1) << "the rainbow is not";

    game.Press("Close");
    WaitForClouds();
    EXPECT_FALSE(Named("HikeMap01")) << "its pictures are let go";
    EXPECT_FALSE(Named("HikeCamera")->IsActive());
    Bus::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, 0);
    WaitForClouds();

    game.Pause();
    game.Resume(4 * 3600);
    game.Run(1);
    Bus::TriggerEvent(EventName::CloseAllPanels);  // the present of the day
    game.Run(1.5);
    EXPECT_EQ(game.TextOf("HikesReady"), "1") << "the farm tells that somebody has arrived";
    game.Press("MapButton");
    WaitForClouds();
    EXPECT_FALSE(ui::FindShown("HikesReady")) << "nobody waits at home";
    const auto& hikes = *world::Find<OverWorldManager>()->GetWorldMapButton(-2).Look;
    EXPECT_EQ(hikes.object().Find("Replays")->GetInChildren<Text>()->GetText(), "1");
    game.Press("Hikes");
    WaitForClouds();
    game.Press("Hike0");
    game.Run(0.5);
    for (const auto& kind : Resources) Purse().*kind.held = kind.Limit();
    game.Press("HikeClaimAll");
    game.Run(0.6);
    game.Press("ValidationPopup/Cancel");
    game.Run(0.6);
    EXPECT_EQ(alpaca->Owner(), InventoryOwner::Hikeing) << "what finds no room may wait";
    game.Press("HikeClaimAll");
    game.Run(0.6);
    game.Press("ValidationPopup/Main");
    game.Run(8);
    game.Press("Main");
    game.Run(2);
    EXPECT_EQ(alpaca->Owner(), InventoryOwner::Me);
    EXPECT_TRUE(alpaca->SpawnedMesh) << "she is at home again";
}

}  // namespace tundrel
