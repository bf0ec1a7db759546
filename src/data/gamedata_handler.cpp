/*
 * Holds the tables behind gameData(), filters the list of types for random rolls and shortens
 * amounts for display. The shipped tables are read at the first call that finds none set.
 * LoadAllGameData has to run after the item types are loaded, since it drops names that they do
 * not contain.
 */
#include "data/gamedata_handler.h"

#include "data/game_data.h"
#include "data/item_types.h"
#include "engine/scene/world.h"

namespace tundrel {

std::vector<std::string> ItemLookups::RandomRollItems;

namespace {

std::shared_ptr<const GameData> s_data;

const engine::world::OnReset s_onReset([] {
    s_data = nullptr;
    // The names were copied out of the tables, so dropping the tables alone would leave them
    // behind for the next game.
    ItemLookups::RandomRollItems.clear();
});

/// The shipped tables never change: a second game in one process reads them no more.
std::shared_ptr<const GameData> Shipped() {
    static const std::shared_ptr<const GameData> data = LoadGameData();
    return data;
}

}  // namespace

const GameData& GamedataHandler::gameData() {
    if (!s_data) s_data = Shipped();
    return *s_data;
}

void GamedataHandler::SetGameData(std::shared_ptr<const GameData> data) { s_data = std::move(data); }

void GamedataHandler::LoadAllGameData() {
    // Emptied first, so that a second call does not list the types twice.
    RandomRollItems.clear();
    for (const auto& name : gameData().itemDecorationTable.RandomRollItems)
        if (ItemTypes::itemTypeInfosByName.ContainsKey(name)) RandomRollItems.push_back(name);
}

std::string GamedataHandler::ConvertAmount(int amount) {
    // Negative amounts also end here and are written out in full.
    if (amount < 1000) return std::to_string(amount);
    if (amount >= 1'000'000'000) return "1TR+";
    const int unit = amount < 1'000'000 ? 1000 : 1'000'000;
    const char* letter = unit == 1000 ? "k" : "M";
    // The tenth is cut off, not rounded: 1'250'000 has whole 1 and tenth 250'000 / 100'000 = 2,
    // giving "1.2M". From 100 units on it is dropped, so 123'456 is "123k".
    const int whole = amount / unit, tenth = amount % unit / (unit / 10);
    if (tenth == 0 || whole >= 100) return std::to_string(whole) + letter;
    return std::to_string(whole) + "." + std::to_string(tenth) + letter;
}

}  // namespace tundrel
