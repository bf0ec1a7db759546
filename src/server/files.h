#pragma once

#include "server/sql.h"

namespace tundrel::server {

/// Files that players can download, kept in parts so that no answer is large.
class Files {
public:
    explicit Files(Sql& sql) : m_sql(sql) {}

    struct File {
        std::int64_t size = 0;
        std::string sum;  ///< SHA-256
        std::int64_t parts = 0;
    };
    std::optional<File> Find(const std::string& name);
    std::optional<std::string> ReadPart(const std::string& name, std::int64_t part);
    void Store(const std::string& name, std::string_view bytes);

private:
    Sql& m_sql;
};

}  // namespace tundrel::server
