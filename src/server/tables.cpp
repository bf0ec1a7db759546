#include "server/tables.h"

namespace tundrel::server {
namespace {

// What belongs to a player refers to his account, and goes with it.
constexpr const char* Tables[] = {
    R"(accounts (
        id text PRIMARY KEY,
        made timestamptz NOT NULL DEFAULT now()))",

    // Who vouches for a player, and the name that he keeps there for ever.
    R"(identities (
        provider text NOT NULL,
        subject text NOT NULL,
        account text NOT NULL REFERENCES accounts ON DELETE CASCADE,
        PRIMARY KEY (provider, subject)))",

    // A device that is signed in: the sum of its secret, and the last write that it has been told of or will be.
    R"(logins (
        secret text PRIMARY KEY,
        account text NOT NULL REFERENCES accounts ON DELETE CASCADE,
        run text NOT NULL DEFAULT '',
        number bigint NOT NULL DEFAULT 0,
        seen timestamptz NOT NULL DEFAULT now()))",

    // How often somebody did something in this hour.
    R"(tallies (
        who text NOT NULL,
        what text NOT NULL,
        hour bigint NOT NULL,
        count bigint NOT NULL,
        PRIMARY KEY (who, what)))",

    // One row for each single value of the shared tree. Bytes have the same order in every database.
    R"(tree (
        path bytea PRIMARY KEY,
        value text NOT NULL,
        owner text REFERENCES accounts ON DELETE CASCADE,
        written timestamptz NOT NULL DEFAULT now()))",

    R"(settings (
        name text PRIMARY KEY,
        value text NOT NULL))",

    R"(files (
        name text PRIMARY KEY,
        size bigint NOT NULL,
        sum text NOT NULL,
        parts bigint NOT NULL))",

    R"(file_parts (
        name text NOT NULL REFERENCES files ON DELETE CASCADE,
        part bigint NOT NULL,
        bytes bytea NOT NULL,
        PRIMARY KEY (name, part)))",

    R"(events (
        account text NOT NULL REFERENCES accounts ON DELETE CASCADE,
        run text NOT NULL,
        number bigint NOT NULL,
        name text NOT NULL,
        parameters text NOT NULL,
        heard timestamptz NOT NULL DEFAULT now(),
        PRIMARY KEY (account, run, number)))",

    // Whose word counts for who a player is, and the keys that prove it.
    R"(providers (
        name text PRIMARY KEY,
        issuer text NOT NULL,
        audience text NOT NULL,
        address text NOT NULL,
        keys text NOT NULL,
        fetched timestamptz NOT NULL DEFAULT now()))",
};

constexpr const char* Indexes[] = {
    "identities_account ON identities (account)",
    "logins_account ON logins (account)",
    "tree_owner ON tree (owner)",
    "events_heard ON events (heard)",
};

}  // namespace

void MakeTables(Sql& sql) {
    sql.Alone([&] {
        for (const std::string table : Tables) sql.Ask("CREATE TABLE IF NOT EXISTS " + table);
        for (const std::string index : Indexes) sql.Ask("CREATE INDEX IF NOT EXISTS " + index);
        return true;
    });
}

}  // namespace tundrel::server
