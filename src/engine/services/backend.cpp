/*
 * Checks one name of a path; bytes are read as unsigned, so those of UTF-8 letters, above 127, are
 * not taken for control characters.
 */
#include "engine/services/backend.h"

#include "engine/services/data_rules.h"

namespace engine {

bool Database::IsName(const std::string& name) {
    for (unsigned char letter : name)
        if (letter < ' ' || letter == 127 || std::string_view("/.#$[]").find(char(letter)) != std::string_view::npos)
            return false;
    return !name.empty() && name.size() <= DataRules::LongestName;
}

}  // namespace engine
