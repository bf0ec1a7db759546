#pragma once

#include <boost/describe/enum.hpp>
#include <boost/describe/enum_to_string.hpp>

#include "engine/base/shared.h"

namespace tundrel {

class Building;
class Character;

BOOST_DEFINE_ENUM_CLASS(EmergingStoryType, BetterAtTrading, BetterAtKitchen, BetterAtOnlineShop, BetterAtLumberMill,
                        BetterAtMetal, FeedAlpacaBerry)

/// What somebody would like to do instead, and where. Its sentence and its bubble have the name of its kind.
struct Wish {
    EmergingStoryType type;
    const char* room;             ///< null for a berry
    const char *picture, *skill;  ///< what he thinks of, and what he needs for it

    static const Wish& Of(EmergingStoryType type);
    const char* Name() const { return boost::describe::enum_to_string(type, ""); }

    /// Who has it with good reason: he has nothing to do, and would be better than somebody there. None: nobody.
    engine::Shared<Character> WhoHasIt() const;
    int ValueOf(const Character& somebody) const;  ///< how good he is at it, or how many berries it takes
    void Grant(const engine::Shared<Character>& somebody) const;
};

}  // namespace tundrel
