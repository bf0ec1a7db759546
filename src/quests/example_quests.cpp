#include "quests/example_quests.h"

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
    for (const int claimed : {2, 4, 6, 8, 9}) progress.RemoveQuest(claimed);
    ExampleRoom("Barbershop", 1);
    manager.GetActiveAndCompletedQuestCount();  // counts from here
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "Wool", 380);
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "CollectWool", 2);
    progress.SelectedQuest = 3;
}

}  // namespace tundrel
