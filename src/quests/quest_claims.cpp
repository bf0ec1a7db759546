#include "quests/quest_claims.h"

#include <algorithm>
#include <map>

#include "core/report.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "economy/resources.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "online/firebase_manager.h"
#include "quests/quest_manager.h"

namespace tundrel::quest_claims {

namespace {

using goods::Scrolls;
constexpr const char* NoBox = "No Reward";
constexpr auto Me = InventoryOwner::Me;

void TellBoth(const char* name, std::vector<ParameterElement> parameters) {
    Report(name, std::move(parameters));
    FirebaseManager::sendAppsflyEvent(name);
}

void TellOfStory(const StoryQuest& quest, uint chapter) {
    std::size_t before = 0;
    for (uint earlier = 1; earlier < chapter; ++earlier) before += GamedataHandler::GetStoryQuests(earlier).size();
    const auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    TellBoth("task_claimed", {{"task_num", int(before) + quest.OverallProgressionId},
                              {"task_id", quest.ProgressionCheck},
                              {"current_coins", purse.AlpacaCoins},
                              {"current_food", purse.Food},
                              {"current_wood", purse.Wood},
                              {"current_metal", purse.Metal}});
}

void OpenBox(const std::string& type) {
    if (const auto box = LootboxItem::Create(0, 1, type, true, Me, 1)) box->OpenObject(true);
    Inventory::Instance().SaveInventory(false);
}

/// Who has the office of a later chapter gets a place more; it stands for no task.
void CloseStoryQuest(QuestProgress& progress, int id) {
    const int last = std::ranges::max(progress.QUID);
    progress.RemoveQuest(id);
    if (int(GamedataHandler::GetStoryQuests(Inventory::Instance().GetHQLevel()).size()) > last)
        progress.AddQuest(last + 1);
}

/// Counts that went below zero are none.
uint OwnedScrolls() {
    constexpr uint Most = 4'200'000'000;
    const auto scrolls = Inventory::Instance().GetFirstItem(Scrolls);
    if (scrolls && scrolls->Level() > Most) scrolls->ChangeLevel(0);
    return scrolls ? scrolls->Level() : 0;
}

}  // namespace

void Pay(const Items& rewards) {
    for (const auto& reward : rewards) {
        if (const auto amount = std::dynamic_pointer_cast<ResourceItem>(reward))
            BaseRessourcesManager::Instance->AddResource(*amount);
        else
            LootboxItem::Create(0, 1, reward->ItemTypeName(), true, Me, 1);
    }
    Inventory::Instance().SaveInventory(false);
}

uint GetDustRewardByProgress() {
    return uint(std::max(0, GamedataHandler::GetBusRushInfoData(GamedataHandler::GetPlayerLevel().Level).Reward));
}

Items RewardsOf(const QuestContainer& quest) {
    Items rewards;
    const auto add = [&](const char* type, int amount) {
        if (amount > 0) rewards.push_back(std::make_shared<ResourceItem>(uint(amount), type, Me));
    };
    const auto addBox = [&](const std::string& type) {
        if (!type.empty() && type != NoBox)
            rewards.push_back(std::make_shared<LootboxItem>(1, type, InventoryOwner::TradingMission, 1));
    };
    if (const auto& story = quest.StoryQuest) {
        std::map<std::string, int> amounts;
        for (const auto& [kind, amount] : {std::pair(ResourceType::AlpacaCoin, story->Gold),
                                           {ResourceType::Food, story->Food},
                                           {ResourceType::Wood, story->Wood},
                                           {ResourceType::Metal, story->Metal}}) {
            const auto [item, payable] = Resource::Of(kind)->Payable(amount);
            amounts[item] += payable;
        }
        for (const auto& kind : Resources) add(kind.item, amounts[kind.item]);
        addBox(story->LootboxReward);
    } else if (const auto& daily = quest.DailyQuest) {
        add(BaseRessourcesManager::PREMIUMCOINKEY, daily->GemReward);
        if (daily->DustReward != 0) add(goods::Fabric, int(GetDustRewardByProgress()));
        add(goods::Tickets, daily->TicketReward);
        addBox(daily->LootboxReward);
        add(Scrolls, daily->QuestScrollsReward);
    }
    return rewards;
}

std::optional<Items> Claim(QuestManager& manager, const QuestContainer& quest) {
    auto& progress = manager.GetQuestProgress();
    const auto& [story, daily] = quest;
    const bool isOpen =
        story ? progress.HasQuest(story->OverallProgressionId) : daily && progress.HasDailyQuest(daily->OverallId);
    if (!isOpen || !manager.GetQuestProgressElement(quest).IsCompleted()) return {};

    if (story)
        TellOfStory(*story, progress.HQTier);
    else
        TellBoth("daily_task_claimed",
                 {{"daily_task_count", GamedataHandler::GetDailyQuests().size() - progress.DAYQUID.size()}});
    OwnedScrolls();
    const auto rewards = RewardsOf(quest);
    Pay(rewards);
    if (story) {
        CloseStoryQuest(progress, story->OverallProgressionId);
        ProgressManager::Instance->ChangeValue(FilterCategory::Time, "TasksCompleted", 1);
    } else {
        progress.RemoveDailyQuest(daily->OverallId);
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, QuestManager::DAILY_QUEST, 1);
    }
    manager.SaveQuestState();
    return rewards;
}

bool IsChapterChestReady(QuestManager& manager) {
    return manager.GetChapterEnd() && !manager.GetQuestProgress().setNewQuest && manager.IsChapterDone();
}

bool OpenChapterChest(QuestManager& manager) {
    if (!IsChapterChestReady(manager)) return false;
    auto& progress = manager.GetQuestProgress();
    const auto chest = manager.GetChapterEnd()->LootboxReward;
    const int played = ProgressManager::Instance->GetRawValue("PlayedTime").AllTimeCollectedAmount();
    Report("chapter_finished",
           {{"chapter_num", progress.HQTier}, {"chapter_playtime", played - progress.chapterStartedActivTime}});
    ++progress.HQTier;
    progress.chapterStartedActivTime = played;
    progress.SelectedQuest = 0;
    progress.QUID.clear();
    progress.QUV.clear();
    progress.setNewQuest = true;
    manager.OpenChapter();
    manager.SaveQuestState();
    OpenBox(chest);
    return true;
}

ScrollChest GetScrollChest() {
    for (const auto& quest : GamedataHandler::GetDailyQuests())
        if (quest.questType == QuestType::Reward)
            return {quest.LootboxReward, uint(std::max(0, quest.QuestScrollsReward)), OwnedScrolls()};
    return {};
}

bool OpenScrollChest() {
    const auto chest = GetScrollChest();
    if (!chest.IsReady()) return false;
    const auto scrolls = Inventory::Instance().GetFirstItem(Scrolls);
    scrolls->ChangeLevel(chest.scrolls - chest.price);
    OpenBox(chest.type);
    return true;
}

}  // namespace tundrel::quest_claims
