#include "server/tables.h"

namespace tundrel::server {
namespace {

using Statements = std::vector<const char*>;

// What belongs to a player refers to his account, and goes with it.
const Statements FirstTables = {
    R"(CREATE TABLE accounts (
        id text PRIMARY KEY,
        made timestamptz NOT NULL DEFAULT now()))",

    // Who vouches for a player, and the name that he keeps there for ever.
    R"(CREATE TABLE identities (
        provider text NOT NULL,
        subject text NOT NULL,
        account text NOT NULL REFERENCES accounts ON DELETE CASCADE,
        PRIMARY KEY (provider, subject)))",

    // A device that is signed in: the sum of its secret, and the last write that it has been told of or will be.
    R"(CREATE TABLE logins (
        secret text PRIMARY KEY,
        account text NOT NULL REFERENCES accounts ON DELETE CASCADE,
        run text NOT NULL DEFAULT '',
        number bigint NOT NULL DEFAULT 0,
        seen timestamptz NOT NULL DEFAULT now()))",

    // How often somebody did something in this hour.
    R"(CREATE TABLE tallies (
        who text NOT NULL,
        what text NOT NULL,
        hour bigint NOT NULL,
        count bigint NOT NULL,
        PRIMARY KEY (who, what)))",

    // One row for each single value of the shared tree. Bytes have the same order in every database. What is large and
    // what changes often lie apart, so that each is swept by itself. In databases of the first version it is one table.
    R"(CREATE TABLE tree (
        path bytea PRIMARY KEY,
        value text NOT NULL,
        owner text REFERENCES accounts ON DELETE CASCADE,
        written timestamptz NOT NULL DEFAULT now()) PARTITION BY RANGE (path))",
    R"(CREATE TABLE tree_saves PARTITION OF tree
        FOR VALUES FROM ('PlayerSaves/') TO ('PlayerSaves0') WITH (fillfactor = 80))",
    R"(CREATE TABLE tree_ratings PARTITION OF tree
        FOR VALUES FROM ('PlayerRating/') TO ('PlayerRating0') WITH (fillfactor = 80))",
    R"(CREATE TABLE tree_states PARTITION OF tree
        FOR VALUES FROM ('OnlineState/') TO ('OnlineState0') WITH (fillfactor = 80))",
    "CREATE TABLE tree_others PARTITION OF tree DEFAULT",

    R"(CREATE TABLE settings (
        name text PRIMARY KEY,
        value text NOT NULL))",

    R"(CREATE TABLE files (
        name text PRIMARY KEY,
        size bigint NOT NULL,
        sum text NOT NULL,
        parts bigint NOT NULL))",

    R"(CREATE TABLE file_parts (
        name text NOT NULL REFERENCES files ON DELETE CASCADE,
        part bigint NOT NULL,
        bytes bytea NOT NULL,
        PRIMARY KEY (name, part)))",

    R"(CREATE TABLE events (
        account text NOT NULL REFERENCES accounts ON DELETE CASCADE,
        run text NOT NULL,
        number bigint NOT NULL,
        name text NOT NULL,
        parameters text NOT NULL,
        heard timestamptz NOT NULL DEFAULT now(),
        PRIMARY KEY (account, run, number)))",

    // Whose word counts for who a player is, and the keys that prove it.
    R"(CREATE TABLE providers (
        name text PRIMARY KEY,
        issuer text NOT NULL,
        audience text NOT NULL,
        address text NOT NULL,
        keys text NOT NULL,
        fetched timestamptz NOT NULL DEFAULT now()))",

    "CREATE INDEX identities_account ON identities (account)",
    "CREATE INDEX logins_account ON logins (account)",
    "CREATE INDEX tree_owner ON tree (owner)",
    "CREATE INDEX events_heard ON events (heard)",
};

const Statements StreetsAndPeriods = {
    // In the order in which those who write meanwhile take them: else each would wait for the other.
    "LOCK TABLE accounts IN SHARE ROW EXCLUSIVE MODE",
    "LOCK TABLE logins, tallies",

    // The three brackets that there were are the first three streets.
    R"(CREATE TABLE homes (
        street integer NOT NULL,
        number integer NOT NULL,
        account text UNIQUE REFERENCES accounts ON DELETE SET NULL,
        level integer,
        shown text,
        used date NOT NULL DEFAULT current_date,
        PRIMARY KEY (street, number)) WITH (fillfactor = 80))",
    "CREATE INDEX homes_free ON homes (street, number) WHERE account IS NULL",
    "CREATE INDEX homes_used ON homes (used)",
    "CREATE INDEX homes_level ON homes (street, level) WHERE level IS NOT NULL",

    R"(CREATE TEMP TABLE old ON COMMIT DROP AS
        SELECT string_to_array(convert_from(path, 'UTF8'), '/') AS names, btrim(value, '"') AS value, owner, written
        FROM tree WHERE path >= 'PlayerBrackets/' AND path < 'PlayerBrackets0' AND owner IS NOT NULL)",
    R"(INSERT INTO homes (street, number, account, used)
        SELECT street, row_number() OVER (PARTITION BY street), owner, written FROM
            (SELECT DISTINCT ON (owner) names[2]::integer AS street, owner, written::date
             FROM old WHERE names[3] = 'Players' ORDER BY owner, written DESC) player)",
    R"(UPDATE homes SET level = names[4]::integer, shown = value
        FROM old WHERE account = owner AND street::text = names[2] AND names[3] = 'Levels')",
    R"(INSERT INTO homes (street, number)
        SELECT street, number FROM generate_series(1, (SELECT max(street) FROM homes)) street,
            generate_series(1, 1000) number ON CONFLICT DO NOTHING)",
    "DELETE FROM tree WHERE path >= 'PlayerBrackets/' AND path < 'PlayerBrackets0'",

    // Who plays in which bracket. A group lies in the tree until its next period begins.
    R"(CREATE TABLE league_periods (
        period bigint GENERATED ALWAYS AS IDENTITY PRIMARY KEY,
        league text NOT NULL))",
    R"(CREATE TABLE league (
        account text NOT NULL REFERENCES accounts ON DELETE CASCADE,
        period bigint NOT NULL,
        bracket integer NOT NULL,
        name text,
        score integer NOT NULL,
        PRIMARY KEY (account, period)) WITH (fillfactor = 80))",
    "CREATE INDEX league_bracket ON league (period, bracket)",

    // Of no use after a crash, and so not worth a place in the journal.
    "DROP TABLE tallies",
    R"(CREATE UNLOGGED TABLE tallies (
        who text NOT NULL,
        what text NOT NULL,
        hour bigint NOT NULL,
        count bigint NOT NULL,
        PRIMARY KEY (who, what)) WITH (fillfactor = 80))",
    "CREATE INDEX tallies_hour ON tallies (hour)",

    "CREATE INDEX logins_seen ON logins (seen)",
};

/// Each version begins where the one before it ended. What players have is never changed in a released one.
const Statements* const Versions[] = {&FirstTables, &StreetsAndPeriods};

/// 0: there is nothing yet. The first version did not note its number.
std::size_t FindVersion(Sql& sql) {
    // Not to_regclass: it remembers what wasn't there before this server waited for another one to make it.
    const auto tables = sql.Ask(
        "SELECT relname::text FROM pg_class WHERE relname IN ('versions', 'accounts') AND pg_table_is_visible(oid)"
        " ORDER BY relname DESC");
    if (tables.empty() || tables[0][0] != "versions") return tables.size();
    return std::stoul(sql.Ask("SELECT max(number)::text FROM versions")[0][0]);
}

}  // namespace

void MakeTables(Sql& sql) {
    constexpr std::size_t Latest = std::size(Versions);
    if (FindVersion(sql) >= Latest) return;
    sql.Holding("the tables", [&] {
        sql.Ask("SET LOCAL lock_timeout = '1s'");  // what waits for a table lets all others wait behind it
        const std::size_t version = FindVersion(sql);
        if (version < 2) sql.Ask("CREATE TABLE versions (number integer PRIMARY KEY, since timestamptz DEFAULT now())");
        for (std::size_t next = version; next < Latest; ++next) {
            for (const char* statement : *Versions[next]) sql.Ask(statement);
            sql.Ask("INSERT INTO versions (number) VALUES ($1::integer)", {std::to_string(next + 1)});
        }
        return true;
    });
}

}  // namespace tundrel::server
