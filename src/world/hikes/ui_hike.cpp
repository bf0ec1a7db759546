#include "world/hikes/ui_hike.h"

#include <utility>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/base/strings.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "farm/dynamic_manager.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/ui_director.h"
#include "world/hikes/hike_map_behavior.h"
#include "world/hikes/hike_overlay_timer.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const KnownType<UI_HikeNavButton> knownTab("UI_HikeNavButton");
const KnownType<UIAlpacaHikeButton> knownAlpaca("UIAlpacaHikeButton");
const auto known = KnownType<UI_Hike>("UI_Hike")
                       .Call<&UI_Hike::OnCloseButtonClick>("OnCloseButtonClick")
                       .Call<&UI_Hike::OnStartHikeButtonClick>("OnStartHikeButtonClick");

const PanelEvent<UI_Director> opens(EventName::OpenAlpacaHikeUI_V2, [](UI_Director& ui) {
    ui.closeAllOpenPanels();
    ui.setActiveMenuPanel(*ui.HikePanel_V2, true);
});
const PanelEvent<UI_Director> closes(EventName::CloseAlpacaHikeUI_V2, [](UI_Director& ui) {
    if (ui.IsShown(ui.HikePanel_V2)) ui.closeAllOpenPanels();
});

void ShowExample(const std::function<void(HikeSaveElement&)>& begin) {
    if (!HikeMapBehavior::Instance) Template("scenes/hikes").Copy().SetPosition({0, 1000, 0});
    auto& hikes = *HikeMapBehavior::Instance;
    begin(hikes.GetHikeSaveElement(0));
    hikes.SaveHike();
    hikes.LoadMaps();
    Bus::TriggerEvent(EventName::OpenAlpacaHikeUI_V2);
}
/// Somebody has found the first thing and comes to where the way forks.
const PanelExample example("Hike", [] {
    const auto hiker = ExampleAlpaca();
    hiker->ChangeOwner(InventoryOwner::Hikeing, true);
    ShowExample([&](HikeSaveElement& hike) {
        constexpr int Length = 4 * 3600, Walked = Length * 16 / 100;
        hike.Begin(hiker->UniqueID, HikeMapBehavior::Now().AddSeconds(-Walked), Length);
    });
});
/// Some of the herd have nothing to do.
const PanelExample choice("Hike-Choice", [] {
    ExampleAlpaca();
    auto& inventory = Inventory::Instance();
    for (const auto& back : inventory.GetAlpacas(true, InventoryOwner::Hikeing))
        back->ChangeOwner(InventoryOwner::Me, true);
    for (const auto rarity : {Rarity::rare, Rarity::uncommon, Rarity::epic})
        DynamicManager::Instance->SpawnAlpacaInEntrance(4, rarity, Customview{inventory.GetRandomLookByRarity(rarity)},
                                                        InventoryOwner::Me);
    ShowExample([](HikeSaveElement& hike) { hike.End(); });
    PanelExample::Then([] {
        Bus::TriggerEvent(EventName::OpenHikeAlpacaSelection);
        constexpr int Third = 2;
        world::Find<HikeAlpacaSelection>()->onAlpacaButtonClick(Third);
    });
});

constexpr auto Milk = Color::Hex(0xFFF9EE), Sand = Color::Hex(0xEFCC9E), Teal = Color::Hex(0x17898B),
               Cocoa = Color::Hex(0x5B3129), Butter = Color::Hex(0xF8D077);

struct Hike {
    const char* name;
    std::pair<int, int> opensAfter;  // biome and mission
    Color meadow;                    // where they stand when one chooses
};
const Hike Hikes[HikeMapBehavior::Count] = {{"BerryHill", {-1, 0}, Color::Hex(0x82A54D)},
                                            {"FoggyPass", {3, 0}, Color::Hex(0xDCECEA)},
                                            {"RainbowEnd", {6, 0}, Color::Hex(0x9CBD60)}};

}  // namespace

// --- The tabs

bool UI_HikeNavButton::CheckClick() const {
    const auto [biom, mission] = Hikes[m_hikeIndex].opensAfter;
    return biom < 0 || ProgressManager::Instance->AllreadyCompleted(biom, mission);
}

void UI_HikeNavButton::InitNavButton(int hikeIndex) {
    m_hikeIndex = hikeIndex;
    m_icon->SetSprite("hike-icon-" + std::to_string(hikeIndex + 1));
    const bool isOpen = CheckClick();
    LockedPanel->SetActive(!isOpen);
    BottomText->object().SetActive(isOpen);
    m_icon->SetColor(isOpen ? Color() : Color(1, 1, 1, 0.45f));
    UpdateIndicator();
    UpdateTimer();
}

/// The one that is seen hangs lower and is of the same paper as its picture.
void UI_HikeNavButton::ShowAsChosen(bool on) {
    constexpr float High = 112, Lower = 8;
    const bool isOpen = CheckClick();
    object().Get<Rect>()->SetHeight(High + (on ? Lower : 0));
    m_paper->SetColor(on ? Milk : isOpen ? Teal : Sand);
    m_face->object().SetActive(isOpen && !on);
    BottomText->SetColor(on ? Cocoa : Milk);
    m_indicator->Get<Image>()->SetColor(on ? Sand : Color());  // Milk isn't seen on Milk
}

void UI_HikeNavButton::UpdateIndicator() {
    const int claimable = HikeMapBehavior::Instance ? HikeMapBehavior::Instance->GetClaimableRewards(m_hikeIndex) : 0;
    m_indicator->SetActive(claimable != 0);
    m_count->SetText(std::to_string(claimable));
}

/// Where nobody walks it says where the way leads.
void UI_HikeNavButton::UpdateTimer() {
    if (!HikeMapBehavior::Instance) return;
    const auto& hike = HikeMapBehavior::Instance->GetHikeSaveElement(m_hikeIndex);
    BottomText->SetText(hike.IsOn() ? HikeOverlayTimer::TextOf(hike)
                                    : LocaHelper::GetHikeName(Hikes[m_hikeIndex].name));
}

void UI_HikeNavButton::Frame() {
    constexpr float Often = 0.5f;
    if ((updateTimer += clock::Delta()) <= Often) return;
    updateTimer = 0;
    UpdateIndicator();
    UpdateTimer();
}

// --- Those at the fence

void UIAlpacaHikeButton::SetupButton(const Shared<Alpaca>& alpaca, std::function<void()> ButtonAction) {
    m_alpaca = alpaca;
    m_name->SetText(alpaca->Name);
    m_button->OnClick.RemoveAll();
    m_button->OnClick.Add(std::move(ButtonAction));
    DeselectButton();
}

/// Who stands beyond the end of the shelf would be cut through.
bool UIAlpacaHikeButton::IsOnScreen() const {
    const auto& rect = *object().Get<Rect>();
    const auto& shelf = *object().Parent()->Parent()->Get<Rect>();
    const float right = rect.ToScreen(rect.Local().max()).x;
    return right > 0 && right <= shelf.ToScreen(shelf.Local().max()).x + 1;
}

void UIAlpacaHikeButton::Frame() {
    const bool isSeen = IsOnScreen();
    if (std::exchange(m_isSeen, isSeen) == isSeen) return;
    if (!isSeen) return m_figure->disableCamera();
    constexpr int LookBack = 2;  // the first ones; the others look to the gate
    if (object().Index() >= LookBack) m_figure->object().Get<RawImage>()->SetPart({{1, 0}, {-1, 1}});
    m_figure->SetAlpaca(m_alpaca);
}

void UIAlpacaHikeButton::SelectButton() {
    constexpr float Larger = 1.1f;
    m_ButtonPanel->SetColor(Butter);
    Tween::Scale(*m_plate, Larger, 0.2f).Ease(Ease::OutBack);
    Tween::Fade(*m_figure->object().Get<RawImage>(), 0, 0.15f);  // stands at the gate now
}

void UIAlpacaHikeButton::DeselectButton() {
    m_ButtonPanel->SetColor(Milk);
    for (Object* part : {&*m_plate, &m_figure->object()}) Tween::KillAll(*part);
    m_plate->SetScale(Vec3(1));
    m_figure->object().Get<RawImage>()->SetAlpha(1);
}

// --- The panel

void UI_Hike::Created() {
    Bus::StartListening(EventName::OpenHikeAlpacaSelection, this, &UI_Hike::openAlpacaSelection);
    for (int i = 0; i < int(uI_HikeNavButtons.size()); ++i)
        uI_HikeNavButtons[std::size_t(i)]->object().Get<Button>()->OnClick.Add([this, i] { OnHikeButtonClick(i); });
    m_stage->object().Get<RawImage>()->SetPart({{1, 0}, {-1, 1}});  // looks to where the way begins
    if (const auto cross = object().GetInChildren<UICloseButton>(true)) cross->SetEnabled(false);  // it leads further
}

void UI_Hike::Shown() { initHikeUI(); }

void UI_Hike::Hidden() {
    if (m_stageHome) cancelAlpacaSelection();
}

void UI_Hike::initHikeUI() {
    m_shownHike = -1;
    for (int i = 0; i < int(uI_HikeNavButtons.size()); ++i) uI_HikeNavButtons[std::size_t(i)]->InitNavButton(i);
}

void UI_Hike::Frame() {
    const int shown = HikeMapBehavior::Instance ? HikeMapBehavior::Instance->CurrentHike() : 0;
    if (std::exchange(m_shownHike, shown) == shown) return;
    for (int i = 0; i < int(uI_HikeNavButtons.size()); ++i) uI_HikeNavButtons[std::size_t(i)]->ShowAsChosen(i == shown);
}

void UI_Hike::OnCloseButtonClick() {
    if (m_selectAlpacaPanel->IsActiveSelf()) return cancelAlpacaSelection();
    GoToWorldMap();
}

void UI_Hike::OnHikeButtonClick(int hikeIdx) {
    if (hikeIdx >= int(uI_HikeNavButtons.size())) return;
    if (!uI_HikeNavButtons[std::size_t(hikeIdx)]->CheckClick())
        return TellPlayer(LocaHelper::GetPhrase("HikeIsLocked"));
    cancelAlpacaSelection();
    Bus::TriggerEventWithID(EventName::SwitchHike, hikeIdx);
}

// --- Who goes

void UI_Hike::openAlpacaSelection() {
    if (!CanSpareSomebody()) return;
    const auto& ui = UI_Director::Get();
    if (ui.IsOnTop(ui.ItemUIPanel)) Bus::TriggerEvent(EventName::ScreenCancel);  // what he looked at lies over the gate
    const auto& hike = Hikes[HikeMapBehavior::Instance->CurrentHike()];
    m_gateText->SetText(LocaHelper::GetPhrase("WhoComesAlong"));
    m_time->SetText(std::string(Trim(KVRUtils::ConvertSecToFormat(HikeMapBehavior::Instance->SecondsToWalk(), 2))));
    m_stage->disableCamera();
    m_nobodyYet->SetActive(true);
    for (const auto& paper : m_meadow) paper->SetColor(hike.meadow);
    HikeMapBehavior::Instance->ShowWay(false);
    ShowWhoCouldGo();
    const auto& view = *ScrollView->Get<Rect>();
    const float herdWidth = SelectButton_Alpaca->Get<Rect>()->Width() * float(m_alpacas.size());
    m_emptyFence->SetActive(herdWidth < view.Width());  // each brings a piece of the fence along
    ScrollView->SetActive(!m_alpacas.empty());
    NoAlapacasAvailablePanel->SetActive(m_alpacas.empty());
}

void UI_Hike::onAlpacaButtonClick(int idx) {
    if (m_stageHome) return;  // somebody sets off
    HikeAlpacaSelection::onAlpacaButtonClick(idx);
    m_gateText->SetText(selectedAlpaca->Name);
    m_nobodyYet->SetActive(false);
    m_stage->SetAlpaca(selectedAlpaca);
}

void UI_Hike::OnStartHikeButtonClick() {
    if (!selectedAlpaca) return;
    for (const auto& tab : uI_HikeNavButtons) tab->UpdateTimer();
    Bus::TriggerEventGeneric(EventName::SelectAlpacaForHike, {EventArgSpec(std::exchange(selectedAlpaca, nullptr))});
    SetOff();
}

/// On the way already, and seen off: out through the gate.
void UI_Hike::SetOff() {
    constexpr float Running = 2, Far = 460, Time = 0.7f;
    m_startHikeButton->SetInteractable(false);
    m_stage->SetWalkSpeed(Running);
    Object& hiker = m_stage->object();
    m_stageHome = hiker.Position();
    Tween::MoveX(hiker, m_stageHome->x + Far, Time).Ease(Ease::InQuad);
    After(Time, [this] { cancelAlpacaSelection(); }, "SetOff");
}

void UI_Hike::cancelAlpacaSelection() {
    if (m_stageHome) {
        Cancel("SetOff");
        Tween::KillAll(m_stage->object());
        m_stage->object().SetPosition(*std::exchange(m_stageHome, std::nullopt));
        m_stage->disableCamera();
    }
    if (!m_selectAlpacaPanel->IsActiveSelf()) return;
    m_selectAlpacaPanel->SetActive(false);
    HikeMapBehavior::Instance->ShowWay(true);
}

}  // namespace tundrel
