#pragma once

#include "engine/services/value.h"
#include "server/sql.h"

namespace tundrel::server {

/// The tree of values that all players share, in the database.
class Tree {
public:
    explicit Tree(Sql& sql) : m_sql(sql) {}

    engine::Value Read(const std::string& path);
    /// While nobody else writes there. A value of none removes.
    void Write(const std::string& path, const engine::Value& value);

private:
    Sql& m_sql;
};

/// What stands in the row of this name. None, and a line in the log, where it is no JSON.
engine::Value ReadRow(std::string_view name, const std::string& json);

}  // namespace tundrel::server
