#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/overflow.h"
#include "economy/progress_manager.h"
#include "farm/base_grid_system.h"
#include "farm/jobs/product_recipe.h"
#include "items/kinds/building.h"
#include "tutorials/acts.h"

namespace tundrel {

static bool IsOfficeStillSmall() {
    const auto office = FindRoom("Office");
    return office && office->IsBuilded && office->Level() < 2;
}

/// What is missing for it, not more.
static void HelpOut() {
    const int cost = GamedataHandler::GetBuildingInfoData("Office", 2).AlpacaCoinCost;
    const int missing = cost - BaseRessourcesManager::Instance->PlayerPurse().AlpacaCoins;
    Overflow::Note(ResourceType::AlpacaCoin, BaseRessourcesManager::Instance->Add(ResourceType::AlpacaCoin, missing));
}

/// The first land is won, and the office still small: nothing grows before it does. Silence where it has grown already.
static const Tutorial upgradeRoom({
    .lesson = Lesson::UpgradeRoom,
    .name = "UpgradeRoom",
    .number = 11,
    .afterKill =
        [](int) {
            if (!IsOfficeStillSmall()) return AfterKill::End;
            return BaseGridSystem::Instance->AreBuildersBusy() ? AfterKill::Never : 0;
        },
    .steps =
        {
            {Until([] { return !IsOfficeStillSmall(); }, 6), Do(HelpOut), Say("Dialogs/UpgradeRoom/1"),
             Await(Trigger::TRIGGERTUTORIALENDINGDUDE)},
            {Do(ReleaseFocus), Visit(Room("Office"))},
            {Select("Office"), Press("RoomActionBar/UpgradeButton"), Await(Trigger::TRIGGERUPGRADEROOMUI)},
            {Say("Dialogs/UpgradeRoom/2"), Point("UpgradeRoom/OfficeUpgradePanel")},
            {Press("UpgradeRoom/Main"), Await(Trigger::PRESSUPGRADE)},
            {Count(), Say("Dialogs/UpgradeRoom/3")},
        },
    .countsSentences = true,
    .prepare =
        [] {
            ProgressManager::Instance->SetLastTriedLevel(0, 9);
            ProgressManager::Instance->CompleteLevel();
            ProductRecipe socks("Socks", FindRoom("Knittery"));
            socks.Learn();
            socks.FillForFree();
        },
});

}  // namespace tundrel
