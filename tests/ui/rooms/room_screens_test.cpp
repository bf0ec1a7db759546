#include <gmock/gmock.h>

#include <algorithm>

#include "core/calls.h"
#include "core/loca_helper.h"
#include "core/texts.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/app/headless.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/text.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/input/base_handler.h"
#include "farm/jobs/process_manager.h"
#include "farm/jobs/product_recipe.h"
#include "farm/rooms/construction_building.h"
#include "farm/rooms/room_feast.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/worker.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "tutorials/tutorial_manager.h"
#include "ui/rooms/example_rooms.h"
#include "ui/rooms/ui_building_button.h"
#include "ui/rooms/ui_room_action_bar.h"
#include "ui/rooms/ui_room_action_button.h"
#include "ui/rooms/ui_room_staff.h"
#include "ui/rooms/ui_room_upgrade.h"
#include "ui/rooms/ui_shop.h"
#include "ui/rooms/ui_upgrade_room_panel.h"
#include "ui/rooms/ui_useable_crafting.h"

namespace tundrel {

using namespace engine;

namespace {

/// The screens of rooms, over the farm of a new game.
struct RoomScreens : NewFarm {
    static int Owned(const char* type) { return Inventory::Instance().GetCountByType(type); }

    static void GrowOffice(uint level) { Inventory::Instance().GetFirstItem("Office")->ChangeLevel(level); }
    void Open(EventName panel, const Shared<Building>& room) {
        Bus::TriggerEventGeneric(panel, {EventArgSpec(room)});
        game.Run(0.5);
    }
    void Choose(const Shared<Building>& room) {
        SelectRoom(*room);
        game.Run(0.5);
    }
    void Press(const char* button) {
        game.Press(button);
        game.Run(0.45);  // what costs something takes no hasty tap
    }
    /// What one has got is shown over the room's sheet.
    void SeeThePresent() {
        game.Run(1);
        Bus::TriggerEvent(EventName::ScreenCancel);
        game.Run(0.5);
    }
    /// However fast one taps.
    void PressTwice(const char* name) {
        const auto button = game.Find(name).Get<Button>();
        game.Press(name);
        button->Click();
        game.Run(0.3);
    }
    int PriceOf(const char* button) {
        std::string text = game.Find(button).Find("Amount")->Get<Text>()->GetText();
        std::erase(text, ' ');
        return std::stoi(text);
    }
};

}  // namespace

TEST_F(RoomScreens, TheBarOffersWhatTheRoomCan) {
    const auto storage = ExampleRoom("Storage", 1);
    Choose(storage);
    game.Expect("RoomName", "Storage");
    game.Expect("Use0", LocaHelper::GetUseActionName("Storage0"));
    EXPECT_TRUE(game.Find("UpgradeButton").IsActive());
    EXPECT_FALSE(world::Find<UI_RoomActionBar>()->ProduceButton->IsActive());

    Press("InfoButton");
    EXPECT_TRUE(Ui().IsOnTop(Ui().InfoUIPanel));
    Press("Close");
    Press("UpgradeButton");
    EXPECT_TRUE(Ui().IsOnTop(Ui().UpgradeRoomPanel));
    Press("Close");
    Bus::TriggerEventGeneric(EventName::SelectBuildingRoom, {EventArg{}});
    game.Run(0.5);
    EXPECT_FALSE(world::Find<UI_RoomActionBar>());
}

TEST_F(RoomScreens, AChosenRoomRisesAboveItsBar) {
    const auto office = Cast<Building>(Inventory::Instance().GetFirstItem("Office"));
    const auto eye = [] { return Camera::Main()->object().WorldPosition(); };
    const Vec3 before = eye();
    const auto isSeenAboveBar = [&] {
        const float floor = Camera::Main()->WorldToScreen(office->SpawnedMesh->WorldPosition()).y;
        return floor > ui::AreaOf(game.Find("RoomActionBar/Paper"))->max().y;
    };
    Choose(office);
    game.Run(1);
    EXPECT_TRUE(isSeenAboveBar());
    Press("InfoButton");
    Press("Close");
    game.Run(1);
    EXPECT_TRUE(isSeenAboveBar()) << "after a look at its sheet, too";
    Bus::TriggerEventGeneric(EventName::SelectBuildingRoom, {EventArg{}});
    game.Run(1);
    EXPECT_LT(glm::distance(eye(), before), 0.05f);
}

TEST_F(RoomScreens, TheLastLevelIsCelebratedWithoutAPrice) {
    const auto kitchen = ExampleRoom("Kitchen", 1);
    kitchen->ChangeLevel(GamedataHandler::MaxBuildingLevel("Kitchen"));
    Open(EventName::OpenUpgradeRoomUI, kitchen);
    game.Expect("Best/Words", LocaHelper::GetPhrase("MaxUpgradeReached"));
    EXPECT_THROW(game.Find("UpgradeRoom/Main"), StepFailed);
    EXPECT_THROW(game.Find("UpgradeRoom/Bill"), StepFailed);
}

/// Its star counts on, and all that it brings is seen, however much that is.
TEST_F(RoomScreens, ALargerOfficeShowsAllThatItBrings) {
    for (const uint level : {2, 6, 9}) {  // new rooms, many that may grow, none that is new
        SCOPED_TRACE(level);
        ExampleRoom("Office", 1)->ChangeLevel(level);
        Bus::TriggerEvent(EventName::OpenOfficeUpgradeRewardPanel);
        game.Run(12);
        Picture("office-grown-" + std::to_string(level));
        game.Expect("Middle/Star/Level", std::to_string(level + 1));
        const auto letter = ui::AreaOf(*ui::FindShown("OfficeUpgradeReward/Letter"));
        const auto star = ui::AreaOf(*ui::FindShown("Middle/Star"));
        std::vector<Box> cards;
        for (const Object* card : ui::FindShown("OfficeUpgradeReward/News")->Children()) {
            if (!card->IsActive()) continue;
            const auto area = ui::AreaOf(*card);
            EXPECT_GT(area->min.y, letter->max().y) << card->Index();
            const bool isBesideStar = area->max().x < star->min.x || area->min.x > star->max().x;
            EXPECT_TRUE(isBesideStar || area->max().y < star->min.y + 10) << card->Index();
            for (const Box& other : cards)
                EXPECT_TRUE(area->min.x >= other.max().x || other.min.x >= area->max().x ||
                            area->min.y >= other.max().y || other.min.y >= area->max().y)
                    << card->Index() << " lies on another";
            if (card->Name() != "House") cards.push_back(*area);
        }
        game.Press("News/LargerRoom");
        game.Run(0.5);
        Picture("office-grown-explained-" + std::to_string(level));
        EXPECT_TRUE(Ui().IsOnTop(Ui().InfoPopupPanel)) << "its name";
        Bus::TriggerEvent(EventName::ScreenCancel);
        game.Run(0.5);
        game.Press("OfficeUpgradeReward/Main");
        game.Run(2);
    }
}

TEST_F(RoomScreens, AnUpgradeTakesItsPriceOnceAndIsFinishedForTheDiamondsThatAreShown) {
    const auto storage = ExampleRoom("Storage", 1);
    const auto& price = GamedataHandler::GetBuildingInfoData("Storage", 2);
    GrowOffice(price.RequiredHQLevel);
    Purse().AlpacaCoins = price.AlpacaCoinCost + 10;
    Purse().PremiumCoins = 500;
    Open(EventName::OpenUpgradeRoomUI, storage);
    PressTwice("Main");
    EXPECT_EQ(Purse().AlpacaCoins, 10);
    EXPECT_TRUE(
        ProcessManager::Instance->HasRoomEvent(RoomProcess::Upgrade, storage->GetRoomID(), storage->GetGridID()));
    EXPECT_TRUE(Ui().IsOnTop(Ui().InGameUIPanel));

    Choose(storage);
    const int diamonds = PriceOf("Instant0");
    EXPECT_GT(diamonds, 0);
    PressTwice("Instant0");
    EXPECT_EQ(Purse().PremiumCoins, 500 - diamonds);
    game.Run(2);
    EXPECT_FALSE(world::Find<UI_RoomActionInstantButton>()) << "nothing is left to finish";
}

/// Who does as it says can upgrade.
TEST_F(RoomScreens, ARoomSaysWhatMustHappenBeforeItGrows) {
    GrowOffice(10);
    ExampleRoom("Storage", 1)->ChangeLevel(10);
    Purse().PremiumCoins = 100000;
    const auto refusal = [&](const Shared<Building>& room) {
        const uint level = room->Level();
        Open(EventName::OpenUpgradeRoomUI, room);
        Press("Instant");
        const bool isTold = room->Level() == level;
        const std::string words = isTold ? game.TextOf("MessageText") : "";
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(1);
        return words;
    };
    const auto shack = ExampleRoom("LoveShack", 1);
    auto& jobs = *ProcessManager::Instance;
    jobs.AddRoomEvent(RoomProcess::Breeding, shack->GetGridID(), shack->GetRoomID(), shack);
    EXPECT_THAT(refusal(shack), testing::HasSubstr("carry a parent to a meadow"));
    jobs.RemoveRoomEvent(RoomProcess::Breeding, shack->GetGridID(), shack->GetRoomID());
    EXPECT_EQ(refusal(shack), "");

    const auto spindle = ExampleRoom("Spindle", 1);
    RawMaterial::GiveToPlayer("Wool", GamedataHandler::GetSpindleInfoData(*spindle, 0).WoolCost, {});
    Open(EventName::OpenSpindleCraftingUI, spindle);
    Press("Main");
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(1);
    EXPECT_THAT(refusal(spindle), testing::StartsWith("Let them finish first"));
    game.Pause();
    game.Resume(3600);
    game.Run(1);
    EXPECT_EQ(refusal(spindle), "Fetch what is ready first.");
    Open(EventName::OpenSpindleCraftingUI, spindle);
    Press("Job0");
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(1);
    EXPECT_EQ(refusal(spindle), "");
}

TEST_F(RoomScreens, ARoomGrowsWhenAllAboutItIsImproved) {
    const auto stable = ExampleRoom("Stable", 1);
    auto& steps = stable->roomInformation->SubUpgrades;
    steps = {0, 0, 0};
    GrowOffice(GamedataHandler::GetBuildingInfoData("Stable", 2).RequiredHQLevel);
    UI_UpgradeRoomPanel::OpenImprovements(stable);
    game.Run(0.5);
    const int price = PriceOf("Improve");
    Purse().AlpacaCoins = price + 5;
    Press("Improve");
    EXPECT_EQ(Purse().AlpacaCoins, 5);
    EXPECT_EQ(steps, (std::vector{1, 0, 0}));
    game.Find("Improve").Get<Button>()->Click();
    EXPECT_EQ(steps, (std::vector{1, 0, 0})) << "the purse is empty";
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(0.2);

    Purse().AlpacaCoins = 6000;
    UI_UpgradeRoomPanel::OpenImprovements(stable);
    game.Run(0.5);
    game.Find("UpgradeRoom_V2").GetInChildren<UI_RoomUpgrade>()->SelectSlot(1, false);
    Press("Improve");
    EXPECT_EQ(steps, (std::vector{1, 1, 0}));
    Press("Switch");
    EXPECT_TRUE(game.Find("UpgradeRoom_V2").Find("Main")->IsActive());
    Press("Close");
    EXPECT_FALSE(game.Find("UpgradeRoom_V2").Find("Main")->IsActive()) << "back to the improvements first";
    Press("Close");
    EXPECT_TRUE(Ui().IsOnTop(Ui().InGameUIPanel));
}

TEST_F(RoomScreens, AnUpgradeAtOnceCostsWhatIsShown) {
    const auto storage = ExampleRoom("Storage", 1);
    GrowOffice(GamedataHandler::GetBuildingInfoData("Storage", 2).RequiredHQLevel);
    Purse().PremiumCoins = 5000;
    const int coins = Purse().AlpacaCoins;
    Open(EventName::OpenUpgradeRoomUI, storage);
    const int diamonds = PriceOf("Instant");
    PressTwice("Instant");
    EXPECT_EQ(storage->Level(), 2u);
    EXPECT_EQ(Purse().PremiumCoins, 5000 - diamonds);
    EXPECT_EQ(Purse().AlpacaCoins, coins);
}

TEST_F(RoomScreens, ASheetLooksIntoItsRoomAndTheViewGoesHomeWithIt) {
    const auto eye = [] { return Camera::Main()->object().WorldPosition(); };
    ExampleFarm();
    game.Run(2);
    const Vec3 before = eye();
    const auto kitchen = ExampleRoom("Kitchen", 1);
    Open(EventName::OpenUpgradeRoomUI, kitchen);
    game.Run(1);
    const float height = Camera::Main()->WorldToScreen(kitchen->SpawnedMesh->WorldPosition() + Vec3(0, 3, 0)).y -
                         Camera::Main()->WorldToScreen(kitchen->SpawnedMesh->WorldPosition()).y;
    EXPECT_GT(height, 600) << "of the screen's 720";
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(1);
    EXPECT_NEAR(eye().x, before.x, 0.1f);
    EXPECT_NEAR(eye().z, before.z, 0.1f) << "no nearer than before";
}

TEST_F(RoomScreens, TheCatalogueLeadsToThePlacesOfTheRoom) {
    Bus::TriggerEventGeneric(EventName::OpenBuildingUI, {EventArg{}});
    game.Run(0.5);
    bool isLocked = false;
    for (Object* card : game.Find("List").Find("Content")->Children()) {
        if (!card->IsActive()) continue;
        const bool isOpen = card->Find("Unlocked")->IsActive();
        EXPECT_FALSE(isOpen && isLocked) << card->GetInChildren<UI_BuildingButton>()->m_roomType;
        isLocked |= !isOpen;
    }
    const auto kitchen = std::ranges::find(Ui().ShopUIPanel->GetAllElements(), "Kitchen",
                                           [](const auto& button) { return button->m_roomType; });
    ASSERT_NE(kitchen, Ui().ShopUIPanel->GetAllElements().end());
    const int coins = std::exchange(Purse().AlpacaCoins, 0);
    (*kitchen)->PressBuild();
    game.Run(0.3);
    EXPECT_TRUE(Ui().IsOnTop(Ui().MessageUIPanel)) << "it can't be paid";
    Press("Close");

    Purse().AlpacaCoins = coins;
    (*kitchen)->PressBuild();
    game.Run(0.3);
    EXPECT_TRUE(Ui().IsOnTop(Ui().InGameUIPanel));
    EXPECT_EQ(BaseGridSystem::Instance->baseState, BaseState::Building);
    EXPECT_EQ(BaseGridSystem::Instance->RoomType, "Kitchen");
    EXPECT_EQ(Purse().AlpacaCoins, coins) << "the tap on the place pays";
}

TEST_F(RoomScreens, ANewRoomStandsWithoutItsScaffoldOnceItIsFinished) {
    Purse().AlpacaCoins = 8000;
    Purse().PremiumCoins = 500;
    Bus::TriggerEventWithID(EventName::SetState, int(BaseState::Building));
    Bus::TriggerEventGeneric(EventName::SetBuilding, {EventArg{.valueString = "Spindle"}});
    game.Run(0.5);
    const Vec2 place(Camera::Main()->WorldToScreen(BaseGridSystem::Instance->GetAvailableBuildingSlotPosition()));
    game.Tap(place.x, place.y);
    game.Run(0.5);
    const auto spindle = Cast<Building>(Inventory::Instance().GetFirstItem("Spindle"));
    ASSERT_TRUE(spindle);
    const auto scaffold = [&] { return spindle->SpawnedMesh->GetInChildren<ConstructionBuilding>(); };
    EXPECT_GT(scaffold()->object().GetAllInChildren<SpriteRenderer>().size(), 0u);
    LookAt(spindle->SpawnedMesh->WorldPosition() + Vec3(2.5f, 1.5f, -9));
    game.Run(1);
    Choose(spindle);
    PressTwice("Instant0");
    game.Run(1.5);
    EXPECT_EQ(scaffold()->object().GetAllInChildren<SpriteRenderer>().size(), 0u);
    EXPECT_TRUE(game.Find("ProduceButton").IsActive());
}

TEST_F(RoomScreens, TheViewRisesAboveTheBarOfARoomUntilItIsGone) {
    const auto room = Cast<Building>(Inventory::Instance().GetFirstItem("Storage"));
    const auto view = [] { return Camera::Main()->object().WorldPosition(); };
    const Vec3 home = view();
    Choose(room);
    game.Run(1);
    const Vec3 risen = view();
    EXPECT_LT(risen.y, home.y - 0.5f);
    game.Press("InfoButton");
    game.Run(1);
    game.Key("Escape");
    game.Run(1);
    EXPECT_LT(glm::distance(view(), risen), 0.01f) << view().y << " " << risen.y;
    SelectNoRoom();
    game.Run(1);
    EXPECT_LT(glm::distance(view(), home), 0.01f) << view().y << " " << home.y;
}

TEST_F(RoomScreens, TheViewComesHomeHoweverFastSheetsAreTurned) {
    Choose(Cast<Building>(Inventory::Instance().GetFirstItem("Storage")));
    game.Run(1);
    const Vec3 home = Camera::Main()->object().WorldPosition();
    for (const char* sheet : {"InfoButton", "UpgradeButton", "InfoButton"}) {
        game.Press(sheet);
        game.Run(0.3);
        game.Press("Close");
        game.Run(0.2);
    }
    game.Run(1);
    const Vec3 view = Camera::Main()->object().WorldPosition();
    EXPECT_LT(glm::distance(view, home), 0.01f) << view.z << " " << home.z;
}

/// The scaffold falls for the player: not while he is at the far end of the farm, or reads something.
TEST_F(RoomScreens, ARoomThatIsReadyWaitsUntilItIsLookedAt) {
    const auto room = Cast<Building>(Inventory::Instance().GetFirstItem("LivingQuarter"));
    const Vec3 place = room->SpawnedMesh->WorldPosition() + Vec3(2.5f, 1.5f, -9);
    const auto hangsScaffold = [&] {
        const auto site = room->SpawnedMesh->GetInChildren<ConstructionBuilding>();
        return site && !site->object().GetAllInChildren<SpriteRenderer>().empty();
    };
    LookAt(place);
    game.Run(1);
    room->IsBuilded = false;
    BaseRoom::Of(room)->UpdateBuildingState();
    ASSERT_TRUE(hangsScaffold());

    LookAt(place + Vec3(30, 0, 0));
    game.Run(1);
    ProcessManager::Instance->UpgradeRoomEvent(room);
    game.Run(2);
    EXPECT_TRUE(hangsScaffold());
    Bus::TriggerEvent(EventName::OpenSettingsUI);
    constexpr float Half = 9.24f, Window = 1.7f;  // of its right end is enough
    LookAt(place + Vec3(2.5f - Window + Half, 0, 0));
    game.Run(2);
    EXPECT_TRUE(hangsScaffold());
    Bus::TriggerEvent(EventName::ScreenCancel);
    game.Run(2);
    EXPECT_FALSE(hangsScaffold());
}

/// All who run over to be glad are back where they belong, and nobody has lost his place meanwhile.
TEST_F(RoomScreens, ANewLevelIsCelebratedByNeighboursWhoGoHomeAgain) {
    const auto room = Cast<Building>(Inventory::Instance().GetFirstItem("LivingQuarter"));
    const auto everybody = [] { return Inventory::Instance().GetDynamics(InventoryOwner::All); };
    const auto whereTheyBelong = [&] {
        std::vector<std::pair<int, int>> homes;
        for (const auto& one : everybody()) homes.emplace_back(one->GetPlacedGridID(), one->GetPlacedGridCellID());
        return homes;
    };
    const auto guests = [&] {
        return std::ranges::count_if(everybody(), [&](const auto& one) {
            const auto who = Cast<Character>(one);
            return who && who->SpawnedMesh && who->GetPlacedBuilding() != room &&
                   BaseGridSystem::Instance->GetCurrentPlacedBuildingByPos(*who) == room;
        });
    };
    LookAt(room->SpawnedMesh->WorldPosition() + Vec3(2.5f, 1.5f, -9));
    game.Run(1);
    const auto homes = whereTheyBelong();
    ASSERT_EQ(guests(), 0);
    ProcessManager::Instance->UpgradeRoomEvent(room);
    game.Run(2.9);
    EXPECT_GT(guests(), 0);
    const auto level = room->SpawnedMesh->GetInChildren<RoomFeast>()->object().Find("Badge/Star/Number");
    ASSERT_TRUE(level && level->IsActive());
    EXPECT_EQ(level->Get<WorldText>()->GetText(), std::to_string(room->Level()));

    game.Run(8);
    EXPECT_EQ(guests(), 0);
    EXPECT_EQ(whereTheyBelong(), homes);
    EXPECT_FALSE(room->SpawnedMesh->GetInChildren<RoomFeast>());
}

TEST_F(RoomScreens, WoolOnTheLineBecomesYarnOrWoolAgain) {
    const auto spindle = ExampleRoom("Spindle", 1);
    const auto& portion = GamedataHandler::GetSpindleInfoData(*spindle, 0);
    RawMaterial::GiveToPlayer("Wool", 2 * portion.WoolCost, {});
    const int wool = Owned("Wool"), yarn = Owned("Yarn");
    Purse().PremiumCoins = 500;
    Open(EventName::OpenSpindleCraftingUI, spindle);
    PressTwice("Main");
    EXPECT_EQ(Owned("Wool"), wool - 2 * portion.WoolCost);
    game.Expect("OwnWool/Amount", BaseRessourcesManager::RessourceFormating(Owned("Wool")));
    game.Press("Job0");
    Press("Job0");
    EXPECT_EQ(Owned("Wool"), wool - portion.WoolCost) << "called off; the next one, which has moved up, goes on";
    game.Expect("OwnWool/Amount", BaseRessourcesManager::RessourceFormating(Owned("Wool")));

    const int diamonds = PriceOf("ButtonPanelRight");
    PressTwice("ButtonPanelRight");
    EXPECT_EQ(Purse().PremiumCoins, 500 - diamonds);
    PressTwice("Job0");
    EXPECT_EQ(Owned("Yarn"), yarn + portion.ProducedYarn);
    EXPECT_EQ(Owned("Wool"), wool - portion.WoolCost);
}

/// Daisy, who is there from the first day, has the first look. Her wool and Frida's lie in the bag.
TEST_F(RoomScreens, SpinningTakesAllKindsOfWoolForWhatTheyAre) {
    const auto spindle = ExampleRoom("Spindle", 1);
    const int cost = GamedataHandler::GetSpindleInfoData(*spindle, 0).WoolCost;
    RawMaterial::GiveToPlayer("Wool", cost / 2, Customview{0});
    RawMaterial::GiveToPlayer("Wool", cost / 2 + 5, Customview{1});
    const int wool = Owned("Wool");
    Open(EventName::OpenSpindleCraftingUI, spindle);
    Press("Main");
    EXPECT_EQ(Owned("Wool"), wool - cost);
    Press("Job0");
    EXPECT_EQ(Owned("Wool"), wool);
}

/// Also with a helper, who saves time.
TEST_F(RoomScreens, YarnCostsTheSameOnTheBarAndOnItsSheet) {
    const auto spindle = ExampleRoom("Spindle", 5);
    SendTeamToBooth();
    const auto helper = Inventory::Instance().GetWorker(InventoryOwner::Me).front();
    BaseRoom::Of(spindle)->SetDynamicToRoom(helper, false, Vec3(0), nullptr);
    RawMaterial::GiveToPlayer("Wool", 100'000, {});
    Purse().PremiumCoins = 500;
    Open(EventName::OpenSpindleCraftingUI, spindle);
    for (int job = 0; job < 5; ++job) Press("Main");
    const int onSheet = PriceOf("ButtonPanelRight");
    Bus::TriggerEvent(EventName::CloseAllPanels);
    Choose(spindle);
    EXPECT_EQ(PriceOf("RoomActionBar/Instant0"), onSheet);
    Press("RoomActionBar/Instant0");
    EXPECT_EQ(Purse().PremiumCoins, 500 - onSheet);
}

TEST_F(RoomScreens, ATrickGoesIntoTheBagAndAlongToTheMarket) {
    const auto lab = ExampleRoom("Research", 1);
    Open(EventName::OpenUseablesCraftingUI, lab);
    const auto type = [&] {
        for (const auto& useable : Inventory::Instance().GetUseableTypesbyKey())
            if (Ui().UseablesCraftingPanel->IsUnLocked(useable)) return useable;
        return std::string();
    }();
    ASSERT_FALSE(type.empty());
    while (game.TextOf("Title") != LocaHelper::GetUseableName(type)) Ui().UseablesCraftingPanel->ChangeSelection(1);
    const auto cost = GamedataHandler::GetUseableCostModul(type);
    RawMaterial::GiveToPlayer("Wool", cost.WoolCost, {});
    const int coins = Purse().AlpacaCoins = cost.AlpacaCoinCost + 5;
    Purse().Wood = cost.WoodCost;
    Purse().Metal = cost.MetalCost;
    Purse().PremiumCoins = 500;
    Press("Main");
    EXPECT_EQ(Purse().AlpacaCoins, coins - cost.AlpacaCoinCost);
    for (const bool isSure : {false, true}) {  // for its wood there is no shelf yet
        game.Run(1);
        Press("Job0");
        Press(isSure ? "ValidationPopup/Main" : "ValidationPopup/Cancel");
        EXPECT_EQ(Owned("Wool"), isSure ? cost.WoolCost : 0);
        EXPECT_EQ(Purse().AlpacaCoins, isSure ? coins : coins - cost.AlpacaCoinCost);
    }
    Purse().Wood = cost.WoodCost;
    Press("Main");
    const int diamonds = PriceOf("InstantAllButton");
    PressTwice("InstantAllButton");
    EXPECT_EQ(Purse().PremiumCoins, 500 - diamonds);
    const auto bag = Inventory::Instance().GetAllUseables(InventoryOwner::Me, true);
    ASSERT_EQ(bag.size(), 1u);
    Press("Pocket0");
    EXPECT_NE(bag[0]->AssignedUniqueID, 0u) << "it goes along";
    Press("Place0");
    EXPECT_EQ(bag[0]->AssignedUniqueID, 0u);
}

TEST_F(RoomScreens, PartsBecomeADecorationOrPartsAgain) {
    const auto workshop = ExampleRoom("DecorationWorkshop", 1);
    const int cost = GamedataHandler::GetDecoCraftingCost(Rarity::common);
    RawMaterial::GiveToPlayer("OddParts", cost, {});
    const int parts = Owned("OddParts");
    Purse().PremiumCoins = 500;
    Open(EventName::OpenDecorationCraftingUI, workshop);
    Press("CraftButton");
    EXPECT_EQ(Owned("OddParts"), parts - cost);
    Press("InterruptButton");
    EXPECT_EQ(Owned("OddParts"), parts);

    Press("CraftButton");
    const int diamonds = PriceOf("InstantSpeedButton");
    PressTwice("InstantSpeedButton");
    EXPECT_EQ(Purse().PremiumCoins, 500 - diamonds);
    const auto before = Inventory::Instance().GetDecoration(InventoryOwner::Me, true).size();
    PressTwice("PickButton");
    EXPECT_EQ(Inventory::Instance().GetDecoration(InventoryOwner::Me, true).size(), before + 1);
    SeeThePresent();
    EXPECT_TRUE(game.Find("CraftButton").IsActive());
}

TEST_F(RoomScreens, FiveStepsMakeTheFirstPieceOfTheNextLevel) {
    const auto knittery = ExampleRoom("Knittery", 1);
    Open(EventName::OpenCraftingUI, knittery);
    Press("Recipe1");
    EXPECT_THROW(game.Find("UnlockButton"), StepFailed) << "gloves come later";
    Press("Recipe0");
    Press("UnlockButton");
    SeeThePresent();
    const ProductRecipe socks("Socks", knittery);
    const uint level = socks.Level();
    const auto pieces = [] { return Inventory::Instance().GetProducts(InventoryOwner::Me, true).size(); };
    const auto owned = pieces();
    EXPECT_GE(owned, 1u);

    const int wool = socks.Wool(), yarn = socks.Yarn();
    RawMaterial::GiveToPlayer("Wool", 3 * wool, {});
    RawMaterial::GiveToPlayer("Yarn", 3 * yarn, {});
    const int woolBefore = Owned("Wool");
    for (int i = 0; i < 3; ++i) {
        game.Press("Main");
        game.Run(0.1);
    }
    EXPECT_EQ(Owned("Wool"), woolBefore - 3 * wool) << "each tap counts";
    EXPECT_EQ(socks.Steps(), 3);

    Purse().PremiumCoins = 500;
    const int diamonds = PriceOf("Diamonds");
    Press("Diamonds");
    EXPECT_EQ(Purse().PremiumCoins, 500 - diamonds);
    EXPECT_EQ(socks.Level(), level + 1);
    EXPECT_EQ(socks.Steps(), 0);
    EXPECT_EQ(pieces(), owned + 1);
}

TEST_F(RoomScreens, WhatStandsOnTheEdgeExplainsItself) {
    for (const char* element : {"TundrelIndicator", "Coins", "Food"}) {
        Press(element);
        EXPECT_TRUE(Ui().IsOnTop(Ui().InfoPopupPanel)) << element;
        game.Tap(1000, 300);
        game.Run(0.3);
        EXPECT_TRUE(Ui().IsOnTop(Ui().InGameUIPanel)) << element;
    }
}

TEST_F(RoomScreens, ThePhonesBackButtonClosesThem) {
    Press("BuildingButton");
    EXPECT_FALSE(Ui().IsOnTop(Ui().InGameUIPanel));
    for (int times : {1, 2}) {
        game.Key("Escape");
        game.Run(0.3);
        EXPECT_TRUE(Ui().IsOnTop(Ui().InGameUIPanel)) << times;
    }
    Press("Coins");
    game.Key("Escape");
    game.Run(0.3);
    EXPECT_TRUE(Ui().IsOnTop(Ui().InGameUIPanel)) << "a tap beside it would have closed it";
    Choose(ExampleRoom("Storage", 1));
    game.Key("Escape");
    game.Run(0.3);
    EXPECT_FALSE(BaseHandler::Instance->SelectedRoom);
    PanelExample::Find("BaseEditing")->Open();
    game.Run(0.5);
    EXPECT_FALSE(Ui().IsOnTop(Ui().InGameUIPanel));
    game.Key("Escape");
    game.Run(0.5);
    EXPECT_TRUE(Ui().IsOnTop(Ui().InGameUIPanel));
}

TEST_F(RoomScreens, NoButtonOfTheFarmIsDead) {
    for (const char* button : {"QuestLogButton", "InventoryButton", "ShopButton", "BuildingButton"}) {
        Press(button);
        EXPECT_FALSE(Ui().IsOnTop(Ui().InGameUIPanel)) << button;
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(0.5);
    }
    for (const char* button : {"AchievementButton", "SettingsButton"}) {
        Press("MenuButton");
        Press(button);
        EXPECT_FALSE(Ui().IsOnTop(Ui().InGameUIPanel)) << button;
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(0.5);
    }
    for (const EventName use : {EventName::OpenBaseSkinningUI, EventName::OpenBaseEditorUI,
                                EventName::OpenCertificatePanel, EventName::OpenBoothShowCaseUI}) {
        Bus::TriggerEvent(use);  // as the buttons of a chosen room do
        game.Run(0.3);
        EXPECT_FALSE(Ui().IsOnTop(Ui().InGameUIPanel)) << int(use);
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(0.5);
    }
}

TEST_F(RoomScreens, RareWaysHangOnAPennantOnceTheyAreKnown) {
    auto& lessons = TutorialManager::Instance->tutorialSave;
    lessons.isRunning = true;
    lessons.completedTutorials.clear();
    Bus::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, 0);
    game.Run(0.5);
    EXPECT_FALSE(world::FindByName("MenuButton")->IsActive()) << "the first lessons need quiet";
    constexpr int Decorations = 5;
    lessons.completedTutorials.push_back(Decorations);
    Bus::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, 0);
    game.Run(0.5);
    Press("MenuButton");
    Press("ActivityBoardButton");
    EXPECT_TRUE(Ui().IsOnTop(Ui().InfoPopupPanel));
    EXPECT_FALSE(world::FindByName("Pennant")->IsActive());
    EXPECT_TRUE(ui::FindShown("InfoPopup/Tip")) << "it hangs below the menu's button";
}

/// Nothing has to be written small to fit in.
TEST_F(RoomScreens, NamesFitInEveryLanguage) {
    for (const char* language : {"en", "de", "fr", "es", "it", "pt", "ru"}) {
        texts::SetLanguage(language);
        for (const char* type : {"Storage", "Office", "ShearingRoom", "Stable"}) {
            Choose(ExampleRoom(type, 1));
            for (const auto& text : world::Find<UI_RoomActionBar>()->object().GetAllInChildren<Text>())
                EXPECT_TRUE(text->Fits()) << language << ": " << text->GetText();
            const Object& level = game.Find("RoomActionBar/RoomLevel");
            const auto place = *ui::AreaOf(level);
            const float pixels = place.size.x / level.Get<Rect>()->Width();
            EXPECT_LE(place.min.x + level.Get<Text>()->PreferredSize(150).x * pixels,
                      ui::AreaOf(game.Find("RoomActionBar/Window"))->min.x)
                << language << ": the level of " << type << " ends below a button";
        }
    }
}

TEST_F(RoomScreens, WhoIsMissingInALargeRoomFitsOnItsCardInEveryLanguage) {
    for (const char* language : {"en", "de", "fr", "es", "it", "pt", "ru"}) {
        texts::SetLanguage(language);
        for (const char* wanted : {"item-Worker", "item-Alpaca"}) {
            Object& card = Template("panels/RoomPerson").Copy(&Ui().currentActivePanel->object());
            card.Get<UI_RoomStaffButton>()->ShowFree(wanted, {});
            game.Run(0.1);
            for (const auto& text : card.GetAllInChildren<Text>())
                EXPECT_TRUE(text->Fits()) << language << ": " << text->GetText();
            card.DestroyNow();
        }
    }
}

/// Their numbers have five digits by then, and somebody works in them.
TEST_F(RoomScreens, WhatGrownRoomsTellFitsInEveryLanguage) {
    ExampleFarm();
    for (const char* language : {"en", "de", "fr", "es", "it", "pt", "ru"}) {
        texts::SetLanguage(language);
        for (const char* room : {"Info-OnlineShop", "Info-Barbershop", "Info-BoothShowcase"}) {
            PanelExample::Find(room)->Open();
            game.Run(0.5);
            for (const auto& text : Ui().currentActivePanel->object().GetAllInChildren<Text>())
                EXPECT_TRUE(text->Fits()) << language << ", " << room << ": " << text->GetText();
            Bus::TriggerEvent(EventName::CloseAllPanels);
            game.Run(0.2);
        }
    }
}

}  // namespace tundrel
