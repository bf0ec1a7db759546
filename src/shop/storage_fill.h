#pragma once

#include <boost/describe/enum.hpp>

#include "data/enums.h"

namespace tundrel {

/// How much of the storage room a button fills: a tenth, half, to the brim, or a little for a film.
enum class FillState { Perc10, Perc50, Full, Free };
BOOST_DESCRIBE_ENUM(FillState, Perc10, Perc50, Full, Free)

/// What filling up coins, food, wood or metal takes and gives at the moment.
struct StorageFill {
    int held = 0, limit = 0;  ///< a limit of 0: there is none of it yet
    int amount = 0, price = 0;
    bool isPossible = false;  ///< all of it finds room

    static StorageFill Of(ResourceType type, FillState state);

    /// Takes the diamonds that were asked for and fills up. When the room has become too small for all of it, less is
    /// paid as well, and nothing for nothing.
    static bool Buy(ResourceType type, const StorageFill& asked);
    static void Give(ResourceType type, int amount);  ///< up to the brim
};

}  // namespace tundrel
