#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <optional>
#include <ranges>

#include "core/date_time.h"
#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/app/headless.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/dynamic_manager.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/selection_behaviour.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "ui/characters/alpaca/ui_breeding_panel.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr GridId Yard(1), House(2);

/// An evening on a new farm, with taps and drags alone. Each step begins where the one before has ended. Where a panel
/// would lead the player on, the play does what the panel does.
struct Evening {
    std::filesystem::path home = std::filesystem::temp_directory_path() / "evening";
    std::optional<Headless> game;
    BaseGridSystem* grids = nullptr;

    Evening() {
        std::filesystem::create_directories(home);
        Open();
    }
    ~Evening() {
        game.reset();
        std::error_code ignored;
        std::filesystem::remove_all(home, ignored);
    }
    void Open(double secondsAway = 0) {
        game.emplace(Vec2(1280, 720), home);
        if (secondsAway > 0) clock::Sleep(secondsAway);
        OpenFarm(*game);
        game->Pinch(0.4f);  // from afar
        game->Run(0.5);
        grids = BaseGridSystem::Instance.Get();
    }
    void CloseForTwoHours() {
        game.reset();
        Open(2 * 3600);
    }

    // --- What the player does

    static Vec2 OnScreen(Vec3 place) { return Vec2(Camera::Main()->WorldToScreen(place)); }
    /// Pushes the land aside until that place is in the middle.
    void LookAt(float x) {
        for (int i = 0; i < 8; ++i) {
            const float way = std::clamp(640 - OnScreen({x, 0, 0}).x, -800.0f, 800.0f);
            if (std::abs(way) < 60) return;
            game->Drag({640 - way / 2, 600}, {640 + way / 2, 600}, 0.4);
            game->Run(1);
        }
    }
    void LookUpTo(Vec3 place) {
        constexpr float BelowTheCounters = 580;
        LookAt(place.x);
        if (const float above = OnScreen(place).y - BelowTheCounters; above > 0) {
            game->Drag({640, 400}, {640, 360 - above}, 0.4);
            game->Run(1);
        }
    }
    void Tap(Vec3 place) {
        LookUpTo(place);
        const Vec2 finger = OnScreen(place);
        game->Tap(finger.x, finger.y);
        game->Run(0.3);
    }
    Vec3 MiddleOf(GridId grid, GridPos cell) const {
        return grids->GetRealPosByGridcoords(cell, grid, 1) + Vec3(grids->cellSize / 2.0f, 0);
    }
    void TapCell(GridId grid, GridPos cell) { Tap(MiddleOf(grid, cell)); }
    static Vec3 MiddleOf(const Building& room) {
        const auto body = room.SpawnedMesh->Get<BaseRoom>();
        return body->selectionBehaviour->CenterOfBorder(*body);
    }
    /// Lifts somebody and lets him go over the room.
    void Carry(const Shared<Character>& somebody, const Shared<Building>& room) {
        const auto body = somebody->SpawnedMesh->GetInChildren<BoxCollider>();
        const auto heart = [&] {
            const auto [low, high] = body->Bounds();
            return (low + high) * 0.5f;
        };
        LookAt((heart().x + MiddleOf(*room).x) / 2);
        input::TouchDown(0, OnScreen(heart()));
        game->Run(0.4);
        ASSERT_EQ(DynamicManager::Instance->DraggingMoveable, somebody);
        for (int i = 0; i < 8; ++i) {  // the land moves when the finger comes near its edge
            input::TouchMove(0, OnScreen(MiddleOf(*room)));
            game->Run(0.1);
        }
        input::TouchUp(0, OnScreen(MiddleOf(*room)));
        game->Run(0.1);
        EXPECT_EQ(somebody->Owner(), InventoryOwner::Me);
        EXPECT_EQ(somebody->GetPlacedBuilding(), room)
            << room->ItemTypeName() << ", not "
            << (somebody->GetPlacedBuilding() ? somebody->GetPlacedBuilding()->ItemTypeName() : "anywhere");
        game->RunUntil([&] { return !NavigationManager::Instance->IsWalking(somebody->UniqueID); }, 60);
    }
    Ref<PressButtonUI> Bubble(const Item& over) {
        for (const Object* root : world::Roots())
            for (const auto& bubble : root->GetAllInChildren<PressButtonUI>())
                if (bubble->spawnable && bubble->spawnable.get() == &over) return bubble;
        return nullptr;
    }
    /// What is ready by then asks to be popped.
    void Pop(const Item& over) {
        game->RunUntil([&] { return bool(Bubble(over)); }, 20);
        game->Run(0.6);
        LookUpTo(Bubble(over)->object().WorldPosition());
        const auto [low, high] = Bubble(over)->ClickCollider->Bounds();  // whoever carries it may walk about
        const Vec2 finger = OnScreen((low + high) * 0.5f);
        game->Tap(finger.x, finger.y);
        game->Run(0.3);
    }
    void BeAway(double seconds) {
        game->Pause();
        game->Resume(seconds);
        game->Run(0.5);
    }

    // --- What is there

    Shared<Building> At(GridId grid, GridPos cell) {
        return grids->getRoom(grids->GetCellID(cell.x, cell.y, grid), grid);
    }
    Shared<Building> LeaderOf(const Building& room) {
        return grids->getRoom(RoomId(room.controllerRoom()), room.GetGridID());
    }
    static ProcessManager& Jobs() { return *ProcessManager::Instance; }
    static void Earn(int coins, int wood) {  // at the markets
        std::ignore = BaseRessourcesManager::Instance->Add(ResourceType::AlpacaCoin, coins);
        std::ignore = BaseRessourcesManager::Instance->Add(ResourceType::Wood, wood);
    }

    // --- The steps

    /// As the catalogue of rooms does.
    void Choose(const std::string& type) {
        Bus::TriggerEventGeneric(EventName::SetBuilding, {EventArg{.valueString = type}});
        Bus::TriggerEventWithID(EventName::SetState, int(BaseState::Building));
        game->Run(0.3);
    }
    /// The first free cells there become a room; the builders take their time, and a star shows that they are done.
    Shared<Building> Build(const std::string& type, GridId grid, GridPos cell) {
        const int coins = Purse().AlpacaCoins;
        Choose(type);
        TapCell(grid, cell);
        const auto room = At(grid, cell);
        EXPECT_TRUE(room && room->ItemTypeName() == type) << type;
        if (!room || room->ItemTypeName() != type) throw StepFailed("no " + type + " was built");
        const auto& price = GamedataHandler::GetBuildingInfoData(type, 1);
        EXPECT_EQ(Purse().AlpacaCoins, coins - price.AlpacaCoinCost) << type;
        if (price.BuildingTime > 0) {
            BeAway(price.BuildingTime * 60 + 1);
            Pop(*room);
        }
        EXPECT_TRUE(room->IsBuilded) << type;
        return room;
    }

    void BuildAKitchen() {
        const int coins = Purse().AlpacaCoins;
        Choose("Kitchen");
        TapCell(House, {4, 1});

        const auto kitchen = At(House, {3, 1});
        ASSERT_TRUE(kitchen);
        EXPECT_EQ(kitchen->ItemTypeName(), "Kitchen");
        EXPECT_EQ(grids->baseState, BaseState::BaseIdle);
        EXPECT_EQ(grids->GetCellState(4, 1, House), CellState::Occupied);
        EXPECT_TRUE(kitchen->SpawnedMesh);
        EXPECT_FALSE(kitchen->IsBuilded);
        EXPECT_TRUE(Jobs().HasRoomEvent(RoomProcess::Building, kitchen->GetRoomID(), House));
        EXPECT_EQ(Purse().AlpacaCoins, coins - GamedataHandler::GetBuildingInfoData("Kitchen", 1).AlpacaCoinCost);
    }

    /// The builders have finished while the player was away: a star waits over the room.
    void OpenTheKitchen() {
        const auto kitchen = At(House, {3, 1});
        BeAway(GamedataHandler::GetBuildingInfoData("Kitchen", 1).BuildingTime * 60 + 1);
        Pop(*kitchen);
        EXPECT_TRUE(kitchen->IsBuilded);
        EXPECT_FALSE(Jobs().HasRoomEvent(RoomProcess::Building, kitchen->GetRoomID(), House));
    }

    void SpeedItUp() {
        const auto kitchen = At(House, {3, 1});
        const auto job = IDRef::Room(House, kitchen->GetRoomID());
        auto& purse = *BaseRessourcesManager::Instance;
        const int left = Purse().PremiumCoins - purse.PremiumBuildingTimeCost(Jobs().CompleteQueueTime(job), false);
        Jobs().FinishRoomEvent(job, true);
        game->Run(1);
        EXPECT_TRUE(kitchen->IsBuilded);
        EXPECT_FALSE(Jobs().HasRoomEvent(RoomProcess::Building, kitchen->GetRoomID(), House));
        EXPECT_EQ(Purse().PremiumCoins, left);
    }

    void CookAndCollect() {
        const auto kitchen = At(House, {3, 1});
        const auto mary = Inventory::Instance().GetWorker(InventoryOwner::Init).at(0);
        Carry(mary, kitchen);
        BeAway(20 * 60);
        ASSERT_TRUE(BaseRessourcesManager::Instance->Pay(CostModul(0, 400, 0, 0, 0, 0)));  // a day at the market
        const int food = Purse().Food;
        Pop(*kitchen);
        EXPECT_GT(Purse().Food, food + 99);
        EXPECT_LT(kitchen->SpawnedMesh->Get<IGenerateable>()->GetGeneratedResource(), 99) << "it is paid once";
    }

    void Shear(const Shared<Alpaca>& alpaca) {
        const int wool = Inventory::Instance().GetCountByType("Wool");
        if (alpaca->GetPlacedBuilding() != The("ShearingRoom")) Carry(alpaca, The("ShearingRoom"));
        ASSERT_TRUE(Jobs().HasDynamicEvent(DynamicProcess::Shearing, alpaca->UniqueID));
        BeAway(3600);
        Pop(*alpaca);
        EXPECT_GT(Inventory::Instance().GetCountByType("Wool"), wool);
    }

    Shared<Alpaca> Breed(const Shared<Alpaca>& one, const Shared<Alpaca>& other) {
        const auto room = The("LoveShack");
        Carry(one, room);
        Carry(other, room);
        EXPECT_TRUE(Jobs().HasRoomEvent(RoomProcess::Breeding, room->GetRoomID(), Yard));
        BeAway(3600);
        Pop(*room);
        Welcome();
        const auto all = Inventory::Instance().GetAlpacas(false, InventoryOwner::Me);
        const auto baby = std::ranges::find_if(all, [](auto& alpaca) { return !alpaca->isAdult(); });
        if (baby == all.end()) throw StepFailed("there is no baby");
        game->RunUntil([&] { return bool((*baby)->SpawnedMesh); });
        return *baby;
    }
    /// The baby gets out of its nest and becomes one of the farm.
    void Welcome() {
        game->RunUntil([] { return bool(world::Find<UI_BreedingResultPanel>()); });
        game->Run(2);
        game->Press("Main");
        game->Run(1);
    }

    void Upgrade(const Shared<Building>& room) {
        const uint level = room->Level();
        const auto& price = GamedataHandler::GetBuildingInfoData(room->ItemTypeName(), level + 1);
        const int rooms = int(room->combinedRooms->size()), coins = Purse().AlpacaCoins, wood = Purse().Wood;
        room->SpawnedMesh->Get<IUpgradeable>()->Upgrade(false);
        room->SpawnedMesh->Get<IUpgradeable>()->Upgrade(false);  // an impatient finger
        EXPECT_EQ(Purse().AlpacaCoins, coins - rooms * price.AlpacaCoinCost);
        EXPECT_EQ(Purse().Wood, wood - rooms * price.WoodCost);
        ASSERT_TRUE(room->HasUpgradeRunning());
        BeAway(price.BuildingTime * 60 + 1);
        Pop(*room);
        EXPECT_EQ(room->Level(), level + 1);
        EXPECT_TRUE(room->IsBuilded);
    }

    /// All that has become possible is shown, until somebody says hooray.
    void Cheer() {
        game->Run(12);
        game->Tap(1106, 82);
        game->Run(1);
    }

    /// The game is closed while the office grows. All that is due by then is there, once.
    void AnUpgradeOverTwoHours(uint shorn) {
        Earn(0, 600);
        The("Office")->SpawnedMesh->Get<IUpgradeable>()->Upgrade(false);
        ASSERT_TRUE(The("Office")->HasUpgradeRunning());
        const int coins = Purse().AlpacaCoins, food = Purse().Food, wool = Inventory::Instance().GetCountByType("Wool");
        const auto rooms = Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Me).size();
        CloseForTwoHours();
        EXPECT_EQ(Purse().AlpacaCoins, coins);
        EXPECT_EQ(Purse().Food, food);
        EXPECT_EQ(Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Me).size(), rooms);
        EXPECT_EQ(Inventory::Instance().GetAlpacas(false, InventoryOwner::Me).size(), 4u);

        const auto office = The("Office");
        EXPECT_EQ(office->Level(), 2u) << "it waits for the player";
        Pop(*office);
        EXPECT_EQ(office->Level(), 3u);
        Cheer();
        Pop(*At(House, {3, 1}));
        EXPECT_GT(Purse().Food, food);
        Pop(*Inventory::Instance().GetItemByID(shorn));
        EXPECT_GT(Inventory::Instance().GetCountByType("Wool"), wool);
    }

    void Train(const Shared<Alpaca>& alpaca, const Shared<Building>& room) {
        Carry(alpaca, room);
        const int skill = alpaca->SkillLevel().CombatLevel;
        BeAway(3600);
        Pop(*alpaca);
        EXPECT_EQ(alpaca->SkillLevel().CombatLevel, skill + 1);
    }

    void CombineTheKitchens() {
        const auto first = At(House, {3, 1}), second = Build("Kitchen", House, {5, 1});
        game->Run(1);
        EXPECT_EQ(second->controllerRoom(), first->controllerRoom());
        EXPECT_EQ(LeaderOf(*first)->combinedRooms->size(), 2u);
    }

    void Enter(BaseState state) {
        Bus::TriggerEventWithID(EventName::SetState, int(state));
        game->Run(0.3);
    }
    void TakeOut(const std::string& type) {
        const auto copies = Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Editor);
        for (const auto& copy : copies | std::views::reverse)  // the one that was built last
            if (copy->ItemTypeName() == type && copy->controllerRoom() == copy->GetRoomID())
                return Bus::TriggerEventGeneric(EventName::EditMode_RemoveRoom,
                                                {EventArg{.ID = copy->GridID, .valueInt = copy->GetRoomID()}});
        throw StepFailed("no " + type + " to be taken out");
    }
    void PutDown(const std::string& type, GridId grid, GridPos cell) {
        for (const auto& record : grids->editorDeleteCopies)
            if (record.NewGridID == 0 && record.building->ItemTypeName() == type) {
                grids->selectedDeletedCopie = record.building;
                record.building->combinedRooms = std::make_shared<std::vector<int>>(record.Combined);
            }
        Enter(BaseState::EditBuilding);
        TapCell(grid, cell);
    }

    void RearrangeAndThinkBetterOfIt() {
        const auto before = Described();
        Enter(BaseState::Edit);
        TakeOut("Knittery");
        EXPECT_FALSE(grids->EditingIsValid());
        Enter(BaseState::BaseIdle);
        EXPECT_EQ(Described(), before);
    }

    /// The knittery moves from the second floor to the ground while the barbershop teaches and the kitchens cook.
    void RearrangeWithJobsRunning() {
        Earn(0, 600);
        const auto knittery = At(House, {3, 2});
        knittery->SpawnedMesh->Get<IUpgradeable>()->Upgrade(false);
        ASSERT_TRUE(knittery->HasUpgradeRunning());
        const int seconds = Jobs().CompleteQueueTime(IDRef::Room(House, knittery->GetRoomID()));
        const auto rooms = Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Me).size();
        Enter(BaseState::Edit);
        TakeOut("Knittery");
        PutDown("Knittery", House, {9, 0});
        ASSERT_TRUE(grids->EditingIsValid());
        Bus::TriggerEvent(EventName::AssignEditing);
        Enter(BaseState::BaseIdle);
        game->Run(1);

        const auto moved = At(House, {9, 0});
        ASSERT_TRUE(moved && moved->ItemTypeName() == "Knittery");
        EXPECT_FALSE(At(House, {3, 2}));
        EXPECT_NEAR(Jobs().CompleteQueueTime(IDRef::Room(House, moved->GetRoomID())), seconds, 30);
        EXPECT_EQ(Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Me).size(), rooms);
        const auto kitchens = LeaderOf(*At(House, {3, 1}));
        EXPECT_EQ(kitchens->combinedRooms->size(), 2u);
        BeAway(3600);
        Pop(*moved);
        EXPECT_EQ(moved->Level(), 2u);
        Pop(*kitchens);
    }

    /// All rooms with their places, all inhabitants with theirs, and all jobs.
    std::string Described() {
        std::string text;
        for (const auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All))
            if (room->ItemTypeName() != "Field")
                text += room->ItemTypeName() + " " + std::to_string(room->UniqueID) + " at " +
                        std::to_string(room->GridID) + ":" + std::to_string(room->GetRoomID()) + "\n";
        for (const auto& somebody : Inventory::Instance().GetDynamics(InventoryOwner::All))
            if (const auto character = Cast<Character>(somebody))
                text += character->ItemTypeName() + " " + std::to_string(character->UniqueID) + " at " +
                        std::to_string(character->GridID) + ":" + std::to_string(character->GridCellIndex) + "\n";
        for (const auto& job : Jobs().GetListOfCall())
            if (job.IDRef.DID == 0) text += std::to_string(job.IDRef.RID) + " " + std::to_string(job.Job.ST) + "\n";
        return text;
    }
};

}  // namespace

TEST(Evening, OnTheFarm) {
    Evening evening;
    evening.BuildAKitchen();
    evening.SpeedItUp();
    evening.CookAndCollect();
    uint shorn = 0;
    {
        const auto herd = Inventory::Instance().GetAlpacas(false, InventoryOwner::Init);
        ASSERT_EQ(herd.size(), 3u);
        shorn = herd[0]->UniqueID;
        evening.Shear(herd[0]);
        evening.Carry(evening.Breed(herd[1], herd[2]), The("Stable"));
    }
    evening.Upgrade(The("Office"));
    evening.Cheer();
    evening.Earn(9000, 0);
    evening.Upgrade(The("Storage"));
    evening.Earn(9000, 0);
    evening.Build("LumberMill", House, {7, 0});
    evening.AnUpgradeOverTwoHours(shorn);

    evening.Earn(9000, 0);
    evening.Build("Stairs", House, {2, 2});
    evening.Build("Knittery", House, {3, 2});
    evening.Train(Cast<Alpaca>(Inventory::Instance().GetItemByID(shorn)), evening.Build("Barbershop", Yard, {15, 0}));
    evening.CombineTheKitchens();
    evening.RearrangeAndThinkBetterOfIt();
    evening.RearrangeWithJobsRunning();
}

/// Rooms over each other, outside and of unknown types; jobs that nobody knows, or that begin in a thousand years.
TEST(ADamagedSave, GivesAFarmThatCanBePlayed) {
    Evening evening;
    const auto place = [&](const std::string& type, GridId grid, std::vector<int> cells) {
        *The(type)->GridIndicies = std::move(cells);
        The(type)->GridID = grid;
    };
    place("Storage", House, {0, 8});
    place("LivingQuarter", House, {-5, 123456789});
    place("Entrance", GridId(7), {0});
    const auto unknown = Building::Create(0, 1, "Moonbase", true, InventoryOwner::Me);
    *unknown->GridIndicies = {6 * 8, 7 * 8};
    unknown->GridID = House;
    const std::int64_t late = DateTime::PerSecond * 3600 * 24 * 1'095'000;  // the year 3000
    auto& jobs = Evening::Jobs().timeCallProcess.timeCallProcess;
    const auto nest = IDRef::Room(Yard, The("LoveShack")->GetRoomID());
    jobs.Set(nest, {{.ST = late, .MS = 60, .ET = int(RoomProcess::Upgrade)}, {.ST = late, .MS = 60, .ET = 99}});
    The("LoveShack")->IsBuilded = false;
    Inventory::Instance().SaveInventory(true);
    Evening::Jobs().SaveOnDestroy();

    evening.CloseForTwoHours();
    for (const auto* type : {"Entrance", "Office", "Storage"}) {
        const auto room = The(type);
        EXPECT_EQ(evening.grids->getRoom(room->GetRoomID(), room->GetGridID()), room) << type;
    }
    EXPECT_TRUE(The("LivingQuarter")) << "it waits in the inventory";
    EXPECT_LE(Evening::Jobs().CompleteQueueTime(nest), 60);
    evening.BuildAKitchen();
    evening.SpeedItUp();
}

TEST(Building, AStarWaitsOverARoomThatIsReady) {
    Evening evening;
    evening.BuildAKitchen();
    evening.OpenTheKitchen();
}

TEST(Building, WhoCanNotPayGetsNoRoom) {
    Evening evening;
    auto& purse = *BaseRessourcesManager::Instance;
    purse.PlayerPurse().AlpacaCoins = 0;
    evening.Choose("Kitchen");
    evening.TapCell(House, {4, 1});
    EXPECT_FALSE(evening.At(House, {4, 1}));
    EXPECT_EQ(evening.grids->baseState, BaseState::BaseIdle);
}

TEST(Building, ATapBesideAllPlacesBuildsNothing) {
    Evening evening;
    evening.Choose("Kitchen");
    evening.TapCell(House, {0, 5});
    EXPECT_EQ(evening.grids->baseState, BaseState::BaseIdle);
    evening.TapCell(House, {4, 1});  // the places are gone
    EXPECT_FALSE(evening.At(House, {4, 1}));
}

TEST(Building, AFingerThatRestsOnARoomBeginsToRearrangeTheFarm) {
    struct Editor : Component {
        int opened = 0;
        void Open() { ++opened; }
    };
    Evening evening;
    auto& editor = Object::Make("Editor").Add<Editor>();
    Bus::StartListening(EventName::OpenBaseEditorUI, &editor, &Editor::Open);
    const Vec3 storage = evening.grids->GetRealPosByGridcoords({3, 0}, House, 1) + Vec3(0.3f, 2.7f, 0);
    const Vec2 finger = Vec2(Camera::Main()->WorldToScreen(storage));
    input::TouchDown(0, finger);
    evening.game->Run(2);
    EXPECT_TRUE(evening.game->Find("EditPress").Find("Ring")->IsActive());
    input::TouchUp(0, finger);
    evening.game->Run(1);
    EXPECT_EQ(editor.opened, 0);
    EXPECT_FALSE(evening.game->Find("EditPress").Find("Ring")->IsActive());
    input::TouchDown(0, finger);
    evening.game->Run(2.7);
    EXPECT_EQ(editor.opened, 1);
    EXPECT_EQ(evening.grids->FullselectedBuildingForEdit->ItemTypeName(), "Storage");
}

}  // namespace tundrel
