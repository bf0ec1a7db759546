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
                           Standings(m_sql, tree).Clear(m_cleared), ForgetGuests()};
    return std::ranges::find(isMore, true) != std::end(isMore);
}

/// Who looked in once without saying who he is, and has not come back for so long, goes with all that refers to him.
/// Once a day all accounts are looked through, a few at a time.
bool Chores::ForgetGuests() {
    using Clock = std::chrono::steady_clock;
    if (Clock::now() < m_nextRound) return false;
    const auto last = m_sql.Ask(
        "SELECT id FROM (SELECT id FROM accounts WHERE id > $1 ORDER BY id LIMIT 500) step ORDER BY id DESC LIMIT 1",
        {m_lastLookedAt});
    if (last.empty()) {
        m_lastLookedAt.clear();
        m_nextRound = Clock::now() + std::chrono::days(1);
        return false;
    }
    m_sql.Ask(
        "DELETE FROM accounts WHERE id > $1 AND id <= $2 AND made < now() - interval '90 days'"
        " AND NOT EXISTS (SELECT FROM identities WHERE account = id)"
        " AND NOT EXISTS (SELECT FROM logins WHERE account = id AND seen > made + interval '1 day')",
        {m_lastLookedAt, last[0][0]});
    m_lastLookedAt = last[0][0];
    return true;
}

/// A few of them. Those that somebody uses at this moment have time until the next round.
bool Chores::Delete(const std::string& table, const std::string& which) {
    const auto gone = m_sql.Ask("DELETE FROM " + table + " WHERE ctid = ANY (ARRAY(SELECT ctid FROM " + table +
                                " WHERE " + which + " LIMIT 200 FOR UPDATE SKIP LOCKED)) RETURNING ''");
    return !gone.empty();
}

}  // namespace tundrel::server
