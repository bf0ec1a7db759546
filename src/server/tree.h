#pragma once

#include <functional>

#include "engine/services/value.h"
#include "server/sql.h"

namespace tundrel::server {

/// What was asked for is not allowed, or makes no sense.
struct Refused : std::runtime_error {
    using std::runtime_error::runtime_error;
};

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

}  // namespace tundrel::server
