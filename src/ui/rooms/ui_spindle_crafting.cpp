#include "ui/rooms/ui_spindle_crafting.h"

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "ui/rooms/example_rooms.h"
#include "ui/rooms/ui_crafting_queue.h"
#include "ui/rooms/view_of_room.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_SpindleCrafting>("UI_SpindleCrafting")
                       .Call<&UI_SpindleCrafting::ClickOnCraft>("ClickOnCraft")
                       .Call<&UI_SpindleCrafting::InstantAllClick>("InstantAllClick")
                       .Call<&UI_SpindleCrafting::PressInfoButton>("PressInfoButton");

const PanelEvent<UI_Director> opens(EventName::OpenSpindleCraftingUI, [](UI_Director& ui, const EventArgs& args) {
    ui.Open(ui.SpindleUIPanel);
    ui.SpindleUIPanel->init(args.Value<Shared<Building>>(0));
    LookInBesideSheet(*args.Value<Shared<Building>>(0));
});

const PanelExample example("Spindle", [] {
    const auto spindle = ExampleRoom("Spindle", 3);
    RawMaterial::GiveToPlayer("Wool", 140, {});
    Bus::TriggerEventGeneric(EventName::OpenSpindleCraftingUI, {EventArgSpec(spindle)});
    const auto panel = UI_Director::Get().SpindleUIPanel;
    panel->ClickOnCraft();
    panel->ClickOnCraft();
});

constexpr const char *Wool = "Wool", *Yarn = "Yarn";

}  // namespace

void UI_SpindleCrafting::Created() {
    Bus::StartListening(EventName::UpdateSpindleQueue, this, &UI_SpindleCrafting::InitQueueElements);
    m_queue->OnTap.Add([this](int index) { TakeDown(index); });
}

const SpindleInfoData& UI_SpindleCrafting::Portion() const {
    return GamedataHandler::GetSpindleInfoData(*m_selectedBuilding, 0);
}

void UI_SpindleCrafting::init(const Shared<Building>& spindle) {
    m_selectedBuilding = spindle;
    const auto& portion = Portion();
    m_title->SetText(LocaHelper::GetRoomName(spindle->ItemTypeName()));
    m_yarn->SetText("+" + std::to_string(portion.ProducedYarn));
    m_time->SetText(KVRUtils::ConvertSecToFormat(int(portion.TimeToProduce * 60), 2));
    InitQueueElements();
}

void UI_SpindleCrafting::InitQueueElements() {
    if (!m_selectedBuilding) return;
    const auto jobs = Jobs();
    const int cost = Portion().WoolCost;
    ShowCost(*WoolCostText, std::to_string(cost), Inventory::Instance().GetCountByType(Wool) >= cost);
    m_queue->Show(jobs);
    ButtonPanelRight->SetActive(jobs.IsAnyRunning());
    CraftingButton->SetInteractable(jobs.Count() < m_queue->Places());
}

void UI_SpindleCrafting::Frame() {
    if (!m_selectedBuilding || !ButtonPanelRight->IsActiveSelf()) return;
    const auto jobs = Jobs();
    const int price = jobs.InstantPrice();
    ShowCost(*InstantAllCostText, std::to_string(price),
             BaseRessourcesManager::Instance->CanPurchaseWithPremium(price));
    if (!jobs.IsAnyRunning()) InitQueueElements();
}

void UI_SpindleCrafting::ClickOnCraft() {
    const auto& portion = Portion();
    if (Inventory::Instance().GetCountByType(Wool) < portion.WoolCost)
        return TellInPanel("NotEnoughWool", MessageKind::GOTOSHEARINGMESSAGE);
    auto jobs = Jobs();
    if (jobs.Count() >= m_queue->Places()) return;
    jobs.Add({.craftLinks = TakeFromStacks(Wool, portion.WoolCost),
              .ItemToCraft = Yarn,
              .CraftedAmount = portion.ProducedYarn,
              .AVGLevel = 1,
              .CraftingType = CraftingData::Kind::Yarn},
             {.valueString = Yarn, .valueInt = 1});
    InitQueueElements();
}

/// What is ready flies into the bag, the rest becomes wool again.
void UI_SpindleCrafting::TakeDown(int index) {
    auto jobs = Jobs();
    if (jobs.IsReady(index)) {
        if (const auto flights = PressableButtonSubmitManager::Instance)
            flights->SpawnResourceItemParticle(Yarn, Portion().ProducedYarn);
        jobs.Collect(index);
    } else {
        jobs.CallOff(index);
    }
    InitQueueElements();
}

void UI_SpindleCrafting::InstantAllClick() {
    if (Jobs().FinishAll()) Bus::TriggerEvent(EventName::UpdateSpindleQueue);
}

void UI_SpindleCrafting::PressInfoButton() {
    const Shared<Item> yarn = std::make_shared<RawMaterial>(0, Yarn, 1, InventoryOwner::Me);
    Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(yarn)});
}

}  // namespace tundrel
