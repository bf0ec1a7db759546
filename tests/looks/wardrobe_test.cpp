#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "engine/app/headless.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/scene/farm_scene.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "looks/ui_base_editing.h"
#include "looks/ui_base_skinning.h"
#include "looks/ui_contract_scroll.h"
#include "online/farm_name.h"

namespace tundrel {

using namespace engine;

namespace {

struct Panels {
    Headless game;

    explicit Panels(const char* panel) {
        game.Open("scenes/MainMenu");
        game.RunUntil([] { return FarmScene::Instance && FarmScene::Instance->IsOpen(); });
        game.Run(0.5);
        PanelExample::Find(panel)->Open();
        game.Run(0.7);
    }
    int& Diamonds() { return BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins; }
    void Tap(const std::string& skin) {
        for (const auto& button : world::Find<UI_BaseSkinning>()->spawnedSkinButtons)
            if (button->m_skin == skin) button->PressableButton->OnClick.Raise();
        game.Run(0.8);
    }
    void Picture(const char* name) {
        if (const char* folder = std::getenv("PICTURES")) game.Picture(std::string(folder) + "/" + name + ".png");
    }
    static std::string Worn(const char* category) { return StyleFactory::Instance->GetCurrentSelectedSkind(category); }
};

constexpr GridId House(2);

}  // namespace

TEST(Wardrobe, OnlyAnOwnedLookCanBeChosen) {
    Panels farm("BaseSkinning");
    farm.game.Press("Landscape");
    farm.Tap("EBeachSkin");
    EXPECT_TRUE(StyleFactory::Instance->IsSelected("enviroment", "EBeachSkin")) << "it is tried on";
    farm.Picture("dressing");
    world::Find<UI_BaseSkinning>()->OnSubmitButtonClick();
    EXPECT_EQ(farm.Worn("enviroment"), "EStandard");

    farm.Diamonds() = 499;
    farm.game.Press("Take");  // leads to the shop
    EXPECT_FALSE(SkinningSave::Load().Owns("EBeachSkin"));
    Bus::TriggerEvent(EventName::CloseAllPanels);
    farm.game.Run(1);
    EXPECT_FALSE(StyleFactory::Instance->IsInBaseSkinning);
    EXPECT_FALSE(StyleFactory::Instance->IsSelected("enviroment", "EBeachSkin"));
}

TEST(Wardrobe, ABoughtLookIsPaidOnceAndWorn) {
    Panels farm("BaseSkinning");
    farm.Diamonds() = 900;
    farm.game.Press("Landscape");
    farm.Tap("EBeachSkin");
    farm.game.Press("Take");
    farm.game.Run(0.5);
    farm.game.Press("Main");  // yes, please
    farm.game.Run(0.5);
    EXPECT_EQ(farm.Diamonds(), 400);
    EXPECT_TRUE(SkinningSave::Load().Owns("EBeachSkin"));
    EXPECT_EQ(farm.Worn("enviroment"), "EBeachSkin");
    farm.Tap("ECandySkin");  // not while there is a feast
    EXPECT_TRUE(StyleFactory::Instance->IsSelected("enviroment", "EBeachSkin"));
    farm.game.Run(4);
    farm.game.Press("Close");
    farm.game.Run(1);
    EXPECT_EQ(farm.Worn("enviroment"), "EBeachSkin");
}

TEST(Wardrobe, WhatIsFreeNeedsNoQuestion) {
    Panels farm("BaseSkinning");
    farm.game.Press("Garden");
    farm.Tap("GAWindmill");
    const int before = farm.Diamonds();
    farm.game.Press("Take");
    farm.game.Run(0.2);
    EXPECT_EQ(farm.Worn("garden"), "GAWindmill");
    farm.Picture("dressing-garden");
    EXPECT_EQ(farm.Diamonds(), before);
}

/// Out and down again by the panel's buttons; nothing changes before the last one.
TEST(Wardrobe, RoomsAreRearrangedByTaps) {
    Panels farm("BaseEditing");
    auto& grids = *BaseGridSystem::Instance;
    const auto at = [&](GridPos cell) { return grids.getRoom(grids.GetCellID(cell.x, cell.y, House), House); };
    const auto select = [&](GridPos cell) {
        Bus::TriggerEventGeneric(
            EventName::SelectBuildingForEditing,
            {EventArg{.ID = House, .valueString = "", .valueInt = int(grids.GetCellID(cell.x, cell.y, House))}});
        farm.game.Run(0.1);
    };
    ASSERT_TRUE(grids.IsEditing());
    farm.Picture("rearranging");
    select({3, 0});
    farm.Picture("rearranging-chosen");
    farm.game.Press("TakeOut");
    farm.game.Run(0.1);
    const auto editor = world::Find<UI_BaseEditing>();
    ASSERT_EQ(editor->m_roomButtons.size(), 1u);
    farm.Picture("rearranging-not-yet");
    farm.game.Press("Done");  // it sleeps, and says why
    farm.game.Run(0.7);
    EXPECT_TRUE(grids.IsEditing());
    farm.Picture("rearranging-why");
    Bus::TriggerEvent(EventName::ScreenCancel);
    farm.game.Run(0.7);
    EXPECT_TRUE(grids.IsEditing());

    Bus::TriggerEvent(EventName::CloseAllPanels);
    farm.game.Run(0.7);
    EXPECT_EQ(grids.baseState, BaseState::BaseIdle);
    ASSERT_TRUE(at({3, 0}));
    EXPECT_EQ(at({3, 0})->ItemTypeName(), "Storage");
    EXPECT_TRUE(Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Editor).empty());
}

TEST(Wardrobe, TheScrollTakesNoShortName) {
    Panels farm("FarmName");
    farm.Picture("farm-name");
    const auto scroll = world::Find<UI_ContractScroll>();
    scroll->OnNameChanged("ab");
    farm.game.Run(0.5);
    EXPECT_EQ(farm.game.TextOf("Name"), GetFarmName());
    Bus::TriggerEvent(EventName::ScreenCancel);
    farm.game.Run(0.5);
    scroll->OnNameChanged("abc");
    farm.game.Press("Sign");
    farm.game.Run(0.7);
    EXPECT_EQ(GetFarmName(), "abc");
    EXPECT_FALSE(world::Find<UI_ContractScroll>());
}

}  // namespace tundrel
