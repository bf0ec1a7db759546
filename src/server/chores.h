#pragma once

#include <chrono>

#include "server/sql.h"
#include "server/standings.h"

namespace tundrel::server {

/// Work that waits for nobody's question. It harms nothing when several servers do it at once.
class Chores {
public:
    explicit Chores(Sql& sql) : m_sql(sql) {}
    /// Does so little that no player notices; false when nothing is left for now.
    bool DoSome();

private:
    bool Delete(const std::string& table, const std::string& which);
    bool ForgetGuests();

    Sql& m_sql;
    std::string m_lastLookedAt;  // the account up to which this round has come
    std::chrono::steady_clock::time_point m_nextRound{};
    Standings::Cleared m_cleared;
};

}  // namespace tundrel::server
