#pragma once

#include <string>
#include <vector>

#include "core/serializable_dictionary.h"
#include "data/enums.h"

namespace tundrel {

/// What is known of a type of items before there is one.
struct ItemTypeInfo {
    std::string Name, PackageName;  // the package is the text that the type came from: "kvrinfotypebuildings"
    int MaxStackSize = 1;           // 0 hides a type from all lists; of rooms: the width in cells
    int State = 0;                  // of rooms a BuildingType, of useables a UseableType
    int Category = 0;               // of rooms a BuildingCategory
    std::string DescriptionKey, AssetBundleName, AssetBundleDataConversion, AssetType, DynamicInfo;
};
BOOST_DESCRIBE_STRUCT(ItemTypeInfo, (),
                      (Name, PackageName, MaxStackSize, State, Category, DescriptionKey, AssetBundleName,
                       AssetBundleDataConversion, AssetType, DynamicInfo))

struct ItemTypeInfoSave {
    std::vector<ItemTypeInfo> items;
};
BOOST_DESCRIBE_STRUCT(ItemTypeInfoSave, (), (items))

/// A farm skin.
struct StyleTypeInfo {
    std::string Name, PackageName, AssetBundleName, AssetType, AssetBundleDataConversion;
};
BOOST_DESCRIBE_STRUCT(StyleTypeInfo, (), (Name, PackageName, AssetBundleName, AssetType, AssetBundleDataConversion))

struct StyleTypeInfoSave {
    std::vector<StyleTypeInfo> items;
};
BOOST_DESCRIBE_STRUCT(StyleTypeInfoSave, (), (items))

/// All types that the game knows at the moment, in the order in which their texts were read.
struct ItemTypes {
    static inline SerializableDictionary<std::string, ItemTypeInfo> itemTypeInfosByName;
    static inline SerializableDictionary<std::string, StyleTypeInfo>
        styleTypeInfosByName;  // "kvrstyle_" + category + name
    static inline SerializableDictionary<std::string, StyleTypeInfo> styleTypeInfosPossibleByName;

    static const std::vector<std::string> itemBundleCategories;  // the texts of item types, in order
    static const std::vector<std::string> styleBundleCategories;

    /// Takes in one text of types; a type that is known already keeps its place and gets the new record.
    static void AddItemTypes(const std::string& package, const std::string& json);
    static void AddStyleTypes(const std::string& package, const std::string& json);
    /// Reads all texts that came with the game.
    static void LoadShipped();
};

}  // namespace tundrel
