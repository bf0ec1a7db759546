#pragma once

#include "core/file_based_prefs.h"
#include "economy/base_ressources_manager.h"
#include "economy/progress_manager.h"
#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/jobs/process_manager.h"
#include "flow/game_start.h"
#include "items/inventory.h"
#include "scenes/item_factory.h"
#include "support/frames.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

/// The game without a screen, begun like any other: all types are known, nothing is owned yet, and the managers of a
/// farm are there. It has its own clock (PlayFrame moves it), its own luck and a home that goes with the test.
class Game {
public:
    Game() { Start(); }

    Inventory& inventory() { return Inventory::Instance(); }
    BaseRessourcesManager& purse() { return *BaseRessourcesManager::Instance; }
    ProgressManager& progress() { return *ProgressManager::Instance; }
    ProcessManager& jobs() { return *ProcessManager::Instance; }
    TutorialManager& tutorials() { return *TutorialManager::Instance; }
    ItemFactory& factory() { return *ItemFactory::Instance; }
    BaseGridSystem& grids() { return *BaseGridSystem::Instance; }

    /// The player leaves the game and comes back: only what was saved is still there.
    void Restart() {
        FileBasedPrefs::ManualySave();
        FileBasedPrefs::WaitForWriter();
        const auto home = engine::app::HomeFolder();
        const auto now = engine::clock::UtcTicks(), zone = engine::clock::LocalTicks() - now;
        engine::world::Reset();
        engine::app::SetHomeFolder(home);
        engine::clock::Drive(now, zone);
        Start();
    }

private:
    void Start() {
        StartServices();
        StartFarmManagers();
    }
};

}  // namespace tundrel
