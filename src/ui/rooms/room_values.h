#pragma once

#include <string>
#include <vector>

namespace tundrel {

class Building;

/// What a room is good at, as a bar: now, after the next upgrade, and the most that it can ever reach.
struct RoomValue {
    std::string icon, title;
    float now = 0, next = 0, most = 0;

    bool operator==(const RoomValue&) const = default;
};

/// Whole as long as it finds room. What is added to a value is written as that is.
std::string WriteValue(float value, float addedTo = 0);

/// All that the next upgrade of the room improves, of its whole group. On the highest level next is as now.
std::vector<RoomValue> ValuesOf(const Building& room);

}  // namespace tundrel
