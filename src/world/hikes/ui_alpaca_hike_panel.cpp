#include "world/hikes/ui_alpaca_hike_panel.h"

#include <algorithm>
#include <utility>

#include "core/event_bus.h"
#include "core/report.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "farm/dynamic_manager.h"
#include "farm/jobs/process_manager.h"
#include "framework/panel_example.h"
#include "framework/panel_navigator.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "world/hikes/hike_button_behavior.h"

namespace tundrel {

using namespace engine;
using enum ExternalProcess;

namespace {

const auto known = KnownType<UI_AlpacaHikePanel>()
                       .Call<&UI_AlpacaHikePanel::OnStartHikeButtonClick>()
                       .Call<&UI_AlpacaHikePanel::cancelAlpacaSelection>();

/// Nothing else opens it.
const PanelExample example("AlpacaHike", [] {
    ExampleAlpaca();
    Bus::TriggerEventGeneric(EventName::OpenUIPanel,
                             {EventArgSpec(Ref<UIPanel>(&PanelNavigator::Instance->Find("AlpacaHike")))});
});

/// The mean of both skills, in whole steps.
float SkillsOf(const Alpaca& alpaca) {
    const auto& skill = alpaca.SkillLevel();
    return float((skill.CombatLevel + skill.ProduceLevel) / 2);
}

}  // namespace

// --- The hikes

void UI_AlpacaHikePanel::Created() {
    for (int hike = 1; hike <= GamedataHandler::GetHikeMissionCount(); ++hike) {
        const auto row = Template("panels/HikeButton").Copy(hikeButtonParent.Get()).Get<HikeButtonBehavior>();
        row->openAlpacaSelection = [this](int idx) { openAlpacaSelection(idx); };
        m_hikeButtons.push_back(row);
    }
}

void UI_AlpacaHikePanel::Shown() {
    const int open = ProgressManager::Instance->GetCurrentBiom() + 1;
    for (int i = 0; i < int(m_hikeButtons.size()); ++i) {
        m_hikeButtons[std::size_t(i)]->object().SetActive(i < open);
        if (i < open) m_hikeButtons[std::size_t(i)]->init(i + 1);
    }
    cancelAlpacaSelection();
    m_startHikeButton->SetInteractable(false);
    CheckHikingButtons();
    Report("hike_open");
}

void UI_AlpacaHikePanel::CheckHikingButtons() {
    const auto& jobs = *ProcessManager::Instance;
    for (int i = 0; i < int(m_hikeButtons.size()); ++i) {
        auto& row = *m_hikeButtons[std::size_t(i)];
        const uint hike = uint(i + 1);
        if (!row.object().IsActiveSelf() || !jobs.HasExternalEvent(HikingEvent, hike)) continue;
        const uint alpaca = jobs.GetExternalEventData(HikingEvent, hike);
        if (jobs.IsReady(HikingEvent, hike)) {
            if (!row.isCompleted()) row.SwapToComplete(alpaca);
        } else if (!row.isRunning()) {
            row.SwapToRunning(jobs.GetEndingTimeStamp(HikingEvent, hike), alpaca);
        }
    }
}

// --- Who goes

void UI_AlpacaHikePanel::openAlpacaSelection(int hikeIdx) {
    if (!CanSpareSomebody()) return;
    currentSelectedHike = hikeIdx;
    ShowWhoCouldGo();
}

void UI_AlpacaHikePanel::OnStartHikeButtonClick() {
    cancelAlpacaSelection();
    startHike();
}

void UI_AlpacaHikePanel::startHike() {
    const int hike = currentSelectedHike;
    if (!selectedAlpaca || hike < 1) return;
    if (selectedAlpaca->IsBusy(true, true)) return openAlpacaSelection(hike);
    const auto alpaca = std::exchange(selectedAlpaca, nullptr);
    float best = 0;
    for (const auto& one : Inventory::Instance().GetAlpacas(true, InventoryOwner::Me))
        best = std::max(best, SkillsOf(*one));
    const float skills = SkillsOf(*alpaca);
    Report("hike_started",
           {{"hike_id", hike}, {"skills", skills}, {"optimal_skill_ratio", best > 0 ? skills / best : 1.0f}});
    alpaca->ChangeOwner(InventoryOwner::Hikeing, true);
    if (DynamicManager::Instance) DynamicManager::Instance->RemoveAlpacaFromFarm(alpaca->UniqueID);
    ProcessManager::Instance->AddExternalEvent(HikingEvent, uint(hike), alpaca->UniqueID);
    currentSelectedHike = -1;
    CheckHikingButtons();
}

void UI_AlpacaHikePanel::cancelAlpacaSelection() { m_selectAlpacaPanel->SetActive(false); }

}  // namespace tundrel
