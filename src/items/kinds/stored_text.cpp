#include "items/kinds/stored_text.h"

#include <algorithm>

#include "items/item.h"

namespace tundrel::stored {

std::string Name(std::string name) {
    std::ranges::replace_if(name, [](char letter) { return letter == Item::sep || letter == Item::subDatasep; }, ' ');
    return name;
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

std::string Join(const std::vector<int>& numbers, char separator) {
    std::string text;
    for (const int number : numbers) {
        if (!text.empty()) text += separator;
        text += std::to_string(number);
    }
    return text;
}

std::vector<int> Numbers(std::string_view text, char separator) {
    std::vector<int> numbers;
    for (const auto piece : Split(text, separator))
        if (const auto number = Number<int>(piece)) numbers.push_back(*number);
    return numbers;
}

}  // namespace tundrel::stored
