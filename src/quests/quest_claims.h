#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "quests/quest_container.h"

namespace tundrel {

class Item;
class QuestManager;

/// What a task brings, and the chests behind them. Each call pays and changes the record in one step: a save holds both
/// or neither.
namespace quest_claims {

using Items = std::vector<engine::Shared<Item>>;

Items RewardsOf(const QuestContainer& quest);  ///< to be shown; nobody owns them
uint GetDustRewardByProgress();
void Pay(const Items& rewards);

/// What was paid; none unless the task is open and done.
std::optional<Items> Claim(QuestManager& manager, const QuestContainer& quest);

/// The chapter's chest is opened, and the next chapter begins. False while tasks are open.
bool OpenChapterChest(QuestManager& manager);
bool IsChapterChestReady(QuestManager& manager);

/// Scrolls from daily tasks buy it.
struct ScrollChest {
    std::string type;
    uint price = 0, scrolls = 0;  // needed, and owned
    bool IsReady() const { return price > 0 && scrolls >= price; }
};
ScrollChest GetScrollChest();  ///< without a type when the tables have none
bool OpenScrollChest();

}  // namespace quest_claims
}  // namespace tundrel
