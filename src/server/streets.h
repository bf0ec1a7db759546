#pragma once

#include "engine/services/value.h"
#include "server/sql.h"

namespace tundrel::server {

/// Where players find their neighbours. Each lives in one street of a thousand homes, of which there are as many as
/// players need. His game knows three brackets, and each of them is his street.
///
///     PlayerBrackets/1|2|3/BrackedInfo        how many live there; whoever writes it moves in
///     PlayerBrackets/1|2|3/Levels/12/PLAYER   who shows his farm there, by his level
class Streets {
public:
    static constexpr int DaysUntilGivenOn = 90;  ///< since its owner last used it

    explicit Streets(Sql& sql) : m_sql(sql) {}

    static bool Has(std::string_view path);
    /// As this player sees it.
    engine::Value Read(const std::string& player, const std::string& path);
    /// While nobody else writes for this player.
    void Write(const std::string& player, const std::string& path, const engine::Value& value);

private:
    engine::Value ListLevel(const std::string& player, const std::string& bracket, const std::string& level);
    void Show(const std::string& player, const std::string& level, const std::string& time);
    void Hide(const std::string& player, const std::string& level);
    void MoveIn(const std::string& player);
    bool TakeHome(const std::string& player, const std::string& which);

    Sql& m_sql;
};

}  // namespace tundrel::server
