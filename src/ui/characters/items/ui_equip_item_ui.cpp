#include "ui/characters/items/ui_equip_item_ui.h"

#include <algorithm>

#include "core/lessons.h"
#include "core/loca_helper.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/scene/type.h"
#include "items/interfaces.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/booth.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/slots.h"
#include "items/kinds/worker.h"
#include "scenes/play_sound.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/items/gear_line.h"
#include "ui/framework/panel_event.h"
#include "ui/framework/panel_example.h"
#include "ui/framework/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_EquipItemUI>("UI_EquipItemUI")
                       .Call<&UI_EquipItemUI::SwapSlots>("SwapSlots")
                       .Call<&UI_EquipItemUI::UnequipSlot>("UnequipSlot")
                       .Call<&UI_EquipItemUI::ClickOnGear>("ClickOnGear");

const PanelEvent<UI_Director> opens(EventName::OpenEquipItemUI, [](UI_Director& ui, const EventArgs& args) {
    ui.EquipItemPanel->init(args);
    if (!ui.IsOnTop(ui.EquipItemPanel)) ui.Open(ui.EquipItemPanel);
});

const PanelExample example("EquipItem", [] {
    const auto worker = ExampleWorker();
    Bus::TriggerEventGeneric(EventName::OpenHumanUI, {EventArgSpec(worker)});
    const auto worn = slots::ItemIn(worker->Equipment().EquipSlots.front());
    Shared<Item> better;
    for (const auto& product : Inventory::Instance().GetProducts(InventoryOwner::Me, false))
        if (product->ItemTypeName() == worn->ItemTypeName() && product->Level() > worn->Level()) better = product;
    PanelExample::Then([=] {
        Bus::TriggerEventGeneric(EventName::OpenEquipItemUI, {EventArgSpec(Shared<Item>(worker), {.valueBool = true}),
                                                              EventArgSpec(better), EventArgSpec(worn)});
    });
});

std::vector<CombatStat> StatsOf(const Shared<Item>& item) {
    const auto able = dynamic_cast<const IStatable*>(item.get());
    return able ? able->CombatStats() : std::vector<CombatStat>();
}

}  // namespace

void UI_EquipItemUI::Created() {
    for (int i = 0; i < int(SlotButtons.size()); ++i)
        SlotButtons[std::size_t(i)]->OnChange.Add([this, i](bool on) {
            if (on && object().IsActive() && m_eventArgs[0].ID != i) ChangeEquipCheckSlot(i);
        });
}

IEquippable& UI_EquipItemUI::Wearer() const { return dynamic_cast<IEquippable&>(*m_equipOwner); }

bool UI_EquipItemUI::IsWorn() const {
    const auto& slots = Wearer().Equipment().EquipSlots;
    return std::ranges::count(slots, equipment1->UniqueID, &EquippmentSlot::DynID) != 0;
}

void UI_EquipItemUI::init(const EventArgs& args) {
    m_eventArgs = args;
    m_equipOwner = args.Value<Shared<Item>>(0);
    equipment1 = args.Value<Shared<Item>>(1);
    equipment2 = args.size() > 2 ? args.Value<Shared<Item>>(2) : nullptr;

    const int chosen = args[0].ID;
    const auto worker = Cast<Worker>(m_equipOwner);
    const int slots = worker ? int(worker->Equipment().EquipSlots.size()) : 0;
    SlotChanger->SetActive(worker && equipment2 && slots > 1 && !args[0].valueBool);
    for (int i = 0; i < int(SlotButtons.size()); ++i) {
        SlotButtons[std::size_t(i)]->object().SetActive(i < slots);
        if (i == chosen) SlotButtons[std::size_t(i)]->SetOn(true);
    }

    m_title->SetText(LocaHelper::GetItemName(equipment1->ItemTypeName()));
    m_offered->SetIcon(equipment1);
    m_wornSide->SetActive(equipment2 != nullptr);
    m_arrow->SetActive(equipment2 != nullptr);
    if (equipment2) m_worn->SetIcon(equipment2);
    if (equipment2)
        m_stats->Compare(StatsOf(equipment2), StatsOf(equipment1));
    else
        m_stats->Show(StatsOf(equipment1));

    const bool isMine = m_equipOwner->Owner() == InventoryOwner::Me, isWorn = IsWorn();
    m_offered->object().Parent()->Find("Words")->SetActive(!isWorn);  // "Goes on"
    m_equipButton->SetActive(isMine && !isWorn);
    m_equipWords->SetText(LocaHelper::GetSingleWord(equipment2 ? "Swap" : "PutOn"));
    if (!IsTaught() || !isWorn) m_unequipButton->SetActive(isMine && isWorn);
    gear_line::Show(*m_gearButton, *gearPowerLevel, *equipment1);
}

void UI_EquipItemUI::Refresh() {
    if (m_equipOwner) init(EventArgs(m_eventArgs));
    Bus::TriggerEvent(EventName::UpdateUI);
}

void UI_EquipItemUI::ChangeEquipCheckSlot(int slot) { Bus::TriggerEventWithID(EventName::ChangeHumanSlot, slot); }

void UI_EquipItemUI::ClickOnGear() { gear_line::Open(equipment1, true); }

void UI_EquipItemUI::UnequipSlot() {
    if (!IsWorn()) return;
    Wearer().UnequipItem(equipment1);
    ScreenCancel();
    Bus::TriggerEvent(EventName::UpdateUI);
    Inventory::Instance().SaveInventory(false);
}

void UI_EquipItemUI::SwapSlots() {
    if (IsWorn()) return;
    const uint most = GamedataHandler::GetMaxItemLevel();
    if (equipment1->Level() > most)
        return Bus::TriggerEventGeneric(
            EventName::PopupMessage,
            {EventArg{.valueString = LocaHelper::GetFeedbackMessageHeader("CantUseItemLevelTooHigh")},
             EventArg{.valueString = LocaHelper::GetFeedbackMessageText("CantUseItemLevelTooHigh", most)}});
    const bool wearsOnlyOwn = dynamic_cast<const Worker*>(m_equipOwner.get()) || Cast<Alpaca>(m_equipOwner);
    if (equipment2 && wearsOnlyOwn)
        for (auto& slot : Wearer().Equipment().EquipSlots)
            if (slot.DynID == equipment2->UniqueID) slots::Release(slot);
    Wearer().EquipItem(equipment1);
    if (IsTaught() && Cast<Booth>(m_equipOwner))
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "SWAD", 1);
    PlaySound(SoundType::UI_Click_Nr2);

    Tell(HintStep::TRIGGEREQUIPITEMBUTTON);
    ScreenCancel();
    Bus::TriggerEvent(EventName::UpdateUI);
    Inventory::Instance().SaveInventory(false);
    Tell(Trigger::TRIGGEREQUIPITEMBUTTON);
}

}  // namespace tundrel
