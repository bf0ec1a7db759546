/*
 * Fills the dictionaries of item types and farm skins from the JSON texts of the bundles.
 * LoadShipped goes through two lists of packages and hands each text it finds to AddItemTypes or
 * AddStyleTypes, which parse it, put some names in lower case and store the records. The
 * dictionaries are static and shared by all callers; the reset handler empties all three, so the
 * types have to be loaded again after it has run.
 */
#include "data/item_types.h"

#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/scene/world.h"

namespace tundrel {

const std::vector<std::string> ItemTypes::itemBundleCategories{
    "kvrinfotypeanimals",        "kvrinfotypeboothdecoration", "kvrinfotypebuildings", "kvrinfotypegenerics",
    "kvrinfotypehumans",         "kvrinfotypelootbox",         "kvrinfotypematerial",  "kvrinfotypepets",
    "kvrinfotypeproducts",       "kvrinfotyperesources",       "kvrinfotypeuseables",  "kvrinfotypeutils",
    "kvrinfotypeloadableassets", "kvrinfotypemeshes",          "kvrinfotypepremium",   "kvrinfotypealpacaaccessory"};
const std::vector<std::string> ItemTypes::styleBundleCategories{"kvrcategorystylebarn",   "kvrcategorystyleenviroment",
                                                                "kvrcategorystylegarden", "kvrcategorystylegate",
                                                                "kvrcategorystylehouse",  "kvrcategorystyleweather"};

namespace {

const engine::world::OnReset s_onReset([] {
    ItemTypes::itemTypeInfosByName.Clear();
    ItemTypes::styleTypeInfosByName.Clear();
    ItemTypes::styleTypeInfosPossibleByName.Clear();
});

}  // namespace

void ItemTypes::AddItemTypes(const std::string& package, const std::string& json) {
    // The whole text is parsed before anything is stored, so one that can't be read leaves the
    // dictionaries as they were.
    auto save = engine::json::Read<ItemTypeInfoSave>(json);
    if (!save) return engine::log::Error("the item types of " + package + " can't be read");
    for (auto& type : save->items) {
        type.PackageName = package;
        type.AssetBundleDataConversion = engine::Lower(type.AssetBundleDataConversion);
        itemTypeInfosByName.Set(type.Name, type);
    }
}

void ItemTypes::AddStyleTypes(const std::string& package, const std::string& json) {
    auto save = engine::json::Read<StyleTypeInfoSave>(json);
    if (!save) return engine::log::Error("the styles of " + package + " can't be read");
    for (auto& style : save->items) {
        // Cuts 16 characters by length alone: kvrcategorystylebarn becomes barn. A shorter package
        // name would make substr throw.
        style.PackageName = package.substr(std::string_view("kvrcategorystyle").size());
        // This name is also the key below, so it has to be lowered first; styles that differ only
        // in case share one entry.
        style.AssetBundleName = engine::Lower(style.AssetBundleName);
        style.AssetBundleDataConversion = engine::Lower(style.AssetBundleDataConversion);
        styleTypeInfosByName.Set(style.AssetBundleName, style);
        styleTypeInfosPossibleByName.Set(style.AssetBundleName, style);
    }
}

void ItemTypes::LoadShipped() {
    // A package without a text is skipped. Order matters: a later package replaces the record of
    // an equal name.
    for (const auto& package : itemBundleCategories)
        if (const auto text = engine::bundles::Text(package)) AddItemTypes(package, *text);
    for (const auto& package : styleBundleCategories)
        if (const auto text = engine::bundles::Text(package)) AddStyleTypes(package, *text);
}

}  // namespace tundrel
