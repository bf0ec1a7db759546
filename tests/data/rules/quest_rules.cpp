#include <array>
#include <map>
#include <set>

#include "core/loca_helper.h"
#include "data/row.h"
#include "data/rules/rules.h"

namespace tundrel::rules {

namespace {

/// "BUILD-Kitchen-2" in its parts.
std::vector<std::string> Parts(const std::string& task) {
    std::vector<std::string> parts;
    std::istringstream rest(task);
    for (std::string part; std::getline(rest, part, '-');) parts.push_back(part);
    return parts;
}

int Number(const std::string& text) {
    return !text.empty() && text.find_first_not_of("0123456789") == text.npos && text.size() < 9 ? std::stoi(text) : -1;
}

/// What is wrong with a task of the story; one that the game does not know would be done at once.
std::string Fault(const DataBook& book, uint chapter, const std::string& task) {
    const std::set<std::string> statistics{"Wool", "Food", "Gold", "Wood", "Metal"};
    const auto parts = Parts(task);
    if (parts.size() < 2) return "is no task";
    const auto& kind = parts[0];
    const int last = Number(parts.back());
    const bool hasNumber = parts.size() == 3 && last > 0;
    if (Number(kind) > 0) {
        const auto& area = RowOrZeros(book.tables->biomMissionInfoTable.BiomMissionInfo, uint(Number(kind)));
        return parts.size() == 2 && area.TradingMissionInfoData.ContainsKey(uint(last)) ? ""
                                                                                        : "there is no such mission";
    }
    if (kind == "COLLECT") {
        if (!statistics.contains(parts[1])) return "nobody counts " + parts[1];
        return parts.size() == 2 || hasNumber ? "" : "needs a number";
    }
    if (kind == "UNLOCK") return IsType(book, parts[1], "products") ? "" : "there is no such product";
    if (!hasNumber) return "needs three parts and a number";
    if (kind == "BUILD" || kind == "UPGRADEBUILDING") {
        if (!IsType(book, parts[1], "buildings")) return "there is no such room";
        const uint hq = std::min(chapter + 1, 10u);  // the last tasks of a chapter may wait for the next office
        if (kind == "BUILD")
            return last <= CapAt(book, parts[1], int(hq)) ? "" : "more than may stand on the farm then";
        const auto& levels = RowOrZeros(book.tables->buildingInfoTable.BuildingInfos, parts[1]);
        const auto* row = levels.BuildingInfoData.Find(uint(last));
        return row && row->RequiredHQLevel <= hq && uint(last) <= levels.MaxLevel ? "" : "can't be built so high then";
    }
    if (kind == "UPGRADEITEM")
        return IsType(book, parts[1], "products") && last <= 100 ? "" : "there is no such product";
    if (kind == "BREED" || kind == "BUY" || kind == "SELL" || kind == "OWN")
        return parts[1] == "Alpaca" && (kind != "OWN" || last <= 40) ? "" : "the middle word must be Alpaca";
    if (kind == "FINISH") return parts[1] == "Hike" ? "" : "only hikes are counted";
    if (kind == "RECYCLE") return IsType(book, parts[1]) ? "" : "there is no such type";
    if (kind == "COMPLETE") return parts[1] == "Tutorial" && last <= 4 ? "" : "there is no such tutorial task";
    return "would count as done at once";
}

/// Words of its own, or those for any number.
void HasTexts(const Place& at, const DataBook& book, const std::string& kind, const std::string& task) {
    for (const std::string& path : {kind + "Name/", kind + "Description/"}) {
        const auto shared = path + LocaHelper::ForAnyNumber(task);
        HasText(at, book, book.texts.at("en").contains(shared) ? shared : path + task);
    }
}

void CheckStory(const DataBook& book, const Place& table) {
    const auto& chapters = book.tables->storyQuestTable.StoryQuest;
    KeysAre(table, chapters, 1, 10);
    for (const auto& [chapter, quests] : chapters) {
        for (std::size_t i = 0; i < quests.size(); ++i) {
            const auto& quest = quests[i];
            const bool isEnd = i + 1 == quests.size();
            const auto at = table / ("chapter " + std::to_string(chapter)) / (i + 1);
            if (quest.OverallProgressionId != int(i) + 1)
                (at / "OverallProgressionId").Wrong("must be the place, ", i + 1);
            if (isEnd != (quest.QuestType == QuestType::ChapterEnd))
                (at / "QuestType").Wrong("the chest ends the chapter");
            if (isEnd)
                TypeExists(at / "LootboxReward", book, quest.LootboxReward, "lootbox");
            else
                IsBoxOr("No Reward", at / "LootboxReward", book, quest.LootboxReward);
            if (isEnd) continue;
            if (const auto fault = Fault(book, chapter, quest.ProgressionCheck); !fault.empty())
                (at / "ProgressionCheck").Wrong("\"", quest.ProgressionCheck, "\" ", fault);
            HasTexts(at, book, "Quests/", quest.ProgressionCheck);
        }
    }

    // The tutorials of the opening press these rows and take them away.
    const std::pair<QuestType, const char*> opening[] = {{QuestType::Collect, "COLLECT-Wool"},
                                                         {QuestType::Craft, "UPGRADEITEM-Socks-1"},
                                                         {QuestType::Mission, "1-1"},
                                                         {QuestType::Build, "COMPLETE-Tutorial-4"},
                                                         {QuestType::Mission, "1-2"},
                                                         {QuestType::Alpacas, "BUY-Alpaca-1"},
                                                         {QuestType::Alpacas, "BREED-Alpaca-1"},
                                                         {QuestType::Mission, "1-3"},
                                                         {QuestType::Mission, "1-4"},
                                                         {QuestType::Extra, "COMPLETE-Tutorial-2"}};
    const auto& first = RowOrZeros(chapters, 1);
    for (std::size_t i = 0; i < std::size(opening); ++i)
        if (i >= first.size() || first[i].QuestType != opening[i].first ||
            first[i].ProgressionCheck != opening[i].second)
            (table / "chapter 1" / (i + 1))
                .Wrong("the opening presses ", opening[i].second, " here, of type ", int(opening[i].first));
    bool isLastUpgrade = false;
    for (const auto& quest : first)
        if (quest.QuestType == QuestType::Upgrade) isLastUpgrade = quest.ProgressionCheck == "UPGRADEBUILDING-Office-2";
    if (!isLastUpgrade) (table / "chapter 1").Wrong("UPGRADEBUILDING-Office-2 must be the last of type Upgrade");
}

/// Whoever does what the list says, in its order, has a shelf for all that is announced.
void CheckShelves(const DataBook& book, const Place& table) {
    const auto& storages = book.tables->ressourceInfoTable.RessourceInfo.Find("Storage")->RessourceInfoData;
    uint storage = 1;
    const auto fits = [&](const Place& at, int wood, int metal) {
        const auto& holds = RowOrZeros(storages, storage);
        if (wood > holds.WoodCapacity) at.Wrong("pays ", wood, " wood where the storage holds ", holds.WoodCapacity);
        if (metal > holds.MetalCapacity)
            at.Wrong("pays ", metal, " metal where the storage holds ", holds.MetalCapacity);
    };
    std::pair<uint, uint> next{1, 1};  // market
    for (const auto& [chapter, quests] : book.tables->storyQuestTable.StoryQuest)
        for (const auto& quest : quests) {
            const auto parts = Parts(quest.ProgressionCheck);
            if (quest.ProgressionCheck.starts_with("UPGRADEBUILDING-Storage-")) storage = uint(Number(parts.back()));
            if (quest.QuestType == QuestType::Mission) {
                const std::pair asked{uint(Number(parts[0])), uint(Number(parts[1]))};
                while (next <= asked) {
                    const auto& land = RowOrZeros(book.tables->biomMissionInfoTable.BiomMissionInfo, next.first)
                                           .TradingMissionInfoData;
                    const auto* market = land.Find(next.second);
                    if (market)
                        fits(table / ("market " + std::to_string(next.first) + "-" + std::to_string(next.second)),
                             int(market->WoodReward), int(market->MetalReward));
                    next = market ? std::pair(next.first, next.second + 1) : std::pair(next.first + 1, 1u);
                }
            }
            fits(table / ("chapter " + std::to_string(chapter)) / quest.OverallProgressionId, quest.Wood, quest.Metal);
        }
}

void CheckDailies(const DataBook& book, const Place& table) {
    const std::map<std::string, QuestType> known{
        {"COMPLETE-DAILY-3", QuestType::Daily},        {"BREED-Alpaca-1", QuestType::Daily},
        {"UPGRADEITEM-PRODUCT-1", QuestType::Daily},   {"COMPLETE-Market-3", QuestType::Daily},
        {"COLLECT-Free-1", QuestType::Daily},          {"OWN-Happy-5", QuestType::Daily},
        {"COLLECT-Wool-5", QuestType::Daily},          {"FINISH-Hike-1", QuestType::DailyHike},
        {"FINISH-BusRush-1", QuestType::DailyEndless}, {"FINISH-TalentShow-1", QuestType::DailyTalent}};
    const auto& quests = book.tables->dailyInfoDataTable.DailyInfoData;
    std::set<int> ids;
    std::set<std::string> offered{"RECYLE-Stuff-X"};
    int chests = 0;
    if (quests.empty() || quests[0].QuestProgression != "COMPLETE-DAILY-3" || quests[0].OverallId != 5)
        (table / "row 1").Wrong("must be COMPLETE-DAILY-3 with OverallId 5, which is renewed when it is claimed");
    for (std::size_t i = 0; i < quests.size(); ++i) {
        const auto& quest = quests[i];
        const auto at = table / ("row " + std::to_string(i + 1));
        if (!ids.insert(quest.OverallId).second) (at / "OverallId").Wrong(quest.OverallId, " is there twice");
        if (quest.questType == QuestType::Reward) {
            ++chests;
            ArePositive(at, quest, &DailyQuest::QuestScrollsReward);
            TypeExists(at / "LootboxReward", book, quest.LootboxReward, "lootbox");
            continue;
        }
        offered.insert(quest.QuestProgression);
        IsBoxOr("No Reward", at / "LootboxReward", book, quest.LootboxReward);
        const auto type = known.find(quest.QuestProgression);
        if (type == known.end() || type->second != quest.questType)
            (at / "QuestProgression").Wrong("\"", quest.QuestProgression, "\" is not counted for this type");
        HasTexts(at, book, "DailyQuests/", quest.QuestProgression);
    }
    if (chests != 1) table.Wrong(chests, " chests for scrolls, not one");
    if (offered.size() > 12) table.Wrong(offered.size(), " tasks where the log has 12 rows");
}

std::set<std::string> AchievementCategories(const DataBook& book) {
    std::set<std::string> names{"Win Customers",
                                "Win Fun Customers",
                                "Win Eco Customers",
                                "Win Prestige Customers",
                                "Open Chests",
                                "Use Drillerpfeife",
                                "Use Treats",
                                "Use Sleeping Powder",
                                "Use Rain Cloud",
                                "Use Confetti",
                                "Collect Gold OnlineShop",
                                "Collect Food Kitchen",
                                "Collect Wood Lumbermill",
                                "Collect Metal Recycling Yard",
                                "Collect Wool Shearing",
                                "Collect Emotes",
                                "Effort Points Collected",
                                "Buses in Bus Rush",
                                "Win TalentShow Markers",
                                "Win Zedezuz Ezadov",
                                "Buy Alpacas",
                                "Sell Alpacas",
                                "Breed Alpacas",
                                "Recycle Stuff",
                                "Complete Daily Missions",
                                "Spent Gold",
                                "Spent Food",
                                "Spent Wood",
                                "Spent Metal",
                                "Reach Farm Population",
                                "Beginner Farmer",
                                "Intermediate Farmer",
                                "Advanced Farmer",
                                "Legend Farmer",
                                "Link Account",
                                "Alpaca with Wool Skill",
                                "Alpaca with Trade Skill"};
    for (const char* piece : {"Booth", "Stage", "Addon", "Mini Addon"})
        for (const char* rarity : {"a Rare ", "an Epic ", "a Legendary "})
            names.insert("Craft " + std::string(rarity) + piece);
    for (const char* boss : {"Mayor", "Boyscout", "Diva", "Explorer", "Trader", "Ranger", "Businessman", "Organizer",
                             "Geisha", "Godfather"})
        names.insert("Convince the " + std::string(boss));
    for (const char* skill : {"Gold", "Cooking", "Wood", "Metal", "Trade"})
        names.insert("Human with " + std::string(skill) + " Skill");
    for (const char* rarity : {"Uncommon", "Rare", "Epic", "Legendary"})
        for (const char* who : {"Human", "Booth"}) names.insert("Equip " + std::string(who) + " with only " + rarity);
    for (const auto& product : TypesOf(book, "products")) names.insert("Craft " + product);
    return names;
}

void CheckAchievements(const DataBook& book, const Place& table) {
    using Row = AchievementInfoData;
    const auto categories = AchievementCategories(book);
    const std::map<std::string, int> most{{"Reach Farm Population", 40},
                                          {"Beginner Farmer", LastPlayerLevel(book)},
                                          {"Intermediate Farmer", LastPlayerLevel(book)},
                                          {"Advanced Farmer", LastPlayerLevel(book)},
                                          {"Legend Farmer", LastPlayerLevel(book)}};
    const auto& info = book.tables->AchievementInfo;
    if (info.AchievementKeys != info.AchievementInfoData.Keys())
        (table / "AchievementKeys").Wrong("are not the ids of the rows");
    std::set<std::string> seen;
    for (const auto& [id, row] : info.AchievementInfoData) {
        const auto at = table / id;
        if (id < 1 || row.AchievementID != id) (at / "AchievementID").Wrong("is ", row.AchievementID);
        if (!categories.contains(row.Category)) (at / "Category").Wrong("nobody counts \"", row.Category, "\"");
        if (!seen.insert(row.Category).second) (at / "Category").Wrong(row.Category, " is there twice");
        if (row.AchievementSteps != 1 && row.AchievementSteps != 3 && row.AchievementSteps != 5)
            (at / "AchievementSteps").Wrong(row.AchievementSteps, ", not 1, 3 or 5");
        const std::array steps{&Row::Step1, &Row::Step2, &Row::Step3, &Row::Step4, &Row::Step5};
        const std::array rewards{&Row::RewardStep1, &Row::RewardStep2, &Row::RewardStep3, &Row::RewardStep4,
                                 &Row::RewardStep5};
        for (int i = 0; i < std::min(row.AchievementSteps, 5); ++i) {
            if (row.*steps[i] <= (i > 0 ? row.*steps[i - 1] : 0)) (at / NameOf(steps[i])).Wrong("does not rise");
            ArePositive(at, row, rewards[i]);
            const auto limit = most.find(row.Category);
            if (limit != most.end() && row.*steps[i] > limit->second)
                (at / NameOf(steps[i])).Wrong(row.*steps[i], " can't be reached: ", limit->second);
        }
        HasText(at, book, "Achievements/Name/" + row.Category);
        HasText(at, book, "Achievements/Description/" + row.Category);
    }
}

}  // namespace

void CheckQuests(const DataBook& book, Findings& findings) {
    CheckStory(book, Table(findings, "storyQuestTable"));
    CheckShelves(book, Table(findings, "storyQuestTable"));
    CheckDailies(book, Table(findings, "dailyInfoDataTable"));
    CheckAchievements(book, Table(findings, "AchievementInfo"));
}

}  // namespace tundrel::rules
