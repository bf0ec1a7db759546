#include "farm/quiet_moment.h"

#include "core/hints.h"
#include "core/lessons.h"
#include "farm/base_grid_system.h"
#include "framework/panel_navigator.h"
#include "game/game_data_manager.h"
#include "online/firebase_manager.h"

namespace tundrel {

bool IsQuiet() { return !IsTaught() && !IsHintRunning() && !FirebaseManager::Instance->IsFarmOffered(); }

bool IsIdle() {
    const auto grids = BaseGridSystem::Instance;
    return IsQuiet() && GameDataManager::IsFarmReady() && grids && grids->CheckBaseState() &&
           !PanelNavigator::Instance->HasOpenPanels();
}

}  // namespace tundrel
