#include "ui/characters/alpaca/ui_breeding_panel.h"

#include <utility>

#include "economy/process_manager.h"
#include "economy/progress_manager.h"
#include "engine/input/pointer.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/base_room.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/dynamic_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "online/firebase_manager.h"
#include "ui/characters/widgets/sounds.h"
#include "ui/framework/panel_event.h"
#include "ui/framework/panel_example.h"
#include "ui/framework/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const KnownType<UI_BreedingPanel> nest("UI_BreedingPanel");
const auto newborn = KnownType<UI_BreedingResultPanel>("UI_BreedingResultPanel")
                         .Call<&UI_BreedingResultPanel::OnSubmitButtonClick>("OnSubmitButtonClick");

const PanelEvent<UI_Director> opensNest(EventName::PopupBreeding, [](UI_Director& ui, const EventArgs& args) {
    ui.Open(ui.BreedingUIPanel);
    ui.BreedingUIPanel->SetBreedAnimation(args);
});
const PanelEvent<UI_Director> opensResult(EventName::OpenBreedingResultUI, [](UI_Director& ui, const EventArgs& args) {
    if (ui.IsOnTop(ui.BreedingUIPanel)) ui.goBackToPreviousMenuPanel(true);
    ui.setActiveMenuPanel(*ui.BreedingResultUIPanel, true);
    ui.BreedingResultUIPanel->setUIAlpacaStyle(args);
});

Shared<Alpaca> ExampleBaby(std::string_view type, InventoryOwner owner) {
    const auto look = Inventory::Instance().GetRandomLookByRarity(Rarity::rare);
    const auto baby = Alpaca::Create(0, 3, std::string(type), true, Customview{look}, owner);
    baby->SetRarity(Rarity::rare);
    baby->SetName("Pico");
    baby->SetGridID(DynamicManager::Instance->EnterenceGrid);
    return baby;
}
const PanelExample nestExample("Breeding", [] {
    const auto baby = ExampleBaby(Alpaca::BABY_KEY, InventoryOwner::Breeding);
    Bus::TriggerEventGeneric(EventName::PopupBreeding, {EventArg{.ID = int(baby->UniqueID)}, EventArg{}, EventArg{}});
});
const PanelExample newbornExample("BreedingResult", [] {
    const auto baby = ExampleBaby(Alpaca::CHILD_KEY, InventoryOwner::Me);
    Bus::TriggerEventGeneric(EventName::OpenBreedingResultUI,
                             {EventArg{.ID = int(baby->UniqueID)}, EventArg{}, EventArg{}});
});

constexpr int NestClosed = -35, ResultClosed = -55;  // steps that lessons wait for
void Tell(int lesson) { Bus::TriggerEventGeneric(EventName::NextTutorialStep, {EventArg{.ID = lesson}}); }

}  // namespace

// --- The nest

void UI_BreedingPanel::SetBreedAnimation(const EventArgs& args) {
    m_args = args;
    m_isHurried = false;
    Bus::TriggerEventGeneric(EventName::SelectBuildingRoom, {EventArg{}});
    const auto baby = Cast<Alpaca>(Inventory::Instance().GetItemByID(uint(args[0].ID)));
    if (baby && baby->Owner() == InventoryOwner::Breeding) MoveIn(baby);
    if (ProcessManager::Instance) ProcessManager::Instance->DisableViews();
    StopAll();
    Start(Wobble());
}

void UI_BreedingPanel::MoveIn(const Shared<Alpaca>& baby) {
    const auto building = baby->GetPlacedBuilding();
    const auto room = building && building->SpawnedMesh ? building->SpawnedMesh->Get<BaseRoom>() : nullptr;
    baby->SetRoomIndex(-1);
    baby->ChangeOwner(InventoryOwner::Me, false);
    FirebaseManager::sendFirebaseAnalyticsEvents(
        "alpaca_born", {{"type", NameOf(baby->ItemRarity())},
                        {"skills", std::to_string(baby->SkillLevel().CombatLevel + baby->SkillLevel().ProduceLevel)},
                        {"power", std::to_string(baby->GetTradingPower())}});
    baby->changeItemType(std::string(Alpaca::CHILD_KEY), room ? room->object().WorldPosition() : Vec3(0));
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "BreedBaby", 1);
    if (room) room->ReassignEvents();
    if (NavigationManager::Instance) NavigationManager::Instance->StopMovement(baby->UniqueID);
    Inventory::Instance().SaveInventory(false);
}

void UI_BreedingPanel::Frame() {
    if (input::GetPointer().isDown) m_isHurried = true;
}

Routine UI_BreedingPanel::Wobble() {
    constexpr float BreedingAnimationTime = 3;
    m_burst->SetActive(false);
    m_nest->SetScale(Vec3(1));
    PlaySound(SoundType::Alpaca_NewBornRevealSymbolClick);
    auto wobbling = Tween::Sequence();
    for (int i = 1; i <= 6; ++i)
        wobbling.Append(Tween::ShakeRotation(*m_nest, {0, 0, 1.5f * float(i)}, 0.32f)).Interval(0.18f);
    for (float passed = 0; passed < BreedingAnimationTime && !m_isHurried; passed += 1.0f / 30)
        co_await Seconds(1.0f / 30);
    wobbling.Kill();
    m_nest->SetRotationZ(0);
    Tween::Scale(*m_nest, 1.15f, 0.2f);
    co_await Seconds(0.2f);
    m_burst->SetActive(true);
    PlaySound(SoundType::Alpaca_NewBornReveal);
    co_await Seconds(0.15f);
    Bus::TriggerEventGeneric(EventName::OpenBreedingResultUI, m_args);
}

void UI_BreedingPanel::Hidden() {
    if (ProcessManager::Instance) ProcessManager::Instance->EnableViews();
    Bus::TriggerEvent(EventName::SetAllAlpacaVisable);
    Tell(NestClosed);
}

// --- The newborn

void UI_BreedingResultPanel::setUIAlpacaStyle(const EventArgs& args) {
    m_baby = Cast<Alpaca>(Inventory::Instance().GetDynamic(uint(args[0].ID)));
    if (!m_baby) return OnSubmitButtonClick();
    m_stage->SetAlpaca(m_baby);
    m_nameText_InputField->Show(m_baby, m_baby->Owner() == InventoryOwner::Me);
    m_rarityCard->SetRarity(m_baby->ItemRarity());
    m_burst->SetActive(false);
    m_burst->SetActive(true);
    PlaySound(SoundType::Alpaca_Reaction_Sound);
}

void UI_BreedingResultPanel::Hidden() {
    if (m_baby && NavigationManager::Instance) NavigationManager::Instance->StartMovement(m_baby->UniqueID);
    m_baby = nullptr;
    Tell(ResultClosed);
    Bus::TriggerEvent(EventName::UpdateAlpacaCount);
}

}  // namespace tundrel
