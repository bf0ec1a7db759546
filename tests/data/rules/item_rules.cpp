#include <map>
#include <set>

#include "data/row.h"
#include "data/rules/rules.h"

namespace tundrel::rules {

namespace {

/// Where a piece goes is told by the name of its model.
std::string SlotOf(const ItemStatTemplateData& row) {
    for (const char* slot : {"Booth", "Stage", "MiniAddon", "Addon"})
        if (row.MeshToLoad.find(std::string(slot) + "_") != std::string::npos) return slot;
    return {};
}

void CheckScores(const DataBook& book, Findings& findings) {
    const auto shares = Table(findings, "gearScoreMatrix");
    const auto& matrix = book.tables->gearScoreMatrix.GearScoreMatrixData;
    std::vector<std::string> kinds{"Alpaca", "Booth", "Stage", "Addon", "MiniAddon"};
    for (const auto& product : TypesOf(book, "products")) kinds.push_back(product);
    KeysAre(shares, matrix, kinds);
    for (const auto& [kind, row] : matrix)
        SumsUpTo100(shares / kind, row, &GearScoreMatrixData::PrimartyPercentage,
                    &GearScoreMatrixData::SecondaryPercentage);
    ArePositive(shares / "Alpaca", RowOrZeros(matrix, "Alpaca"), &GearScoreMatrixData::PrimartyPercentage);

    using Score = GearScoreInfoData;
    for (const auto& [name, table] :
         {std::pair("gearScoreInfo", &book.tables->gearScoreInfo.GearScoreInfoData),
          std::pair("gearScoreInfoAlpaca", &book.tables->gearScoreInfoAlpaca.GearScoreInfoData)}) {
        const auto at = Table(findings, name);
        KeysAre(at, *table, 1, LastSkill);
        NeverFall(at, *table, &Score::CommonScore, &Score::UnCommonScore, &Score::RareScore, &Score::EpicScore,
                  &Score::LegendaryScore, &Score::UniqueScore);
        // the weakest roll still has a point for each kind of stat
        const int weakest = RowOrZeros(*table, 1).CommonScore * 8 / 10;
        for (const auto& [kind, row] : matrix)
            if (weakest * std::min(row.PrimartyPercentage, row.SecondaryPercentage) < 100)
                (at / 1 / "CommonScore").Wrong("leaves no point for some stats of ", kind);
    }

    using Trend = TrendStatInfo;
    const auto trends = Table(findings, "TrendStatInfoTable");
    KeysAre(trends, book.tables->TrendStatInfoTable.TrendStatInfo, 1, LastSkill);
    for (const auto& [level, row] : book.tables->TrendStatInfoTable.TrendStatInfo) {
        const auto at = trends / level;
        IsSpan(at, row, &Trend::CommonMin, &Trend::CommonMax);
        IsSpan(at, row, &Trend::UnCommonMin, &Trend::UnCommonMax);
        IsSpan(at, row, &Trend::RareMin, &Trend::RareMax);
        IsSpan(at, row, &Trend::EpicMin, &Trend::EpicMax);
        IsSpan(at, row, &Trend::LegendaryMin, &Trend::LegendaryMax);
        IsSpan(at, row, &Trend::UniqueMin, &Trend::UniqueMax);
    }
}

/// For each slot there is something to roll at every player level, and in the first area too.
void CheckRollList(const DataBook& book, const Place& at) {
    const auto& table = book.tables->itemDecorationTable;
    for (const auto& name : table.RandomRollItems) {
        const auto* row = table.ItemDecorationData.Find(name);
        if (!row) (at / "RandomRollItems" / name).Wrong("has no row");
        const bool isPrize = name.find("League") != name.npos || name.find("Throne") != name.npos ||
                             name.find("Trophy") != name.npos || name.find("Premium") != name.npos;
        if (isPrize) (at / "RandomRollItems" / name).Wrong("is a prize that no box may give");
        if (row && row->MaxLevel == -1) (at / "RandomRollItems" / name).Wrong("has a fixed level");
    }
    for (const char* slot : {"Booth", "Stage", "Addon", "MiniAddon"})
        for (int level = 1; level <= LastPlayerLevel(book); ++level) {
            bool any = false, atOnce = false;
            for (const auto& name : table.RandomRollItems) {
                const auto& row = RowOrZeros(table.ItemDecorationData, name);
                if (SlotOf(row) != slot || row.MinLevel > level || row.MaxLevel < level) continue;
                any = true;
                atOnce |= row.MinBiom <= 1;
            }
            if (!any || !atOnce) {
                (at / "RandomRollItems")
                    .Wrong("no ", slot, " for player level ", level, any ? " in the first area" : "");
                break;
            }
        }
}

void CheckDecorations(const DataBook& book, const Place& at) {
    const auto& table = book.tables->itemDecorationTable;
    KeysAre(at, table.ItemDecorationData, TypesOf(book, "boothdecoration"));
    for (const auto& [name, row] : table.ItemDecorationData) {
        const auto place = at / name;
        if (row.Name != name) (place / "Name").Wrong("is another: ", row.Name);
        if (SlotOf(row).empty()) (place / "MeshToLoad").Wrong("\"", row.MeshToLoad, "\" names no slot");
        TypeExists(place / "MeshToLoad", book, row.MeshToLoad, "meshes");
        if (row.MaxLevel != -1) IsSpan(place, row, &ItemStatTemplateData::MinLevel, &ItemStatTemplateData::MaxLevel);
        if (row.Rarity < -1 || row.Rarity > int(Rarity::unique))
            (place / "Rarity").Wrong("there is no rarity ", row.Rarity);
        if (row.MinBiom < 1 || row.MinBiom > 10) (place / "MinBiom").Wrong("there is no area ", row.MinBiom);
    }
    KeysAre(at / "BiomItemTable", table.BiomItemTable, 1, 10);
    for (const auto& [biom, names] : table.BiomItemTable)
        for (const auto& name : names) TypeExists(at / "BiomItemTable" / biom, book, name, "boothdecoration");
    CheckRollList(book, at);
}

void CheckEffects(const DataBook& book, Findings& findings) {
    const std::map<std::string, std::set<int>> values{{"#2", {1, 2, 3, 7, 16}}, {"#3", {0, 1, 15}}, {"#4", {2, 14}},
                                                      {"#5", {5, 16}},          {"#6", {8}},        {"#7", {8}}};
    const auto at = Table(findings, "effectDataTable");
    const auto& effects = book.tables->effectDataTable.EffectData;
    KeysAre(at, effects, 0, 23);
    bool early = false;
    for (const auto& [id, row] : effects) {
        early |= row.LevelDepency <= 1;
        if (row.ID != id) (at / id / "ID").Wrong("is ", row.ID);
        const auto text = at / id / "Description";
        if (id <= 9 && row.Description.find(':') == std::string::npos) text.Wrong("only what follows a \":\" is shown");
        if (row.Description.find("#1") == std::string::npos) text.Wrong("#1 is missing");
        for (const auto& [value, ids] : values)
            if (ids.contains(id) != (row.Description.find(value) != std::string::npos))
                text.Wrong(value, ids.contains(id) ? " is missing" : " has no value");
    }
    if (!early) at.Wrong("there is no effect for the first level");
    KeysAre(Table(findings, "effectValueTable"), book.tables->effectValueTable.EffectValue, 1, LastSkill);
}

void CheckBoxes(const DataBook& book, Findings& findings) {
    const auto at = Table(findings, "dropChanceTable");
    const auto& boxes = book.tables->dropChanceTable.DropChanceTable;
    auto names = TypesOf(book, "lootbox");
    for (const char* rank : {"_1", "_2", "_3", "_4"}) names.push_back(std::string("LeagueChest") + rank);
    KeysAre(at, boxes, names);
    using Box = DropChanceTable;
    for (const auto& [name, box] : boxes) {
        SumsUpTo100(at / name, box, &Box::percentageToCommon, &Box::percentageToUncommon, &Box::percentageToRare,
                    &Box::percentageToEpic, &Box::percentageToLegendary);
        if (box.AlpacaAccRolls > 0)
            SumsUpTo100(at / name, box, &Box::AlpacaAccToCommon, &Box::AlpacaAccToUncommon, &Box::AlpacaAccToRare,
                        &Box::AlpacaAccToEpic, &Box::AlpacaAccToLegendary);
        for (const auto& reward : box.specialReward)
            if (!IsType(book, reward, "lootbox") && !IsType(book, reward, "useables") &&
                !IsType(book, reward, "premium"))
                (at / name / "specialReward").Wrong(reward, " is no box, useable or premium type");
        if (name.starts_with("LeagueChest_")) AreAtLeast(at / name, 1, box, &Box::rolledItemCount);
    }

    using Unit = DropRessourceTable;
    const auto units = Table(findings, "RessourceDropTable");
    KeysAre(units, book.tables->RessourceDropTable.RessTable, 0, LastPlayerLevel(book));
    for (const auto& [level, row] : book.tables->RessourceDropTable.RessTable) {
        IsSpan(units / level, row, &Unit::CoinValueMin, &Unit::CoinValueMax);
        IsSpan(units / level, row, &Unit::FoodValueMin, &Unit::FoodValueMax);
        IsSpan(units / level, row, &Unit::WoodValueMin, &Unit::WoodValueMax);
        IsSpan(units / level, row, &Unit::MetalValueMin, &Unit::MetalValueMax);
    }
}

void CheckAccessories(const DataBook& book, Findings& findings) {
    using Row = AlpacaAccessoriesInfoData;
    const auto at = Table(findings, "AlpacaAccessoriesInfo");
    KeysAre(at, book.tables->AlpacaAccessoriesInfo.AlpacaAccessoriesInfoData, 0, LastSkill / 5);
    for (const auto& [bracket, row] : book.tables->AlpacaAccessoriesInfo.AlpacaAccessoriesInfoData) {
        AreAtLeast(at / bracket, 3, row, &Row::CostPerFullUpgrade);  // paid in three steps
        IsSpan(at / bracket, row, &Row::StartMinCoolness, &Row::StartMaxCoolness);
        IsSpan(at / bracket, row, &Row::UpgradeMinCoolness, &Row::UpgradeMaxCoolness);
        IsSpan(at / bracket, row, &Row::UpgradeMinTrend, &Row::UpgradeMaxTrend);
        IsSpan(at / bracket, row, &Row::StartTrendCoolness, &Row::StartMaxCoolness);
        IsSpan(at / bracket, row, &Row::UpgradeMinTrend, &Row::UpgradeMaxCoolness);
    }
    KeysAre(Table(findings, "AccessoriesRarityInfo"), book.tables->AccessoriesRarityInfo.AccessoriesRarityInfoData, 0,
            5);

    const auto list = Table(findings, "AccessoriesInfo");
    const auto& info = book.tables->AccessoriesInfo;
    KeysAre(list, info.AccessoriesInfoData, TypesOf(book, "alpacaaccessory"));
    if (info.rollableItems.empty()) (list / "rollableItems").Wrong("is empty");
    for (const auto& name : info.rollableItems) TypeExists(list / "rollableItems", book, name, "alpacaaccessory");
}

}  // namespace

void CheckItems(const DataBook& book, Findings& findings) {
    CheckScores(book, findings);
    CheckDecorations(book, Table(findings, "itemDecorationTable"));
    CheckEffects(book, findings);
    CheckBoxes(book, findings);
    CheckAccessories(book, findings);
    const auto brackets = book.tables->ItemAlpacaTable.ItemAlpacaData.Keys();
    if (brackets != std::vector<uint>{1, 11, 21})
        Table(findings, "ItemAlpacaTable").Wrong("the rows must be 1, 11 and 21");
}

}  // namespace tundrel::rules
