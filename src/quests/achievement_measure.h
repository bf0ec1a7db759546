#pragma once

#include <string>

namespace tundrel {

/// What a medal counts, such as "Open Chests": a statistic, of which only what comes later is looked at, or the farm as
/// it is, of which all counts. As the start of a medal the latter is 0; an unknown category is -1.
int MeasureAchievement(const std::string& category, bool isStart);

/// What a medal is about has a picture.
std::string PictureOfAchievement(const std::string& category);

}  // namespace tundrel
