/*
 * Follows the inventory into its saved text and back. Many tests fill a Game, save, restart it and
 * look the items up again by id; others write an InventorySave by hand and let StartWith start
 * from it. A save holds brief numbered records in itemsS, records of named pairs in items, and the
 * looks in lookStatsShort. The last tests cover the work that is queued until the items are
 * loaded, and a new game, which clears the records and runs the farm's steps in order.
 */
#include <gmock/gmock.h>

#include "core/farm_steps.h"
#include "core/kvr_utils.h"
#include "core/stored_settings.h"
#include "engine/app/system.h"
#include "engine/base/log.h"
#include "game/game_data_manager.h"
#include "items/item_table.h"
#include "items/kinds/goods.h"
#include "items/kinds/worker.h"
#include "items/pebble.h"
#include "support/battery.h"

using namespace tundrel;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// A kind whose reader fails: a record with number 98 throws while it is being loaded, which must
// not harm the records around it.
const SavedKind faulty{98,
                       "FAULTY",
                       [](uint, const std::string&, InventoryOwner) -> engine::Shared<Pebble> {
                           throw std::runtime_error("a broken text");
                       },
                       {}};

// Saving with true puts the text into the preferences at once, so it can be read right after.
std::string SavedText() {
    Inventory::Instance().SaveInventory(true);
    return FileBasedPrefs::GetString(Inventory::SaveKey).value();
}

Inventory::InventorySave Saved() { return engine::json::Read<Inventory::InventorySave>(SavedText()).value(); }

void StartWith(Game& game, const std::string& inventoryText) {
    // The running game is saved and written out first, so that inventoryText is the last thing
    // stored before the restart and nothing pending replaces it.
    game.inventory().SaveInventory(false);
    FileBasedPrefs::ManualySave();
    FileBasedPrefs::SetString(Inventory::SaveKey, inventoryText, false);
    game.Restart();
}

}  // namespace

TEST(InventorySaving, WhatTheStartItselfChangesIsSaved) {
    FileBasedPrefs::SetString(Inventory::SaveKey, "{}", false);
    // The queued action runs while Game starts up, so its save falls into the start. If such a
    // save were dropped, the level 4711 would be lost.
    Inventory::QueueAction([] {
        Pebble::Create("Socks", 4711);
        Inventory::Instance().SaveInventory(true);
    });
    Game game;
    FileBasedPrefs::ManualySave();
    EXPECT_THAT(FileBasedPrefs::GetString(Inventory::SaveKey).value(), HasSubstr("4711"));
}

TEST(InventorySaving, ItemsComeBackAsTheyWere) {
    Game game;
    const auto socks = Pebble::Create("Socks", 7);
    const auto offer = Pebble::Create("Gloves", 3, InventoryOwner::Offers);
    offer->AssignedUniqueID = socks->UniqueID;
    const uint socksID = socks->UniqueID, offerID = offer->UniqueID;
    game.inventory().SaveInventory(false);
    game.Restart();

    const auto again = game.inventory().GetItemByID(offerID);
    ASSERT_TRUE(again);
    EXPECT_EQ(again->ItemTypeName(), "Gloves");
    EXPECT_EQ(again->Level(), 3u);
    EXPECT_EQ(again->Owner(), InventoryOwner::Offers);
    EXPECT_EQ(again->AssignedUniqueID, socksID);
    EXPECT_EQ(game.inventory().GetItemsByOwner(InventoryOwner::All).size(), 2u);
}

TEST(InventorySaving, NobodyHasToAskForASave) {
    Game game;
    const auto socks = Pebble::Create("Socks"), gloves = Pebble::Create("Gloves");
    // Thirty frames give the automatic save its time; the test itself asks for none.
    PlayFrames(30, 0.1);
    gloves->Delete();
    RawMaterial::GiveToPlayer("Wool", 40, std::nullopt);
    PlayFrames(30, 0.1);
    // The writer works beside the game, so the files are complete only after this wait.
    FileBasedPrefs::WaitForWriter();

    s_emptyBattery.emplace();
    game.Restart();
    EXPECT_TRUE(game.inventory().GetItemByID(socks->UniqueID));
    EXPECT_TRUE(game.inventory().GetItemByName("Gloves").empty());
    EXPECT_EQ(game.inventory().AllElementSize("Wool"), 40);
}

TEST(InventorySaving, NoLevelIsHigherThanItsKindAllows) {
    Game game;
    struct Case {
        int kind;
        const char *tag, *type;
        uint saved, level;
    };
    // The limit depends on kind and type: a Kitchen stops at 10, a LivingQuarter at 4. Levels
    // within it stay, such as 7 and 70,000. The largest values sit at the edge of signed and
    // unsigned int, where a plain conversion could turn them negative.
    const Case cases[] = {{Item::BUILDINGTYPE, "TB", "Kitchen", 2'000'000'000, 10},
                          {Item::BUILDINGTYPE, "TB", "Kitchen", 0x7FFF'FFFF, 10},
                          {Item::BUILDINGTYPE, "TB", "LivingQuarter", 5, 4},
                          {Item::BUILDINGTYPE, "TB", "Kitchen", 7, 7},
                          {Item::RESOURCETYPE, "TRES", "ColorPigment", 70'000, 70'000},
                          {Item::RESOURCETYPE, "TRES", "ColorPigment", 0xFFFF'FFFF, 1'000'000'000},
                          {Item::FARMPRODUCTTYPE, "TP", "Socks", 0xFFFF'FFFF, 10'000}};
    for (const auto& [kind, tag, type, saved, level] : cases) {
        const auto brief = Item::ShortInitItem(
            {.L = saved, .O = InventoryOwner::Me, .IT = kind, .UI = 5000, .TI = ITEMTABLE::Get(type)}, false);
        // The limits have to hold in both forms of the save, the brief record and the named pairs.
        const auto full = Item::InitItem(
            {{"L|" + std::to_string(saved), std::string("N|") + type, "O|1", "UID|5001", std::string("T|") + tag}});
        EXPECT_EQ(brief->Level(), level) << type << " " << saved;
        EXPECT_EQ(full->Level(), level) << type << " " << saved;
        // Frees the ids 5000 and 5001, which the next case uses again.
        for (const auto& item : {brief, full}) item->Delete();
    }
}

TEST(InventorySaving, BasePairsStandInTheirOrder) {
    const Item wool(3, "Wool", InventoryOwner::Me);
    // An item built directly has no id yet, hence UID|0.
    EXPECT_THAT(wool.ItemToPairs(), ElementsAre("L|3", "N|Wool", "O|1", "UID|0", "AUID|0"));
}

TEST(InventorySaving, AValueIsFoundOnlyInACleanPair) {
    // The first pair has a second bar and is passed over, although its key fits. SS is not there
    // at all and reads as 0.
    const ItemInfo info{{"T|TB|more", "VN|", "T|TB", "BST|True", "GID|-1", "L|12"}};
    EXPECT_EQ(Item::GetValue("T", info), "TB");
    EXPECT_EQ(Item::GetValue("VN", info), "");
    EXPECT_TRUE(Item::GetValue<bool>("BST", info));
    EXPECT_EQ(Item::GetValue<int>("GID", info), -1);
    EXPECT_EQ(Item::GetValue<uint>("L", info), 12u);
    EXPECT_EQ(Item::GetValue<uint>("SS", info), 0u);
}

TEST(InventorySaving, WhatLivesForOneMatchIsNotSaved) {
    Game game;
    Pebble::Create("Socks", 1, InventoryOwner::TradingResultPlayer);
    Pebble::Create("Socks", 1, InventoryOwner::TradingObjects);
    const auto save = Saved();
    EXPECT_TRUE(save.items.empty());
    EXPECT_TRUE(save.itemsS.empty());
}

TEST(InventorySaving, ATypeWithoutANumberIsSavedByName) {
    Game game;
    const std::string shed = R"({"items":[{"Name":"Shed"}]})";
    ItemTypes::AddItemTypes("kvrinfotypebuildings", shed);
    const uint id = Pebble::Create("Shed", 4)->UniqueID;
    // Shed has no number in the table, so it cannot go into the brief records.
    ASSERT_EQ(Saved().items.size(), 1u);
    game.inventory().SaveInventory(false);
    game.Restart();

    // Its type is not loaded yet: the shed waits for it, and belongs to nobody meanwhile.
    EXPECT_EQ(game.inventory().GetItemByID(id)->Owner(), InventoryOwner::MissingBundle);
    // The waiting shed goes through one more restart before its type arrives; only then do owner
    // and level come back.
    game.Restart();
    ItemTypes::AddItemTypes("kvrinfotypebuildings", shed);
    game.inventory().AddItemsToTable(false);
    EXPECT_EQ(game.inventory().GetItemByID(id)->Owner(), InventoryOwner::Me);
    EXPECT_EQ(game.inventory().GetItemByID(id)->Level(), 4u);
}

TEST(InventorySaving, APieceWhoseTypeComesBackLiesInOnePlace) {
    Game game;
    const std::string lamp = R"({"items":[{"Name":"Lamp"}]})";
    ItemTypes::AddItemTypes("kvrinfotypeproducts", lamp);
    const auto worker = Worker::Create(0, 20, "Worker", true, {}, InventoryOwner::Me, false);
    const auto piece = Pebble::Create("Lamp");
    const uint workerID = worker->UniqueID, pieceID = piece->UniqueID;
    // The link is kept on both sides: the slot names the piece, and the piece names its worker.
    worker->Equipment().EquipSlots.at(0).DynID = pieceID;
    piece->AssignedUniqueID = workerID;

    game.Restart();  // the type of the lamp is missing this time
    EXPECT_EQ(game.inventory().GetItemByID(pieceID)->Owner(), InventoryOwner::MissingBundle);
    ItemTypes::AddItemTypes("kvrinfotypeproducts", lamp);
    game.inventory().AddItemsToTable(false);
    // Both sides are cleared together. If only one were, the piece would lie in the bag and in the
    // slot at once, or point to a worker that does not wear it.
    EXPECT_EQ(game.inventory().GetItemByID(pieceID)->AssignedUniqueID, 0u);
    const auto again = game.inventory().GetItemByID(workerID)->As<Worker>();
    EXPECT_EQ(again->Equipment().EquipSlots.at(0).DynID, 0u);
}

TEST(InventorySaving, WhatThisGameCannotReadIsWrittenBackAsItCame) {
    Game game;
    const int socks = ITEMTABLE::Get("Socks");
    Inventory::InventorySave save;
    // Three records that cannot become items: an unknown kind, an unknown type number, and a kind
    // whose reader throws.
    const IBM future{.L = 5, .IT = 77, .UI = 1001, .AI = 1000, .TI = socks, .iD = {1, 2}, .sD = {"new"}};
    const IBM noType{.L = 1, .IT = Pebble::Number, .UI = 1002, .TI = 999999};
    const IBM broken{.L = 1, .IT = 98, .UI = 1003, .TI = socks};
    save.itemsS = {{future},
                   {noType},
                   {{.L = 2, .O = InventoryOwner::Me, .IT = Pebble::Number, .UI = 1000, .TI = socks}},
                   {broken}};
    save.items = {{{"T|FUTURE", "UID|1004", "N|Socks"}}};
    StartWith(game, engine::json::Write(save));

    EXPECT_EQ(game.inventory().GetItemsByOwner(InventoryOwner::All).size(), 1u);
    // 1001 to 1004 belong to records that were not read, so the next free id is 1005.
    EXPECT_EQ(Pebble::Create("Socks")->UniqueID, 1005u);  // their ids stay theirs

    const auto written = Saved();
    std::vector<IBM> records;
    for (const auto& info : written.itemsS) records.push_back(info.DS);
    EXPECT_THAT(records, testing::IsSupersetOf({future, noType, broken}));
    ASSERT_EQ(written.items.size(), 1u);
    EXPECT_EQ(written.items[0].Data, save.items[0].Data);
    // The three unread ones, the socks with id 1000 and the socks just created.
    EXPECT_EQ(records.size(), 5u);
}

/// Another game has larger stacks.
TEST(InventorySaving, AStackThatIsSplitAtTheStartTakesNobodysPlace) {
    Game game;
    Inventory::InventorySave save;
    // Too large for one stack here, so the start splits it and needs new ids. It is the first
    // record, and 1001 to 1008 come after it in the save; the new stacks must still leave them
    // free.
    save.itemsS = {{{.L = 1,
                     .O = InventoryOwner::Me,
                     .IT = Item::RAWMATERIALTYPE,
                     .UI = 1000,
                     .TI = ITEMTABLE::Get("Yarn"),
                     .iD = {0, 0, 3'000'000}}}};
    for (uint id = 1001; id < 1009; ++id)
        save.itemsS.push_back(
            {{.L = 2, .O = InventoryOwner::Me, .IT = Pebble::Number, .UI = id, .TI = ITEMTABLE::Get("Socks")}});
    StartWith(game, engine::json::Write(save));
    EXPECT_EQ(game.inventory().GetItemByName("Socks").size(), 8u);
    EXPECT_EQ(game.inventory().AllElementSize("Yarn"), 3'000'000);
}

TEST(InventorySaving, TwoWithOneIdBothComeBack) {
    Game game;
    Inventory::InventorySave save;
    for (const char* type : {"Socks", "Gloves", "Hat"})
        save.itemsS.push_back({{.L = 2,
                                .O = InventoryOwner::Me,
                                .IT = Pebble::Number,
                                .UI = type == std::string("Hat") ? 1001u : 1000u,
                                .TI = ITEMTABLE::Get(type)}});
    StartWith(game, engine::json::Write(save));
    // The first record keeps the shared id. Gloves cannot simply take the next one, since 1001
    // belongs to Hat further down in the save, so it gets 1002.
    EXPECT_EQ(game.inventory().GetItemByID(1000)->ItemTypeName(), "Socks");
    EXPECT_EQ(game.inventory().GetItemByID(1001)->ItemTypeName(), "Hat");
    EXPECT_EQ(game.inventory().GetItemByID(1002)->ItemTypeName(), "Gloves");
}

TEST(InventorySaving, ABrokenTextIsKeptAside) {
    Game game;
    // A text that does not parse is copied to a key of its own, so the next save cannot destroy
    // it.
    FileBasedPrefs::SetString(Inventory::SaveKey, "{later", false);
    game.inventory().ResetInventory(false);
    EXPECT_EQ(FileBasedPrefs::GetString("inventorySave.damaged"), "{later");
}

TEST(InventorySaving, OnlyLooksThatSomebodyWearsAreSaved) {
    Game game;
    auto& inventory = game.inventory();
    std::vector<uint> looks;
    for (int color = 1; color <= 4; ++color) looks.push_back(inventory.AddLookStat({.C0 = color}));

    // A breeding room remembers the looks of its last parents in its text; a fleece refers to its own.
    Inventory::InventorySave save;
    save.itemsS = {{{.L = 1, .IT = 177, .UI = 1000, .TI = ITEMTABLE::Get("LoveShack")}}};
    // The text of the room begins with the ids of two looks; colours 1 and 3 are thereby in use, 2
    // and 4 are not.
    const auto room = std::to_string(looks[0]) + "*" + std::to_string(looks[2]) + "*Dolly*Bob*False*{}*{}";
    save.itemsS[0].DS.IT = Item::BUILDINGTYPE;
    save.itemsS[0].DS.iD = {1, 1};
    save.itemsS[0].DS.sD = {room, "3-11"};
    for (const uint look : looks) save.lookStatsShort.push_back(inventory.GetLookStat(look).ToString());
    StartWith(game, engine::json::Write(save));

    const auto written = Saved().lookStatsShort;
    ASSERT_EQ(written.size(), 2u);
    LookStats look;
    look.SetData(written[1]);
    EXPECT_EQ(look.C0, 3);
}

TEST(InventorySaving, ACoatOfANewerGameKeepsItsColours) {
    const LookStats look{.C0 = 3, .UID = 7, .BEI = 5};
    std::string text = look.ToString();
    // A further value before the bracket, as a newer game might add it, has to be skipped without
    // shifting those that are known.
    text.insert(text.find(']'), ",9");
    LookStats read;
    read.SetData(text);
    EXPECT_EQ(read, look);
}

TEST(InventorySaving, LooksThatAJobRefersToAreSaved) {
    Game game;
    const uint inUse = game.inventory().AddLookStat({.C0 = 7}), forgotten = game.inventory().AddLookStat({.C0 = 8});
    // A look is kept only if something claims it during a save. The callback names inUse;
    // forgotten is claimed by nobody and reads as an empty look afterwards.
    game.inventory().OnSavingLooks(&*SavingIndicator::Instance(), [=] { return std::vector{inUse}; });
    game.inventory().SaveInventory(false);
    game.Restart();
    EXPECT_EQ(game.inventory().GetLookStat(inUse).C0, 7);
    EXPECT_EQ(game.inventory().GetLookStat(forgotten).C0, 0);
}

TEST(InventorySaving, LettersOfVeryOldGamesAreTurnedBack) {
    Game game;
    ItemInfo info{{"L|3", "N|Socks", "O|1", "UID|1000", "AUID|0", "T|PEBBLE"}};
    for (auto& pair : info.Data) {
        std::string shifted;
        for (const char letter : pair) {
            const int moved = letter + Item::CONVERTVALUE;
            // From 0x80 to 0xBF, UTF-8 writes a character as 0xC2 followed by the value itself, so
            // one more byte is all it takes. Beyond 0xBF this shortcut would not hold.
            if (moved >= 0x80) shifted += '\xC2';  // the bar between key and value leaves ASCII
            shifted += char(moved);
        }
        pair = shifted;
    }
    Inventory::InventorySave save;
    save.items = {info};
    StartWith(game, engine::json::Write(save));
    ASSERT_TRUE(game.inventory().GetItemByID(1000));
    EXPECT_EQ(game.inventory().GetItemByID(1000)->Level(), 3u);
    EXPECT_FALSE(Item::isConverted);
}

TEST(InventorySaving, TwoOfTheOldestSavesWithOneIdBothStay) {
    Game game;
    Inventory::InventorySave save;
    for (const char* name : {"N|Socks", "N|Gloves"})
        save.items.push_back({{"L|3", name, "O|1", "UID|1000", "AUID|0", "T|PEBBLE"}});
    StartWith(game, engine::json::Write(save));
    // The same rule as for brief records: the first keeps 1000, the second moves to the next free
    // id.
    EXPECT_EQ(game.inventory().GetItemByID(1000)->ItemTypeName(), "Socks");
    ASSERT_EQ(game.inventory().GetItemByName("Gloves").size(), 1u);
    EXPECT_EQ(game.inventory().GetItemByName("Gloves")[0]->UniqueID, 1001u);
}

TEST(InventorySaving, AVisitedFarmNeverReachesTheSave) {
    Game game;
    Pebble::Create("Socks");
    const std::string own = SavedText();
    // Instance 1 now plays the visited farm. Saving or resetting it must leave the stored text of
    // instance 0 untouched.
    Inventory::SetInstance(1);
    game.inventory().SetValues(Inventory::GetInstance(0));
    Pebble::Create("Gloves");
    game.inventory().SaveInventory(true);
    game.inventory().SaveInventory(false);
    game.inventory().ResetInventory(true);
    EXPECT_EQ(FileBasedPrefs::GetString(Inventory::SaveKey), own);
    Inventory::SetInstance(0);
    EXPECT_EQ(game.inventory().GetItemsByOwner(InventoryOwner::All).size(), 1u);
}

// --- The start

TEST(InventoryQueue, WorkWaitsForTheItemsAndThenRunsAtOnce) {
    std::vector<std::string> told;
    const auto tell = [&](const char* word) { return [&, word] { told.push_back(word); }; };
    // Queued from inside a running action, the inner one goes to the end, behind "last".
    Inventory::QueueAction([&] {
        told.push_back("first");
        Inventory::QueueAction(tell("queued by the first"));
    });
    // An action that throws must not keep the ones behind it from running.
    Inventory::QueueAction([] { throw std::runtime_error("a manager that can't start"); });
    auto& manager = engine::Object::Make("Manager").Add<SavingIndicator>();
    // Tied to a manager: once that is destroyed, its action is dropped instead of run.
    Inventory::QueueAction(manager, tell("for a manager that is gone"));
    manager.object().DestroyNow();
    Inventory::QueueAction(tell("last"));
    EXPECT_TRUE(told.empty());

    Game game;
    EXPECT_THAT(told, ElementsAre("first", "last", "queued by the first"));
    // The items are there by now, so the action runs inside the call.
    Inventory::QueueAction(tell("later"));
    EXPECT_EQ(told.back(), "later");
    game.inventory().AddItemsToTable(true);
    EXPECT_EQ(told.size(), 4u);  // nothing runs twice
}

// --- A new game

TEST(NewGame, TheFarmGoesAndComesBackInOrder) {
    Game game;
    std::vector<std::string> told;
    const std::pair<FarmStep, const char*> steps[] = {
        {FarmStep::FillUpWithFields, "fields"}, {FarmStep::StartUpManager, "characters"},
        {FarmStep::ResetAllBuilding, "rooms"},  {FarmStep::ResetAllButton, "bubbles"},
        {FarmStep::ResetManager, "paths"},      {FarmStep::ReleaseSpawn, "spawn"}};
    for (const auto& [step, name] : steps)
        FarmSteps::Join(step, &*GameDataManager::Instance, [&told, name] {
            // Notes the number of gloves along with the step, which shows whether the step ran
            // before or after the items were exchanged.
            told.push_back(name + std::to_string(Inventory::Instance().GetItemByName("Gloves").size()));
        });
    Pebble::Create("Gloves");
    game.inventory().SaveInventory(true);
    const auto own = FileBasedPrefs::GetFileFromString(FileBasedPrefs::GetFileToString()).value();

    game.inventory().ResetSaveGame(false);
    // All but the characters run while the gloves are still there. The fields have no part in a
    // reset, and the paths none when a save is applied.
    EXPECT_THAT(told, ElementsAre("spawn1", "paths1", "bubbles1", "rooms1", "characters0"));
    told.clear();
    game.inventory().ApplySaveGame(own);
    EXPECT_THAT(told, ElementsAre("spawn0", "bubbles0", "rooms0", "characters1", "fields1"));
}

TEST(NewGame, TheDayOfTheFirstStartOutlivesIt) {
    Game game;
    EXPECT_EQ(StoredSettings::GetString("FirstStartupDate"), std::nullopt);
    // These settings lie outside the save, so neither the reset nor the restart touches them.
    StoredSettings::SetString("FirstStartupDate", "2024-05-01");
    game.inventory().ResetSaveGame(false);
    game.Restart();
    EXPECT_EQ(StoredSettings::GetString("FirstStartupDate"), "2024-05-01");
}

TEST(NewGame, SettingsThatCantBeOpenedNowAreKept) {
    const auto file = engine::app::HomeFolder() / StoredSettings::FileName;
    std::filesystem::create_symlink(file.filename(), file);  // it leads to itself, so nobody can open it
    StoredSettings::SetString("FirstStartupDate", "2027-01-02");
    EXPECT_EQ(StoredSettings::GetString("FirstStartupDate"), "2027-01-02");
    // Writing a new file in its place would have replaced the link. The value is held in memory
    // instead, and whatever the file contains is kept.
    EXPECT_TRUE(std::filesystem::is_symlink(file));
}

TEST(NewGame, EveryRecordBeginsAnew) {
    Game game;
    Pebble::Create("Socks");
    // The elements are cleared, but GeneratedMission is carried over into the new game.
    Inventory::SaveReplay({.replayElements = {ReplayElement{}}, .GeneratedMission = 8});
    FileBasedPrefs::SetString("PRESSK", "a shop that is not there now", false);
    FileBasedPrefs::SetString("ACHS", R"({"old":1})", false);
    game.inventory().ResetSaveGame(false);

    for (const auto& item : game.inventory().GetItemsByOwner(InventoryOwner::All))
        EXPECT_NE(item->ItemTypeName(), "Socks");
    // These records exist again right after the reset, while PRESSK, whose shop is not there to
    // write it, stays gone.
    for (const char* key :
         {"QPSK", "FBSKEX", "EMSK", "DLBSK", "SPOK",   "FBSK", "EXHSK", "ACS",  "HSK",  "CPK",
          "PSK",  "SSKN",   "TUTS", "TCL",   "STYLEN", "SKSK", "FNS",   "SPEK", "ACHS", "inventorySave"})
        EXPECT_TRUE(FileBasedPrefs::HasKey(key)) << key;
    EXPECT_FALSE(FileBasedPrefs::HasKey("PRESSK"));
    EXPECT_THAT(FileBasedPrefs::GetString("ACHS").value(), testing::Not(HasSubstr("old")));
    EXPECT_THAT(FileBasedPrefs::GetString("HSK").value(), HasSubstr(R"("Happiness":0.5)"));
    EXPECT_EQ(FileBasedPrefs::GetInt("GameVersion", 0), 1);

    EXPECT_EQ(FileBasedPrefs::Load<ProgressProfil>("PSK")->CompletedLevel, (BiomLevel{0, -1}));
    const auto tutorials = FileBasedPrefs::Load<TutorialSave>("TUTS");
    EXPECT_EQ(tutorials->TutorialIndex, -1);
    EXPECT_EQ(tutorials->TutorialSaveState, TutorialManager::CURRENT_SAVE_STATE);

    const auto replays = Inventory::LoadReplay();
    EXPECT_TRUE(replays.replayElements.empty());
    EXPECT_EQ(replays.GeneratedMission, 8);
}

TEST(NewGame, ASaveFromElsewhereTakesOver) {
    Game game;
    Pebble::Create("Gloves", 9);
    game.inventory().SaveInventory(false);
    const std::string cloud = FileBasedPrefs::GetFileToString();
    game.inventory().ResetSaveGame(false);
    // Made after the copy was taken; it has to vanish, since a save replaces the current game and
    // is not merged into it.
    Pebble::Create("Socks");

    game.inventory().ApplySaveGame(FileBasedPrefs::GetFileFromString(cloud).value());
    EXPECT_TRUE(game.inventory().GetItemByName("Socks").empty());
    ASSERT_EQ(game.inventory().GetItemByName("Gloves").size(), 1u);
    EXPECT_EQ(game.inventory().GetItemByName("Gloves")[0]->Level(), 9u);
}
