/*
 * Compares the stored name with the default name in all languages, a list gathered once, and
 * answers a match with today's translation.
 */
#include "looks/farm_name.h"

#include <algorithm>
#include <vector>

#include "core/loca_helper.h"
#include "core/texts.h"
#include "looks/style_factory.h"

namespace tundrel {

std::string FarmNameOnSigns() {
    static const std::vector<std::string> firstNames = texts::InAllLanguages("SingleWords/MyFarm");
    const auto name = StyleFactory::GetFarmName();
    return std::ranges::count(firstNames, name) > 0 ? LocaHelper::GetSingleWord("MyFarm") : name;
}

}  // namespace tundrel
