#include "quests/quest_measure.h"

#include <algorithm>

#include "core/file_based_prefs.h"
#include "economy/progress_manager.h"
#include "engine/base/numbers.h"
#include "engine/base/strings.h"
#include "farm/characters/base_happiness_manager.h"
#include "farm/jobs/crafting_behavior.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/types/shearing_room.h"
#include "items/inventory.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/worker.h"
#include "items/mission_replay.h"
#include "online/farm_name.h"
#include "quests/quest_manager.h"

namespace tundrel {

namespace {

constexpr const char *Born = "BreedBaby", *Bought = "Buy", *Sold = "Sell", *Hikes = "FHK", *Recycled = "RecycleProduct",
                     *Socks = "SWAS", *Cook = "BKAC";

int Counted(const std::string& counter) {
    return ProgressManager::Instance->GetRawValue(counter).AllTimeCollectedAmount();
}

QuestProgressElement Reached(int target, int value) { return {target, std::clamp(value, 0, std::max(target, 0))}; }

/// "UPGRADEBUILDING-Office-2" in its words.
struct Task {
    explicit Task(const std::string& key) {
        const auto words = engine::SplitWords(key, '-');
        if (words.size() > 0) kind = words[0];
        if (words.size() > 1) subject = words[1];
        if (words.size() > 2) number = engine::ToNumber<int>(words[2]).value_or(0);
        hasNumber = words.size() > 2;
    }
    std::string kind, subject;
    int number = 0;
    bool hasNumber = false;
};

/// Where each kind of the story looks, if it is among the statistics.
std::string CounterOf(const Task& task) {
    if (task.kind == "COLLECT") return task.subject;
    if (task.kind == "BREED") return Born;
    if (task.kind == "BUY") return Bought;
    if (task.kind == "SELL") return Sold;
    if (task.kind == "FINISH" && task.subject == "Hike") return Hikes;
    if (task.kind == "COMPLETE" && task.subject == "Tutorial") {
        if (task.number == 2) return "SWAD";  // a better piece for the booth
        if (task.number == 3) return Socks;
        if (task.number == 4) return Cook;
    }
    return {};
}

/// Rooms that stand; they do while they grow, too.
std::vector<engine::Shared<Building>> Rooms(const std::string& type) {
    std::vector<engine::Shared<Building>> rooms;
    for (const auto& item : Inventory::Instance().GetItemByName(type, InventoryOwner::Me))
        if (auto room = std::dynamic_pointer_cast<Building>(item);
            room && (room->IsBuilded || ProcessManager::Instance->CheckUpgradingState(*room)))
            rooms.push_back(std::move(room));
    return rooms;
}

int BestLevel(const std::string& type) {
    uint best = 0;
    for (const auto& room : Rooms(type)) best = std::max(best, room->Level());
    return int(best);
}

/// Who came to the booth in better socks before they were counted counts now.
void CountSocksInBooth() {
    if (Counted(Socks) != 0) return;
    const auto isBetter = [](const auto& item) {
        return std::dynamic_pointer_cast<FarmProduct>(item) && item->Level() >= 2;
    };
    for (const auto& worker : Booth::GetBoothWorker())
        if (std::ranges::any_of(worker->GetEquippedItem(), isBetter))
            ProgressManager::Instance->ChangeValue(FilterCategory::Amount, Socks, 1);
}

/// A lesson counts the first cook. Who cooks without one counts, too.
void CountCook() {
    if (Counted(Cook) != 0) return;
    const auto cooks = [](const auto& worker) {
        const auto room = worker->GetPlacedBuilding();
        return room && room->ItemTypeName() == "Kitchen" && room->IsBuilded;
    };
    if (std::ranges::any_of(Inventory::Instance().GetWorker(InventoryOwner::Me), cooks))
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, Cook, 1);
}

bool IsFarmNamed() {
    const auto names = FileBasedPrefs::Load<FarmnameSave>(FarmnameSave::Key);
    return names && names->changed;
}

bool HasOfLevel(const std::string& type, int level) {
    return std::ranges::any_of(Inventory::Instance().GetItemByName(type, InventoryOwner::Me),
                               [&](const auto& item) { return int(item->Level()) == level; });
}

bool IsWon(const Task& mission) {
    const auto area = engine::ToNumber<int>(mission.kind), number = engine::ToNumber<int>(mission.subject);
    return area && number && ProgressManager::Instance->AllreadyCompleted(*area - 1, *number - 1);
}

struct DailyTask {
    const char* key;
    int target;
    const char* counter;  // counted since the day began
};
constexpr DailyTask CountedToday[] = {
    {"WATCH-AD-1", 1, QuestManager::WATCH_AD},
    {"WATCH-ADALL-3", 3, QuestManager::WATCH_AD},
    {"COMPLETE-DAILY-3", 3, QuestManager::DAILY_QUEST},
    {"BREED-Alpaca-1", 1, Born},
    {"COMPLETE-Market-3", 3, ReplayElement::MISSION_KEY},
    {"FINISH-BusRush-1", 1, "PEBRM"},
    {"FINISH-TalentShow-1", 1, "PTBRM"},
    {"RECYLE-Stuff-X", 0, Recycled},  // how many says the record
    {"COLLECT-Free-1", 1, "CFRES"},
    {"COLLECT-Wool-5", 5, ShearingRoom::COLLECTWOOL},
    {"FINISH-Hike-1", 1, Hikes},
};

const DailyTask* FindCounted(const DailyQuest& quest) {
    const auto found =
        std::ranges::find_if(CountedToday, [&](auto& task) { return quest.QuestProgression == task.key; });
    return found == std::end(CountedToday) ? nullptr : found;
}

}  // namespace

QuestProgressElement Measure(const StoryQuest& quest, QuestProgress& progress) {
    if (!CraftingBehavior::Instance) return {};
    if (quest.QuestType == QuestType::ChapterEnd) return {1, 1};
    const Task task(quest.ProgressionCheck);
    if (quest.QuestType == QuestType::Mission) return Reached(1, IsWon(task));

    const auto sinceOpen = [&](int target) {
        const int now = Counted(CounterOf(task));
        return Reached(target, now - progress.StartOfQuest(quest.OverallProgressionId, now));
    };
    const auto& [kind, subject, number, hasNumber] = task;
    if (kind == "BUILD") return Reached(number, int(Rooms(subject).size()));
    if (kind == "UPGRADEBUILDING") return Reached(number, BestLevel(subject));
    if (kind == "COMPLETE") {
        if (subject == "Tutorial" && number == 1) return Reached(1, IsFarmNamed());
        if (subject == "Tutorial" && number == 3) CountSocksInBooth();
        if (subject == "Tutorial" && number == 4) CountCook();
        const auto counter = CounterOf(task);
        return Reached(1, counter.empty() ? 0 : Counted(counter));
    }
    if (kind == "COLLECT") return sinceOpen(hasNumber ? number : 1);
    if (kind == "BREED" || kind == "BUY" || kind == "SELL") return sinceOpen(number);
    if (kind == "UPGRADEITEM") return Reached(number, CraftingBehavior::Instance->GetProductRecipieLevel(subject));
    if (kind == "UNLOCK") return Reached(1, CraftingBehavior::Instance->GetProductRecipieLevel(subject));
    if (kind == "RECYCLE") return Reached(1, !HasOfLevel(subject, number));
    if (kind == "OWN" && subject == "Alpaca")
        return Reached(number, int(Inventory::Instance().GetAllFarmAlpacas(false).size()));
    if (kind == "FINISH" && subject == "Hike") return Reached(number, Counted(Hikes));
    return {};
}

QuestProgressElement Measure(const DailyQuest& quest, QuestProgress& progress) {
    if (!progress.HasDailyQuest(quest.OverallId)) return {1, 0};
    const auto sinceMorning = [&](int target, int now) {
        return Reached(target, now - progress.StartOfDailyQuest(quest.OverallId, now));
    };
    if (const auto* task = FindCounted(quest))
        return sinceMorning(task->target ? task->target : std::max(1, progress.DailyRecyleTarget),
                            Counted(task->counter));
    if (quest.QuestProgression == "UPGRADEITEM-PRODUCT-1")
        return sinceMorning(1, Inventory::Instance().GetAllProductLevel());
    if (quest.QuestProgression == "OWN-Happy-5") {
        const auto mood = BaseHappinessManager::Instance;
        return Reached(5, mood ? engine::ToInt(mood->GetProductionImprovePercentage()) : 0);
    }
    return {};
}

std::string CounterOf(const QuestContainer& quest) {
    if (quest.StoryQuest)
        return quest.StoryQuest->QuestType == QuestType::Mission ? ""
                                                                 : CounterOf(Task(quest.StoryQuest->ProgressionCheck));
    const auto* task = quest.DailyQuest ? FindCounted(*quest.DailyQuest) : nullptr;
    return task ? task->counter : "";
}

}  // namespace tundrel
