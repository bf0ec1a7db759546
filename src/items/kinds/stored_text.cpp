/*
 * Reads and writes the small pieces of saved text, where separators divide the values.
 */
#include "items/kinds/stored_text.h"

#include <algorithm>

#include "engine/base/strings.h"
#include "items/item.h"

namespace tundrel::stored {

// The type name must be set before the level, which is bounded with its help; the order of the
// fields in the struct ensures this.
Head::Head(const ItemInfo& pairs)
    : uniqueID(Item::GetValue<uint>(Item::UNIQUEID, pairs)),
      typeName(Item::GetValue(Item::ITEMNAME, pairs)),
      level(SoundLevel(Item::GetValue(Item::ITEMTYPE, pairs), typeName, Item::GetValue<uint>(Item::ITEMLEVEL, pairs))),
      owner(InventoryOwner(Item::GetValue<int>(Item::ITEMOWNER, pairs))) {}

std::string Name(std::string name) {
    std::ranges::replace_if(name, [](char letter) { return letter == Item::sep || letter == Item::subDatasep; }, ' ');
    return name;
}

std::string Join(const std::vector<int>& numbers, char separator) {
    std::string text;
    for (const int number : numbers) {
        if (!text.empty()) text += separator;
        text += std::to_string(number);
    }
    return text;
}

// A skipped piece moves the later ones forward: "4,x,6" split at the comma gives 4 and 6.
std::vector<int> Numbers(std::string_view text, char separator) {
    std::vector<int> numbers;
    for (const auto piece : engine::Split(text, separator))
        if (const auto number = engine::ToNumber<int>(piece)) numbers.push_back(*number);
    return numbers;
}

}  // namespace tundrel::stored
