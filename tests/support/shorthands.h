#pragma once

#include <string>

#include "economy/base_ressources_manager.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "ui/ui_director.h"

/// What stories on the farm ask for all the time.
namespace tundrel {

inline UI_Director& Ui() { return UI_Director::Get(); }
inline BaseRessourcesManager::Purse& Purse() { return BaseRessourcesManager::Instance->PlayerPurse(); }
inline engine::Shared<Building> The(const std::string& room) {
    return engine::Cast<Building>(Inventory::Instance().GetFirstItem(room));
}

}  // namespace tundrel
