#include "data/economy.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "data/game_data.h"
#include "economy/base_ressources_manager.h"
#include "economy/crafting_behavior.h"
#include "economy/gamedata_handler.h"
#include "economy/product_recipe.h"
#include "economy/progress_manager.h"
#include "economy/requirements.h"
#include "engine/base/strings.h"
#include "engine/scene/world.h"
#include "farm/new_farm.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/farm_product.h"
#include "looks/style_factory.h"
#include "quests/quest_claims.h"
#include "quests/quest_manager.h"
#include "support/new_farm.h"
#include "trading/data/trading_loading_manager.h"

namespace tundrel {

namespace {

constexpr double Day = 24 * 60;  // all times are minutes
constexpr std::array Sessions{8.0 * 60, 13.0 * 60, 20.0 * 60};
constexpr double Session = 20, FirstSession = 45, Opening = 20;
constexpr double Match = 3;    // with the way there and back
constexpr double Errand = 10;  // from one bought, sold or born alpaca to the next
constexpr std::size_t Builders = 2;
constexpr double KeptCoins = 0.8;  // the rest goes into hires, recipes and booth pieces
constexpr std::pair<int, int> FirstOnlineShop{0, 3}, FirstBarbershop{1, 7},
    FirstHike{1, 5};  // the missions that open them

enum Kind { Coins, Food, Wood, Metal };
using Amounts = std::array<double, 4>;

Amounts CapacityOf(const std::string& room, uint level) {
    const auto& row = GamedataHandler::GetResourceData(room, level);
    return {double(row.GoldCapacity), double(row.FoodCapacity), double(row.WoodCapacity), double(row.MetalCapacity)};
}

/// Attraction a second of a well-kept booth with its worker and alpacas. It fills up over the first levels.
double TeamStrength(int playerLevel) {
    return GamedataHandler::GetGearScoreStats(uint(playerLevel), Rarity::uncommon) *
           std::min(1.6 + 0.35 * playerLevel, 7.0) * 0.275;
}

class Player {
public:
    Player() {
        const auto start = InitBaseSpawn::Load();
        for (const auto& room : start.BasicSpawn) Build(room.BuildingType)->IsBuilded = true;
        for (int i = 0; i < 3; ++i) Welcome();
        GamedataHandler::UpdatePlayerLevel();
        LearnEverything();
    }

    FarmDiary Play(int days) {
        const double start = m_now = Sessions[0];
        m_diary.reached[1] = {0, 1, 0, ""};
        BeginChapter();
        for (int day = 0; day < days && Chapter() <= int(QuestManager::LastChapter); ++day)
            for (const double opens : Sessions) {
                Pass(std::max(0.0, day * Day + opens - m_now));
                Breed();
                if (ProgressManager::Instance->AllreadyCompleted(FirstHike.first, FirstHike.second)) Count("FHK", 1);
                const bool isFirst = m_now == start;
                const double ends = m_now + (isFirst ? FirstSession : Session), step = isFirst ? 0.25 : 1;
                for (; m_now < ends; Pass(step)) {
                    if (!m_diary.reached.contains(Office()))
                        m_diary.reached[Office()] = {(m_now - start) / Day, PlayerLevel(), m_won, m_lastMissing};
                    Collect();
                    Knit();
                    GoToMarket();
                    Hammer();
                    RunErrands();
                    Claim();
                    if (m_now - start < Opening) CountWait(step);
                }
            }
        for (const auto& asked : GamedataHandler::GetHQUpgradeRequirement())
            m_diary.stillAsked.push_back(asked->ToString());
        for (const auto& task : m_tasks->GetActiveStoryQuests()) m_diary.openTasks.push_back(task.ProgressionCheck);
        return std::move(m_diary);
    }

private:
    using Room = engine::Shared<Building>;
    struct Job {
        double ends;
        Room room;
        uint level;
    };
    struct Wish {
        std::string type;
        Room room;  // none yet
        uint level;
        const BuildingInfoData& Price() const { return GamedataHandler::GetBuildingInfoData(type, level); }
    };

    static int Office() { return int(Inventory::Instance().GetHQLevel()); }
    static int PlayerLevel() { return GamedataHandler::GetPlayerLevel().Level; }

    static Room Build(const std::string& type) { return Building::Create(0, 1, type, true, InventoryOwner::Me); }
    void Welcome() {
        m_alpacas.push_back(
            Alpaca::Create(0, 1, std::string(Alpaca::ADAULT_KEY), true, std::nullopt, InventoryOwner::Me));
    }

    /// The rooms of a type where nobody is hammering.
    static std::vector<Room> Working(const std::string& type) {
        std::vector<Room> rooms;
        for (const auto& item : Inventory::Instance().GetItemByName(type))
            if (auto room = item->As<Building>(); room->IsBuilded) rooms.push_back(std::move(room));
        return rooms;
    }
    static uint BestLevel(const std::string& type) {
        uint best = 0;
        for (const auto& room : Working(type)) best = std::max(best, room->Level());
        return best;
    }

    void Pass(double minutes) {
        m_now += minutes;
        const auto isDone = [&](const Job& job) {
            if (job.ends > m_now) return false;
            job.room->ChangeLevel(job.level);
            job.room->IsBuilded = true;
            return true;
        };
        if (std::erase_if(m_jobs, isDone) > 0) GamedataHandler::UpdatePlayerLevel();

        for (const char* type : {"Kitchen", "OnlineShop", "LumberMill", "RecyclingYard"})
            for (const auto& room : Working(type)) {
                const auto holds = CapacityOf(type, room->Level());
                const double made = 2 * GamedataHandler::GetResourceData(type, room->Level()).BaseProductionPerHalfMin;
                for (std::size_t kind = 0; kind < holds.size(); ++kind)
                    if (holds[kind] > 0)
                        m_held[room][kind] = std::min(m_held[room][kind] + made * minutes, holds[kind]);
            }
        for (const auto& room : Working("ShearingRoom"))  // in cycles of half a minute
            m_shorn[room] =
                std::min(m_shorn[room] + 2 * minutes, double(GamedataHandler::GetShearingContainerCapacity(*room, 0)));
        if (BestLevel("Barbershop")) m_tradeLesson += minutes;
        if (BestLevel("FitnessRoom")) m_woolLesson += minutes;
    }

    void Earn(std::size_t kind, double amount) {
        const double cap = CapacityOf("Storage", BestStorage())[kind];
        const double before = m_purse[kind];
        m_purse[kind] = std::max(before, std::min(before + amount, cap));
        constexpr const char* Counters[] = {BaseRessourcesManager::ALPACACOINKEY, BaseRessourcesManager::FOODKEY,
                                            BaseRessourcesManager::WOODKEY, BaseRessourcesManager::METALKEY};
        Count(Counters[kind], int(m_purse[kind]) - int(before));
    }
    static void Count(const std::string& counter, int change) {
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, counter, change);
    }
    static uint BestStorage() { return Inventory::Instance().GetStorage()->Level(); }

    void Collect() {
        for (auto& [room, held] : m_held)
            for (std::size_t kind = 0; kind < held.size(); ++kind)
                Earn(kind, std::exchange(held[kind], 0) * (kind == Coins ? KeptCoins : 1));
        const double before = m_wool;
        for (auto& [room, cycles] : m_shorn)
            m_wool += std::exchange(cycles, 0) * GamedataHandler::GetShearingInfoData(uint(m_woolSkill)).WoolAmount;
        Count("Wool", int(m_wool) - int(before));
        // a lesson that is over waits for somebody to begin the next one
        auto& best = m_alpacas[0]->SkillLevel().CombatLevel;
        Learn(m_tradeLesson, best, 10 * int(BestLevel("Barbershop")) + 5);
        Learn(m_woolLesson, m_woolSkill, 10 * int(BestLevel("FitnessRoom")) + 40);
    }
    static void Learn(double& lesson, int& skill, int most) {
        if (lesson == 0 || skill >= most || lesson < GamedataHandler::GetTrainingTime(uint(skill))) return;
        ++skill;
        lesson = 0;
    }

    /// Two other products grow with the socks. What a task asks for comes first.
    void Knit() {
        for (const auto& task : m_tasks->GetShownStoryQuests()) {
            const auto words = engine::SplitWords(task.ProgressionCheck, '-');
            if (words[0] != "UNLOCK" && words[0] != "UPGRADEITEM") continue;
            const int wanted = words.size() > 2 ? engine::ToNumber<int>(words[2]).value() : 1;
            const std::string product(words[1]);
            while (CraftingBehavior::Instance->GetProductRecipieLevel(product) < wanted && Knit(product, 1)) {
            }
        }
        Knit("Socks", 3);
    }

    /// Five steps make a level.
    bool Knit(const std::string& product, int pieces) {
        const auto& info = GamedataHandler::GetProductRecipeInfo(product);
        const auto workshops = Working(info.KnitteryLevel ? "Knittery" : info.StitcheryLevel ? "Stitchery" : "Tailor");
        if (workshops.empty()) return false;
        const ProductRecipe recipe(product,
                                   std::ranges::max(workshops, {}, [](const Room& room) { return room->Level(); }));
        auto& known = m_recipes[product];
        const uint level = known ? known->Level() + 1 : 1;
        const double wool = pieces * 5 * GamedataHandler::GetItemRessouceCost(product, level, "Wool");
        if ((!known && !recipe.CanUnlock()) || level > recipe.LevelCap() || m_wool < wool) return false;
        m_wool -= wool;
        if (!known) {
            known = FarmProduct::Create(0, 1, product, true, std::nullopt, InventoryOwner::RecipeLevel);
            m_pieces[product] = FarmProduct::Create(0, 1, product, true, std::nullopt, InventoryOwner::Me);
        }
        known->ChangeLevel(level);
        m_pieces[product]->ChangeLevel(level);
        return true;
    }

    /// At first half a team will do: his tools and some luck win the rest.
    bool IsStrongEnough(const TradingSequence& mission) const {
        const double part = std::min(0.38 + m_won / 195.0, 0.69) * (mission.IsBossMission() ? 1.25 : 1);
        return TeamStrength(PlayerLevel()) >= part * TeamStrength(int(mission.EnemyLevel));
    }

    void GoToMarket() {
        const auto [biom, number] = ProgressManager::Instance->GetNextLevel();
        const auto& mission = GamedataHandler::GetTradingMissionInfoData(uint(biom + 1), uint(number + 1));
        const bool isEnd = std::pair(biom, number) == GamedataHandler::BARRIER_MISSION;
        if (m_now < m_backFromMarket || m_purse[Food] < mission.FoodCost || isEnd) return;
        m_purse[Food] -= mission.FoodCost;
        m_backFromMarket = m_now + Match;
        if (!IsStrongEnough(*TradingLoadingManager::Mission(biom, number)))
            return;  // he will be back with better things
        ProgressManager::Instance->SetLastTriedLevel(biom, number);
        ProgressManager::Instance->CompleteLevel();
        ++m_won;
        Earn(Coins, mission.GoldReward);
        Earn(Wood, mission.WoodReward);
        Earn(Metal, mission.MetalReward);
    }

    /// Everything that may be built or upgraded now, cheapest first.
    std::vector<Wish> Wishes() const {
        std::vector<Wish> wishes;
        const auto& progress = *ProgressManager::Instance;
        for (const auto& type : Inventory::Instance().GetAllTypesByCategory("buildings")) {
            const bool isFixed = type == "Office" || type == "Stairs" || type == "Entrance" || type == "BoothShowcase";
            if (isFixed ||
                (type == "OnlineShop" && !progress.AllreadyCompleted(FirstOnlineShop.first, FirstOnlineShop.second)) ||
                (type == "Barbershop" && !progress.AllreadyCompleted(FirstBarbershop.first, FirstBarbershop.second)))
                continue;
            const uint top =
                std::min(GamedataHandler::GetMaxBuildingLevelByHQ(type), GamedataHandler::MaxBuildingLevel(type));
            for (const auto& room : Working(type))
                if (room->Level() < top) wishes.push_back({type, room, room->Level() + 1});
            if (int(Inventory::Instance().GetItemByName(type).size()) < GamedataHandler::CurrentMaxRoomLimit(type))
                wishes.push_back({type, nullptr, 1});
        }
        std::ranges::sort(wishes, {},
                          [](const Wish& wish) { return std::pair(wish.Price().AlpacaCoinCost, wish.type); });
        return wishes;
    }

    void Hammer() {
        while (m_jobs.size() < Builders) {
            auto wishes = Wishes();
            if (wishes.empty() && m_jobs.empty() && Office() < GamedataHandler::MAX_HQ_LEVEL) {
                const auto missing = GamedataHandler::GetHQUpgradeRequirement();
                if (missing.empty())
                    wishes.push_back({"Office", Working("Office")[0], uint(Office()) + 1});
                else
                    m_lastMissing = missing[0]->ToString();
            }
            const auto wish = std::ranges::find_if(wishes, [&](const Wish& each) { return Pay(each); });
            if (!wishes.empty() && wish == wishes.end()) m_lastMissing = "the price of " + wishes[0].type;
            if (wish == wishes.end()) return;
            const Room room = wish->room ? wish->room : Build(wish->type);
            room->IsBuilded = false;
            m_jobs.push_back({m_now + wish->Price().BuildingTime, room, wish->level});
            if (m_now - Sessions[0] < Opening)
                m_diary.longestWait = std::max(m_diary.longestWait, double(wish->Price().BuildingTime));
        }
    }

    bool Pay(const Wish& wish) {
        const auto& price = wish.Price();
        const Amounts cost{double(price.AlpacaCoinCost), 0, double(price.WoodCost), double(price.MetalCost)};
        const auto cap = CapacityOf("Storage", GamedataHandler::GetMaxBuildingLevelByHQ("Storage"));
        bool isPayable = true;
        for (std::size_t kind = 0; kind < cost.size(); ++kind) {
            isPayable &= cost[kind] <= m_purse[kind];
            const auto name = wish.type + " " + std::to_string(wish.level);
            if (cost[kind] > cap[kind] && !std::ranges::count(m_diary.tooDear, name)) m_diary.tooDear.push_back(name);
        }
        if (!isPayable) return false;
        for (std::size_t kind = 0; kind < cost.size(); ++kind) m_purse[kind] -= cost[kind];
        return true;
    }

    void Breed() {
        int places = 0;
        for (const auto& stable : Working("Stable")) places += GamedataHandler::GetStableSize(stable->Level());
        if (int(m_alpacas.size()) >= places) return;
        Welcome();
        Count("BreedBaby", 1);
    }

    /// What one does only because a task asks for it.
    void RunErrands() {
        if (m_now < m_nextErrand) return;
        m_nextErrand = m_now + Errand;
        for (const auto& task : m_tasks->GetShownStoryQuests()) {
            if (m_tasks->GetQuestProgressElement(task).IsCompleted()) continue;
            const auto kind = engine::SplitWords(task.ProgressionCheck, '-')[0];
            if (kind == "BUY") Count("Buy", 1);
            if ((kind == "SELL" || kind == "BREED") && m_alpacas.size() > 3) Sell();  // a baby needs a place
            if (kind == "BREED") Breed();
        }
    }
    void Sell() {
        m_alpacas.back()->Delete();
        m_alpacas.pop_back();
        Count("Sell", 1);
    }

    // --- Tasks

    /// What lessons leave behind.
    static void Learn(const StoryQuest& task) {
        if (!task.ProgressionCheck.starts_with("COMPLETE")) return;
        const auto counter = CounterOf({.StoryQuest = task});
        counter.empty() ? StyleFactory::SetFarmName("Red Barn") : Count(counter, 1);
    }

    int Chapter() { return int(m_tasks->GetQuestProgress().HQTier); }

    void BeginChapter() {
        auto& chapter = m_diary.chapters[Chapter()];
        chapter = {.days = (m_now - Sessions[0]) / Day, .playerLevel = PlayerLevel()};
        std::ranges::transform(m_purse, chapter.purse.begin(), [](double amount) { return int(amount); });
        for (const auto& task : m_tasks->GetActiveStoryQuests())
            if (m_tasks->GetQuestProgressElement(task).IsCompleted())
                chapter.doneBefore.push_back(task.ProgressionCheck);
    }

    void Claim() {
        for (const auto& task : m_tasks->GetShownStoryQuests()) {
            Learn(task);
            if (!quest_claims::Claim(*m_tasks, {.StoryQuest = task})) continue;
            const int reward[] = {task.Gold, task.Food, task.Wood, task.Metal};
            for (std::size_t kind = 0; kind < std::size(reward); ++kind)
                Earn(kind, reward[kind] * (kind == Coins ? KeptCoins : 1));
        }
        if (quest_claims::OpenChapterChest(*m_tasks)) BeginChapter();
    }

    /// Nobody at the market and nothing to build: the player looks at his farm.
    void CountWait(double step) {
        m_wait = m_now < m_backFromMarket || m_jobs.size() == Builders ? 0 : m_wait + step;
        m_diary.longestWait = std::max(m_diary.longestWait, m_wait);
    }

    FarmDiary m_diary;
    std::string m_lastMissing;
    double m_now = 0, m_backFromMarket = 0, m_nextErrand = 0, m_wait = 0;
    Amounts m_purse{BaseRessourcesManager::startAlpacaCoinAmount, BaseRessourcesManager::startFoodAmount, 0, 0};
    double m_wool = 0, m_tradeLesson = 0, m_woolLesson = 0;
    int m_won = 0, m_woolSkill = 1;
    std::map<Room, Amounts> m_held;
    std::map<Room, double> m_shorn;
    std::vector<Job> m_jobs;
    std::vector<engine::Shared<Alpaca>> m_alpacas;
    std::map<std::string, engine::Shared<FarmProduct>> m_recipes, m_pieces;
    const engine::Ref<QuestManager> m_tasks = engine::world::Find<QuestManager>();
};

}  // namespace

FarmDiary PlayTheFarm(int days) { return Player().Play(days); }

}  // namespace tundrel
