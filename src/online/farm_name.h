#pragma once

#include <boost/describe.hpp>
#include <string>

namespace tundrel {

struct FarmnameSave {
    static constexpr const char* Key = "FNS";
    std::string Farmname, OnlineFarmname;
    bool changed = false;  // the player has chosen it
};
BOOST_DESCRIBE_STRUCT(FarmnameSave, (), (Farmname, OnlineFarmname, changed))

std::string GetFarmName();
std::string GetOnlineFarmName();            ///< as others may read it
void SetFarmName(const std::string& name);  ///< at least three letters: the caller has seen to it

/// What signs and titles call the farm. As long as it has the name that every farm begins with, that is in the language
/// of today, whichever it was begun in.
std::string FarmNameOnSigns();
/// The same for the farm of somebody else, whose first name would say that it is the player's.
std::string FarmNameOnSigns(const std::string& ofOther);

}  // namespace tundrel
