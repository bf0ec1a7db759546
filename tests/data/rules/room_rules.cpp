#include <map>
#include <regex>
#include <set>

#include "data/row.h"
#include "data/rules/rules.h"
#include "items/slot_lookups.h"

namespace tundrel::rules {

namespace {

constexpr int Floors = 8;

const BuildingInfo& LevelsOf(const DataBook& book, std::string_view room) {
    return RowOrZeros(book.tables->buildingInfoTable.BuildingInfos, room);
}

const RessourceInfoData& StorageRow(const DataBook& book, int level) {
    static const RessourceInfo none;
    const auto* storage = book.tables->ressourceInfoTable.RessourceInfo.Find("Storage");
    return RowOrZeros((storage ? *storage : none).RessourceInfoData, uint(std::max(level, 1)));
}

/// Neighbours of one type and level are upgraded together, and paid together.
int LargestGroup(const DataBook& book, const std::string& room, uint level, int hq) {
    return level == 1 || room == "LoveShack" || room == "Stairs" ? 1 : std::max(CapAt(book, room, hq), 1);
}

void CostsOnlyCoins(const Place& at, const BuildingInfoData& price, int most) {
    if (price.AlpacaCoinCost > most) (at / "AlpacaCoinCost").Wrong(price.AlpacaCoinCost, " can't be paid at the start");
    if (price.WoodCost) (at / "WoodCost").Wrong("there is no wood yet");
    if (price.MetalCost) (at / "MetalCost").Wrong("there is no metal yet");
}

void CheckLevels(const DataBook& book, const Place& table) {
    const std::map<std::string, int> highest{{"Office", TopHQ}, {"LivingQuarter", 4}, {"FitnessRoom", 6},
                                             {"Barbershop", 9}, {"Entrance", 1},      {"BoothShowcase", 1},
                                             {"Stairs", 1},     {"Field", 1}};
    const std::set<std::string> producers{"Kitchen", "OnlineShop", "LumberMill", "RecyclingYard"};
    KeysAre(table, book.tables->buildingInfoTable.BuildingInfos, TypesOf(book, "buildings"));
    for (const auto& [room, info] : book.tables->buildingInfoTable.BuildingInfos) {
        const auto at = table / room;
        if (const auto most = highest.find(room); most != highest.end() && int(info.MaxLevel) > most->second)
            (at / "MaxLevel").Wrong("the game ends at ", most->second);
        KeysAre(at, info.BuildingInfoData, 1, int(info.MaxLevel) + 1);
        NeverFall(at, info.BuildingInfoData, &BuildingInfoData::RequiredHQLevel);
        for (const auto& [level, row] : info.BuildingInfoData) {
            const auto place = at / ("level " + std::to_string(level));
            const int closed = room == "Office" ? TopHQ : TopHQ + 1;
            if (level > info.MaxLevel) {
                if (int(row.RequiredHQLevel) != closed)
                    (place / "RequiredHQLevel").Wrong("must be ", closed, ", or this level is on offer");
                continue;
            }
            if (room == "Office" && row.RequiredHQLevel != level - 1)
                (place / "RequiredHQLevel").Wrong("the office grows from level ", level - 1);
            if (producers.contains(room)) ArePositive(place, row, &BuildingInfoData::BuildingTime);
            const int hq = FirstHQ(book, room, level);
            const int rooms = LargestGroup(book, room, level, hq);
            const auto& purse =
                room == "Storage" ? StorageRow(book, int(level) - 1) : PurseAt(book, hq);  // pays for itself
            const double margin = room == "Office" ? 1 / 0.8 : 1;  // nobody should have to fill the storage to the roof
            PriceFits(place, int(row.AlpacaCoinCost * rooms * margin), int(row.WoodCost * rooms * margin),
                      int(row.MetalCost * rooms * margin), purse);
        }
    }
    const int coins = PurseAt(book, 1).GoldCapacity;
    CostsOnlyCoins(table / "Kitchen" / "level 1", RowOrZeros(LevelsOf(book, "Kitchen").BuildingInfoData, 1), coins / 2);
    const auto& office = RowOrZeros(LevelsOf(book, "Office").BuildingInfoData, 2);
    CostsOnlyCoins(table / "Office" / "level 2", office, coins);
    ArePositive(table / "Office" / "level 2", office, &BuildingInfoData::BuildingTime);
}

/// What a level makes a room good at, in numbers that may only rise. Rooms whose worth is no table have none.
std::map<std::string, double> WorthOf(const DataBook& book, const std::string& room, uint level) {
    const auto& tables = *book.tables;
    std::map<std::string, double> worth;
    if (const auto* makers = tables.ressourceInfoTable.RessourceInfo.Find(room)) {
        const auto& row = RowOrZeros(makers->RessourceInfoData, level);
        worth = {{"coins", row.GoldCapacity},
                 {"food", row.FoodCapacity},
                 {"wood", row.WoodCapacity},
                 {"metal", row.MetalCapacity},
                 {"production", row.BaseProductionPerHalfMin}};
    }
    const auto& products = RowOrZeros(tables.recipeMaxInfo.RecipeMaxInfoData, level);
    if (room == "Knittery") worth["product level"] = products.MaxKnittery;
    if (room == "Stitchery") worth["product level"] = products.MaxStichery;
    if (room == "Tailor") worth["product level"] = products.MaxTailor;
    if (room == "Stable") worth["places"] = RowOrZeros(tables.stableInfo.StableInfoData, level).AlpacaSize;
    if (room == "LivingQuarter")
        worth["places"] = RowOrZeros(tables.livingRoomInfo.LivingRoomInfoData, level).WorkerSize;
    if (room == "ShearingRoom")
        worth["cycles"] = RowOrZeros(tables.shearingRoomContainerInfo.ShearingRoomContainerInfoData, level).Capacity;
    if (room == "DecorationWorkshop")
        worth["piece level"] = RowOrZeros(tables.decoCraftingRoomInfo.DecoCraftingRoomInfoData, level).LevelMax;
    if (room == "Spindle") {
        const auto& row = RowOrZeros(tables.SpindleInfoDataTable.SpindleInfoData, level);
        worth = {{"yarn", row.ProducedYarn},
                 {"yarn from wool", double(row.ProducedYarn) / row.WoolCost},
                 {"yarn in a minute", row.ProducedYarn / row.TimeToProduce}};
    }
    if (room == "Research") {
        const auto& row = RowOrZeros(tables.UseableRoomInfo.UseableRoomInfoData, level);
        worth = {{"slots", row.SlotSize},
                 {"tools", row.MegaphoneState + row.SleepState + row.TreatsState + row.RainState + row.ConfettiState}};
    }
    if (room == "LoveShack") {
        const auto& babies = RowOrZeros(tables.breedingLevelInfoDataTable.BreedingLevelInfoData, level);
        if (!babies.empty()) worth["baby level"] = babies.back().MaxLevel;
        for (const auto& row : RowOrZeros(tables.breedingProbabilityInfoTable.BreedingProbabilityInfoData, level))
            worth["rarity of babies"] += row.ToUnCommon + 2 * row.ToRare + 3 * row.ToEpic + 4 * row.ToLegendary;
    }
    return worth;
}

/// Whoever pays for an upgrade gets something for it, and loses nothing.
void CheckUpgrades(const DataBook& book, const Place& table) {
    for (const auto& [room, info] : book.tables->buildingInfoTable.BuildingInfos)
        for (uint level = 2; level <= info.MaxLevel; ++level) {
            const auto at = table / room / ("level " + std::to_string(level));
            const auto before = WorthOf(book, room, level - 1), now = WorthOf(book, room, level);
            for (const auto& [name, value] : before)
                if (now.at(name) < value) at.Wrong("worsens ", name, " from ", value, " to ", now.at(name));
            if (!now.empty() && now == before) at.Wrong("improves nothing");
        }
}

/// Entrance and showcase lock their columns up to the roof; one cell of each floor is for the stairs.
int FreeCells(const DataBook& book, BuildingType side, int hq) {
    const int width[2][TopHQ] = {{23, 25, 25, 27, 27, 29, 31, 33, 35, 35}, {11, 11, 11, 11, 12, 12, 13, 13, 15, 15}};
    int columns = width[side == BuildingType::Farmhouse][hq - 1] - 1;
    for (const auto& room : book.start.BasicSpawn)
        if (const auto* type = book.types.Find(room.BuildingType);
            type && room.FullColumState && type->State == int(side))
            columns -= type->MaxStackSize;
    return columns * Floors;
}

void CheckCaps(const DataBook& book, const Place& table) {
    const auto& rows = book.tables->hqInfoTable.BuildingSettingInfoData;
    KeysAre(table, rows, 1, TopHQ);
    const std::set<std::string> alone{"Office",   "Storage",      "Research", "Spindle", "DecorationWorkshop",
                                      "Entrance", "BoothShowcase"};
    for (const auto& room : TypesOf(book, "buildings")) {
        for (int hq = 1; hq <= TopHQ; ++hq) {
            const auto at = table / hq / room;
            const int cap = CapAt(book, room, hq);
            if (hq > 1 && cap < CapAt(book, room, hq - 1)) at.Wrong("falls to ", cap);
            if (hq == TopHQ && cap > CapAt(book, room, hq - 1)) at.Wrong("the last level never opens a room");
            if (cap > 1 && alone.contains(room)) at.Wrong("there can be only one");
        }
    }
    for (const auto& [room, least] : std::map<std::string, int>{{"Kitchen", 1}, {"OnlineShop", 1}, {"Stairs", 5}})
        if (CapAt(book, room, 1) < least) (table / 1 / room).Wrong("the opening needs ", least);
    if (CapAt(book, "Barbershop", 1)) (table / 1 / "Barbershop").Wrong("belongs to a later mission");

    std::map<std::string, int> standing;
    for (const auto& room : book.start.BasicSpawn) ++standing[room.BuildingType];
    for (const auto& [room, count] : standing)
        if (count > CapAt(book, room, 1)) (table / 1 / room).Wrong("a new farm has ", count);

    for (int hq = 1; hq <= TopHQ; ++hq)
        for (const auto side : {BuildingType::Field, BuildingType::Farmhouse}) {
            int cells = 0;
            for (const auto& room : TypesOf(book, "buildings"))
                if (const auto& type = book.types[room]; type.State == int(side) && type.MaxStackSize == 2)
                    cells += 2 * CapAt(book, room, hq);
            if (const int room = FreeCells(book, side, hq); cells > room)
                (table / hq).Wrong("asks for ", cells, " cells of rooms where ", room, " are free");
        }
}

void CheckHomes(const DataBook& book, Findings& findings) {
    const auto places = [&](const char* table, const char* room, const auto& rows, auto field, int first, int most) {
        const auto at = Table(findings, table);
        const int highest = HighestLevel(book, room);
        KeysAre(at, rows, 1, highest + 1);
        NeverFall(at, rows, field);
        AreAtLeast(at / 1, first, RowOrZeros(rows, 1), field);
        const int all = RowOrZeros(rows, uint(highest)).*field * CapAt(book, room, TopHQ);
        if (all > most) at.Wrong("all together hold ", all, " where the game knows ", most);
    };
    places("stableInfo", "Stable", book.tables->stableInfo.StableInfoData, &StableInfoData::AlpacaSize, 6, 40);
    places("livingRoomInfo", "LivingQuarter", book.tables->livingRoomInfo.LivingRoomInfoData,
           &LivingRoomInfoData::WorkerSize, 3, 30);

    const auto& booth = book.tables->boothItemInfo.BoothItemInfoData;
    KeysAre(Table(findings, "boothItemInfo"), booth, 1, TopHQ);
    NeverFall(Table(findings, "boothItemInfo"), booth, &BoothItemInfoData::MaxItemBoothLevel);
}

/// What the next headquarters level asks for must be within reach at this one.
void CheckHeadquarters(const DataBook& book, const Place& table) {
    const auto& rows = book.tables->HQUpgradeModulTable.HQUpgradeInfo;
    const auto& missions = book.tables->biomMissionInfoTable.BiomMissionInfo;
    const auto& stables = book.tables->stableInfo.StableInfoData;
    KeysAre(table, rows, 2, TopHQ);
    for (const auto& [hq, row] : rows) {
        const auto at = table / hq;
        if (!RowOrZeros(missions, uint(row.Biom)).TradingMissionInfoData.ContainsKey(uint(row.Level)))
            at.Wrong("there is no mission ", row.Biom, "-", row.Level);
        const auto atMost = [&](auto field, int most) {
            if (row.*field > most) (at / NameOf(field)).Wrong(row.*field, " can't be reached before: ", most);
        };
        if (hq == 2) {  // while the tutorial holds the player's hand
            atMost(&HQUpgradeInfo::Biom, 1);
            atMost(&HQUpgradeInfo::Level, 10);
            atMost(&HQUpgradeInfo::ProductLevel, 1);
            atMost(&HQUpgradeInfo::AlpacaTradeshowSkill, 1);
            atMost(&HQUpgradeInfo::AlpacaAmount, 2);
            continue;
        }
        const auto& reach = book.tables->recipeMaxInfo.RecipeMaxInfoData;
        atMost(&HQUpgradeInfo::ProductLevel,
               int(RowOrZeros(reach, LevelAt(book, "Knittery", int(hq) - 1)).MaxKnittery));
        const bool hasBarber = CapAt(book, "Barbershop", int(hq) - 1) > 0;
        atMost(&HQUpgradeInfo::AlpacaTradeshowSkill, hasBarber ? 10 * LevelAt(book, "Barbershop", int(hq) - 1) + 5 : 1);
        atMost(&HQUpgradeInfo::AlpacaAmount,
               RowOrZeros(stables, uint(LevelAt(book, "Stable", int(hq) - 1))).AlpacaSize *
                   CapAt(book, "Stable", int(hq) - 1));
    }
}

/// Two shelves of the storage hold a resource together: as much as the purse takes at that level.
void CheckShelves(const DataBook& book, const Place& at, uint step, const std::vector<SubUpgradeModul>& slots) {
    const auto* storage = book.tables->ressourceInfoTable.RessourceInfo.Find("Storage");
    const auto* purse = storage ? storage->RessourceInfoData.Find(step) : nullptr;
    if (!purse || slots.size() != 8) return;
    const int caps[]{purse->GoldCapacity, purse->FoodCapacity, purse->WoodCapacity, purse->MetalCapacity};
    for (std::size_t i = 0; i < 4; ++i)
        if (const int sum = slots[2 * i].ValueInfoInt + slots[2 * i + 1].ValueInfoInt; sum != caps[i])
            at.Wrong("slots ", 2 * i, " and ", 2 * i + 1, " hold ", sum, " where the purse takes ", caps[i]);
}

void CheckSlotPrices(const DataBook& book, const Place& table) {
    std::vector<std::string> types;
    for (const auto& room : SlotKinds()) types.push_back(room.type);
    const auto& rows = book.tables->SubgradeCostRoomInfo.SubgradeCostRoomInfoData;
    KeysAre(table, rows, types);
    for (const auto& [type, room] : rows) {
        KeysAre(table / type, room.SubgradeCost, 1, HighestLevel(book, type));
        for (const auto& [level, price] : room.SubgradeCost) {
            const auto& purse = PurseAt(book, FirstHQ(book, type, level));
            PriceFits(table / type / level, price.GoldCost, price.WoodCost, price.MetalCost, purse);
        }
    }
}

}  // namespace

int CapAt(const DataBook& book, std::string_view room, int hq) {
    return RowOrZeros(RowOrZeros(book.tables->hqInfoTable.BuildingSettingInfoData, uint(hq)).BuildCap, room);
}

int LevelAt(const DataBook& book, std::string_view room, int hq) {
    uint highest = 0;
    for (const auto& level : LevelsOf(book, room).BuildingInfoData)
        if (int(level.Value.RequiredHQLevel) <= hq && level.Key <= LevelsOf(book, room).MaxLevel) highest = level.Key;
    return int(highest);
}

const RessourceInfoData& PurseAt(const DataBook& book, int hq) {
    return StorageRow(book, LevelAt(book, "Storage", hq));
}

int FirstHQ(const DataBook& book, const std::string& room, uint level) {
    int hq = std::max(int(RowOrZeros(LevelsOf(book, room).BuildingInfoData, level).RequiredHQLevel), 1);
    while (hq < TopHQ && CapAt(book, room, hq) == 0) ++hq;
    return hq;
}

void PriceFits(const Place& at, int coins, int wood, int metal, const RessourceInfoData& purse) {
    const auto fits = [&](const char* resource, int price, int holds) {
        if (price > holds) at.Wrong("costs ", price, " ", resource, " where the storage holds ", holds);
    };
    fits("coins", coins, purse.GoldCapacity);
    fits("wood", wood, purse.WoodCapacity);
    fits("metal", metal, purse.MetalCapacity);
}

void CheckRooms(const DataBook& book, Findings& findings) {
    CheckLevels(book, Table(findings, "buildingInfoTable"));
    CheckUpgrades(book, Table(findings, "buildingInfoTable"));
    CheckCaps(book, Table(findings, "hqInfoTable"));
    CheckHomes(book, findings);
    CheckHeadquarters(book, Table(findings, "HQUpgradeModulTable"));
}

void CheckRoomSlots(const DataBook& book, Findings& findings) {
    const auto table = Table(findings, "SubUpgradeInfo");
    const auto& steps = book.tables->SubUpgradeInfo.SubUpgradeInfoData;
    int highest = 0;
    for (const auto& room : SlotKinds()) highest = std::max(highest, HighestLevel(book, room.type));
    KeysAre(table, steps, 0, highest);
    for (const auto& [step, row] : steps)
        for (const auto& room : SlotKinds()) {
            const auto at = table / step / room.type;
            const auto& slots = room.slots(row);
            if (int(slots.size()) != room.count) at.Wrong(slots.size(), " slots, not ", room.count);
            const int level = step <= LevelsOf(book, room.type).MaxLevel ? int(step) : 0;
            for (const auto& slot : slots) {
                if (slot.RequiredRoomLevel != level) (at / "RequiredRoomLevel").Wrong("must be ", level);
                if (slot.CostType == ResourceType::Wool) (at / "CostType").Wrong("wool can't be paid here");
            }
            if (std::string_view(room.type) == "Storage") CheckShelves(book, at, step, slots);
            if (std::string_view(room.type) == "Spindle" && slots.size() > 2 &&
                !std::regex_match(slots[2].ValueInfoS, std::regex("[0-9]+W:[0-9]+Y")))
                (at / "ValueInfoS").Wrong("\"", slots[2].ValueInfoS, "\" does not read like 8W:2Y");
        }
    CheckSlotPrices(book, Table(findings, "SubgradeCostRoomInfo"));
}

void CheckResources(const DataBook& book, Findings& findings) {
    const auto table = Table(findings, "ressourceInfoTable");
    const std::vector<std::string> rooms{"Storage", "Kitchen", "OnlineShop", "LumberMill", "RecyclingYard"};
    const auto& makers = book.tables->ressourceInfoTable.RessourceInfo;
    KeysAre(table, makers, rooms);
    for (const auto& [room, levels] : makers) {
        const auto at = table / room;
        using Row = RessourceInfoData;
        KeysAre(at, levels.RessourceInfoData, 1, HighestLevel(book, room) + 1);
        NeverFall(at, levels.RessourceInfoData, &Row::GoldCapacity, &Row::FoodCapacity, &Row::WoodCapacity,
                  &Row::MetalCapacity, &Row::BaseProductionPerHalfMin);
        for (const auto& [level, row] : levels.RessourceInfoData) {
            if (room != "Storage") AreAtLeast(at / level, 1, row, &Row::BaseProductionPerHalfMin);
            if (room == "OnlineShop" && row.GoldCapacity < 2 * 120 * row.BaseProductionPerHalfMin)
                (at / level / "GoldCapacity").Wrong("is full in less than two hours, but it sells while players sleep");
            if (int(level) > LevelAt(book, room, 2)) continue;  // a room shows that it is full from 99 on
            if (room == "Kitchen") AreAtLeast(at / level, 100, row, &Row::FoodCapacity);
            if (room == "OnlineShop") AreAtLeast(at / level, 100, row, &Row::GoldCapacity);
        }
    }
    AreAtLeast(table / "Storage" / 1, 6000, PurseAt(book, 1), &RessourceInfoData::GoldCapacity);
    AreAtLeast(table / "Storage" / 1, 500, PurseAt(book, 1), &RessourceInfoData::FoodCapacity);

    const auto diamonds = Table(findings, "premiumInfoTable");
    KeysAre(diamonds, book.tables->premiumInfoTable.PremiumTransferData, 1, TopHQ + 1);
    for (const auto& [level, row] : book.tables->premiumInfoTable.PremiumTransferData) {
        const auto isPaid = [](const Place& at, auto value) {
            if (!(value > 0)) at.Wrong(value, " is not above 0");
        };
        ForFields<float>(diamonds / level, row, isPaid);
        ForFields<int>(diamonds / level, row, isPaid);
    }

    const auto generated = Table(findings, "GeneratingInfoDataTable");
    KeysAre(generated, book.tables->GeneratingInfoDataTable.GeneratingInfoData, 1, TopHQ);
    for (const auto& [hq, row] : book.tables->GeneratingInfoDataTable.GeneratingInfoData) {
        if (row.AlpacaMin > row.AlpacaMax) (generated / hq / "AlpacaMin").Wrong("is above AlpacaMax");
        if (row.DecorationMin > row.DecorationMax) (generated / hq / "DecorationMin").Wrong("is above DecorationMax");
    }
}

}  // namespace tundrel::rules
