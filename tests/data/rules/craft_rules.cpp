#include <regex>
#include <set>

#include "data/products.h"
#include "data/row.h"
#include "data/rules/rules.h"

namespace tundrel::rules {

namespace {

void CheckBreeding(const DataBook& book, Findings& findings) {
    const auto times = Table(findings, "breedingInfoTable");
    KeysAre(times, book.tables->breedingInfoTable.BreedingInfoData, 1, LastSkill);
    for (const auto& [level, row] : book.tables->breedingInfoTable.BreedingInfoData)
        ArePositive(times / level, row, &BreedingInfoData::BreedingTime, &BreedingInfoData::GrowUpTime);

    const int highest = HighestLevel(book, "LoveShack");
    using Chances = BreedingProbabilityInfoData;
    const auto chances = Table(findings, "breedingProbabilityInfoTable");
    KeysAre(chances, book.tables->breedingProbabilityInfoTable.BreedingProbabilityInfoData, 1, highest);
    for (const auto& [level, rows] : book.tables->breedingProbabilityInfoTable.BreedingProbabilityInfoData) {
        std::set<std::pair<Rarity, Rarity>> pairs;
        for (const auto& row : rows) {
            const auto pair = std::minmax(row.RarityA, row.RarityB);
            const auto at =
                chances / level /
                ("parents " + std::to_string(int(row.RarityA)) + " and " + std::to_string(int(row.RarityB)));
            if (!pairs.insert(pair).second) at.Wrong("stand there twice");
            SumsUpTo100(at, row, &Chances::ToCommon, &Chances::ToUnCommon, &Chances::ToRare, &Chances::ToEpic,
                        &Chances::ToLegendary);
        }
        if (pairs.size() != 15) (chances / level).Wrong(pairs.size(), " pairs of parents, not 15");
    }

    const auto levels = Table(findings, "breedingLevelInfoDataTable");
    KeysAre(levels, book.tables->breedingLevelInfoDataTable.BreedingLevelInfoData, 1, highest);
    for (const auto& [level, rows] : book.tables->breedingLevelInfoDataTable.BreedingLevelInfoData) {
        if (rows.empty() || rows[0].SkillLevel != 0) (levels / level).Wrong("the first row must be for skill 0");
        for (std::size_t i = 0; i < rows.size(); ++i) {
            const auto at = levels / level / ("skill " + std::to_string(rows[i].SkillLevel));
            if (i > 0 && rows[i].SkillLevel <= rows[i - 1].SkillLevel) at.Wrong("does not rise");
            if (rows[i].MaxLevel <= rows[i].MinLevel)
                (at / "MaxLevel").Wrong("must be above MinLevel: it is never drawn");
            if (rows[i].MaxLevel > 100) (at / "MaxLevel").Wrong("is above 100");
        }
    }
}

void CheckProducts(const DataBook& book, Findings& findings) {
    const auto& tables = *book.tables;
    const auto& reach = tables.recipeMaxInfo.RecipeMaxInfoData;
    const auto cap = [&](const std::string& product) {
        const auto room = WorkshopOf(product);
        const auto& row = RowOrZeros(reach, uint(HighestLevel(book, room)));
        return int(room == "Knittery" ? row.MaxKnittery : room == "Stitchery" ? row.MaxStichery : row.MaxTailor);
    };

    const auto reached = Table(findings, "recipeMaxInfo");
    KeysAre(reached, reach, 1, HighestLevel(book, "Knittery") + 1);
    using Reach = RecipeMaxInfoData;
    NeverFall(reached, reach, &Reach::MaxKnittery, &Reach::MaxStichery, &Reach::MaxTailor);
    for (const auto& [level, row] : reach)
        ForFields<uint>(reached / level, row, [](const Place& at, uint most) {
            if (most < 1 || most > 100) at.Wrong(most, " is not from 1 to 100");
        });

    const auto sales = Table(findings, "productInfoTable");
    KeysAre(sales, tables.productInfoTable.ProductInfo, AllProducts());
    for (const auto& [product, levels] : tables.productInfoTable.ProductInfo) {
        KeysAre(sales / product, levels.ProductInfoData, 0, cap(product) + 1);
        for (const auto& [level, row] : levels.ProductInfoData)
            ForFields<int>(sales / product / level, row, [](const Place& at, int value) {
                if (value < 1) at.Wrong("is worth nothing");
            });
    }

    const auto crafts = Table(findings, "ItemProductCraftingTable");
    const std::regex cost("[0-9]+W:[0-9]+Y");
    KeysAre(crafts, tables.ItemProductCraftingTable.ItemProductCraftingInfoData, AllProducts());
    for (const auto& [product, levels] : tables.ItemProductCraftingTable.ItemProductCraftingInfoData) {
        KeysAre(crafts / product, levels.ItemProductCraftingInfo, 0, cap(product) + 1);
        for (const auto& [level, row] : levels.ItemProductCraftingInfo) {
            const auto at = crafts / product / level;
            if (!std::regex_match(row.RessourceCost, cost))
                (at / "RessourceCost").Wrong("\"", row.RessourceCost, "\" does not read like 12W:3Y");
            if (row.ProductLevel != int(level)) (at / "ProductLevel").Wrong("is not the level of the row");
            ArePositive(at, row, &ItemProductCraftingInfo::CraftingTime);
            const bool isFirst = product == "Socks" && (level == 1 || level == 2);
            if (isFirst && !row.RessourceCost.ends_with("W:0Y")) (at / "RessourceCost").Wrong("there is no yarn yet");
        }
    }

    const auto recipes = Table(findings, "ProductRecipeInfo");
    KeysAre(recipes, tables.ProductRecipeInfo.ProductRecipeInfoData, AllProducts());
    for (const auto& [product, row] : tables.ProductRecipeInfo.ProductRecipeInfoData) {
        const auto at = recipes / product;
        const int room = row.KnitteryLevel + row.StitcheryLevel + row.TailorLevel;
        const bool isFirst = product == "Socks" || product == "Pillow" || product == "Hat";
        if (room < 1 || (isFirst && room != 1)) at.Wrong("can't be made in a new workshop");
        const char* workshop = row.KnitteryLevel ? "Knittery" : row.StitcheryLevel ? "Stitchery" : "Tailor";
        if (workshop != WorkshopOf(product))
            at.Wrong("is taught in the ", workshop, ", but products.cpp has it made in the ", WorkshopOf(product));
        PriceFits(at, row.GoldCost, row.WoodCost, row.MetalCost, PurseAt(book, FirstHQ(book, workshop, uint(room))));
        if ((row.InitialLevel == 0) != (product == "Socks")) (at / "InitialLevel").Wrong("only socks begin at 0");
    }
}

void CheckRecipes(const DataBook& book, Findings& findings) {
    const auto costs = Table(findings, "recipeCostInfo");
    KeysAre(costs, book.tables->recipeCostInfo.RecipeCostInfoData, 1, 100);
    for (const auto& [level, row] : book.tables->recipeCostInfo.RecipeCostInfoData) {
        TypeExists(costs / level / "SalvageType", book, row.SalvageType, "material");
        if (row.ItemNamePrefix.empty()) (costs / level / "ItemNamePrefix").Wrong("no prefix is \"0\"");
    }

    const auto steps = Table(findings, "recipeUpgradesInfo");
    const auto& rows = book.tables->recipeUpgradesInfo.RecipeUpgradesInfoData;
    KeysAre(steps, rows, 1, 100);
    for (int i = 0; i < rows.Count(); ++i) {
        const int xp = rows.list[i].Value.XPNeeded;
        const auto at = steps / rows.list[i].Key / "XPNeeded";
        if (i == 0 && xp != 0) at.Wrong("recipes begin at 0, not at ", xp);
        if (i > 0 && xp <= rows.list[i - 1].Value.XPNeeded) at.Wrong("does not rise");
    }

    const auto fleeces = Table(findings, "upgradeMaterialXP");
    const auto& worth = book.tables->upgradeMaterialXP.RecipeCostInfoData;
    KeysAre(fleeces, worth,
            std::vector<std::string>{"OddFleece", "CuriousFleece", "NoteworthyFleece", "OutstandingFleece",
                                     "UniqueFleece"});
    for (const auto& [fleece, xp] : worth)
        if (xp == 0) (fleeces / fleece).Wrong("is worth nothing");
}

void CheckUseables(const DataBook& book, Findings& findings) {
    using Upgrade = UseableRecipeUpgradeInfoData;
    const auto upgrades = Table(findings, "UseableRecipeUpgradeInfo");
    KeysAre(upgrades, book.tables->UseableRecipeUpgradeInfo.UseableRecipeUpgradeInfoData, 1, TopHQ);
    for (const auto& [level, row] : book.tables->UseableRecipeUpgradeInfo.UseableRecipeUpgradeInfoData) {
        const auto& purse = PurseAt(book, std::max(level, FirstHQ(book, "Research", 1)));
        PriceFits(upgrades / level / "Megaphone", 0, row.MegaphoneWoodCost, row.MegaphoneMetalCost, purse);
        PriceFits(upgrades / level / "Sleep", 0, row.SleepWoodCost, row.SleepMetalCost, purse);
        PriceFits(upgrades / level / "Treats", 0, row.TreatsWoodCost, row.TreatsMetalCost, purse);
        PriceFits(upgrades / level / "Rain", 0, row.RainWoodCost, row.RainMetalCost, purse);
        PriceFits(upgrades / level / "Confetti", 0, row.ConfettiWoodCost, row.ConfettiMetalCost, purse);
        ArePositive(upgrades / level, row, &Upgrade::UpgradeTimeMegaphon, &Upgrade::UpgradeTimeSleeping,
                    &Upgrade::UpgradeTimeTreats, &Upgrade::UpgradeTimeRainCloud, &Upgrade::UpgradeTimeConfetti);
    }

    const auto rooms = Table(findings, "UseableRoomInfo");
    KeysAre(rooms, book.tables->UseableRoomInfo.UseableRoomInfoData, 1, HighestLevel(book, "Research") + 1);
    for (const auto& [level, row] : book.tables->UseableRoomInfo.UseableRoomInfoData)
        ForFields<int>(rooms / level, row, [](const Place& at, int value) {
            if (value < 0 || value > 2) at.Wrong(value, " is not from 0 to 2");
        });

    const auto recipes = Table(findings, "UseableRecipeInfo");
    const auto& info = book.tables->UseableRecipeInfo;
    const std::regex cost("G[0-9]+:WO[0-9]+:W[0-9]+:M[0-9]+");
    KeysAre(recipes, info.UseableRecipeCostInfoData, 1, TopHQ);
    for (const auto& [hq, row] : info.UseableRecipeCostInfoData)
        ForFields<std::string>(recipes / hq, row, [&](const Place& at, const std::string& text) {
            if (!std::regex_match(text, cost)) at.Wrong("\"", text, "\" does not read like G5:WO3:W2:M1");
        });
    const auto isPositive = [](const Place& at, float value) {
        if (!(value > 0)) at.Wrong(value, " is not above 0");
    };
    ForFields<float>(recipes, info.UseableRecipeTimeInfoData, isPositive);
    ForFields<float>(recipes, info.UseableRecipePowerData, isPositive);
}

void CheckDecorationWorkshop(const DataBook& book, Findings& findings) {
    const auto rooms = Table(findings, "decoCraftingRoomInfo");
    const auto& reach = book.tables->decoCraftingRoomInfo.DecoCraftingRoomInfoData;
    KeysAre(rooms, reach, 1, HighestLevel(book, "DecorationWorkshop") + 1);
    NeverFall(rooms, reach, &DecoCraftingRoomInfoData::LevelMax);
    uint highest = 0;
    for (const auto& [level, row] : reach) {
        if (row.LevelMax < 1 || row.LevelMax > 100) (rooms / level / "LevelMax").Wrong("is not from 1 to 100");
        highest = std::max(highest, row.LevelMax);
    }

    const auto times = Table(findings, "craftingDecoInfo");
    KeysAre(times, book.tables->craftingDecoInfo.CraftingDecoInfoData, 1, int(highest));
    for (const auto& [level, row] : book.tables->craftingDecoInfo.CraftingDecoInfoData)
        ForFields<float>(times / level, row, [](const Place& at, float minutes) {
            if (!(minutes > 0)) at.Wrong("takes no time");
        });

    using Cost = DecocraftingCost;
    const auto costs = Table(findings, "decocraftingCost");
    const std::pair<int Cost::*, int Cost::*> pairs[] = {{&Cost::CommonScrap, &Cost::CommonCost},
                                                         {&Cost::UnCommonScrap, &Cost::UnCommonCost},
                                                         {&Cost::RareScrap, &Cost::RareCost},
                                                         {&Cost::EpicScrap, &Cost::EpicCost},
                                                         {&Cost::LegendaryScrap, &Cost::LegendaryCost}};
    const auto& row = book.tables->decocraftingCost;
    for (const auto& [scrap, cost] : pairs)
        if (row.*scrap >= row.*cost) (costs / NameOf(scrap)).Wrong("gives back as much as the piece costs");
}

}  // namespace

void CheckAlpacas(const DataBook& book, Findings& findings) {
    CheckBreeding(book, findings);

    const auto training = Table(findings, "alpacaTrainingInfo");
    KeysAre(training, book.tables->alpacaTrainingInfo.AlpacaTrainingInfoData, 1, LastSkill);
    for (const auto& [level, row] : book.tables->alpacaTrainingInfo.AlpacaTrainingInfoData)
        ArePositive(training / level, row, &AlpacaTrainingInfoData::AlpacaTrainingTime);

    const auto shearing = Table(findings, "shearingResultInfoData");
    KeysAre(shearing, book.tables->shearingResultInfoData.ShearingResultInfoData, 1, LastSkill);
    for (const auto& [level, row] : book.tables->shearingResultInfoData.ShearingResultInfoData)
        AreAtLeast(shearing / level, 1, row, &ShearingResultInfoData::WoolAmount);

    const auto baskets = Table(findings, "shearingRoomContainerInfo");
    const auto& sizes = book.tables->shearingRoomContainerInfo.ShearingRoomContainerInfoData;
    KeysAre(baskets, sizes, 1, HighestLevel(book, "ShearingRoom") + 1);
    for (const auto& [level, row] : sizes)
        AreAtLeast(baskets / level, 1, row, &ShearingRoomContainerInfoData::Capacity);
}

void CheckCrafting(const DataBook& book, Findings& findings) {
    CheckProducts(book, findings);
    CheckRecipes(book, findings);
    CheckUseables(book, findings);
    CheckDecorationWorkshop(book, findings);

    const auto spindles = Table(findings, "SpindleInfoDataTable");
    KeysAre(spindles, book.tables->SpindleInfoDataTable.SpindleInfoData, 1, HighestLevel(book, "Spindle") + 1);
    for (const auto& [level, row] : book.tables->SpindleInfoDataTable.SpindleInfoData) {
        ArePositive(spindles / level, row, &SpindleInfoData::WoolCost, &SpindleInfoData::ProducedYarn,
                    &SpindleInfoData::TimeToProduce);
        if (row.ProducedYarn > 10) (spindles / level / "ProducedYarn").Wrong(row.ProducedYarn, " is above 10");
    }
}

}  // namespace tundrel::rules
