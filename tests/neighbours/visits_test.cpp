#include <gmock/gmock.h>

#include "core/kvr_utils.h"
#include "engine/app/headless.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/input/pointer.h"
#include "farm/dynamic_manager.h"
#include "framework/panel_navigator.h"
#include "items/item_table.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "items/visited_inventory.h"
#include "online/farm_name.h"
#include "online/online_manager.h"
#include "online/phones.h"
#include "online/word_filter.h"
#include "scenes/scene_cover.h"
#include "support/new_farm.h"

namespace tundrel {

namespace {

using testing::ElementsAre;

OnlineManager& Player() { return *OnlineManager::Instance; }

void BeginFarm() {
    BaseGridSystem::Instance->ReadyWithLoading();
    DynamicManager::Instance->ReadyWithLoading();
    PlayFrames(10);
}

std::string Packed(const ShortDataList& farm) { return engine::ToBase64(engine::Gzip(engine::json::Write(farm))); }

std::vector<FullLook> HerdOf(int inventory) {
    const int before = std::exchange(Inventory::SettedInstance, inventory);
    std::vector<FullLook> looks;
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, InventoryOwner::Me))
        looks.push_back(alpaca->GetCustomView()->GetFullLook());
    Inventory::SettedInstance = before;
    return looks;
}

std::string OwnSave() { return engine::json::Write(Inventory::GetInstance(0).GetInventorySaveGame()); }

}  // namespace

TEST(Visits, TwoPlayersSeeEachOthersFarms) {
    Phones phones;
    std::string ids[2];
    std::vector<FullLook> herds[2];
    std::size_t rooms[2] = {};
    const auto names = {"Anna | Barn", "Ben"};
    for (const int player : {0, 1}) {
        auto& client = phones.Take(names.begin()[player]);
        BeginFarm();
        for (int i = 0; i < 3; ++i)
            DynamicManager::Instance->SpawnRandomAlpacaInEntrance(1, Rarity::common, InventoryOwner::Me);
        SetFarmName(names.begin()[player]);
        GameDataManager::Gather_Online_Data = true;
        client.ShareFarm();
        PlayFrames(10);
        ids[player] = FirebaseManager::GetFirebaseID();
        herds[player] = HerdOf(0);
        rooms[player] = Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All).size();
        EXPECT_GT(herds[player].size(), 1u);
    }
    for (const int guest : {0, 1}) {
        const int host = 1 - guest;
        auto& client = phones.Take(names.begin()[guest]);
        BeginFarm();
        const auto before = OwnSave();
        for (int visit = 0; visit < 2; ++visit) {
            client.CheckOnlineSaveState(ids[host], {}, 0);
            PlayFrames(10);
            ASSERT_EQ(Player().GetFriendList().size(), 1u);
            Player().SetTransmitedSave(Player().GetFriendList().front());
        }
        EXPECT_EQ(Player().m_FarmSetup.onlinePlayerSave->FarmName, names.begin()[host]);
        EXPECT_EQ(Player().m_FarmSetup.onlinePlayerSave->FieldSize, 23);
        EXPECT_EQ(HerdOf(VisitedInventory::Id), herds[host]);
        EXPECT_EQ(Inventory::GetInstance(VisitedInventory::Id).GetItemByIPlaceable(InventoryOwner::All).size(),
                  rooms[host]);
        EXPECT_EQ(Inventory::SettedInstance, 0);
        EXPECT_EQ(OwnSave(), before);
    }
}

/// Anna is still in her first evening: Ben can add her all the same.
TEST(Visits, AFarmCanBeSeenFromItsFirstUploadOn) {
    Phones phones;
    auto& client = phones.Take("Anna");
    BeginFarm();
    std::string name = "A";  // from a time when names had no end
    for (int i = 0; i < 200; ++i) name += "Ж";
    SetFarmName(name);
    GameDataManager::Gather_Online_Data = true;
    ProgressManager::Instance->ChangeValue(FilterCategory::Time, "PlayedTime", 100);
    client.SubmitDataToFirebase(false);
    PlayFrames(10);
    const std::string anna = FirebaseManager::GetFirebaseID(), cut = name.substr(0, 255);
    const auto& data = phones.server->data;
    ASSERT_TRUE(data.At("OnlineState/" + anna));
    EXPECT_EQ(FarmSnapshot::Read(data.At("OnlineState/" + anna + "/Data").Text()).FarmName, cut);
    EXPECT_EQ(data.At("PlayerSaves/" + anna + "/farmname").Text(), cut);
    EXPECT_EQ(data.At("PlayerRating/" + anna + "/PlayedTime").Text(), "100");
}

/// What others send is a farm of sane size, or nothing.
TEST(Visits, AFarmFromOutsideIsLookedAtFirst) {
    Phones phones;
    phones.Take("phone");
    const std::string looks = JsonHelper::ToJson(std::vector<std::string>{});
    const auto farm = [&](const std::string& line, std::vector<IBM> items = {}) {
        return Packed({{{"LS", {looks}}, {"FS", {line}}}, std::move(items)});
    };
    const std::pair<const char*, std::string> refused[] = {
        {"no text", ""},
        {"no letters of that kind", "<farm>"},
        {"not packed", engine::ToBase64("{}")},
        {"no record", engine::ToBase64(engine::Gzip("[1, 2"))},
        {"grows when unpacked", engine::ToBase64(engine::Gzip(std::string(20 << 20, ' ')))},
        {"long", std::string(2 << 20, 'A')},
        {"empty", Packed({})},
        {"no line", farm("")},
        {"too few parts", farm("3|Barn|11")},
        {"a width in letters", farm("3|Barn|wide|11")},
        {"a name without end", farm("3|" + std::string(300, 'a') + "|23|11")},
        {"crowded", farm("3|Barn|23|11", std::vector<IBM>(5000))},
        {"no looks", Packed({{{"FS", {"3|Barn|23|11"}}}, {}})},
    };
    for (const auto& [what, text] : refused) EXPECT_ANY_THROW(FarmSnapshot::Read(text)) << what;

    const auto stable = [](int kind, const char* type, std::size_t values = 2) {
        return IBM{.L = 1, .IT = kind, .UI = 2000, .TI = ITEMTABLE::Get(type), .iD = std::vector<int>(values)};
    };
    const auto kept = FarmSnapshot::Read(
        farm("99999999999|A|B||999999|-3",
             {stable(Item::BUILDINGTYPE, "Stable"), stable(Item::BUILDINGTYPE, "Alpaca"), stable(99, "Stable"),
              stable(Item::PREMIUMTYPE, "PremiumCoin"), IBM{.IT = Item::ALPACATYPE, .TI = 123456},
              stable(Item::BUILDINGTYPE, "Stable", 1000)}));
    EXPECT_EQ(kept.FarmData.d.size(), 1u);
    EXPECT_EQ(kept.FarmName, "A|B|");
    EXPECT_EQ(kept.PlayerLevel, 1000);
    EXPECT_EQ(kept.FieldSize, GridSetup::MostColumns);
    EXPECT_EQ(kept.HouseSize, 0);
}

TEST(Visits, FriendsAreStillKnownTheNextDay) {
    Phones phones;
    phones.Take("phone");
    const auto farm = Packed({{{"LS", {R"({"Items":[]})"}}, {"FS", {"7|Barn|23|11"}}}, {}});
    for (const char* id : {"ann", "ben", "ann", ""}) Player().GenerateFarmLookByCompressed(id, farm, 0);
    Player().AddEmptyFarmNeighbour({{.ID = "ann"}, {.ID = "cem"}});
    EXPECT_ANY_THROW(Player().GenerateFarmLookByCompressed("dora", "rubbish", 0));
    Player().RemoveID("ben");
    phones.Wait(0.5);

    phones.Take("phone");
    const auto names = [](const std::vector<FarmSetup>& farms) {
        std::vector<std::string> names;
        for (const auto& [farm] : farms) names.push_back(farm->FireID + std::to_string(farm->PlayerLevel));
        return names;
    };
    EXPECT_THAT(names(Player().GetFriendList()), ElementsAre("ann7"));
    EXPECT_THAT(names(Player().GetNeighbourList()), ElementsAre("ann-1", "cem-1"));
    Player().SetTransmitedSave(Player().GetNeighbourList().front());
    EXPECT_FALSE(Player().m_FarmSetup.onlinePlayerSave) << "nobody has seen that farm yet";
}

/// The player looks round on Ben's farm and comes home; his own one is as he left it.
TEST(Visits, TheWayThereAndBack) {
    engine::Headless game;
    OpenFarm(game);
    auto& inventory = Inventory::GetInstance(0);
    for (int i = 0; i < 4; ++i)
        DynamicManager::Instance->SpawnRandomAlpacaInEntrance(1, Rarity::epic, InventoryOwner::Me);
    for (const char* room : {"Office", "LivingQuarter", "Storage"}) {
        DynamicManager::Instance->SpawnRandomWorkerInEntrance(1, InventoryOwner::Me);
        const auto home = engine::Cast<Building>(inventory.GetFirstItem(room));
        ASSERT_TRUE(home) << room;
        const auto worker = inventory.GetWorker(InventoryOwner::Me).back();
        worker->SetGridID(home->GridID);
        worker->SetRoomIndex(home->GetRoomID());
    }
    game.Run(1);
    SetFarmName("Ben's shit barn");
    const auto bens = std::make_shared<OnlinePlayerSave>(FarmSnapshot::Read(FarmSnapshot::OfOwnFarm()));
    bens->gridSizeInfos.gridSizeInfos[0].SizeX =
        2'000'000'000;  // the list of friends lies on the disk, where it may be damaged
    SetFarmName("Home");
    const auto save = OwnSave(), shown = FarmSnapshot::OfOwnFarm();

    Player().VisitFarm({bens});
    game.RunUntil([] { return engine::world::SceneName() == "Multi" && !SceneCover::Instance; });
    FileBasedPrefs::WaitForWriter();
    const auto onDisk = engine::ReadFile(engine::app::HomeFolder() / FileBasedPrefs::SaveFileName);
    EXPECT_NE(onDisk.find(R"({"Farmname":"Home")"), onDisk.npos) << "he may stay for hours, and nothing is saved there";
    game.Run(1);
    game.Expect("WhoseFarm", "Ben's **** barn");
    game.Expect("Count", "4");
    EXPECT_EQ(game.Find("People").ChildCount(), 7);
    if (const char* folder = std::getenv("PICTURES")) game.Picture(std::string(folder) + "/visit.png");
    game.Drag({300, 400}, {900, 400});
    game.Tap(640, 360);
    game.Run(1);
    EXPECT_EQ(OwnSave(), save);
    EXPECT_EQ(FarmSnapshot::OfOwnFarm(), shown) << "others would see Ben's farm under his name";
    engine::input::PressKey("Escape");
    game.RunUntil(IsOnFarm);
    game.RunUntil([] { return PanelNavigator::Instance->currentActivePanel->object().Name() == "MultiplayerList"; });

    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(0.5);
    Player().VisitFarm({bens});
    game.RunUntil([] { return engine::world::SceneName() == "Multi" && !SceneCover::Instance; });
    Player().TriggerRewardEffectInBase = true;
    game.Press("HomeButton");
    game.RunUntil(IsOnFarm);
    game.Run(0.7);
    EXPECT_FALSE(PanelNavigator::Instance->HasOpenPanels());
    EXPECT_FALSE(Player().TriggerRewardEffectInBase);
    if (const char* folder = std::getenv("PICTURES")) game.Picture(std::string(folder) + "/cup.png");
    EXPECT_FALSE(Player().m_FarmSetup.onlinePlayerSave);
    EXPECT_EQ(inventory.GetAlpacas(false, InventoryOwner::Me).size(), 4u);
}

TEST(WordFilter, StarsCoverWholeWordsOnly) {
    const WordFilter filter("# rude\npig head\npig\nm\xC3\xBCll\n\xD0\xB1\xD1\x8F\nc.w\n");
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"Sunny Side", "Sunny Side"},
        {"The PIG farm", "The *** farm"},
        {"Pigsty", "Pigsty"},
        {"pig_1", "pig_1"},
        {"Pig Head!", "********!"},
        {"pig  head", "***  head"},
        {"M\xC3\x9CLL-Hof", "****-Hof"},
        {"\xD0\x91\xD0\xAF", "**"},
        {"cow c.w", "cow ***"},
        {"rude \xFF pig", "rude \xFF ***"},
    };
    for (const auto& [text, kind] : cases) EXPECT_EQ(filter.Filter(text), kind);
}

TEST(WordFilter, TheGameHasAListOfItsOwn) {
    Game game;
    EXPECT_EQ(OnlineManager::FilterSwearWords("Shit Farm"), "**** Farm");
}

}  // namespace tundrel
