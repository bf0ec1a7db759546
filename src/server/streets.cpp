#include "server/streets.h"

#include "engine/base/strings.h"

namespace tundrel::server {

using engine::Value;

namespace {

constexpr int FewNeighbours = 20;  // so few also see the street before theirs

/// "PlayerBrackets/2/Levels/12/anna/DatumTime" asks for something in the list of a level.
struct Place {
    std::string bracket, level, below;

    explicit Place(std::string_view path) {
        const auto names = engine::SplitWords(path, '/');
        const bool isLevel = names.size() > 3 && names[2] == "Levels";
        bracket = names.size() > 1 ? names[1] : "";
        level = isLevel ? names[3] : "";
        for (std::size_t i = isLevel ? 4 : 3; i < names.size(); ++i)
            below.append(below.empty() ? "" : "/").append(names[i]);
    }
};

}  // namespace

bool Streets::Has(std::string_view path) {
    const auto names = engine::SplitWords(path, '/');
    return !names.empty() && names[0] == "PlayerBrackets";
}

Value Streets::Read(const std::string& player, const std::string& path) {
    const Place place(path);
    if (!place.level.empty()) return ListLevel(player, place.bracket, place.level).At(place.below);
    const auto neighbours = m_sql.Ask(
        "SELECT count(account)::text FROM homes WHERE street = (SELECT street FROM homes WHERE account = $1)"
        " AND account <> $1",
        {player});
    Value info;  // without himself: there is always room for him
    info.Set("PlayersCount", std::stoll(neighbours[0][0]));
    return info.At(place.below);
}

/// Who has no home looks into the street that he names.
Value Streets::ListLevel(const std::string& player, const std::string& bracket, const std::string& level) {
    const auto found = m_sql.Ask(
        "WITH own AS (SELECT coalesce((SELECT street FROM homes WHERE account = $1), $2::integer) AS street),"
        " listed AS (SELECT FROM homes WHERE street = (SELECT street FROM own) AND level > 0 AND account IS NOT NULL"
        " LIMIT $4::integer),"
        " before AS (SELECT street - 1 AS street FROM own WHERE (SELECT count(*) FROM listed) < $4::integer)"
        " SELECT account, shown FROM homes WHERE level = $3::integer AND account IS NOT NULL"
        " AND street = ANY (ARRAY[(SELECT street FROM own), (SELECT street FROM before)])",
        {player, bracket, level, std::to_string(FewNeighbours)});
    Value players;
    for (auto& row : found) players.Set(row[0] + "/DatumTime", row[1]);
    return players;
}

void Streets::Write(const std::string& player, const std::string& path, const Value& value) {
    const Place place(path);
    if (place.level.empty()) return MoveIn(player);
    const bool isWhole = place.below == player;
    const std::string time = (isWhole ? value["DatumTime"] : value).Text();
    time.empty() ? Hide(player, place.level) : Show(player, place.level, time);
}

/// He may have lost his home while he was away.
void Streets::Show(const std::string& player, const std::string& level, const std::string& time) {
    const auto show = [&] {
        return m_sql.Ask(
            "UPDATE homes SET level = $2::integer, shown = $3, used = current_date WHERE account = $1 RETURNING "
            "account",
            {player, level, time});
    };
    if (!show().empty()) return;
    MoveIn(player);
    show();
}

void Streets::Hide(const std::string& player, const std::string& level) {
    m_sql.Tell("UPDATE homes SET level = NULL, shown = NULL WHERE account = $1 AND level = $2::integer",
               {player, level});
}

/// Free homes fill first, then those that nobody has used for long. Where there are none, a new street is built.
void Streets::MoveIn(const std::string& player) {
    const auto own = m_sql.Ask("UPDATE homes SET used = current_date WHERE account = $1 RETURNING account", {player});
    if (!own.empty()) return;
    const std::string free = "account IS NULL ORDER BY street, number",
                      left = "used < current_date - " + std::to_string(DaysUntilGivenOn) + " ORDER BY used";
    while (!TakeHome(player, free) && !TakeHome(player, left))
        m_sql.Tell(
            "INSERT INTO homes (street, number) SELECT (SELECT coalesce(max(street), 0) + 1 FROM homes), number"
            " FROM generate_series(1, 1000) number ON CONFLICT DO NOTHING");
}

/// Those that others take at this moment are passed over.
bool Streets::TakeHome(const std::string& player, const std::string& which) {
    return !m_sql
                .Ask(
                    "UPDATE homes SET account = $1, level = NULL, shown = NULL, used = current_date"
                    " WHERE (street, number) = (SELECT street, number FROM homes WHERE " +
                        which + " LIMIT 1 FOR UPDATE SKIP LOCKED) RETURNING account",
                    {player})
                .empty();
}

}  // namespace tundrel::server
