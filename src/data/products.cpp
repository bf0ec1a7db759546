#include "data/products.h"

#include <algorithm>
#include <map>
#include <ranges>

namespace tundrel {

namespace {

using Names = std::vector<std::string>;

const std::map<std::string, Names>& Workshops() {
    static const std::map<std::string, Names> all{{"Knittery", {"Socks", "Gloves", "Scarf"}},
                                                  {"Stitchery", {"Pillow", "Blanket", "Plushy"}},
                                                  {"Tailor", {"Hat", "Pullover", "Coat"}}};
    return all;
}

}  // namespace

const Names& ProductsOf(const std::string& roomType) {
    static const Names none;
    const auto found = Workshops().find(roomType);
    return found == Workshops().end() ? none : found->second;
}

const Names& AllProducts() {
    static const Names all = [] {
        Names products;
        for (const auto& [room, made] : Workshops()) products.insert(products.end(), made.begin(), made.end());
        return products;
    }();
    return all;
}

const Names& WoolWorkshops() {
    static const Names rooms = [] {
        const auto names = std::views::keys(Workshops());
        return Names(names.begin(), names.end());
    }();
    return rooms;
}

std::string WorkshopOf(const std::string& product) {
    for (const auto& [room, made] : Workshops())
        if (std::ranges::count(made, product)) return room;
    return "";
}

}  // namespace tundrel
