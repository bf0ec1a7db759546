#pragma once

#include <map>
#include <set>

#include "engine/services/value.h"
#include "server/sql.h"
#include "server/tree.h"

namespace tundrel::server {

/// Who plays in which bracket of the league, and how many matches he has won. Behind the groups A, B and C each period
/// has rows of its own: a new one begins at once, however many played in the one that was there before.
///
///     FarmersLeague/A                       whoever removes it begins a period there
///     FarmersLeague/A/LastJoined            the last bracket
///     FarmersLeague/A/7/PlayerCount
///     FarmersLeague/A/7/Player/PLAYER       his FarmName and Score
///     FarmersLeague/A/Places/PLAYER         his bracket: he has one in each period
class Standings {
public:
    Standings(Sql& sql, Tree& tree) : m_sql(sql), m_tree(tree) {}

    static bool Has(std::string_view path);
    engine::Value Read(const std::string& path);
    /// While nobody else writes there.
    void Write(const std::string& path, const engine::Value& value);

    /// How far the rows are gone that nobody can see any more.
    struct Cleared {
        std::string period;
        int bracket = 0;
        std::map<std::string, std::string> paths;  ///< by group, of what lay in the tree
    };
    /// Removes some more of them; false when there are none left.
    bool Clear(Cleared& cleared);

private:
    bool HasPeriod(const std::string& group);
    engine::Value ReadPeriod(const std::string& path);
    bool ClearTree(Cleared& cleared);

    Sql& m_sql;
    Tree& m_tree;                   // where a group lies until a new period begins there, as all did once
    std::set<std::string> m_moved;  // groups that lie there no more
};

}  // namespace tundrel::server
