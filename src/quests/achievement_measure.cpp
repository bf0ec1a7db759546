#include "quests/achievement_measure.h"

#include <algorithm>
#include <functional>
#include <map>

#include "data/products.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/worker.h"
#include "online/login_handlers.h"

namespace tundrel {

namespace {

constexpr auto Me = InventoryOwner::Me;

struct Counted {
    const char* counter;
    bool isSpent = false;
};
const std::map<std::string, Counted, std::less<>> CountedOnes{
    {"Win Customers", {"WCA"}},
    {"Win Fun Customers", {"WCAEN"}},
    {"Win Eco Customers", {"WCAEC"}},
    {"Win Prestige Customers", {"WCAPR"}},
    {"Craft a Rare Booth", {"CBOR"}},
    {"Craft an Epic Booth", {"CBOE"}},
    {"Craft a Legendary Booth", {"CBOL"}},
    {"Craft a Rare Stage", {"CSTR"}},
    {"Craft an Epic Stage", {"CSTE"}},
    {"Craft a Legendary Stage", {"CSTL"}},
    {"Craft a Rare Addon", {"CADR"}},
    {"Craft an Epic Addon", {"CADE"}},
    {"Craft a Legendary Addon", {"CADL"}},
    {"Craft a Rare Mini Addon", {"CMADR"}},
    {"Craft an Epic Mini Addon", {"CMADE"}},
    {"Craft a Legendary Mini Addon", {"CMADL"}},
    {"Open Chests", {"OPCH"}},
    {"Use Drillerpfeife", {"UMPH"}},
    {"Use Treats", {"UTRE"}},
    {"Use Sleeping Powder", {"USLE"}},
    {"Use Rain Cloud", {"URAI"}},
    {"Use Confetti", {"UCON"}},
    {"Collect Gold OnlineShop", {"CGIR"}},
    {"Collect Food Kitchen", {"CFIR"}},
    {"Collect Wood Lumbermill", {"CWIR"}},
    {"Collect Metal Recycling Yard", {"CMIR"}},
    {"Collect Wool Shearing", {"CWOIR"}},
    {"Collect Emotes", {"COLEM"}},
    {"Effort Points Collected", {"COLEFM"}},
    {"Buses in Bus Rush", {"BBURC"}},
    {"Win TalentShow Markers", {"WTSM"}},
    {"Win Zedezuz Ezadov", {"WFL"}},
    {"Buy Alpacas", {"Buy"}},
    {"Sell Alpacas", {"Sell"}},
    {"Breed Alpacas", {"BreedBaby"}},
    {"Recycle Stuff", {"RecycleProduct"}},
    {"Complete Daily Missions", {"DQUI"}},
    {"Spent Gold", {"Zadudo Vudar", true}},
    {"Spent Food", {"Food", true}},
    {"Spent Wood", {"Wood", true}},
    {"Spent Metal", {"Metal", true}},
};

// --- The farm as it is

template <class Herd>
int Best(const Herd& herd, const std::function<int(const SkillLevel&)>& skill) {
    int best = 0;
    for (const auto& one : herd) best = std::max(best, skill(one->SkillLevel()));
    return best;
}
int AtMarket(const SkillLevel& skill) { return skill.CombatLevel; }
std::function<int(const SkillLevel&)> AtWork(ResourceType resource) {
    return [resource](const SkillLevel& skill) { return skill.Making(resource); };
}

/// As good as the worst thing somebody wears; an empty slot spoils it, and so does a thing that is gone.
int EquipmentGrade(const EquippedItems& equipment) {
    int grade = 4;
    for (const auto& slot : equipment.EquipSlots) {
        const auto worn = std::dynamic_pointer_cast<IRarity>(Inventory::Instance().GetItemByID(slot.DynID));
        grade = slot.DynID && worn ? std::min(grade, int(worn->ItemRarity())) : 0;
        if (grade == 0) break;
    }
    return grade;
}
int IsSomebodyDressed(int grade) {
    return std::ranges::any_of(Inventory::Instance().GetWorker(Me),
                               [grade](const auto& worker) { return EquipmentGrade(worker->Equipment()) >= grade; });
}
int IsBoothDressed(int grade) {
    const auto booth = Inventory::Instance().OwnBooth();
    return booth && EquipmentGrade(booth->Equipment()) >= grade;
}

int RecipeLevel(const std::string& product) {
    const auto recipes = Inventory::Instance().GetItemByName(product, InventoryOwner::RecipeLevel);
    return recipes.empty() ? 0 : int(recipes.front()->Level());
}

int HasLinkedAccount() {
    return (AppleLoginHandler::Instance && AppleLoginHandler::Instance->IsLoggedIn) ||
           (FacebookLoginHandler::Instance && FacebookLoginHandler::Instance->IsLoggedIn);
}

const std::map<std::string, std::function<int()>, std::less<>>& StateOnes() {
    static const auto all = [] {
        std::map<std::string, std::function<int()>, std::less<>> ones{
            {"Reach Farm Population", [] { return Inventory::Instance().GetFarmAlpacaCount(); }},
            {"Link Account", HasLinkedAccount},
            {"Alpaca with Wool Skill",
             [] { return Best(Inventory::Instance().GetAlpacas(false, Me), AtWork(ResourceType::Wool)); }},
            {"Alpaca with Trade Skill", [] { return Best(Inventory::Instance().GetAlpacas(false, Me), AtMarket); }},
            {"Human with Trade Skill", [] { return Best(Inventory::Instance().GetWorker(Me), AtMarket); }},
        };
        for (const char* farmer : {"Beginner Farmer", "Intermediate Farmer", "Advanced Farmer", "Legend Farmer"})
            ones[farmer] = [] { return int(GamedataHandler::GetPlayerLevel().Level); };
        constexpr const char* Trades[] = {"Gold", "Cooking", "Wood", "Metal"};
        for (std::size_t trade = 0; trade < std::size(Trades); ++trade)
            ones["Human with " + std::string(Trades[trade]) + " Skill"] = [trade] {
                return Best(Inventory::Instance().GetWorker(Me), AtWork(ResourceType(trade)));
            };
        constexpr const char* Grades[] = {"Uncommon", "Rare", "Epic", "Legendary"};
        for (int grade = 1; grade <= 4; ++grade) {
            ones["Equip Human with only " + std::string(Grades[grade - 1])] = [grade] {
                return IsSomebodyDressed(grade);
            };
            ones["Equip Booth with only " + std::string(Grades[grade - 1])] = [grade] { return IsBoothDressed(grade); };
        }
        for (const auto& product : AllProducts()) ones["Craft " + product] = [product] { return RecipeLevel(product); };
        struct {
            const char* name;
            int lastMarket;
        } constexpr Bosses[] = {{"Mayor", 13},  {"Boyscout", 15}, {"Diva", 17},        {"Explorer", 19},
                                {"Trader", 21}, {"Ranger", 23},   {"Businessman", 49}, {"Organizer", 49},
                                {"Geisha", 49}, {"Godfather", 99}};
        for (int land = 0; land < int(std::size(Bosses)); ++land)
            ones["Convince the " + std::string(Bosses[land].name)] = [land, market = Bosses[land].lastMarket] {
                return int(ProgressManager::Instance->AllreadyCompleted(land, market));
            };
        return ones;
    }();
    return all;
}

}  // namespace

int MeasureAchievement(const std::string& category, bool isStart) {
    if (const auto found = CountedOnes.find(category); found != CountedOnes.end()) {
        const auto& statistic = ProgressManager::Instance->GetRawValue(found->second.counter);
        return found->second.isSpent ? statistic.AllTimeSpendAmount() : statistic.AllTimeCollectedAmount();
    }
    const auto found = StateOnes().find(category);
    if (found == StateOnes().end()) return -1;
    return isStart ? 0 : found->second();
}

std::string PictureOfAchievement(const std::string& category) {
    struct {
        const char *word, *picture;
    } constexpr Pictures[] = {
        {"Fun Customers", "item-CustomerEnt"},
        {"Eco Customers", "item-CustomerCons"},
        {"Prestige Customers", "item-CustomerPres"},
        {"Customers", "item-Customer"},
        {"Mini Addon", "item-GenericAddonMini"},
        {"Addon", "item-GenericAddon"},
        {"Stage", "item-GenericStage"},
        {"Equip Booth", "item-Booth"},
        {"Booth", "item-GenericBooth"},
        {"Equip Human", "item-Worker"},
        {"Chests", "item-Mystery-Box"},
        {"Drillerpfeife", "item-Megaphone"},
        {"Treats", "item-Treats"},
        {"Sleeping", "item-SleepingPowder"},
        {"Rain", "item-RainCloud"},
        {"Confetti", "item-Confetti"},
        {"Spent Gold", "icon-coin"},
        {"OnlineShop", "item-OnlineShop"},
        {"Gold", "icon-coin"},
        {"Kitchen", "item-Kitchen"},
        {"Cooking", "icon-soup"},
        {"Food", "icon-food"},
        {"Lumbermill", "item-LumberMill"},
        {"Wood", "icon-wood"},
        {"Recycling", "item-RecyclingYard"},
        {"Metal", "item-Metal"},
        {"Wool", "item-Wool"},
        {"Emotes", "item-HappyEmote"},
        {"Effort", "item-Quest-Scrolls"},
        {"Buses", "item-EndlessModeTicket"},
        {"TalentShow", "item-TalentModeTicket"},
        {"Ezadov", "item-FarmersCup"},
        {"Buy Alpacas", "item-Alpaca"},
        {"Sell Alpacas", "icon-gavel"},
        {"Breed", "item-Alpaca-Baby"},
        {"Recycle", "icon-recycle"},
        {"Daily", "icon-sun"},
        {"Population", "item-Alpaca"},
        {"Farmer", "icon-farm"},
        {"Account", "icon-friends"},
        {"Mayor", "item-Boss1"},
        {"Boyscout", "item-Boss2"},
        {"Diva", "item-Boss3"},
        {"Explorer", "item-Boss4"},
        {"the Trader", "item-Boss5"},
        {"Ranger", "item-Boss6"},
        {"Businessman", "item-Boss7"},
        {"Organizer", "item-Boss8"},
        {"Geisha", "item-Boss9"},
        {"Godfather", "item-Boss10"},
        {"Alpaca", "item-Alpaca"},
        {"Human", "item-Worker"},
    };
    if (category.starts_with("Craft ") && category.find(' ', 6) == category.npos) return "item-" + category.substr(6);
    for (const auto& [word, picture] : Pictures)
        if (category.find(word) != category.npos) return picture;
    return "icon-medal";
}

}  // namespace tundrel
