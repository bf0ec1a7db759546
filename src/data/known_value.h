#pragma once

#include <boost/describe/enum_to_string.hpp>

namespace tundrel {

/// Of a described enum. False for what only a newer version has: its saves may come back to this one.
template <class Enum>
bool IsKnown(Enum value) {
    return boost::describe::enum_to_string(value, nullptr) != nullptr;
}

}  // namespace tundrel
