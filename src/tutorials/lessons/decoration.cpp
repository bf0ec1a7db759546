#include "core/event_bus.h"
#include "items/inventory.h"
#include "items/kinds/lootbox.h"
#include "tutorials/acts.h"

namespace tundrel {

namespace {

const Voice odette{.name = "Characters/Odette"};

/// A box that purrs, and a supper for everybody.
const Tutorial decoration({
    .lesson = Lesson::Decoration,
    .name = "Decoration",
    .number = 6,
    .afterKill = AfterKill::Restart,
    .steps =
        {
            {Say("Dialogs/Decoration/1", odette)},
            {Say("Dialogs/Decoration/2", odette), OpenTasks()},
            {ClaimTask()},
            {Say("Dialogs/Decoration/3"), GoToTask()},
            {Count(), Do(CloseAllPanels), Press("LootBoxButton"), Await(Trigger::TRIGGERCHESTBUTTON)},
            {Press("LootBoxButton", "Lootbox/OpenButton"), Await(Trigger::OPENLOOTBOX)},
            {Press("OpenReward/Main"), Await(Trigger::CLOSEREWARDPANEL)},
            {Count(), Do(CloseAllPanels), Visit(Room("BoothShowcase"))},
            {Say("Dialogs/Decoration/4"), Press(TheBooth())},
            {Press(TheBooth(), "Booth/List/Addon Table Sale"), Await(Trigger::TRIGGERBOOTHCLICKONDECO)},
            {Press(TheBooth(), "Booth/List/Addon Table Sale", "EquipItem/EquipButton"),
             Await(Trigger::TRIGGEREQUIPITEMBUTTON)},
            {Later(1, Press("Booth/Close")), Await(Trigger::ClOSEBOOTHUI)},
            {Count(), OpenTasks()},
            {ClaimTask()},
            {Count(), Say("Dialogs/Decoration/5")},
        },
    .repair = [] { TakeOffTasks({9, 10}); },
    .atEnd = [] { KVREventManager::TriggerEvent(EventName::ShowIngameUIAfterTutorial); },
    .pausesSaving = true,
    .countsSentences = true,
});

}  // namespace
}  // namespace tundrel
