#include <algorithm>

#include "core/calls.h"
#include "data/enums.h"
#include "economy/progress_manager.h"
#include "engine/ui/on_screen.h"
#include "items/booth_table.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "scenes/item_factory.h"
#include "tutorials/acts.h"
#include "tutorials/lessons/first_team.h"

namespace tundrel {

namespace {

constexpr int NinthMarket = 8;  // counted from 0
constexpr const char *Piece = "Stage Wooden Pallets", *InList = "Booth/List/Stage Wooden Pallets";
constexpr const char* OurBooth = "TradingMissionInfo/PlayerTeam/BoothButton";

bool IsBillOpen() { return bool(engine::ui::FindShown("TradingMissionInfo/Trend")); }

/// As fine as what it replaces, but no common one, which would please nobody in particular.
Rarity HowFine() {
    Rarity finest = Rarity::uncommon;
    const auto booth = BoothTable::OfPlayer()->Booth;
    if (!booth) return finest;
    for (const auto& piece : booth->GetEquippedItem())
        if (const auto worn = engine::Cast<DecorationItem>(piece); worn && worn->m_slotPosition == SlotPosition::Stage)
            finest = std::max(finest, worn->ItemRarity());
    return finest;
}

/// Whoever leaves now finds no piece at home, and gets one next time.
void GivePiece() {
    const engine::Shared<Item> piece =
        ItemFactory::Instance->GetLootboxItem(Piece, true, 0, int(HowFine()), InventoryOwner::Me, false);
    ShowReward({piece});
}

/// Guests have likings, and the right piece serves them. The ninth market begins the lesson when it is looked at.
const Tutorial trend({
    .lesson = Lesson::Trend,
    .name = "Trend",
    .number = 10,
    .afterKill = AfterKill::Drop,
    .steps =
        {
            {Until(IsBillOpen), Later(1, Press(Market(0, NinthMarket)))},
            {Say("Dialogs/Trend/1##Dialogs/Trend/2"), Point("TradingMissionInfo/Trend", 2)},
            {Open(GivePiece), Press("OpenReward/Main"), Await(Trigger::CLOSEREWARDPANEL)},
            {Say("Dialogs/Trend/3"), Press(OurBooth, PresettedSetting::ArrowFromTheRight),
             Await(Trigger::OPENBOOTHININFOUI)},
            {Press(OurBooth, InList), Await(Trigger::TRIGGERBOOTHCLICKONDECO)},
            {Say("Dialogs/Trend/4"), Point("EquipItem/Changes/ConsciousAttraction")},
            {Press(OurBooth, InList, "EquipItem/EquipButton"), Await(Trigger::TRIGGEREQUIPITEMBUTTON)},
            {Later(1, Press("Booth/Close")), Await(Trigger::ClOSEBOOTHUI)},
            {Count(), Say("Dialogs/Trend/5")},
        },
    .pausesSaving = true,
    .countsSentences = true,
    .countsEnd = false,
    .prepare =
        [] {
            FillBooth();
            ProgressManager::Instance->SetLastTriedLevel(0, NinthMarket - 1);
            ProgressManager::Instance->CompleteLevel();
        },
});

}  // namespace
}  // namespace tundrel
