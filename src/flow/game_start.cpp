#include "flow/game_start.h"

#include "core/file_based_prefs.h"
#include "engine/app/scenes.h"
#include "engine/assets/bundles.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"
#include "farm/base_grid_system.h"
#include "farm/dynamic_manager.h"
#include "framework/panel_example.h"
#include "framework/ui_input_controller.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const scenes::BeforeFirst s_services(StartServices);

/// Whoever closes it would like to see where he is.
Routine ComeToTheFarm(const UI_Director& panels) {
    co_await Until([&] { return panels.HasOpenPanels(); });
    co_await Until([&] { return !panels.HasOpenPanels(); });
    scenes::Load("scenes/MainMenu");
}

/// A panel by itself has a farm behind it: that of the player, or else a new one. Its example fills it, which the
/// player's own farm would not survive.
const scenes::KnownFolder s_panels("panels/", [](const std::string& name) {
    Object& stage = Template("scenes/single-panel").Copy();
    Inventory::QueueAction([] {
        BaseGridSystem::Instance->ReadyWithLoading();
        DynamicManager::Instance->ReadyWithLoading();
    });
    if (const auto* example = PanelExample::Find(name.substr(name.find('/') + 1))) {
        auto& panels = stage.Find("Panels")->Add<UI_Director>();
        panels.Start(ComeToTheFarm(panels));
        FileBasedPrefs::BeExample();
        return Inventory::QueueAction(example->Open);
    }
    const Object& panel = Template(name);
    Object* canvas = panel.Get<Canvas>() ? nullptr : &*stage.Find("Panels");
    panel.Copy(canvas).SetActive(true);
});

}  // namespace

void ReadAheadForFarm() {
    for (const char* name : {"texts", "panels", "scenes/Start", "balance", "sounds", "art_people", "art_icons",
                             "art_life", "rigs", "scenes/MainMenu"})
        bundles::ReadAhead(name);
}

void StartServices() {
    if (GameDataManager::Instance) return;
    Template("scenes/services").Copy().SurviveSceneChange();
    UIInputControllerBehaviour::GuardPresses();
}

Object& StartFarmManagers() { return Template("scenes/farm-managers").Copy(); }

}  // namespace tundrel
