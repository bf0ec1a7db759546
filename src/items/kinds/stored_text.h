#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "items/save_records.h"

/// Pieces of saved texts that several kinds share.
namespace tundrel::stored {

/// A level as high as its kind can have it: whoever counts up to it must come to an end.
uint SoundLevel(std::string_view kindTag, const std::string& typeName, uint level);

/// What every saved item begins with.
struct Head {
    uint uniqueID;
    std::string typeName;
    uint level;
    InventoryOwner owner;

    explicit Head(const ItemInfo& pairs);
};

/// A name that a player typed, without the letters that divide saved texts.
std::string Name(std::string name);

std::string Join(const std::vector<int>& numbers, char separator);
std::vector<int> Numbers(std::string_view text, char separator);  ///< what is no number is left out

}  // namespace tundrel::stored
