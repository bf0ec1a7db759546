#pragma once

#include <string>
#include <vector>

namespace tundrel {

struct DataBook;

/// What is wrong with the data of the game, a line for each: file, row, field and why.
std::vector<std::string> ValidateData(const DataBook& book);
/// The same for the data that the game came with, spelling of fields included.
std::vector<std::string> ValidateShippedData();

}  // namespace tundrel
