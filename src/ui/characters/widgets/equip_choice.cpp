#include "ui/characters/widgets/equip_choice.h"

#include "core/event_bus.h"
#include "core/lessons.h"
#include "items/interfaces.h"
#include "items/item.h"
#include "items/kinds/slots.h"
#include "ui/characters/widgets/ui_inventory_container.h"

namespace tundrel {

using engine::Shared;

void EquipChoice::Pick(const Shared<Item>& wearer, const Shared<Item>& item, int bestSlot,
                       const UI_InventoryContainer& shelf) {
    if (item != selectedItem && bestSlot != -1) SelectedCompareSlot = bestSlot;
    selectedItem = item;
    Compare(wearer, shelf);
    for (const auto& cell : shelf.itemButtons) cell->itemUIElement().ShowAsChosen(IsChosen(cell->GetItem()));
}

void EquipChoice::ChangeSelectionSlot(const Shared<Item>& wearer, int slot, const UI_InventoryContainer& shelf) {
    SelectedCompareSlot = slot;
    if (selectedItem) Compare(wearer, shelf);
}

void EquipChoice::Compare(const Shared<Item>& wearer, const UI_InventoryContainer& shelf) {
    const auto& slots = dynamic_cast<IEquippable&>(*wearer).Equipment().EquipSlots;
    const auto cell = shelf.ButtonOf(*selectedItem);
    const int place = cell ? cell->selectIndex : 0;
    const auto openAgainst = [&](int slot, bool onlyThere) {
        Bus::TriggerEventGeneric(EventName::OpenEquipItemUI,
                                 {EventArgSpec(wearer, {.ID = slot, .valueBool = onlyThere}),
                                  EventArgSpec(selectedItem), EventArgSpec(slots::ItemIn(slots[std::size_t(slot)]))});
        TellHint(-place);
    };
    const auto openAlone = [&] {
        Bus::TriggerEventGeneric(EventName::OpenEquipItemUI, {EventArgSpec(wearer), EventArgSpec(selectedItem)});
        TellHint(place);
        TellLesson(place);
    };
    int sameType = -1, empty = -1;
    for (int i = int(slots.size()) - 1; i >= 0; --i) {
        const auto worn = slots::ItemIn(slots[std::size_t(i)]);
        if (!worn)
            empty = i;
        else if (worn->ItemTypeName() == selectedItem->ItemTypeName())
            sameType = i;
    }
    if (sameType != -1) {
        SelectedCompareSlot = sameType;
        openAgainst(sameType, true);
        TellLesson(-place);
    } else if (empty != -1) {
        openAlone();
    } else if (slots.empty()) {
        Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(selectedItem)});
    } else if (SelectedCompareSlot >= 0 && SelectedCompareSlot < int(slots.size())) {
        openAgainst(SelectedCompareSlot, false);
    } else {
        return;
    }
    Tell(Trigger::TRIGGERCLICKONEQUIPPABLE);
}

void EquipChoice::ShowWorn(const Shared<Item>& wearer, const Shared<Item>& item) {
    Tell(HintStep::CLOSEPANEL);
    Bus::TriggerEventGeneric(EventName::OpenEquipItemUI, {EventArgSpec(wearer), EventArgSpec(item)});
    Tell(Trigger::TRIGGERCLICKONEQUIPPABLE);
}

}  // namespace tundrel
