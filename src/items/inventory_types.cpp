/*
 * Sorts the known item types into categories, building lists and decoration lists, and answers
 * questions about a type by its name. LoadItemTable brings in the type infos, then the lookups,
 * then calls AddItemsToTable, which rebuilds the lists and, on the first start, goes on to load
 * the saved inventory. The queries read either those rebuilt lists or ItemTypes directly, so they
 * give useful answers only after that load. For an unknown name the queries by type return a
 * neutral value instead of failing.
 */
#include <algorithm>

#include "data/feature_lookups.h"
#include "data/item_lookups.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/generic_item.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"

// What the store knows of types.
namespace tundrel {

namespace {

constexpr std::string_view ItemPackage = "kvrinfotype";

// Null for an unknown name. The pointer leads into the shared table, so the methods below read
// from it at once and do not keep it across a reload.
const ItemTypeInfo* TypeOf(const std::string& typeName) { return ItemTypes::itemTypeInfosByName.Find(typeName); }

/// "1.0.52_kvrinfotypebuildings" is of the category "buildings".
std::string CategoryOf(std::string package) {
    // With an underscore only the second part counts: "1.0.52_kvrinfotypebuildings" becomes
    // "kvrinfotypebuildings", and anything after a second underscore is dropped. A name without
    // one is used whole.
    if (const auto parts = engine::Split(package, '_'); parts.size() > 1) package = std::string(parts[1]);
    // The marker is cut out wherever it stands; a package without it is its own category.
    if (const auto at = package.find(ItemPackage); at != std::string::npos) package.erase(at, ItemPackage.size());
    return package;
}

}  // namespace

void Inventory::LoadItemTable(bool init) {
    engine::log::Info("pre load type table");
    // Holds its own copy of init, so it can still run after LoadItemTable has returned. The
    // lookups are filled first because AddItemsToTable can go straight on to LoadAtStart.
    const auto afterLoad = [init] {
        ItemLookups::LoadAllGameData();
        Instance().AddItemsToTable(init);
    };
    if (GameDataManager::Instance) return GameDataManager::Instance->LoadAlleTypeBundles(afterLoad);
    // Without a manager the shipped types are used and the follow-up runs within this call.
    ItemTypes::LoadShipped();
    afterLoad();
}

// Without a manager this leaves the style table as it is. The callback is empty because no step
// here waits for the styles.
void Inventory::LoadStyleTable() {
    engine::log::Info("pre load stlye table");
    if (GameDataManager::Instance) GameDataManager::Instance->LoadAllStyleBundles([] {});
}

void Inventory::AddItemsToTable(bool init) {
    // All three lists are emptied first, so that types from an earlier load neither linger nor
    // appear twice after a reload.
    itemKeyList.Clear();
    buildingType.clear();
    decoType.clear();
    for (const auto& [name, type] : ItemTypes::itemTypeInfosByName) {
        // A stack size of 0 keeps a type out of all the lists, yet IsAllowed still accepts it,
        // since that asks the full table.
        if (type.MaxStackSize == 0) continue;
        const std::string category = CategoryOf(type.PackageName);
        // These lists take copies of the type info, so a change in ItemTypes shows up here only
        // after the next rebuild.
        if (category == "buildings") buildingType.push_back(type);
        if (category == "boothdecoration") decoType.push_back(type);
        AddTypeToCategory(category, name);
    }
    // Runs on each call, whatever init is, and only once the category lists are complete.
    GiveBackMissingBundleItems();
    if (init && !isLoadedState) {  // read twice, every stack would double
        engine::log::Info("loaded type table count " + std::to_string(ItemTypes::itemTypeInfosByName.Count()) +
                          " and " + std::to_string(buildingType.size()) + " BuildingTypes");
        LoadAtStart();
        ReleaseQueue();
    }
    // Set only after the load above, and also when init is false; while it stays set, that load is
    // not repeated.
    isLoadedState = true;
    if (FlagForSave) NoteChange();  // only now there is something to save
}

// Creates the category on first use. Adding a name it already holds changes nothing, so the order
// of first arrival is kept.
void Inventory::AddTypeToCategory(const std::string& category, const std::string& typeName) {
    if (!itemKeyList.ContainsKey(category)) itemKeyList.Add(category, {});
    auto& names = itemKeyList[category];
    if (std::ranges::find(names, typeName) == names.end()) names.push_back(typeName);
}

bool Inventory::IsAllowed(const std::string& typeName) const { return TypeOf(typeName) != nullptr; }

// Hands out a copy, which callers may change freely; an unknown category gives an empty list.
std::vector<std::string> Inventory::GetAllTypesByCategory(const std::string& category) const {
    const auto* names = itemKeyList.Find(category);
    return names ? *names : std::vector<std::string>();
}

std::vector<ItemTypeInfo> Inventory::GetBuildingTypeByCategory(BuildingCategory category) const {
    std::vector<ItemTypeInfo> types;
    std::ranges::copy_if(buildingType, std::back_inserter(types),
                         [&](auto& type) { return type.Category == int(category); });
    return types;
}

// 0 stands both for an unknown type and for a known one whose stack size is 0.
int Inventory::GetTypeSlotSize(const std::string& typeName) const {
    const auto* type = TypeOf(typeName);
    return type ? type->MaxStackSize : 0;
}

// State is a plain number whose meaning depends on the kind of type: here it is read as a
// BuildingType, in GetUsableType as a UseableType. Ask only for a type of the fitting kind. An
// unknown name gives Field, which looks the same as a real Field.
BuildingType Inventory::GetBuildingType(const std::string& typeName) const {
    const auto* type = TypeOf(typeName);
    return type ? BuildingType(type->State) : BuildingType::Field;
}

UseableType Inventory::GetUsableType(const std::string& typeName) const {
    const auto* type = TypeOf(typeName);
    return type ? UseableType(type->State) : UseableType::Trading;
}

std::string Inventory::GetPackageByItem(const std::string& typeName) const {
    const auto* type = TypeOf(typeName);
    return type ? type->PackageName : "";
}

// An unknown type has an empty package and so gives an empty category.
// "1.0.52_kvrinfotypebuildings" gives "BUILDINGS", the same spelling the overload for items uses.
std::string Inventory::GetPackageCategorieByItem(const std::string& typeName) const {
    return engine::Upper(CategoryOf(GetPackageByItem(typeName)));
}

// Goes by the class of the object, not by its type name, so it needs no type table. A cast also
// accepts derived classes, so the first match wins: a class derived from another in this list has
// to be tested before its base. Null and unlisted kinds give an empty text.
std::string Inventory::GetPackageCategorieByItem(const Item* item) const {
    if (dynamic_cast<const Alpaca*>(item)) return "ANIMALS";
    if (dynamic_cast<const DecorationItem*>(item)) return "BOOTHDECORATION";
    if (dynamic_cast<const Building*>(item)) return "BUILDINGS";
    if (dynamic_cast<const GenericItem*>(item)) return "GENERICS";
    if (dynamic_cast<const Worker*>(item)) return "HUMANS";
    if (dynamic_cast<const LootboxItem*>(item)) return "LOOTBOX";
    if (dynamic_cast<const RawMaterial*>(item)) return "MATERIAL";
    if (dynamic_cast<const Pet*>(item)) return "PETS";
    if (dynamic_cast<const FarmProduct*>(item)) return "PRODUCTS";
    if (dynamic_cast<const ResourceItem*>(item)) return "RESOURCES";
    if (dynamic_cast<const UseableItem*>(item)) return "USEABLES";
    if (dynamic_cast<const PremiumItem*>(item)) return "PREMIUM";
    if (dynamic_cast<const AlpacaAccessoirieItem*>(item)) return "ALPACAACCESSORY";
    return "";
}

std::string Inventory::GetAssetBundle(const std::string& typeName) const {
    const auto* type = TypeOf(typeName);
    return type ? type->AssetBundleDataConversion : "";
}

// The key puts the category before the name, the reverse of the parameters, and is all lower case:
// name "Red" and category "Wool" look up "kvrstyle_woolred".
std::string Inventory::GetStyleAssetBundle(const std::string& name, const std::string& category) const {
    const auto* style = ItemTypes::styleTypeInfosByName.Find(engine::Lower("kvrstyle_" + category + name));
    return style ? style->AssetBundleDataConversion : "";
}

// Each package name appears once, in the order it is first met. It is returned whole, not
// shortened by CategoryOf.
std::vector<std::string> Inventory::GetAllSkinCategories() const {
    std::vector<std::string> categories;
    for (const auto& [key, style] : ItemTypes::styleTypeInfosPossibleByName)
        if (std::ranges::find(categories, style.PackageName) == categories.end())
            categories.push_back(style.PackageName);
    return categories;
}

std::vector<std::string> Inventory::GetAllPossibleAlpacaAccessory(bool justUnlocked) const {
    auto types = GetAllTypesByCategory("alpacaaccessory");
    if (!justUnlocked) return types;
    const auto& rolled = FeatureLookups::GetAlpacaAccessorieRolledList();
    // Works on the copy from GetAllTypesByCategory, so the shared category list keeps its locked
    // accessories.
    std::erase_if(types, [&](auto& type) { return std::ranges::find(rolled, type) == rolled.end(); });
    return types;
}

SlotPosition Inventory::GetSlotPosition(const std::string& typeName) const {
    const std::string& mesh = ItemLookups::GetItemStatTemplateData(typeName).MeshToLoad;
    // An empty mesh name is only logged; no test below matches it, so the answer is Booth.
    if (mesh.empty()) engine::log::Error(typeName);
    if (mesh.find("Booth_") != std::string::npos) return SlotPosition::Booth;
    if (mesh.find("Stage_") != std::string::npos) return SlotPosition::Stage;
    // Has to stand before the test for "Addon_", because "MiniAddon_" contains that text and would
    // otherwise be taken for a plain Addon.
    if (mesh.find("MiniAddon_") != std::string::npos) return SlotPosition::MiniAddon;
    if (mesh.find("Addon_") != std::string::npos) return SlotPosition::Addon;
    return SlotPosition::Booth;
}

}  // namespace tundrel
