#include "engine/ui/scroll_view.h"
#include "framework/panel_navigator.h"
#include "tutorials/acts.h"

namespace tundrel {

static void LetTaskListScroll() {
    const auto list = PanelNavigator::Instance->Made("QuestLog");
    if (const auto view = list ? list->object().GetInChildren<engine::ScrollView>(true) : nullptr)
        view->SetAxes(false, true);
}

/// The farm gets a name of its own. The task for it begins the lesson, and offers it again.
static const Tutorial renameFarm({
    .lesson = Lesson::RenameFarm,
    .name = "RenameFarm",
    .number = 9,
    .afterKill = AfterKill::Drop,
    .steps =
        {
            {Do(CloseTopPanel), Say("Dialogs/RenameFarm/1")},
            {Visit(Room("Office"))},
            {Select("Office"), Press("RoomActionBar/InfoButton"), Await(Trigger::PRESSINFOINROOMACTIONBAR)},
            {Press("Info/FarmName"), Await(Trigger::CLICKONCHANGENAME)},
            {Press("Info/FarmName"), Await(Trigger::CHANGEDNAME)},
            {Say("Dialogs/RenameFarm/2")},
        },
    .atEnd = LetTaskListScroll,
    .isAskedFor = true,
});

}  // namespace tundrel
