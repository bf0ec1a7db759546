#include <algorithm>

#include "core/calls.h"
#include "data/enums.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/ui/on_screen.h"
#include "items/better_piece.h"
#include "items/inventory.h"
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

/// No common one, which would please nobody in particular, and none that makes the booth weaker or has no place in it.
engine::Shared<DecorationItem> FindPiece(const Booth& booth) {
    uint level = uint(std::max(1, GamedataHandler::GetPlayerLevel().Level));
    Rarity rarity = Rarity::uncommon;
    for (const auto& piece : booth.GetEquippedItem())
        if (const auto worn = engine::Cast<DecorationItem>(piece);
            worn && worn->m_slotPosition == SlotPosition::Stage) {
            level = std::max(level, worn->Level());
            rarity = std::max(rarity, worn->ItemRarity());
        }
    const auto draw = [&] {
        level = std::min(level, GamedataHandler::GetMaxItemLevel());
        return ItemFactory::Instance->GetLootboxItem(Piece, true, level, int(rarity), InventoryOwner::Me, false);
    };
    auto piece = draw();
    for (int others = 20; others > 0 && BetterPiece{piece}.Rise(booth) < 0; --others) {
        piece->Delete();
        ++level;
        piece = draw();
    }
    return piece;
}

/// Whoever leaves now finds no piece at home, and gets one next time. Whoever is let go keeps it, and gets no other.
void GivePiece() {
    const auto booth = Inventory::Instance().OwnBooth();
    if (!booth) return;
    ShowReward({FindPiece(*booth)});
    SetLearned(Lesson::Trend);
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
