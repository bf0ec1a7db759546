#include "ui/trading/prep/own_team.h"

#include <utility>

#include "core/loca_helper.h"
#include "framework/ask_to_proceed.h"
#include "items/booth_table.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/worker.h"
#include "trading/data/trading_sequence.h"

namespace tundrel {

void SetPlayerTeam(TradingSequence& mission) {
    const auto team = BoothTable::OfPlayer();
    auto& set = mission.PlayerTraidingSet;
    set = {};
    if (team->Booth) setBooth(set, *team->Booth);
    setWorker(set, team->Worker);
    setAlpaca(set, team->Alpacas);
}

void SetOff(std::function<void()> begin) {
    const char* warning = nullptr;
    if (int(Booth::GetBoothAlpaca().size()) < Booth::GetMaxAlpacaSlots())
        warning = "EmptyAlpacaSlotBeforeTradeShowWarning";
    else if (int(Booth::GetBoothWorker().size()) < Booth::GetMaxWorkerSlots())
        warning = "EmptyHumanSlotBeforeTradeShowWarning";
    if (!warning) return begin();
    AskPlayer(LocaHelper::GetFeedbackMessageText(warning), std::move(begin));
}

}  // namespace tundrel
