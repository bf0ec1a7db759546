#pragma once

#include "data/enums.h"

namespace tundrel {

/// A number that says which one. It reads as a plain number but is made of one on purpose, so that a grid never stands
/// where a room is meant.
template <class Kind>
class Id {
public:
    constexpr Id() = default;
    constexpr explicit Id(int number) : m_number(number) {}
    constexpr operator int() const { return m_number; }

private:
    int m_number = 0;
};
using GridId = Id<struct GridKind>;  // the field is 1, the farmhouse 2; 0 is none
using RoomId = Id<struct RoomKind>;  // a cell of the room, its own name is the first one; -1 is none

/// Of an item. Every number will do but that of a grid or a room.
class UniqueId {
public:
    constexpr UniqueId(uint number) : m_number(number) {}
    template <class Kind>
    UniqueId(Id<Kind>) = delete;
    constexpr operator uint() const { return m_number; }

private:
    uint m_number;
};

}  // namespace tundrel
