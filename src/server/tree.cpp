#include "server/tree.h"

#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/services/backend.h"
#include "server/accounts.h"

namespace tundrel::server {

using engine::Value;

namespace {

constexpr int MostValues = 20'000;  // in one answer, and in one question

/// "League/Info/": with the mark at its end all that lies below begins with it, and nothing else does.
std::string RowOf(std::string_view path) {
    std::string row;
    for (auto name : engine::SplitWords(path, '/')) row.append(name).append("/");
    return row;
}

std::string After(std::string row) {
    row.back() = '/' + 1;
    return row;
}

struct Leaf {
    std::string row, value;
    std::optional<std::string> owner;
};

void Collect(std::string row, std::optional<std::string> owner, const Value& value, std::vector<Leaf>& leaves) {
    if (!value) return;
    if (leaves.size() >= MostValues) throw Refused("too much at once");
    if (value.GetChildren().empty()) {
        leaves.push_back({std::move(row), value.ToJson(), std::move(owner)});
        return;
    }
    for (auto& [name, child] : value.GetChildren()) {
        if (!engine::Database::IsName(name)) throw Refused("this is no name");
        Collect(row + name + "/", IsAccount(name) ? name : owner, child, leaves);
    }
}

std::optional<std::string> OwnerOf(std::string_view path) {
    for (auto name : engine::SplitWords(path, '/'))
        if (IsAccount(name)) return std::string(name);
    return std::nullopt;
}

}  // namespace

Value ReadRow(std::string_view name, const std::string& json) {
    auto value = Value::FromJson(json);
    if (!value) engine::log::Warning("this row is no JSON, and passed over: " + std::string(name));
    return value.value_or(Value());
}

Value Tree::Read(const std::string& path) {
    const std::string row = RowOf(path);
    if (row.empty()) throw Refused("nobody reads everything");
    const auto found =
        m_sql.Ask("SELECT path, value FROM tree WHERE path >= $1 AND path < $2 LIMIT " + std::to_string(MostValues + 1),
                  {Sql::Parameter::Bytes(row), Sql::Parameter::Bytes(After(row))});
    if (found.size() > MostValues) throw Refused("too much at once");
    Value value;
    for (auto& leaf : found) value.Set(std::string_view(leaf[0]).substr(row.size()), ReadRow(leaf[0], leaf[1]));
    return value;
}

void Tree::Write(const std::string& path, const Value& value) {
    const std::string row = RowOf(path);
    if (row.empty()) throw Refused("nobody writes everything");

    std::vector<Leaf> leaves;
    Collect(row, OwnerOf(path), value, leaves);

    // What stood there goes, and so does a single value that stood above. What only changes stays where it is.
    constexpr std::size_t Few = 10;
    const std::string end = After(row);
    std::vector<Sql::Parameter> places{Sql::Parameter::Bytes(row), Sql::Parameter::Bytes(end)};
    const auto add = [&](std::string_view place) {
        places.push_back(Sql::Parameter::Bytes(place));
        return "$" + std::to_string(places.size());
    };
    std::string remove = "DELETE FROM tree WHERE path >= $1 AND path < $2";
    if (leaves.size() <= Few)
        for (auto& leaf : leaves) remove += " AND path <> " + add(leaf.row);
    for (auto at = row.find('/'); at + 1 < row.size(); at = row.find('/', at + 1))
        remove += " OR path = " + add(std::string_view(row).substr(0, at + 1));
    m_sql.Tell(remove, places);

    constexpr std::size_t AtOnce = 1000;
    for (std::size_t first = 0; first < leaves.size(); first += AtOnce) {
        std::string insert = "INSERT INTO tree (path, value, owner) VALUES ";
        std::vector<Sql::Parameter> values;
        for (std::size_t i = first; i < std::min(first + AtOnce, leaves.size()); ++i) {
            const Leaf& leaf = leaves[i];
            const auto number = [&](int offset) { return "$" + std::to_string(int(values.size()) + offset); };
            insert += (i > first ? ", (" : "(") + number(1) + ", " + number(2) + ", " + number(3) + ")";
            values.push_back(Sql::Parameter::Bytes(leaf.row));
            values.emplace_back(leaf.value);
            leaf.owner ? values.emplace_back(*leaf.owner) : values.emplace_back(std::nullopt);
        }
        m_sql.Tell(insert + " ON CONFLICT (path) DO UPDATE SET value = excluded.value, written = now()", values);
    }
}

}  // namespace tundrel::server
