#pragma once

#include "core/event_name.h"

namespace tundrel {

int CountPanels(EventName opening);  ///< how many panel events wait for it

}  // namespace tundrel
