/*
 * Keeps one fixed table of woollen products and answers all questions about them from it. The
 * lists of names and the map of workshops are worked out from that table on first use and then
 * kept, so a new line there reaches all of them. The references and pointers handed out lead into
 * these statics and stay valid while the program runs.
 */
#include "data/products.h"

#include <algorithm>
#include <map>
#include <optional>
#include <ranges>

namespace tundrel {

namespace {

using Names = std::vector<std::string>;
using engine::Color;

struct Product {
    std::string workshop, name;
    // Empty for what nobody wears, such as the pillow.
    std::optional<Worn> worn = {};
};

const std::vector<Product>& Products() {
    // Has to stand before the table, whose pullover and coat copy it.
    static const std::vector<const char*> sleeves{"Shirt", "ArmLeft", "ArmRight", "ForearmLeft", "ForearmRight"};
    static const std::vector<Product> all{
        {"Knittery", "Socks", Worn{Color::Hex(0xC94B3B), {"SockLeft", "SockRight"}}},
        {"Knittery", "Gloves", Worn{Color::Hex(0x93B552), {"HandLeft", "HandRight"}, false}},
        {"Knittery", "Scarf", Worn{Color::Hex(0xF2AE3D), {"Scarf"}}},
        {"Stitchery", "Pillow"},
        {"Stitchery", "Blanket"},
        {"Stitchery", "Plushy"},
        {"Tailor", "Hat", Worn{Color::Hex(0x8A2E3C), {"Hat"}}},
        {"Tailor", "Pullover", Worn{Color::Hex(0x4C7BA6), sleeves}},
        {"Tailor", "Coat", Worn{Color::Hex(0x7A4A78), sleeves}}};
    return all;
}

const Product* Find(const std::string& name) {
    const auto found = std::ranges::find(Products(), name, &Product::name);
    return found == Products().end() ? nullptr : &*found;
}

// The map sorts the workshops by name, while the products of each keep the order of the table:
// Knittery gives Socks, Gloves, Scarf.
const std::map<std::string, Names>& Workshops() {
    static const std::map<std::string, Names> all = [] {
        std::map<std::string, Names> workshops;
        for (const auto& product : Products()) workshops[product.workshop].push_back(product.name);
        return workshops;
    }();
    return all;
}

}  // namespace

const Names& ProductsOf(const std::string& roomType) {
    // Has to be static, as it is returned by reference.
    static const Names none;
    const auto found = Workshops().find(roomType);
    return found == Workshops().end() ? none : found->second;
}

const Names& AllProducts() {
    static const Names all = [] {
        const auto names = std::views::transform(Products(), &Product::name);
        return Names(names.begin(), names.end());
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
    const auto* known = Find(product);
    return known ? known->workshop : "";
}

const Worn* WayToWear(const std::string& product) {
    const auto* known = Find(product);
    // Tests both that the product exists and that it can be worn, then points into the table
    // itself.
    return known && known->worn ? &*known->worn : nullptr;
}

}  // namespace tundrel
