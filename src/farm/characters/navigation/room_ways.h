#pragma once

#include <array>
#include <unordered_map>
#include <vector>

#include "farm/characters/navigation/nav_room_modul.h"

namespace tundrel {

/// The ways through all rooms as they stand together. A farm full of stairs has thousands of them, so they are worked
/// out once, and anew only when a room has come, gone or got another view.
class RoomWays {
public:
    struct Step {
        engine::Shared<Building> room;
        const ConnectionPath* path = nullptr;
    };
    /// With the fewest points, from the middle of one room to that of another; the last step may have no path.
    /// Empty when nothing leads there.
    std::vector<Step> Find(const Building& from, const Building& to);

private:
    static constexpr int Sides = 5;  // a room entered from a side is a place; Center is where one begins inside

    /// On through a room and into the next one.
    struct Way {
        const ConnectionPath* path;
        int place;   // there
        int points;  // at least 1
    };
    struct Room {
        engine::Shared<Building> building;
        std::array<const ConnectionPath*, Sides> toTheMiddle{};
    };
    struct Seen {
        const Building* building;
        int view;  // its number; 0 without one
        bool operator==(const Seen&) const = default;
    };
    struct Reached {
        int points, from;
        const ConnectionPath* path;
    };

    void Refresh();
    void Connect(Room& room);
    int IndexOf(const Building& building) const;
    void Reach(int place, const Reached& reached);

    std::vector<Seen> m_seen, m_now;  // cell by cell
    std::vector<Room> m_rooms;
    std::unordered_map<const Building*, int> m_numbers;  // of the rooms
    std::vector<Way> m_ways;
    std::vector<int> m_firstWay;  // by place; its ways end where those of the next one begin
    int m_longest = 1;            // points of a way

    // While somebody searches: the best way to each place, and the next places by their distance
    std::vector<Reached> m_reached;
    std::vector<std::vector<int>> m_next;
};

}  // namespace tundrel
