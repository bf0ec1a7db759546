#include "farm/dress/style_factory.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "tutorials/acts.h"

namespace tundrel {

/// The farm can be dressed. The first piece, a windmill, costs nothing; who has it by the end needs no more words.
static const Tutorial baseSkinning({
    .lesson = Lesson::BaseSkinning,
    .name = "BaseSkinning",
    .number = 18,
    .afterKill = [](int) { return SkinningSave::Load().Owns("GAWindmill") ? AfterKill::End : 0; },
    .steps =
        {
            {Say("Dialogs/BaseSkinning/1")},
            {Do(ReleaseFocus), Visit(Room("Office"))},
            {Select("Office"), Press("RoomActionBar/Use0"), Await(Trigger::PRESSBASESKINNINGINROOMACTIONBAR)},
            {Press("BaseSkinning/Garden"), Await(Trigger::SELECTSKINNINGCATEGORY)},
            {Press("BaseSkinning/GAWindmill"), Await(Trigger::SELECTSKINNINGSTYLE)},
            {Press("BaseSkinning/GAWindmill", "BaseSkinning/Take"), Await(Trigger::PRESSBUYSKIN)},
            {Say("Dialogs/BaseSkinning/2")},
        },
    .prepare = [] { Inventory::Instance().GetFirstItem("Office")->ChangeLevel(3); },
});

}  // namespace tundrel
