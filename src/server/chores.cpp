#include "server/chores.h"

#include "online/rules.h"

namespace tundrel::server {

void DoChores(Sql& sql) {
    // Who has marked his account and not come back goes, and with him all that refers to him.
    sql.Ask(
        "DELETE FROM accounts WHERE id IN (SELECT owner FROM tree WHERE path >= $1 AND path < $2"
        " AND written < now() - $3::integer * interval '1 day')",
        {Sql::Parameter::Bytes("DeleteFlags/"), Sql::Parameter::Bytes("DeleteFlags0"),
         std::to_string(FarSide::DaysToDeletion)});
    sql.Ask("DELETE FROM events WHERE heard < now() - interval '90 days'");
    sql.Ask("DELETE FROM tallies WHERE hour < floor(extract(epoch FROM now()) / 3600)::bigint - 1");
}

}  // namespace tundrel::server
