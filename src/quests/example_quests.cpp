#include "quests/example_quests.h"

#include <algorithm>
#include <string_view>

#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/scene/world.h"
#include "quests/quest_manager.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/rooms/example_rooms.h"

namespace tundrel {

void FillExampleQuests() {
    ExampleAlpaca();
    auto& manager = *engine::world::Find<QuestManager>();
    auto& progress = manager.GetQuestProgress();
    progress.HQTier = 3;
    progress.setNewQuest = true;
    manager.OpenChapter();
    constexpr std::string_view Claimed[] = {"BUILD-Kitchen-2",     "FINISH-Hike-1", "BREED-Alpaca-1",
                                            "UPGRADEITEM-Socks-8", "SELL-Alpaca-1", "UNLOCK-Hat"};
    for (const auto& task : GamedataHandler::GetStoryQuests(uint(progress.HQTier)))
        if (std::ranges::count(Claimed, task.ProgressionCheck)) progress.RemoveQuest(task.OverallProgressionId);
    ExampleRoom("Barbershop", 1);
    manager.GetActiveAndCompletedQuestCount();  // counts from here
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "Wool", 380);
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "CollectWool", 2);
    progress.SelectedQuest = 3;
}

}  // namespace tundrel
