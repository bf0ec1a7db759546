#pragma once

#include <boost/describe.hpp>
#include <vector>

#include "data/costs.h"

namespace tundrel {

/// The skins that a farm wears, as they are stored.
struct StyleTableSave {
    static constexpr const char* Key = "STYLEN";
    std::vector<StyleSave> intiStyles;
};
BOOST_DESCRIBE_STRUCT(StyleTableSave, (), (intiStyles))

}  // namespace tundrel
