#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/style_table.h"
#include "items/grid_setup.h"
#include "items/look.h"
#include "items/save_records.h"

namespace tundrel {

/// What else belongs to a farm: "LS" the looks of its alpacas, "ST" its skins, "FS" level, name and widths.
struct ShortData {
    std::string T;
    std::vector<std::string> d;

    std::string GetValue(std::size_t index) const { return index < d.size() ? d[index] : ""; }
};
BOOST_DESCRIBE_STRUCT(ShortData, (), (T, d))

struct ShortDataList {
    std::vector<ShortData> l;
    std::vector<IBM> d;  // who and what is to be seen there

    ShortData GetItemByType(std::string_view typeKey) const;  ///< an empty one if there is none
    std::optional<std::vector<LookStats>> Looks() const;      ///< none of a farm that was never fetched
    void DropUnknown();                                       ///< what this game has no type for
};
BOOST_DESCRIBE_STRUCT(ShortDataList, (), (l, d))

/// A farm in the list of friends or neighbours.
struct OnlinePlayerSave {
    std::string FireID, FarmName;
    int PlayerLevel = 0;  // -1 before it was fetched
    int HouseSize = 0, FieldSize = 0;
    StyleTableSave styleTableSave;
    ShortDataList FarmData;
    GridSetup gridSizeInfos;

    /// The first alpaca that is grown up; none of a farm that was never fetched.
    std::optional<LookStats> Host() const;
};
BOOST_DESCRIBE_STRUCT(OnlinePlayerSave, (),
                      (FireID, FarmName, PlayerLevel, HouseSize, FieldSize, styleTableSave, FarmData, gridSizeInfos))

/// A farm as its owner shows it to others, one packed text.
struct FarmSnapshot {
    static std::string OfOwnFarm();  ///< throws while there is no booth, so no farm yet
    /// It may come from anybody. Throws for what is no farm, or larger than any.
    static OnlinePlayerSave Read(std::string_view text);
};

}  // namespace tundrel
