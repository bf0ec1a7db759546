#pragma once

#include <algorithm>
#include <boost/describe.hpp>
#include <boost/mp11.hpp>
#include <cmath>
#include <sstream>
#include <string>
#include <vector>

#include "core/serializable_dictionary.h"
#include "data/rules/data_book.h"

/// What the rules of the data are made of.
namespace tundrel::rules {

/// A place in the data that rules look at: tables / "Kitchen" / 3 / "WoodCost".
class Place {
public:
    Place(std::vector<std::string>& findings, std::string name) : m_findings(&findings), m_name(std::move(name)) {}

    template <class Key>
    Place operator/(const Key& key) const {
        std::ostringstream name;
        name << m_name << ", " << key;
        return {*m_findings, std::move(name).str()};
    }
    /// Writes down what is wrong here: Wrong("falls from ", 2, " to ", 1)
    template <class... Words>
    void Wrong(const Words&... words) const {
        std::ostringstream line;
        line << m_name << ": ";
        (line << ... << words);
        m_findings->push_back(std::move(line).str());
    }

private:
    std::vector<std::string>* m_findings;
    std::string m_name;
};

/// The files of the balance tables are called like them.
inline Place Table(std::vector<std::string>& findings, const std::string& name) {
    return {findings, "balance/" + name + ".json"};
}

template <class Row, class Value>
std::string NameOf(Value Row::* field) {
    std::string name;
    using Fields = boost::describe::describe_members<Row, boost::describe::mod_public>;
    boost::mp11::mp_for_each<Fields>([&](auto known) {
        if constexpr (std::is_same_v<std::remove_cv_t<decltype(known.pointer)>, Value Row::*>)
            if (known.pointer == field) name = known.name;
    });
    return name;
}

// Keys

/// The rows stand in order, from the first key to the last, and look-ups find one for each.
template <class Key, class Row>
void KeysAre(const Place& at, const SerializableDictionary<Key, Row>& table, int first, int last) {
    int expected = first;
    for (const auto& row : table) {
        if (int(row.Key) != expected) return (at / row.Key).Wrong("row ", expected, " belongs here");
        ++expected;
    }
    if (expected != last + 1) at.Wrong("ends with row ", expected - 1, ", not with ", last);
}

/// One row for each of these names, and none besides.
template <class Row, class Names>
void KeysAre(const Place& at, const SerializableDictionary<std::string, Row>& table, const Names& names) {
    for (const auto& name : names)
        if (!table.ContainsKey(name)) (at / name).Wrong("the row is missing");
    for (const auto& row : table)
        if (std::ranges::find(names, row.Key) == std::ranges::end(names)) (at / row.Key).Wrong("nobody asks for it");
}

// Values

template <class Row, class... Values>
void SumsUpTo100(const Place& at, const Row& row, Values Row::*... shares) {
    const double sum = (double(row.*shares) + ...);
    if (std::abs(sum - 100) > 0.01) {
        const std::string names[] = {NameOf(shares)...};
        at.Wrong(names[0], " and its like sum up to ", sum, ", not to 100");
    }
}

template <class Row, class Value>
void IsSpan(const Place& at, const Row& row, Value Row::* min, Value Row::* max) {
    if (row.*min > row.*max) (at / NameOf(min)).Wrong(+(row.*min), " is above ", NameOf(max), " ", +(row.*max));
}

template <class Row, class... Values>
void AreAtLeast(const Place& at, double least, const Row& row, Values Row::*... fields) {
    const auto check = [&](auto field) {
        if (double(row.*field) < least) (at / NameOf(field)).Wrong(row.*field, " is less than ", least);
    };
    (check(fields), ...);
}

template <class Row, class... Values>
void ArePositive(const Place& at, const Row& row, Values Row::*... fields) {
    const auto check = [&](auto field) {
        if (!(row.*field > 0)) (at / NameOf(field)).Wrong(row.*field, " is not above 0");
    };
    (check(fields), ...);
}

/// From one row to the next these fields stay or rise.
template <class Key, class Row, class... Values>
void NeverFall(const Place& at, const SerializableDictionary<Key, Row>& table, Values Row::*... fields) {
    const auto check = [&](const auto& before, const auto& row, auto field) {
        if (row.Value.*field < before.Value.*field)
            (at / row.Key / NameOf(field)).Wrong("falls from ", before.Value.*field, " to ", row.Value.*field);
    };
    for (int i = 1; i < table.Count(); ++i) (check(table.list[i - 1], table.list[i], fields), ...);
}

/// All of a row's fields of one kind, of whatever names.
template <class Value, class Row, class Check>
void ForFields(const Place& at, const Row& row, Check check) {
    using Fields = boost::describe::describe_members<Row, boost::describe::mod_public>;
    boost::mp11::mp_for_each<Fields>([&](auto field) {
        if constexpr (std::is_same_v<std::remove_cvref_t<decltype(row.*field.pointer)>, Value>)
            check(at / field.name, row.*field.pointer);
    });
}

// Names

/// The type exists in this list of types: "lootbox", "products" ...; without one, anywhere.
bool IsType(const DataBook& book, const std::string& name, const std::string& category = {});
std::vector<std::string> TypesOf(const DataBook& book, const std::string& category);
inline void TypeExists(const Place& at, const DataBook& book, const std::string& name, const std::string& category) {
    if (!IsType(book, name, category)) at.Wrong("there is no \"", name, "\" in kvrinfotype", category);
}
/// Players can read this key, in English at least: all languages have the same keys.
void HasText(const Place& at, const DataBook& book, const std::string& key);

/// "lootbox" types, or the words for nothing.
void IsBoxOr(const std::string& nothing, const Place& at, const DataBook& book, const std::string& box);

// How far the tables reach
inline constexpr int TopHQ = 10;
inline constexpr int LastSkill = 150;  // of tables by the level of an item, an animal or a skill
int LastPlayerLevel(const DataBook& book);
int HighestLevel(const DataBook& book, const std::string& room);

// The farm at a headquarters level: how many rooms may stand, how high they may be, and what the storage then holds
int CapAt(const DataBook& book, std::string_view room, int hq);
int LevelAt(const DataBook& book, std::string_view room, int hq);
const RessourceInfoData& PurseAt(const DataBook& book, int hq);
/// The first headquarters level at which a room may stand at this level.
int FirstHQ(const DataBook& book, const std::string& room, uint level);
/// Whether the storage can ever hold a price by then.
void PriceFits(const Place& at, int coins, int wood, int metal, const RessourceInfoData& purse);

using Findings = std::vector<std::string>;
void CheckRooms(const DataBook&, Findings&);
void CheckRoomSlots(const DataBook&, Findings&);
void CheckResources(const DataBook&, Findings&);
void CheckAlpacas(const DataBook&, Findings&);
void CheckCrafting(const DataBook&, Findings&);
void CheckItems(const DataBook&, Findings&);
void CheckProgress(const DataBook&, Findings&);
void CheckMissions(const DataBook&, Findings&);
void CheckAreas(const DataBook&, Findings&);
void CheckQuests(const DataBook&, Findings&);
void CheckEvents(const DataBook&, Findings&);
void CheckTypes(const DataBook&, Findings&);
void CheckNewFarm(const DataBook&, Findings&);
void CheckTexts(const DataBook&, Findings&);

}  // namespace tundrel::rules
