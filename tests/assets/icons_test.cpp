/*
 * Gathers the sprite names that item types, wools and booth decorations call for and compares them
 * with the packed ones, so that a single failure at the end lists all that are missing.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <set>
#include <sstream>

#include "data/item_types.h"
#include "data/products.h"
#include "engine/assets/bundles.h"
#include "items/built_pictures.h"

using namespace engine;

TEST(Icons, ThereIsOneOfEverythingThatCanBeOwned) {
    const auto names = bundles::Names(archive::Kind::Sprites);
    const std::set<std::string> sprites(names.begin(), names.end());
    std::vector<std::string> missing;
    const auto need = [&](const std::string& sprite) {
        if (!sprites.contains(sprite)) missing.push_back(sprite);
    };

    std::istringstream types(bundles::Text("AssetBundleKeys").value());
    int count = 0;
    for (std::string line; std::getline(types, line);) {
        if (line.empty()) continue;
        // The type ends at the first bar, and its blanks become dashes: "Market Crate|x" needs
        // "item-Market-Crate". A line without a bar is taken whole.
        std::string type = line.substr(0, line.find('|'));
        std::ranges::replace(type, ' ', '-');
        need("item-" + type);
        ++count;
    }
    EXPECT_GT(count, 200);
    auto dyed = tundrel::AllProducts();
    dyed.push_back("Wool");
    for (const auto& type : dyed) {
        need("wool-" + type);
        need("wool-" + type + ".mask");
    }
    tundrel::ItemTypes::LoadShipped();
    for (const auto& [name, type] : tundrel::ItemTypes::itemTypeInfosByName) {
        if (type.PackageName != "kvrinfotypeboothdecoration") continue;
        const auto built = tundrel::BuiltPicture(name);
        need(tundrel::BuiltBack(built));
        // Every decoration needs its back, but only names beginning with "Booth " need a front as
        // well.
        if (name.starts_with("Booth ")) need(built + "-front");
    }
    EXPECT_THAT(missing, testing::IsEmpty());
}
