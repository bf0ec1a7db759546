#include "server/standings.h"

#include <algorithm>

#include "engine/base/strings.h"

namespace tundrel::server {

using engine::Value;

namespace {

constexpr const char* OfPeriod = " period = (SELECT max(period) FROM league_periods WHERE league = $1) ";

struct Place {
    std::string league, bracket, list, player, below;

    explicit Place(std::string_view path) {
        std::string* const parts[] = {&league, &bracket, &list, &player, &below};
        const auto names = engine::SplitWords(path, '/');
        for (std::size_t i = 1; i < names.size() && i <= std::size(parts); ++i) *parts[i - 1] = names[i];
    }
};

/// What is not there reads as none.
Value ToNumber(const Sql::Rows& rows) {
    const bool isThere = !rows.empty() && !rows[0][0].empty() && rows[0][0] != "0";
    return isThere ? Value(std::stoll(rows[0][0])) : Value();
}

}  // namespace

bool Standings::Has(std::string_view path) {
    const auto names = engine::SplitWords(path, '/');
    return names.size() > 1 && names[0] == "FarmersLeague" && names[1] != "Info";
}

bool Standings::HasPeriod(const std::string& group) {
    if (m_moved.contains(group)) return true;
    const auto periods = m_sql.Ask("SELECT league FROM league_periods WHERE league = $1 LIMIT 1", {group});
    if (!periods.empty()) m_moved.insert(group);
    return !periods.empty();
}

Value Standings::Read(const std::string& path) {
    Value value = ReadPeriod(path);
    const std::string group = Place(path).league;
    if (value) m_moved.insert(group);
    return value || HasPeriod(group) ? value : m_tree.Read(path);
}

Value Standings::ReadPeriod(const std::string& path) {
    const Place place(path);
    const std::string from = std::string(" FROM league WHERE") + OfPeriod;
    if (place.bracket == "LastJoined") return ToNumber(m_sql.Ask("SELECT max(bracket)::text" + from, {place.league}));
    if (place.bracket == "Places")
        return ToNumber(m_sql.Ask("SELECT bracket::text" + from + "AND account = $2", {place.league, place.list}));
    if (place.list == "PlayerCount")
        return ToNumber(
            m_sql.Ask("SELECT count(*)::text" + from + "AND bracket = $2::integer", {place.league, place.bracket}));

    std::string statement = "SELECT account, name, score::text" + from + "AND bracket = $2::integer";
    std::vector<Sql::Parameter> parameters{place.league, place.bracket};
    if (!place.player.empty()) {
        statement += " AND account = $3";
        parameters.emplace_back(place.player);
    }
    Value players;
    for (auto& row : m_sql.Ask(statement, parameters)) {
        players.Set(row[0] + "/Score", std::stoll(row[2]));
        if (!row[1].empty()) players.Set(row[0] + "/FarmName", row[1]);
    }
    return place.player.empty() ? players : players[place.player].At(place.below);
}

/// How many there are, and who is where, follows from their rows.
void Standings::Write(const std::string& path, const Value& value) {
    const Place place(path);
    if (place.bracket.empty()) return m_sql.Tell("INSERT INTO league_periods (league) VALUES ($1)", {place.league});
    if (!HasPeriod(place.league)) return m_tree.Write(path, value);
    if (place.list != "Player") return;
    if (!value && place.below.empty()) {
        m_sql.Tell(std::string("DELETE FROM league WHERE") + OfPeriod + "AND bracket = $2::integer AND account = $3",
                   {place.league, place.bracket, place.player});
        return;
    }
    Value entry;
    entry.Set(place.below, value);
    const std::string name = entry["FarmName"].Text(), score = entry["Score"].Text();
    const bool isNamed = entry["FarmName"] || place.below == "FarmName";  // perhaps by none
    using Parameter = Sql::Parameter;
    m_sql.Tell(
        "INSERT INTO league AS old (account, period, bracket, name, score)"
        " SELECT $3, max(period), $2::integer, $4, coalesce($5::integer, 0) FROM league_periods WHERE league = $1"
        " ON CONFLICT (account, period) DO UPDATE SET bracket = excluded.bracket,"
        " name = coalesce($4, old.name), score = coalesce($5::integer, old.score)",
        {place.league, place.bracket, place.player, isNamed ? Parameter(name) : Parameter(std::nullopt),
         entry["Score"] ? Parameter(score) : Parameter(std::nullopt)});
}

/// What has just been removed is passed over: until it is swept up, each look at it takes as long as before.
bool Standings::Clear(Cleared& cleared) {
    constexpr int AtOnce = 10;  // brackets
    const auto old = m_sql.Ask(
        "SELECT period::text, (SELECT max(bracket) FROM league WHERE league.period = old.period)::text"
        " FROM league_periods old WHERE period < (SELECT max(period) FROM league_periods WHERE league = old.league)"
        " ORDER BY old.period LIMIT 1");
    if (old.empty()) return ClearTree(cleared);
    const std::string &period = old[0][0], &last = old[0][1];
    if (last.empty()) {
        m_sql.Ask("DELETE FROM league_periods WHERE period = $1::bigint", {period});
        return true;
    }
    if (cleared.period != period || cleared.bracket >= std::stoi(last)) cleared.period = period, cleared.bracket = 0;
    m_sql.Ask("DELETE FROM league WHERE period = $1::bigint AND bracket > $2::integer AND bracket <= $3::integer",
              {period, std::to_string(cleared.bracket), std::to_string(cleared.bracket + AtOnce)});
    cleared.bracket += AtOnce;
    return true;
}

bool Standings::ClearTree(Cleared& cleared) {
    for (auto& row : m_sql.Ask("SELECT DISTINCT league FROM league_periods")) {
        const std::string group = "FarmersLeague/" + row[0];
        std::string& last = cleared.paths.try_emplace(row[0], group + "/").first->second;
        const auto gone = m_sql.Ask(
            "DELETE FROM tree WHERE path IN"
            " (SELECT path FROM tree WHERE path > $1 AND path < $2 ORDER BY path LIMIT 500) RETURNING path",
            {Sql::Parameter::Bytes(last), Sql::Parameter::Bytes(group + "0")});
        for (auto& one : gone) last = std::max(last, one[0]);
        if (!gone.empty()) return true;
    }
    return false;
}

}  // namespace tundrel::server
