#include "ui/characters/others/ui_human.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/base_room.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/jobs/process_manager.h"
#include "framework/ask_to_proceed.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/booth_table.h"
#include "items/combat_stats.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/slots.h"
#include "items/kinds/worker.h"
#include "trading/outcome/special_event_save.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/explain.h"
#include "ui/characters/widgets/where_is.h"
#include "ui/rooms/room_picture.h"
#include "ui/ui_director.h"
#include "ui/ui_director_trading.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_Human>()
                       .Call<&UI_Human::OnFireButtonClick>()
                       .Call<&UI_Human::OnPowerButtonClick>()
                       .Call<&UI_Human::OnLockedInventoryButtonClick>();

template <class Navigator>
void OpenSheet(Navigator& ui, const EventArgs& args) {
    ui.HumanUIPanel->setHumanInformation(args.Value<Shared<Worker>>(0), args[0].valueBool);
    ui.Open(ui.HumanUIPanel);
}
const PanelEvent<UI_Director> onFarm(EventName::OpenHumanUI, &OpenSheet<UI_Director>);
const PanelEvent<UI_DirectorTrading> atMarket(EventName::OpenHumanUI, &OpenSheet<UI_DirectorTrading>);

const PanelExample example("Human",
                           [] { Bus::TriggerEventGeneric(EventName::OpenHumanUI, {EventArgSpec(ExampleWorker())}); });

}  // namespace

void UI_Human::Created() {
    Bus::StartListening(EventName::UpdateUI, this, &UI_Human::OnUpdateUI);
    m_inventoryPanel->Dress = [this](UI_PickButton& cell) {
        const bool isCompared = PanelNavigator::Instance->currentActivePanel != this;
        cell.itemUIElement().ShowAsChosen(isCompared && m_choice.IsChosen(cell.GetItem()));
    };
    Bus::StartListeningGeneric(EventName::UpdateInventoryItem, this, &UI_Human::UpdateElement);
    Bus::StartIDListening(EventName::ChangeHumanSlot, this, &UI_Human::ChangeSelectionSlot);
    for (const auto& cell : m_PickButtons)
        cell->button().OnClick.Add([this, cell] { EquipChoice::ShowWorn(m_worker, cell->GetItem()); });
}

void UI_Human::Shown() {
    if (!m_worker) return;
    Bus::TriggerEventGeneric(EventName::RenderDynamicHumanToUI, {EventArgSpec(m_worker)});
    init();
    ShowHud(false);
}

void UI_Human::Hidden() {
    Bus::TriggerEvent(EventName::UpdateBoothUI);
    Tell(Trigger::ClOSEHUMANUI);
}

void UI_Human::OnUpdateUI() {
    if (m_worker && object().IsActive() && !NameText->IsWriting()) init();
}

void UI_Human::UpdateElement(const EventArgs& args) {
    if (!object().IsActive()) return;
    if (auto* stored = dynamic_cast<IStoreable*>(args.Value<Shared<Item>>(0).get())) stored->SetNewState(false, true);
    OnUpdateUI();
}

void UI_Human::ChangeSelectionSlot(int slot) {
    if (m_worker && object().IsActive()) m_choice.ChangeSelectionSlot(m_worker, slot, *m_inventoryPanel);
}

// --- What it shows

void UI_Human::setHumanInformation(const Shared<Worker>& worker, bool cannotFire) {
    if (worker != m_worker) {
        m_choice.Reset();
        m_currentPower = 0;
    }
    m_worker = worker;
    m_cannotFireHuman = cannotFire;
    init();
    TellLesson(worker->UniqueID);
}

void UI_Human::init() {
    const bool isMine = m_worker->Owner() == InventoryOwner::Me;
    const auto& skill = m_worker->SkillLevel();
    NameText->Show(m_worker, isMine);
    Text_Skills_Trading->setSkill(SkillsDisplayElement::Skill::Trading, skill.CombatLevel);
    ShowProduction(Text_Skills_Production, skill);
    m_stats->Show(m_worker->GetEquippedCombatStats());
    ShowPower();
    ShowPlace();
    ShowSlots();

    HumanFireButton->object().SetActive(isMine);
    HumanFireButton->SetInteractable(!m_cannotFireHuman &&
                                     Inventory::Instance().GetWorker(InventoryOwner::Me).size() > 1);
    m_low->SetActive(isMine);
    m_guest->SetActive(m_worker->Owner() == InventoryOwner::Init);  // waits at the gate to be carried in
    m_stage->StandOn(isMine);
    if (!isMine) return m_inventoryPanel->Clear();
    const auto pick = [this](const Shared<Item>& item) {
        const auto product = Cast<FarmProduct>(item);
        m_choice.Pick(m_worker, item, product ? m_worker->GetBestSlotForSwap(*product) : -1, *m_inventoryPanel);
    };
    m_inventoryPanel->Init(ItemFilterType::AllUnassignedProducts, pick, true, &m_worker->Equipment(),
                           skill.CombatLevel);
}

void UI_Human::ShowPower() {
    const int power = GetTradingPower(*m_worker);
    if (m_currentPower != 0 && m_currentPower < power && object().IsActive()) {
        Tween::Sequence()
            .Append(Tween::Scale(m_powerButton->object(), 1.2f, 0.12f))
            .Append(Tween::Scale(m_powerButton->object(), 1, 0.2f));
        m_stage->Cheer();
    }
    m_currentPower = power;
    m_powerText->SetText(BaseRessourcesManager::RessourceFormating(power));
}

/// A look into the room that he works in, or the farm.
void UI_Human::ShowPlace() {
    constexpr float Window = 500;
    const auto room = m_worker->GetPlacedBuilding();
    const std::string type = room ? room->ItemTypeName() : "";
    const bool hasRoom = bool(sprites::Find("room-" + type));
    m_where->SetActive(m_worker->Owner() == InventoryOwner::Me);
    m_place->SetText(WhereIs(*m_worker));
    for (const auto& image : {m_room, m_things}) image->SetSprite("");
    if (hasRoom) ShowRoom(type, std::max(1.0f, Window / RoomWidth(type)), *m_room, *m_things);
    m_sign->SetSprite(!hasRoom ? "meadow-window" : type == "BoothShowcase" ? "item-Booth" : "");
}

void UI_Human::ShowSlots() {
    const auto& slots = m_worker->Equipment().EquipSlots;
    for (std::size_t i = 0; i < m_PickButtons.size(); ++i) {
        const auto worn = i < slots.size() ? slots::ItemIn(slots[i]) : nullptr;
        m_PickButtons[i]->object().SetActive(worn != nullptr);
        m_freeSlots.at(i)->SetActive(i < slots.size() && !worn);
        if (worn) m_PickButtons[i]->SetIcon(worn);
    }
}

// --- What its buttons do

void UI_Human::OnPowerButtonClick() { ExplainPower(*m_powerButton->object().Get<Rect>()); }

void UI_Human::OnLockedInventoryButtonClick() { TellInPanel("LockedHumanWareSlot"); }

void UI_Human::OnFireButtonClick() {
    AskPlayer(LocaHelper::GetFeedbackMessageText("AreYouSureFireHuman"), [this] { Fire(); });
}

/// What he wore stays here; he walks to the gate and is gone.
void UI_Human::Fire() {
    const auto worker = m_worker;
    if (!worker || worker->Owner() != InventoryOwner::Me) return;
    Bus::TriggerEvent(EventName::CloseAllPanels);
    for (auto& slot : worker->Equipment().EquipSlots) slots::Release(slot);
    if (ProcessManager::Instance) ProcessManager::Instance->RemoveAllEventsDynamicID(worker->UniqueID);
    const auto building = worker->GetPlacedBuilding();
    if (const auto room = BaseRoom::Of(building)) {
        room->ExitRoom(worker);
        room->RemoveWorkerFromRoom(*worker);
    }
    worker->ChangeOwner(InventoryOwner::DeleteOnInit, true);
    if (NavigationManager::Instance) NavigationManager::Instance->SendMoveableToGateAndDelete(worker);
    const auto visitors = SpecialEventSaveGame::Change([](auto& record) { ++record.FiredHumanCounter; });
    Report("employee_fired", {{"fired_employee_num", visitors.FiredHumanCounter}});
}

}  // namespace tundrel
