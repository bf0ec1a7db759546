#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <vector>

namespace tundrel {

/// What was paid for, or came in a parcel. It belongs to the player and not to the farm: whichever of his farms goes on
/// is given what it lacks. For this each farm lists what it was given, in the same save as the goods, and each phone
/// remembers the lists of all farms that it has seen.
struct GivenGoods {
    std::string id;    ///< of the payment or the parcel: the same on all his phones
    std::string pack;  ///< empty: they came in a parcel
    bool inSale = false;
    int gems = 0;  ///< in the parcel
    std::string items;
    std::string player;  ///< his account. A guest has none, and takes along to his first one what is his

    void Note();                                 ///< this farm has them now; lies in the next save
    static bool IsNoted(const std::string& id);  ///< this farm has them, or another one
    static std::vector<GivenGoods> Missing();    ///< another farm of this player has them, this one not
    static int Count();                          ///< so often this farm was given something

    static void Remember();                         ///< what this farm has; its save is safe, or it is about to go
    static void Remember(const std::string& save);  ///< what another one has
    void Owe() const;                               ///< his next farm here is given them
    static void ChangePlayer(const std::string& from, const std::string& to);

    BOOST_DESCRIBE_CLASS(GivenGoods, (), (id, pack, inSale, gems, items, player), (), ())
};

}  // namespace tundrel
