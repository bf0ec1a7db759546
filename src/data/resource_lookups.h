/*
 * Declares static lookups into the resource tables: whole rows by reference, skin prices as plain
 * numbers, with 0 for a skin not found.
 */
#pragma once

#include <string>

#include "data/resource_tables.h"

namespace tundrel {

/// Capacities, production and farm skins.
class ResourceLookups {
public:
    static const RessourceInfoData& GetResourceData(const std::string& type, uint level);

    static int SkinningCost(const std::string& category, const std::string& skin);
    static int SkinningVoucherCostCost(const std::string& category, const std::string& skin);
};

}  // namespace tundrel
