#include <array>
#include <set>

#include "data/row.h"
#include "data/rules/rules.h"
#include "engine/assets/bundles.h"
#include "world/hikes/hike_map_file.h"

namespace tundrel::rules {

namespace {

constexpr std::array Missions{14, 16, 18, 20, 22,
                              24, 50, 50, 50, 101};  // the last one is the barrier at the edge of town

/// A table with a row for each headquarters level.
template <class Rows, class Check>
void ForEachHQ(const Place& at, const Rows& rows, Check check) {
    KeysAre(at, rows, 1, TopHQ);
    for (const auto& row : rows) check(at / row.Key, row.Value);
}

/// A hike as it is drawn and walked, against what the tables say of it.
void CheckHikeMap(Findings& findings, uint number, const HikeInitInfoData& row) {
    const std::string name = "hikes/HikeMap0" + std::to_string(number) + "/way";
    const Place file(findings, name + ".txt");
    const auto text = engine::bundles::Text(name);
    if (!text) return file.Wrong("is missing");
    const auto map = HikeMapFile::Read(*text);
    for (const auto& problem : map.problems)
        Place(findings, name + ".txt:" + std::to_string(problem.line)).Wrong(problem.text);
    if (map.path.HikeIndex != int(number) - 1) file.Wrong("is hike ", map.path.HikeIndex);

    std::set<std::string> sprites;
    for (const auto& layer : map.layers)
        for (const auto& thing : layer.things) sprites.insert(thing.sprite);
    for (const auto& one : map.friends) sprites.insert(one.sprite);
    for (const auto& place : map.path.hikeWaypoints)
        for (const auto& way : place.InConnection)
            if (!way.Look.empty()) sprites.insert(way.Look);
    const auto drawn = engine::bundles::Names(engine::archive::Kind::Sprites);
    for (const auto& sprite : sprites)
        if (!std::ranges::count(drawn, sprite)) file.Wrong("nobody has drawn ", sprite);

    using Hike = HikeInitInfoData;
    using enum RewardKey;
    const std::pair<RewardKey, int Hike::*> offers[] = {{PossibleGold, &Hike::GoldPossible},
                                                        {PossibleFood, &Hike::FoodPossible},
                                                        {PossibleWood, &Hike::WoodPossible},
                                                        {PossibleMetal, &Hike::MetalPossible},
                                                        {PossibleWool, &Hike::WoolPossible},
                                                        {PossibleAuctionTickets, &Hike::AuctionTicketsPossible},
                                                        {PossibleQuallityPatches, &Hike::QuallityPatchesPossible},
                                                        {PossibleCommonItem, &Hike::CommonItemPossible},
                                                        {PossibleUnCommonItem, &Hike::UnCommonItemPossible},
                                                        {PossibleRareItem, &Hike::RareItemPossible},
                                                        {PossibleRandomBooth, &Hike::RandomBoothPossible},
                                                        {PossibleRandomAddon, &Hike::RandomAddonPossible},
                                                        {PossibleRandomStage, &Hike::RandomStagePossible},
                                                        {PossibleRandomMiniAddon, &Hike::RandomMiniAddonPossible},
                                                        {PossibleRandomAlpacaAcc, &Hike::RandomAlpacaAccPossible}};
    for (const auto& [key, field] : offers) {
        std::ptrdiff_t places = 0;
        for (const auto& place : map.path.hikeWaypoints) places += std::ranges::count(place.PossibleRewardKeys, key);
        if (places != row.*field)
            file.Wrong("offers ", places, " times what ", NameOf(field), " says ", row.*field, " times");
    }
    const std::map<std::string, RewardKey> boxes{{"Supply Crate", PossibleSupplyChest},
                                                 {"Mystery Box", PossibleMysteryBox},
                                                 {"Splendid Box", PossibleSplendidBox}};
    const auto box = boxes.find(row.FinalLootbox);
    if (box == boxes.end() || map.path.hikeWaypoints.empty() ||
        map.path.hikeWaypoints.back().PossibleRewardKeys != std::vector{box->second})
        file.Wrong("doesn't end with the ", row.FinalLootbox, " of the table");
}

void CheckHikes(const DataBook& book, Findings& findings) {
    const auto old = Table(findings, "HikingInformationTable");
    KeysAre(old, book.tables->HikingInformationTable.HikingInformationData, 1, 6);
    for (const auto& [id, row] : book.tables->HikingInformationTable.HikingInformationData) {
        using Hike = HikingInformationData;
        if (row.MissionID != id) (old / id / "MissionID").Wrong("is ", row.MissionID);
        ArePositive(old / id, row, &Hike::MissionTime);
        SumsUpTo100(old / id, row, &Hike::ChanceCommon, &Hike::ChanceUnCommon, &Hike::ChanceRare, &Hike::ChanceEpic,
                    &Hike::ChanceLegendary);
        HasText(old / id / "MissionName", book, "Hikes/Names/" + row.MissionName);
    }

    ForEachHQ(Table(findings, "HikingLevelInfoDataTable"), book.tables->HikingLevelInfoDataTable.HikingLevelInfoData,
              [](const Place& at, const auto& rows) {
                  if (rows.empty()) at.Wrong("is empty");
                  for (std::size_t i = 1; i < rows.size(); ++i)
                      if (rows[i].SkillLevel <= rows[i - 1].SkillLevel)
                          (at / rows[i].SkillLevel).Wrong("does not rise");
              });
    using Drop = HikeDropInfoData;
    ForEachHQ(Table(findings, "HikeDropInfo"), book.tables->HikeDropInfo.HikeDropInfoData,
              [](const Place& at, const Drop& row) {
                  SumsUpTo100(at, row, &Drop::CommonPercentage, &Drop::UnCommonPercentage, &Drop::RarePercentage,
                              &Drop::EpicPercentage, &Drop::LegendaryPercentage);
                  SumsUpTo100(at, row, &Drop::BoothPercentage, &Drop::AddonPercentage, &Drop::StagePercentage,
                              &Drop::MiniAddonPercentage, &Drop::AlpacaAccPercentage);
              });

    const auto maps = Table(findings, "HikeInitInfo");
    KeysAre(maps, book.tables->HikeInitInfo.HikeInitInfoData, 1, 3);
    for (const auto& [number, row] : book.tables->HikeInitInfo.HikeInitInfoData) {
        ArePositive(maps / number, row, &HikeInitInfoData::DurationHours);
        TypeExists(maps / number / "FinalLootbox", book, row.FinalLootbox, "lootbox");
        CheckHikeMap(findings, number, row);
    }
}

void CheckAuctions(const DataBook& book, Findings& findings) {
    using Sale = AuctionSaleInfoData;
    ForEachHQ(Table(findings, "AuctionSaleInfoDataTable"), book.tables->AuctionSaleInfoDataTable.AuctionSaleInfoData,
              [](const Place& at, const Sale& row) {
                  ArePositive(at, row, &Sale::CommonPrice, &Sale::UncommonPrice, &Sale::RarePrice, &Sale::EpicPrice,
                              &Sale::LegendaryPrice);
              });
    using Buy = AuctionBuyInfoData;
    const auto buying = Table(findings, "AuctionBuyInfoDataTable");
    const auto& prices = book.tables->AuctionBuyInfoDataTable.AuctionBuyInfoData;
    ForEachHQ(buying, prices, [](const Place& at, const Buy& row) {
        SumsUpTo100(at, row, &Buy::ToCommon, &Buy::ToUnCommon, &Buy::ToRare, &Buy::ToEpic, &Buy::ToLegendary);
        ArePositive(at, row, &Buy::CommonPrice, &Buy::UncommonPrice, &Buy::RarePrice, &Buy::EpicPrice,
                    &Buy::LegendaryPrice);
    });
    if (const int price = RowOrZeros(prices, 1).CommonPrice; price > 20)
        (buying / 1 / "CommonPrice").Wrong(price, " tickets where the opening gives 20");
}

void CheckBusRush(const DataBook& book, Findings& findings) {
    using Bus = BusRushInfoData;
    const auto at = Table(findings, "BusRushInfo");
    const auto& buses = book.tables->BusRushInfo.BusRushInfoData;
    KeysAre(at, buses, 0, LastSkill);
    int before = -1;
    for (const auto& [bus, row] : buses) {
        if (before >= 0 && row.Reward - before < row.HumanAmountMax)
            (at / bus / "Reward").Wrong("rises by ", row.Reward - before, " for ", row.HumanAmountMax, " guests");
        before = row.Reward;
        AreAtLeast(at / bus, 1, row, &Bus::HumanHealth, &Bus::HumanAmountMin);
        IsSpan(at / bus, row, &Bus::HumanAmountMin, &Bus::HumanAmountMax);
        SumsUpTo100(at / bus, row, &Bus::ToCommon, &Bus::ToUnCommon, &Bus::ToRare, &Bus::ToEpic, &Bus::ToLegendary);
    }

    using Week = WeeklyRewardInfoData;
    const auto weekly = Table(findings, "WeeklyRewardInfo");
    const auto& info = book.tables->WeeklyRewardInfo;
    KeysAre(weekly, info.WeeklyRewardInfoData, 0, info.WeeklyRewardInfoData.Count() - 1);
    if (info.RewardIds != info.WeeklyRewardInfoData.Keys()) (weekly / "RewardIds").Wrong("are not the ids of the rows");
    NeverFall(weekly, info.WeeklyRewardInfoData, &Week::BusTarget);
    for (const auto& [id, row] : info.WeeklyRewardInfoData) {
        const int rewards = (row.DustReward != -1) + (row.UnlockSlotReward != -1) + (row.AlpacaAccessorieReward != -1) +
                            (row.LootBoxReward != "-1");
        if (rewards != 1) (weekly / id).Wrong(rewards, " rewards, not one");
        if (row.DustReward != -1 && (row.DustReward < 1 || row.DustReward > 3))
            (weekly / id / "DustReward").Wrong("there is no kind ", row.DustReward);
        IsBoxOr("-1", weekly / id / "LootBoxReward", book, row.LootBoxReward);
    }
}

void CheckGifts(const DataBook& book, Findings& findings) {
    ForEachHQ(
        Table(findings, "AdValueInfo"), book.tables->AdValueInfo.AdValueInfoData,
        [](const Place& at, const AdValueInfoData& row) { AreAtLeast(at, 50, row, &AdValueInfoData::skipPercentage); });

    using Wheel = SpinningWheelInfoData;
    ForEachHQ(Table(findings, "SpinningWheelInfo"), book.tables->SpinningWheelInfo.SpnningWheelInfoData,
              [](const Place& at, const Wheel& row) {
                  SumsUpTo100(at, row, &Wheel::ChancesCommon, &Wheel::ChancesUnCommon, &Wheel::ChancesRare,
                              &Wheel::ChancesEpic, &Wheel::ChancesLegenary);
                  ForFields<int>(at, row, [](const Place& field, int amount) {
                      if (amount <= 0) field.Wrong("gives nothing");
                  });
              });
    using Talent = TalentShowRewardInfoData;
    ForEachHQ(Table(findings, "TalentShowRewardInfo"), book.tables->TalentShowRewardInfo.TalentShowRewardInfoData,
              [](const Place& at, const Talent& row) {
                  SumsUpTo100(at, row, &Talent::ChanceCommon, &Talent::ChanceUnCommon, &Talent::ChanceRare,
                              &Talent::ChanceEpic, &Talent::ChanceLegenary);
              });
    using Rate = TalentRewardRateInfo;
    SumsUpTo100(Table(findings, "TalentRewardRateInfo"), book.tables->TalentRewardRateInfo, &Rate::ChanceToZeroWins,
                &Rate::ChanceToOneWins, &Rate::ChanceToTwoWins, &Rate::ChanceToThreeWins, &Rate::ChanceToFourWins,
                &Rate::ChanceToFiveWins);

    ForFields<int>(Table(findings, "DailyLoginInfoData"), book.tables->DailyLoginInfoData,
                   [](const Place& at, int amount) {
                       if (amount <= 0) at.Wrong("gives nothing");
                   });
    const auto daily = Table(findings, "DailyRessourceRewardInfo");
    KeysAre(daily, book.tables->DailyRessourceRewardInfo.DailyRessourceRewardInfoData, 1,
            HighestLevel(book, "Storage"));
    for (const auto& [level, row] : book.tables->DailyRessourceRewardInfo.DailyRessourceRewardInfoData)
        if (row.Metal > 0 && row.Wood == 0) (daily / level / "Metal").Wrong("is only paid where wood is");

    using Berry = BonbonPricingInfoData;
    const auto berries = Table(findings, "BonbonPricingInfo");
    const auto& packs = book.tables->BonbonPricingInfo.BonbonPricingInfoData;
    KeysAre(berries, packs, 0, 2);
    for (const auto& [pack, row] : packs) {
        const int count = pack == 0 ? 1 : pack == 1 ? 5 : 50;
        if (row.BonbonCount != count) (berries / pack / "BonbonCount").Wrong("must be ", count);
        ArePositive(berries / pack, row, &Berry::TicketPrice, &Berry::DiamondPrice);
    }
    const auto buffs = Table(findings, "CoolnessBonbonBuffInfo");
    KeysAre(buffs, book.tables->CoolnessBonbonBuffInfo.CoolnessBonbonBuffInfoData, 1, LastSkill);
    for (const auto& [skill, row] : book.tables->CoolnessBonbonBuffInfo.CoolnessBonbonBuffInfoData)
        ArePositive(buffs / skill, row, &CoolnessBonbonBuffInfoData::CoolnessIncrease);
}

}  // namespace

void CheckProgress(const DataBook& book, Findings& findings) {
    const auto at = Table(findings, "playerLevelTable");
    const auto& table = book.tables->playerLevelTable;
    KeysAre(at, table.PlayerLevelInfo, 1, 10);
    for (const auto& [area, row] : table.PlayerLevelInfo) {
        const int missions = area == 10 ? 100 : Missions[std::min(area, 10u) - 1];
        if (row.possibleMissionCount != missions)
            (at / area / "possibleMissionCount").Wrong(row.possibleMissionCount, ", but there are ", missions);
        AreAtLeast(at / area, 1, row, &PlayerLevelInfoData::expPerUpgrade, &PlayerLevelInfoData::expPerMission,
                   &PlayerLevelInfoData::possibleUpdateCount);
    }
    const auto& levels = table.playerLevelInfos;
    if (levels.empty() || levels[0].PlayerLvl != 1 || levels[0].ExpOnLvl != 0)
        at.Wrong("players begin at level 1 with 0");
    for (std::size_t i = 1; i < levels.size(); ++i) {
        const auto place = at / ("player level " + std::to_string(levels[i].PlayerLvl));
        if (levels[i].PlayerLvl != levels[i - 1].PlayerLvl + 1)
            place.Wrong("does not follow ", levels[i - 1].PlayerLvl);
        if (levels[i].ExpOnLvl <= levels[i - 1].ExpOnLvl) (place / "ExpOnLvl").Wrong("does not rise");
    }
    if (LastPlayerLevel(book) > LastSkill - 5)
        at.Wrong("gifts look five levels ahead: player levels end at ", LastSkill - 5);
}

void CheckMissions(const DataBook& book, Findings& findings) {
    const auto at = Table(findings, "biomMissionInfoTable");
    const auto& areas = book.tables->biomMissionInfoTable.BiomMissionInfo;
    KeysAre(at, areas, 1, 10);
    for (const auto& [area, missions] : areas) {
        if (area < 1 || area > 10) continue;
        KeysAre(at / area, missions.TradingMissionInfoData, 1, Missions[area - 1]);
        const uint boss = area == 10 ? 100 : uint(Missions[area - 1]);
        for (const auto& [number, row] : missions.TradingMissionInfoData) {
            using Mission = TradingMissionInfoData;
            const auto place = at / (std::to_string(area) + "-" + std::to_string(number));
            AreAtLeast(place, 1, row, &Mission::FoodCost, &Mission::HumanHealth, &Mission::Time,
                       &Mission::RequiredCustomer);
            if ((row.customerTrend == CustomerTrend::Boss) != (number == boss))
                (place / "customerTrend").Wrong("the boss waits in mission ", boss);
            IsBoxOr("", place / "LootboxReward", book, row.LootboxReward);
            if (row.FixedReward != "No Reward")
                TypeExists(place / "FixedReward", book, row.FixedReward, "boothdecoration");
            if (!row.ObjectTrend.empty()) TypeExists(place / "ObjectTrend", book, row.ObjectTrend, "products");
            HasText(place, book, "Missions/Names/" + std::to_string(area) + "-" + std::to_string(number));
        }
    }

    // The opening counts guests, shares out the food of a new farm and hands out its first box and its first piece.
    const auto opening = [&](uint number) -> const TradingMissionInfoData& {
        return RowOrZeros(RowOrZeros(areas, 1).TradingMissionInfoData, number);
    };
    for (uint number = 1; number <= 4; ++number)
        if (const int guests = number == 4 ? 5 : 3; opening(number).RequiredCustomer != guests)
            (at / ("1-" + std::to_string(number)) / "RequiredCustomer").Wrong("must be ", guests);
    int food = 500;
    const auto& quests = RowOrZeros(book.tables->storyQuestTable.StoryQuest, 1);
    for (std::size_t i = 0; i < quests.size() && i < 9; ++i) food += quests[i].Food;
    if (opening(1).FoodCost + opening(2).FoodCost + opening(3).FoodCost + 2 * opening(4).FoodCost > food)
        (at / "1-4" / "FoodCost").Wrong("the opening needs more than the ", food, " food that a new farm has");
    if (opening(1).FixedReward == "No Reward") (at / "1-1" / "FixedReward").Wrong("the opening hands out a piece");
    for (uint number : {1, 4})
        if (opening(number).LootboxReward != "Mystery Box")
            (at / ("1-" + std::to_string(number)) / "LootboxReward").Wrong("the opening opens a Mystery Box");

    CheckHikes(book, findings);
    CheckAuctions(book, findings);
}

void CheckEvents(const DataBook& book, Findings& findings) {
    CheckBusRush(book, findings);
    CheckGifts(book, findings);
}

}  // namespace tundrel::rules
