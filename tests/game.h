#pragma once

#include "core/file_based_prefs.h"
#include "core/game_data_manager.h"
#include "economy/base_ressources_manager.h"
#include "economy/process_manager.h"
#include "economy/progress_manager.h"
#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "items/inventory.h"
#include "items/item_factory.h"
#include "support/frames.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

/// The game without a screen: all types are known, nothing is owned yet. It has its own clock (PlayFrame moves it), its
/// own luck and a home that goes with the test. A manager lives from the first time a test asks for it.
class Game {
public:
    Game() { Start(); }

    Inventory& inventory() { return Inventory::Instance(); }
    BaseRessourcesManager& purse() { return Service<BaseRessourcesManager>(); }
    ProgressManager& progress() { return Service<ProgressManager>(); }
    ProcessManager& jobs() { return Service<ProcessManager>(); }
    TutorialManager& tutorials() { return Service<TutorialManager>(); }
    ItemFactory& factory() { return Service<ItemFactory>(); }
    BaseGridSystem& grids() { return Service<BaseGridSystem>(); }

    /// The player leaves the game and comes back: only what was saved is still there.
    void Restart() {
        FileBasedPrefs::ManualySave();
        FileBasedPrefs::WaitForWriter();
        const auto home = engine::app::HomeFolder();
        const auto now = engine::clock::UtcTicks();
        engine::world::Reset();
        engine::app::SetHomeFolder(home);
        engine::clock::Drive(now);
        Start();
    }

private:
    void Start() {
        m_services = &engine::Object::Make("Services");
        m_services->Add<SavingIndicator>();
        m_services->Add<GameDataManager>();  // reads the types and the save
    }
    template <class Manager>
    Manager& Service() {
        if (!Manager::Instance) m_services->Add<Manager>();
        return *Manager::Instance;
    }

    engine::Ref<engine::Object> m_services;
};

}  // namespace tundrel
