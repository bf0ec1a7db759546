/*
 * Measures the farm's first Office against the level asked for: an equal level passes, and a lower
 * one brings up a panel naming the level needed.
 */
#include "looks/office_gate.h"

#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "items/inventory.h"
#include "items/item.h"

namespace tundrel {

bool OfficeAllows(uint level) {
    const auto office = Inventory::Instance().GetFirstItem("Office");
    if (!office) return false;
    if (office->Level() >= level) return true;
    constexpr const char* Key = "YouNeedToUpgradeYourOfficeToLevel";
    TellInPanel(LocaHelper::GetFeedbackMessageHeader(Key), LocaHelper::GetFeedbackMessageText(Key, level),
                MessageKind::HQUPGRADEMESSAGE);
    return false;
}

}  // namespace tundrel
