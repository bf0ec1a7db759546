#include "server/chores.h"

#include <algorithm>

#include "online/rules.h"

namespace tundrel::server {

bool Chores::DoSome() {
    // Who has marked his account and not come back goes, and with him all that refers to him.
    const std::string marked =
        "id IN (SELECT owner FROM tree WHERE path >= 'DeleteFlags/' AND path < 'DeleteFlags0'"
        " AND written < now() - interval '" +
        std::to_string(FarSide::DaysToDeletion) + " days')";
    Tree tree(m_sql);
    const bool isMore[] = {Delete("accounts", marked), Delete("events", "heard < now() - interval '90 days'"),
                           Delete("tallies", "hour < floor(extract(epoch FROM now()) / 3600)::bigint - 1"),
                           Standings(m_sql, tree).Clear(m_cleared)};
    return std::ranges::find(isMore, true) != std::end(isMore);
}

/// A few of them. Those that somebody uses at this moment have time until the next round.
bool Chores::Delete(const std::string& table, const std::string& which) {
    const auto gone = m_sql.Ask("DELETE FROM " + table + " WHERE ctid = ANY (ARRAY(SELECT ctid FROM " + table +
                                " WHERE " + which + " LIMIT 200 FOR UPDATE SKIP LOCKED)) RETURNING ''");
    return !gone.empty();
}

}  // namespace tundrel::server
