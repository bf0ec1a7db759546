#include "ui/characters/alpaca/ui_breeding_panel.h"

#include <utility>

#include "core/calls.h"
#include "core/lessons.h"
#include "core/report.h"
#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "engine/app/system.h"
#include "engine/scene/feel.h"
#include "engine/scene/type.h"
#include "farm/base_room.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/dynamic_manager.h"
#include "farm/jobs/process_manager.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "online/firebase_manager.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<UI_BreedingPanel> nest;
const auto newborn = KnownType<UI_BreedingResultPanel>().Call<&UI_BreedingResultPanel::OnSubmitButtonClick>();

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
const PanelExample newbornExample(
    "BreedingResult",
    [] {
        const auto baby = ExampleBaby(Alpaca::CHILD_KEY, InventoryOwner::Me);
        Bus::TriggerEventGeneric(EventName::OpenBreedingResultUI,
                                 {EventArg{.ID = int(baby->UniqueID)}, EventArg{}, EventArg{}});
    },
    2.5f);

constexpr float Deep = -220, High = 20;  // where the baby lies, and where it stands
constexpr float HeadsLeft = 26;          // so its face is in the middle

}  // namespace

// --- The nest

void UI_BreedingPanel::SetBreedAnimation(const EventArgs& args) {
    m_args = args;
    BePatient();
    SelectNoRoom();
    const auto baby = Cast<Alpaca>(Inventory::Instance().GetItemByID(uint(args[0].ID)));
    CheckReview();
    if (baby && baby->Owner() == InventoryOwner::Breeding) {
        if (GameDataManager::Instance->CanMakeReview) MakeSpecial(*baby);
        MoveIn(baby);
    }
    if (baby) m_stage->SetAlpaca(baby);
    if (ProcessManager::Instance) ProcessManager::Instance->DisableViews();
    CloseNest();
    StopAll();
    Start(Wobble());
}

/// Who knows the game a little and has not been asked yet may be asked what he thinks of it.
void UI_BreedingPanel::CheckReview() {
    if (IsTaught()) return;
    GameDataManager::Instance->CanMakeReview =
        !FirebaseManager::Instance->HasAskedForReview() && opens::Review.IsReached();
}

/// The baby before that question is rare at least.
void UI_BreedingPanel::MakeSpecial(Alpaca& baby) {
    if (baby.ItemRarity() >= Rarity::rare) return;
    const auto look = baby.GetCustomView() ? baby.GetCustomView()->GetFullLook() : FullLook{};
    baby.SetRarity(Rarity::rare);
    baby.SetStats({ItemFactory::Instance->createLook(look, look, Rarity::rare, 1)});
    baby.SetEffect(Alpaca::GetRandomEffect(Rarity::rare, int(baby.Level())));
    baby.SetCombatStats(Alpaca::GetCombatValues(baby.alpacaEffect.has_value(), Rarity::rare,
                                                uint(baby.SkillLevel().CombatLevel),
                                                GamedataHandler::GetAlpacaStatTemplateData(int(baby.Level())), false));
}

void UI_BreedingPanel::MoveIn(const Shared<Alpaca>& baby) {
    const auto building = baby->GetPlacedBuilding();
    const auto room = BaseRoom::Of(building);
    baby->SetRoomIndex(-1);
    baby->ChangeOwner(InventoryOwner::Me, false);
    Report("alpaca_born", {{"type", NameOf(baby->ItemRarity())},
                           {"skills", baby->SkillLevel().CombatLevel + baby->SkillLevel().ProduceLevel},
                           {"power", baby->GetTradingPower()}});
    baby->changeItemType(std::string(Alpaca::CHILD_KEY), room ? room->object().WorldPosition() : Vec3(0));
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "BreedBaby", 1);
    if (room) room->ReassignEvents();
    if (NavigationManager::Instance) NavigationManager::Instance->StopMovement(baby->UniqueID);
    Inventory::Instance().SaveInventory(false);
}

void UI_BreedingPanel::CloseNest() {
    m_burst->SetActive(false);
    m_hop.Complete();
    for (const auto& part : {m_nest, m_top}) {
        Tween::KillAll(*part);
        part->SetScale(Vec3(1));
        part->SetRotationZ(0);
    }
    m_top->Get<Rect>()->SetPosition({0, 0});
    Object& baby = m_stage->object();
    Tween::KillAll(baby);
    baby.Get<Rect>()->SetPosition({0, Deep});
    baby.Get<RawImage>()->Visible = false;  // nobody's ear sticks out of closed wool
}

/// The wool is lifted, and two ears and an eye are there for a moment.
void UI_BreedingPanel::Peep(float height, float seconds) {
    Object& baby = m_stage->object();
    const auto picture = baby.Get<RawImage>();
    picture->Visible = true;
    const float rest = baby.Position().y, cover = m_top->Position().y;
    Tween::Sequence()
        .Append(Tween::MoveY(baby, rest + height, 0.2f).Ease(Ease::OutBack))
        .Join(Tween::MoveY(*m_top, cover + height + 20, 0.2f).Ease(Ease::OutBack))
        .Join(Tween::Turn(*m_top, 7, 0.2f))
        .Interval(seconds)
        .Append(Tween::MoveY(baby, rest, 0.12f).Ease(Ease::InQuad))
        .Join(Tween::MoveY(*m_top, cover, 0.16f).Ease(Ease::InQuad))
        .Join(Tween::Turn(*m_top, 0, 0.16f))
        .OnEnd([picture] { picture->Visible = false; });
}

Routine UI_BreedingPanel::Wobble() {
    PlayLongSound(SoundType::Alpaca_NewBornRevealSymbolClick);
    co_await Wait(0.5f);
    if (!WasHurried()) m_hop = feel::Hop(*m_nest, 10);
    co_await Wait(0.6f);
    if (!WasHurried()) Peep(90, 0.3f);
    co_await Wait(0.9f);
    if (!WasHurried()) Peep(150, 0.45f);
    co_await Wait(1);
    m_hop.Complete();
    m_hop = Tween::Scale(*m_nest, {1.16f, 0.78f, 1}, 0.16f);  // a deep breath
    co_await Seconds(0.2f);
    m_burst->SetActive(true);
    PlayLongSound(SoundType::Alpaca_NewBornReveal);
    Tween::Scale(*m_nest, 1, 0.1f);
    co_await Seconds(0.1f);
    co_await UntilOnTop();
    Bus::TriggerEventGeneric(EventName::OpenBreedingResultUI, std::exchange(m_args, {}));
}

/// Whoever returns to it from another panel sees it from the beginning.
void UI_BreedingPanel::Shown() {
    Moment::Shown();
    if (m_args.size() > 0) Start(Wobble());
}

void UI_BreedingPanel::Hidden() {
    Moment::Hidden();
    CloseNest();
    if (ProcessManager::Instance) ProcessManager::Instance->EnableViews();
    Bus::TriggerEvent(EventName::SetAllAlpacaVisable);
    Tell(Trigger::CLOSEBREEDINGPANEL);
}

// --- The newborn

void UI_BreedingResultPanel::setUIAlpacaStyle(const EventArgs& args) {
    m_baby = Cast<Alpaca>(Inventory::Instance().GetDynamic(uint(args[0].ID)));
    if (!m_baby) return OnSubmitButtonClick();
    m_stage->SetAlpaca(m_baby);
    m_nameText_InputField->Show(m_baby, m_baby->Owner() == InventoryOwner::Me);
    m_rarityCard->SetRarity(m_baby->ItemRarity());
    LeapOut();
    PlaySound(SoundType::Alpaca_Reaction_Sound);
}

/// The light side of a rarity's colour.
static Color Morning(Rarity rarity) {
    return Color::Hex(rarity == Rarity::rare ? 0xA3CDE3 : rarity == Rarity::epic ? 0xC5B0DA : 0xF8D077);
}

/// In the colour of what it is; those who watch hop with it.
void UI_BreedingResultPanel::LeapOut() {
    constexpr auto Rose = Color::Hex(0xF5B3A6), Milk = Color::Hex(0xFFF9EE);
    const Rarity rarity = m_baby->ItemRarity();
    m_burst->SetActive(false);
    m_burst->SetActive(true);
    m_flash->SetColor(Milk);
    Tween::Fade(*m_flash, 0, 0.45f);
    m_sky->SetColor(Rose);
    if (rarity >= Rarity::rare) Tween::Tint(*m_sky, Morning(rarity), 0.6f);

    Object& baby = m_stage->object();
    Tween::KillAll(baby);
    baby.Get<Rect>()->SetPosition({HeadsLeft, Deep});
    Tween::Sequence()
        .Append(Tween::MoveY(baby, baby.Position().y + High - Deep + 90, 0.26f))
        .Append(Tween::MoveY(baby, baby.Position().y + High - Deep, 0.18f).Ease(Ease::InQuad))
        .Append(Tween::Scale(baby, {1.06f, 0.92f, 1}, 0.07f))
        .Append(Tween::Scale(baby, 1, 0.25f).Ease(Ease::OutBack));
    for (const auto& [guest, delay] : {std::pair(m_hen, 0.15f), std::pair(m_chick, 0.3f)})
        Tween::Jump(*guest, guest->Position(), 46, 0.7f, 2).Delay(delay);
    Stamp(m_rarityCard->object(), 0.7f);
    PopUp(m_nameText_InputField->object(), 1);
    PopUp(*SubmitButton, 1.25f);
}

void UI_BreedingResultPanel::Hidden() {
    Moment::Hidden();
    const auto baby = std::exchange(m_baby, nullptr);
    if (baby && NavigationManager::Instance) NavigationManager::Instance->StartMovement(baby->UniqueID);
    if (baby && baby->GetSpawnedMesh() && !IsTaught())  // there it is now
        Bus::TriggerEventGeneric(EventName::ZoomToAlpaca, {EventArgSpec(baby)});
    Tell(Trigger::ClOSEBREEDRESULTUI);
    if (const auto game = GameDataManager::Instance; baby && game && game->CanMakeReview && app::IsOnline())
        game->TriggerReviewNextTime = true;
    Bus::TriggerEvent(EventName::UpdateAlpacaCount);
}

}  // namespace tundrel
