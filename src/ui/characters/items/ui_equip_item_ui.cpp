#include "ui/characters/items/ui_equip_item_ui.h"

#include <algorithm>

#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/scene/type.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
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
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/ui_inventory_container.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_EquipItemUI>()
                       .Call<&UI_EquipItemUI::SwapSlots>()
                       .Call<&UI_EquipItemUI::UnequipSlot>()
                       .Call<&UI_EquipItemUI::ClickOnGear>();

const PanelEvent<UI_Director> opens(EventName::OpenEquipItemUI, [](UI_Director& ui, const EventArgs& args) {
    ui.EquipItemPanel->init(args);
    if (!ui.IsOnTop(ui.EquipItemPanel)) ui.Open(ui.EquipItemPanel);
});

const PanelExample example("EquipItem", [] {
    Bus::TriggerEventGeneric(EventName::OpenHumanUI, {EventArgSpec(ExampleWorker())});
    PanelExample::Then([] {
        const auto pullover = Inventory::Instance().GetItemByName("Pullover").front();
        const auto& sheet = PanelNavigator::Instance->currentActivePanel->object();
        if (const auto* cell = sheet.GetInChildren<UI_InventoryContainer>()->ButtonOf(*pullover))
            cell->button().Click();
    });
});

std::vector<CombatStat> StatsOf(const Shared<Item>& item) {
    const auto able = dynamic_cast<const IStatable*>(item.get());
    return able ? able->CombatStats() : std::vector<CombatStat>();
}

}  // namespace

void UI_EquipItemUI::Created() {
    for (int i = 0; i < int(m_places.size()); ++i)
        m_places[std::size_t(i)]->Find("Thing")->Get<UI_PickButton>()->button().OnClick.Add([this, i] {
            if (m_mayChoose && m_eventArgs[0].ID != i) ChangeEquipCheckSlot(i);
        });
}

/// What was only tried on comes off again, and nothing in the list is chosen any more.
void UI_EquipItemUI::Hidden() {
    Bus::TriggerEvent(EventName::UpdateUI);
    if (const auto alpaca = Cast<Alpaca>(m_equipOwner))
        Bus::TriggerEventGeneric(EventName::RenderDynamicAlpacaToUI, {EventArgSpec(alpaca, {.valueBool = true})});
    if (const auto worker = Cast<Worker>(m_equipOwner))
        Bus::TriggerEventGeneric(EventName::RenderDynamicHumanToUI, {EventArgSpec(worker)});
}

void UI_EquipItemUI::TryOn() const {
    if (const auto alpaca = Cast<Alpaca>(m_equipOwner))
        Bus::TriggerEventGeneric(
            EventName::RenderDynamicAlpacaToUI,
            {EventArgSpec(AlpacaUIRendererBehavior::Wearing(*alpaca, *equipment1), {.valueBool = true})});
    if (const auto worker = Cast<Worker>(m_equipOwner); worker && !IsWorn())
        Bus::TriggerEventGeneric(
            EventName::RenderDynamicHumanToUI,
            {EventArgSpec(HumanUIRendererBehavior::Wearing(*worker, *equipment1, equipment2.get()))});
}

void UI_EquipItemUI::ShowPlaces(bool mayChoose) {
    m_mayChoose = mayChoose;
    const auto worker = Cast<Worker>(m_equipOwner);
    const auto slots = worker ? worker->Equipment().EquipSlots : std::vector<EquippmentSlot>();
    const auto emptied = IsWorn() ? equipment1 : equipment2;
    for (std::size_t i = 0; i < m_places.size(); ++i) {
        const auto worn = i < slots.size() ? slots::ItemIn(slots[i]) : nullptr;
        Object& place = *m_places[i];
        place.SetActive(i < slots.size());
        place.Find("Thing")->SetActive(worn != nullptr);
        place.Find("Free")->SetActive(!worn);
        place.Find("Halo")->SetActive(worn && worn == emptied);
        if (worn) place.Find("Thing")->Get<UI_PickButton>()->SetIcon(worn);
    }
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

    ShowPlaces(equipment2 && !args[0].valueBool);
    TryOn();

    m_title->SetText(LocaHelper::GetItemName(equipment1->ItemTypeName()));
    m_offered->SetIcon(equipment1);
    m_wornSide->SetActive(equipment2 != nullptr);
    m_arrow->SetActive(equipment2 != nullptr);
    m_offeredLevel->SetText(std::to_string(equipment1->Level()));
    if (equipment2) {
        m_worn->SetIcon(equipment2);
        m_wornLevel->SetText(std::to_string(equipment2->Level()));
    }
    const bool isMine = m_equipOwner->Owner() == InventoryOwner::Me, isWorn = IsWorn();
    if (isWorn)
        m_stats->Show(StatsOf(equipment1));
    else
        m_stats->Compare(StatsOf(equipment2), StatsOf(equipment1));
    ShareHeight();
    m_offered->object().Parent()->Find("Words")->SetActive(!isWorn);  // "Goes on"
    m_equipButton->SetActive(isMine && !isWorn);
    const bool isWearing = !Cast<Booth>(m_equipOwner);  // a stall wears nothing
    m_equipWords->SetText(LocaHelper::GetSingleWord(equipment2 ? "Swap" : isWearing ? "PutOn" : "SetUp"));
    if (!IsTaught() || !isWorn) m_unequipButton->SetActive(isMine && isWorn);
    gear_line::Show(*m_gearButton, *gearPowerLevel, *equipment1);
}

/// Few changes leave the height to both things; many are scrolled.
void UI_EquipItemUI::ShareHeight() {
    constexpr float Row = 94, Most = 3;
    const auto rows = std::ranges::count_if(m_stats->m_statDisplayElements,
                                            [](const auto& element) { return element->object().IsActiveSelf(); });
    m_changes->SetHeight(std::min(float(rows), Most) * Row);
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
        return TellInPanel(LocaHelper::GetFeedbackMessageHeader("CantUseItemLevelTooHigh"),
                           LocaHelper::GetFeedbackMessageText("CantUseItemLevelTooHigh", most));
    const bool wearsOnlyOwn = dynamic_cast<const Worker*>(m_equipOwner.get()) || Cast<Alpaca>(m_equipOwner);
    if (equipment2 && wearsOnlyOwn)
        for (auto& slot : Wearer().Equipment().EquipSlots)
            if (slot.DynID == equipment2->UniqueID) slots::Release(slot);
    Wearer().EquipItem(equipment1);
    if (IsTaught() && Cast<Booth>(m_equipOwner))
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "SWAD", 1);
    if (Cast<Worker>(m_equipOwner) && equipment1->Level() > 1 && IsWorn())  // better than those of the start
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "SWAS", 1);
    PlaySound(SoundType::UI_Click_Nr2);

    Tell(HintStep::TRIGGEREQUIPITEMBUTTON);
    ScreenCancel();
    Bus::TriggerEvent(EventName::UpdateUI);
    Inventory::Instance().SaveInventory(false);
    Tell(Trigger::TRIGGEREQUIPITEMBUTTON);
}

}  // namespace tundrel
