#pragma once

#include <vector>

#include "farm/base_room.h"

namespace tundrel {

class Building;

/// Equal neighbours share a picture: when one comes or goes, those who lead them draw theirs anew.
void RefreshLooks(const std::vector<engine::Ref<BaseRoom>>& rooms);

}  // namespace tundrel
