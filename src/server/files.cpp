#include "server/files.h"

#include "engine/data/sha256.h"

namespace tundrel::server {

std::optional<Files::File> Files::Find(const std::string& name) {
    const auto found = m_sql.Ask("SELECT size::text, sum, parts::text FROM files WHERE name = $1", {name});
    if (found.empty()) return std::nullopt;
    return File{std::stoll(found[0][0]), found[0][1], std::stoll(found[0][2])};
}

std::optional<std::string> Files::ReadPart(const std::string& name, std::int64_t part) {
    auto found =
        m_sql.Ask("SELECT bytes FROM file_parts WHERE name = $1 AND part = $2::bigint", {name, std::to_string(part)});
    return found.empty() ? std::nullopt : std::optional(std::move(found[0][0]));
}

void Files::Store(const std::string& name, std::string_view bytes) {
    constexpr std::size_t PartSize = 256 << 10;
    const std::size_t parts = (bytes.size() + PartSize - 1) / PartSize;
    m_sql.Holding(name, [&] {
        m_sql.Ask("DELETE FROM files WHERE name = $1", {name});
        m_sql.Ask("INSERT INTO files (name, size, sum, parts) VALUES ($1, $2::bigint, $3, $4::bigint)",
                  {name, std::to_string(bytes.size()), engine::Sha256(bytes), std::to_string(parts)});
        for (std::size_t part = 0; part < parts; ++part)
            m_sql.Ask("INSERT INTO file_parts (name, part, bytes) VALUES ($1, $2::bigint, $3)",
                      {name, std::to_string(part), Sql::Parameter::Bytes(bytes.substr(part * PartSize, PartSize))});
        return true;
    });
}

}  // namespace tundrel::server
