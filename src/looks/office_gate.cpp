#include "looks/office_gate.h"

#include "core/loca_helper.h"
#include "items/inventory.h"
#include "items/item.h"
#include "ui/framework/ui_message_panel.h"

namespace tundrel {

bool OfficeAllows(uint level) {
    const auto office = Inventory::Instance().GetFirstItem("Office");
    if (!office) return false;
    if (office->Level() >= level) return true;
    constexpr const char* Key = "YouNeedToUpgradeYourOfficeToLevel";
    UI_MessagePanel::Show(LocaHelper::GetFeedbackMessageHeader(Key), LocaHelper::GetFeedbackMessageText(Key, level),
                          UI_MessagePanel::HQUPGRADEMESSAGE);
    return false;
}

}  // namespace tundrel
