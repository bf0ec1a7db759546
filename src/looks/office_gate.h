#pragma once

#include "data/enums.h"

namespace tundrel {

/// Some things are only open to larger offices. False, and a word about it, for smaller ones; nothing is said on a farm
/// without an office.
bool OfficeAllows(uint level);

}  // namespace tundrel
