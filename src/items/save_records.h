#pragma once

#include <boost/describe.hpp>
#include <string>
#include <vector>

#include "data/enums.h"

namespace tundrel {

/// The compact saved form of an item.
struct IBM {
    uint L = 0;  // level
    InventoryOwner O{};
    int IT = 0;           // kind; 0 has no compact form
    uint UI = 0, AI = 0;  // unique id, id of the item that holds it
    int TI = 0;           // type name by number
    std::vector<int> iD;  // further values, in an order of the kind's own
    std::vector<std::string> sD;

    int Int(std::size_t index, int missing = 0) const { return index < iD.size() ? iD[index] : missing; }
    const std::string& Text(std::size_t index) const;  ///< "" where the record is shorter

    bool operator==(const IBM&) const = default;
};
BOOST_DESCRIBE_STRUCT(IBM, (), (L, O, IT, UI, AI, TI, iD, sD))

/// The long saved form: texts "key|value".
struct ItemInfo {
    std::vector<std::string> Data;
};
BOOST_DESCRIBE_STRUCT(ItemInfo, (), (Data))

struct ItemInfoS {
    IBM DS;
};
BOOST_DESCRIBE_STRUCT(ItemInfoS, (), (DS))

}  // namespace tundrel
