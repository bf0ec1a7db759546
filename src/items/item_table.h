#pragma once

#include <string>

namespace tundrel {

/// The numbers that stand for type names in saved games. A number never changes its meaning.
class ITEMTABLE {
public:
    static int Get(const std::string& typeName);  ///< 0 for a type without a number
    static const std::string& Get(int id);        ///< "" for an unknown number
    static void Init();                           ///< the first question does it as well
};

}  // namespace tundrel
