/*
 * Keeps the balance tables in force and turns them into texts and back. Tables() hands out what
 * SetTables put in place or else falls back on the shipped tables, which LoadGameData reads once
 * per process. Reading and writing both walk the described members of GameData, so a new table
 * needs no code here.
 */
#include "data/game_data.h"

#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"

namespace tundrel {

namespace {

// Null means that no tables are chosen yet and that the next question takes the shipped ones.
std::shared_ptr<const GameData> s_data;

const engine::world::OnReset s_onReset([] { s_data = nullptr; });

/// The shipped tables never change: a second game in one process reads them no more.
std::shared_ptr<const GameData> Shipped() {
    static const std::shared_ptr<const GameData> data = LoadGameData();
    return data;
}

}  // namespace

const GameData& Tables() {
    // The reference holds only while the tables have an owner. After a reset or SetTables it may
    // point to freed tables, so ask again instead of keeping it.
    if (!s_data) s_data = Shipped();
    return *s_data;
}

// Passing null goes back to the shipped tables at the next question.
void SetTables(std::shared_ptr<const GameData> data) { s_data = std::move(data); }

std::shared_ptr<GameData> LoadGameData(std::vector<std::string>* errors) {
    using namespace boost::describe;
    auto data = std::make_shared<GameData>();
    // GameData declares no fields of its own, so without mod_inherited this loop would visit
    // nothing.
    boost::mp11::mp_for_each<describe_members<GameData, mod_public | mod_inherited>>([&](auto table) {
        const std::string place = std::string("balance/") + table.name;
        const auto text = engine::bundles::Text(place);
        // Leaves the lambda, not the loop: the remaining tables are still read.
        if (!text) return;  // an empty table
        auto& target = (*data).*table.pointer;
        std::string problem;
        // decltype(target) is a reference, which has to be stripped to get the table's type. The
        // result goes to the table only on success, so a text that can't be read leaves it as it
        // was made.
        auto read = engine::json::Read<std::remove_cvref_t<decltype(target)>>(*text, &problem);
        if (read)
            target = std::move(*read);
        else if (errors)
            errors->push_back(place + ": " + problem);
        else
            engine::log::Error(place + ": " + problem);
    });
    return data;
}

std::map<std::string, std::string> WriteGameData(const GameData& data) {
    using namespace boost::describe;
    std::map<std::string, std::string> texts;
    boost::mp11::mp_for_each<describe_members<GameData, mod_public | mod_inherited>>(
        [&](auto table) { texts[std::string("balance/") + table.name] = engine::json::Write(data.*table.pointer); });
    return texts;
}

}  // namespace tundrel
