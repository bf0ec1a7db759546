#include "core/event_bus.h"
#include "engine/scene/world.h"
#include "farm/base_room.h"
#include "farm/rooms/capabilities.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "quests/quest_manager.h"
#include "tutorials/acts.h"
#include "tutorials/lessons/crafting.h"

namespace tundrel {

namespace {

const std::string WoolTask = "COLLECT-Wool";
constexpr int IsShorn = 4, IsClaimed = 6;

engine::Shared<Character> WhoIsShorn() {
    const auto shorn = AlpacasIn("ShearingRoom")();
    return shorn.empty() ? nullptr : shorn.front();
}

/// The basket that is shorn now is the one that counts.
void CountWoolFromNowOn() {
    auto& tasks = *engine::world::Find<QuestManager>();
    for (const auto& task : tasks.GetActiveStoryQuests())
        if (task.ProgressionCheck == WoolTask) tasks.GetQuestProgress().CountAnew(task.OverallProgressionId);
    tasks.SaveQuestState();
}

void LetWoolGrow() {
    const auto work = BaseRoom::Of(Chosen()->GetPlacedBuilding())->object().Get<IProduce>();
    for (const auto& job : work->GetProcesses()) work->InstantFinished(job);
}

/// What the list of tasks is for: one is chosen, done and claimed.
const Tutorial questLog({
    .lesson = Lesson::QuestLog,
    .name = "Quest",
    .number = 17,
    .afterKill = [](int row) { return row >= IsClaimed ? IsClaimed
                                      : row >= IsShorn ? IsShorn
                                                       : 0; },
    .who = WhoIsShorn,
    .steps =
        {
            {Until([] { return !IsTaskOpen(WoolTask); }, AfterKill::End), Do(CountWoolFromNowOn), Do(ReleaseFocus),
             Visit(std::vector{engine::Vec3(5, 3, -10)}), Say("Dialogs/Crafting/3"), Press("QuestLogButton"),
             Await(Trigger::TRIGGERQUESTBUTTON)},
            {Do(LetWoolGrow), Say("Dialogs/Quest/2"), Press("QuestLogButton", "QuestLog/" + WoolTask),
             Await(Trigger::TRIGGERCOMPLETEWOOLQUESTTUTORIALBUTTON)},
            {GoToTask()},
            {Visit(Chosen), Say("Dialogs/Quest/3"), Press(BubbleOver(Chosen, PressableType::UseShearing)),
             Await(Trigger::USESHEARING)},
            {Later(WoolLands, OpenTasks())},
            {ClaimTask(WoolTask)},
            {Say("Dialogs/Quest/4")},
        },
    .prepare =
        [] {
            SettleIn();
            Seat(AlpacasIn("Stable")().front(), "ShearingRoom");
        },
});

}  // namespace
}  // namespace tundrel
