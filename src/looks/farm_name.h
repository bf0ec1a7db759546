#pragma once

#include <string>

namespace tundrel {

/// What signs and titles call the farm. As long as it has the name that every farm begins with, that is in the language
/// of today, whichever it was begun in.
std::string FarmNameOnSigns();

}  // namespace tundrel
