#include <gmock/gmock.h>

#include <functional>
#include <random>

#include "game.h"
#include "items/item_table.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "items/kinds/pet.h"
#include "items/kinds/useables_loadout.h"
#include "items/kinds/worker.h"
#include "items/saved_kind.h"

using namespace tundrel;

namespace {

constexpr auto Me = InventoryOwner::Me;
constexpr HumanSkinning Look{1, 2, 0, 3, 4, 0, 5, 6, 1, 0, 2};

/// One of each kind, with something unlike the default in every value that is saved.
const std::pair<const char*, std::function<engine::Shared<Item>()>> Kinds[] = {
    {"room",
     [] {
         const auto room = Building::Create(0, 3, "LoveShack", true, Me);
         room->GridID = 1;
         *room->GridIndicies = {80, 88};
         room->IsBuilded = true;
         *room->roomInformation = {
             4, 5, "Dolly", "Bob", true, {1, 0, 2}, {{638'500'000'000'000'000, 7, {}}, {1, 2, {3}}}};
         return room;
     }},
    {"booth piece",
     [] {
         const auto piece = DecorationItem::Create(0, 12, "Addon Table Sale", true, Me);
         piece->SetRarity(Rarity::epic);
         piece->SetCombatStats({{StatType::BaseAttraction, 9}, {StatType::AttractionSpeed, 4}});
         return piece;
     }},
    {"boxes", [] { return LootboxItem::Create(0, 2, "LeagueChest", true, Me, 3); }},
    {"alpaca",
     [] {
         const auto alpaca = Alpaca::Create(0, 9, "Alpaca", true, Customview{6}, Me);
         alpaca->SetRarity(Rarity::rare);
         alpaca->SetCombatStats({{StatType::BaseAttraction, 30}, {StatType::Coolness, 2}});
         alpaca->SetEffect(Alpaca::AlpacaEffect{4});
         alpaca->GridID = 1, alpaca->GridCellIndex = 80;
         alpaca->Name = "Señor Fluff";
         alpaca->ResizeEquipment(2);
         alpaca->EquipItem(AlpacaAccessoirieItem::Create(0, 1, "SunHat", true, Me));
         alpaca->InstantGrowup = true;
         alpaca->PowerInfused = 5;
         alpaca->HeroIndex = 2;
         return alpaca;
     }},
    {"wool", [] { return RawMaterial::Create(0, 1, "Wool", 40, true, Customview{3}, Me); }},
    {"bonbons", [] { return PremiumItem::Create(0, 1, "PowerBonbon", 6, true, Me); }},
    {"socks",
     [] {
         const auto socks = FarmProduct::Create(0, 5, "Socks", true, Customview{2}, Me);
         socks->SetRarity(Rarity::uncommon);
         socks->SetCombatStats({{StatType::CriticalAttractionBonus, 8}});
         socks->CurrentUpgradeStep = 2;
         return socks;
     }},
    {"hat",
     [] {
         const auto hat = AlpacaAccessoirieItem::Create(0, 7, "CowboyHat", true, Me);
         hat->SetRarity(Rarity::legendary);
         hat->SetCombatStats({{StatType::Coolness, 12}, {StatType::PrestigeAttraction, 3}});
         hat->InfusedPower = {3, 1};
         return hat;
     }},
    {"booth",
     [] {
         const auto booth = Booth::Create(0, 1, "Booth", true, Me);
         booth->EquipItem(DecorationItem::Create(0, 1, "Addon Table Sale", true, Me));
         return booth;
     }},
    {"worker",
     [] {
         const auto worker = Worker::Create(0, 25, "Worker", true, Look, Me, true);
         worker->GridID = 2, worker->GridCellIndex = -1;
         worker->Name = "Mary";
         worker->ProfessionID = 3;
         worker->EquipItem(FarmProduct::Create(0, 1, "Scarf", true, std::nullopt, Me));
         return worker;
     }},
    {"tickets", [] { return ResourceItem::Create(0, 120, "Auction Tickets", true, Me); }},
    {"megaphone", [] { return UseableItem::Create(0, 1, "Megaphone", true, Me); }},
    {"loadout",
     [] {
         const auto loadout = UseablesLoadout::Create(0, 2, "UseablesLoadout", true, Me);
         loadout->EquipItem(UseableItem::Create(0, 1, "Treats", true, Me));
         return loadout;
     }},
    {"cat",
     [] {
         const auto cat = Pet::Create(0, 1, "OrangeCat", true, Me);
         cat->GridID = 2, cat->GridCellIndex = 16;
         cat->Name = "Tiger";
         return cat;
     }},
};

IBM PlainOne(const Item& item) { return SavedKind::Of(item)->make(1, item.ItemTypeName(), Me)->GetIBM(); }

}  // namespace

TEST(KindsOfItems, ComeBackFromBothSavedForms) {
    Game game;
    for (const auto& [name, make] : Kinds) {
        SCOPED_TRACE(name);
        const auto item = make();
        const auto pairs = item->ItemToPairs();
        const IBM record = item->GetIBM(), plain = PlainOne(*item);
        for (std::size_t i = 0; i < record.iD.size(); ++i)
            EXPECT_TRUE(record.iD[i] != plain.iD[i] || record.IT == Item::RESOURCETYPE) << "set iD[" << i << "] above";
        for (std::size_t i = 0; i < record.sD.size(); ++i)
            EXPECT_TRUE(record.sD[i] != plain.sD[i] || record.sD[i].empty()) << "set sD[" << i << "] above";
        game.inventory().Remove(item);

        const auto fromPairs = Item::InitItem({pairs});
        ASSERT_TRUE(fromPairs);
        EXPECT_EQ(fromPairs->ItemToPairs(), pairs);
        EXPECT_EQ(game.inventory().GetItemByID(item->UniqueID), fromPairs);
        game.inventory().Remove(fromPairs);

        const auto fromRecord = Item::ShortInitItem(record, false);
        ASSERT_TRUE(fromRecord);
        EXPECT_EQ(engine::json::Write(fromRecord->GetIBM()), engine::json::Write(record));
        EXPECT_EQ(game.inventory().GetItemByID(item->UniqueID), fromRecord);
    }
}

TEST(KindsOfItems, OlderRecordsAreShorter) {
    Game game;
    for (const auto& [name, make] : Kinds) {
        SCOPED_TRACE(name);
        const auto item = make();
        const IBM record = item->GetIBM(), plain = PlainOne(*item);
        game.inventory().Remove(item);
        for (std::size_t saved = 0; saved < record.iD.size(); ++saved) {
            IBM older = record, expected = record;
            older.iD.resize(saved);
            std::copy(plain.iD.begin() + long(saved), plain.iD.end(), expected.iD.begin() + long(saved));
            const auto read = Item::ShortInitItem(older, false);
            EXPECT_EQ(read->GetIBM().iD, expected.iD);
            game.inventory().Remove(read);
        }
    }
}

TEST(KindsOfItems, AWholeFarmSurvivesARestart) {
    Game game;
    std::vector<std::string> before, after;
    for (const auto& [name, make] : Kinds) make();
    const auto records = [&](auto& texts) {
        for (const auto& item : game.inventory().GetItemsByOwner(InventoryOwner::All))
            texts.push_back(engine::json::Write(item->GetIBM()));
    };
    records(before);
    game.inventory().SaveInventory(false);
    game.Restart();
    records(after);
    EXPECT_THAT(after, testing::UnorderedElementsAreArray(before));
}

TEST(KindsOfItems, ADamagedTextHarmsNobody) {
    Game game;
    for (const auto& [name, make] : Kinds) make();
    game.inventory().SaveInventory(true);
    const std::string whole = FileBasedPrefs::GetString(Inventory::SaveKey).value();
    const std::string spice = "0123456789-{}[]\",:\\|*$ \x80";
    std::mt19937 random(7);
    const auto upTo = [&](std::size_t end) { return std::size_t(random() % end); };
    int readable = 0;
    for (int round = 0; round < 400; ++round) {
        const bool onlyNumbers = round % 2 == 0;  // the text stays whole, what it says does not
        std::string text = whole;
        for (std::size_t changes = 1 + upTo(onlyNumbers ? 200 : 3); changes > 0; --changes) {
            char& letter = text[upTo(text.size())];
            if (!onlyNumbers)
                letter = spice[upTo(spice.size())];
            else if (letter >= '1' && letter <= '9')
                letter = char('1' + upTo(9));
        }
        SCOPED_TRACE(text);
        FileBasedPrefs::SetString(Inventory::SaveKey, text, false);
        game.inventory().ResetInventory(false);
        const auto items = game.inventory().GetItemsByOwner(InventoryOwner::All);
        for (const auto& item : items) item->TradingPowerLevel();
        game.inventory().GetAllStoreables(Me, false);
        game.inventory().GetAlpacaSize();
        if (items.size() > 5) ++readable;
    }
    EXPECT_GT(readable, 200);
}

// --- What older games wrote

namespace {

template <class Kind>
engine::Shared<Kind> Restore(const std::string& typeName, IBM record) {
    record.TI = ITEMTABLE::Get(typeName);
    record.O = Me;
    record.UI = 5000;
    return engine::Cast<Kind>(Item::ShortInitItem(record, false));
}

}  // namespace

TEST(OlderSaves, LivingQuartersEndAtLevelFour) {
    Game game;
    const auto room = Restore<Building>("LivingQuarter", {.L = 6, .IT = 1, .iD = {2, 1}, .sD = {"", "1-9"}});
    EXPECT_EQ(room->Level(), 4u);
    EXPECT_EQ(room->GetIBM().L, 4u);
}

TEST(OlderSaves, GoldenBoothsAreLegendary) {
    Game game;
    EXPECT_EQ(Restore<DecorationItem>("Booth Truck Premium", {.L = 1, .IT = 2, .iD = {0, 2}, .sD = {""}})->ItemRarity(),
              Rarity::legendary);
}

TEST(OlderSaves, ShorterRecordsKeepTheirDefaults) {
    Game game;
    const std::string scarf = R"({"EquipSlots":[{"slotPosition":4,"DynID":17}]})";
    const auto worker =
        Restore<Worker>("Worker", {.L = 5, .IT = 10, .iD = {1, 0}, .sD = {"1*2", "", "3*3", scarf, "Mary"}});
    EXPECT_EQ(worker->ProfessionID, 0);
    EXPECT_EQ(worker->GetSkinning().ShirtIndex, 2);
    EXPECT_EQ(worker->Name, "Mary");
    ASSERT_EQ(worker->Equipment().EquipSlots.size(), 1u);
    EXPECT_EQ(worker->Equipment().EquipSlots[0].DynID, 17u);
    worker->Delete();

    const auto alpaca =
        Restore<Alpaca>("Alpaca", {.L = 5, .IT = 4, .iD = {1, 1, 0, 2, 1}, .sD = {"", "2*4*4*0", "", "", "Bo"}});
    EXPECT_EQ(alpaca->PowerInfused, 0);
    EXPECT_FALSE(alpaca->IsHeroAlpaca());
    EXPECT_TRUE(alpaca->InstantGrowup);
    alpaca->Delete();

    const auto hat = Restore<AlpacaAccessoirieItem>(
        "SunHat", {.L = 5, .IT = 8, .iD = {1, 0}, .sD = {"", R"({"PowerLevel":4,"UpgradeStep":2})"}});
    EXPECT_EQ(hat->InfusedPower.PowerLevel, 4);
    hat->Delete();

    EXPECT_EQ(Restore<FarmProduct>("Socks", {.L = 5, .IT = 7, .iD = {1, 0, 0}, .sD = {""}})->CurrentUpgradeStep, 0);
}

TEST(OlderSaves, ABoxWithoutACountIsOneBox) {
    Game game;
    const auto box = Item::InitItem({{"L|1", "N|Mystery Box", "O|1", "UID|1000", "AUID|0", "T|LB"}});
    EXPECT_EQ(box->As<LootboxItem>()->GetStackSize(), 1);
}

// --- Texts inside texts

TEST(RoomInformation, NamesOfPlayersCannotBreakIt) {
    RoomInformation room{.StringValue1 = "St*r", .StringValue2 = "a|b"};
    RoomInformation read;
    read.SetData(room.ToString());
    EXPECT_EQ(read.StringValue1, "St r");
    EXPECT_EQ(read.StringValue2, "a b");
}

TEST(RoomInformation, ReadsWhatItCan) {
    RoomInformation read{.DataValue1 = 9};
    read.SetData(R"(4*5*Dolly*Bob*False*{"Items":["12$3${\"Items\":[]}"]})");  // older games had no sub-upgrades
    EXPECT_EQ(read, (RoomInformation{4, 5, "Dolly", "Bob", false, {}, {{12, 3, {}}}}));
    for (const char* broken : {"", "4*5", "x*5*a*b*False*{}*{}", "4*5*a*b*perhaps*{}*{}"}) {
        read.SetData(broken);
        EXPECT_EQ(read, RoomInformation{}) << broken;
    }
}
