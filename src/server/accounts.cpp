/*
 * Keeps accounts, device logins and provider identities in SQL tables. A login row ties the
 * SHA-256 sum of a secret to an account; an identity row does so for a provider's subject. Signing
 * in and linking look first and insert after, inside Holding with a key for what must not be
 * entered twice. The login row also remembers the last write of its device, and hourly tallies
 * serve the limits.
 */
#include "server/accounts.h"

#include <algorithm>
#include <random>

#include "engine/data/sha256.h"

namespace tundrel::server {
namespace {

constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
constexpr std::size_t Length = 28;

}  // namespace

// Exactly 28 characters, all from Letters: what MakeNew produces. An empty name or one with a
// hyphen is none.
bool IsAccount(std::string_view name) {
    return name.size() == Length && name.find_first_not_of(Letters) == std::string_view::npos;
}

// The time comes from the database in the same query, so that all servers go by one clock. It is
// cast to text because rows are read as strings.
std::optional<Accounts::Caller> Accounts::Find(const std::string& secret) {
    const auto found =
        m_sql.Ask("SELECT account, floor(extract(epoch FROM now()) * 1000)::bigint::text FROM logins WHERE secret = $1",
                  {engine::Sha256(secret)});
    return found.empty() ? std::nullopt : std::optional(Caller{found[0][0], std::stoll(found[0][1])});
}

std::string Accounts::MakeNew() {
    std::random_device chance;
    // Both bounds are included, hence the size minus one.
    std::uniform_int_distribution<std::size_t> letter(0, Letters.size() - 1);
    std::string id(Length, ' ');
    std::ranges::generate(id, [&] { return Letters[letter(chance)]; });
    m_sql.Tell("INSERT INTO accounts (id) VALUES ($1)", {id});
    return id;
}

Account Accounts::Read(const std::string& id) {
    Account account{id, {}};
    for (auto& row : m_sql.Ask("SELECT provider FROM identities WHERE account = $1 ORDER BY provider", {id}))
        account.providers.push_back(row[0]);
    return account;
}

Account Accounts::EnterAsNobody(const std::string& secret) {
    return m_sql.Holding(engine::Sha256(secret), [&] {
        // Looked up inside the hold: a second request with the same secret finds the row of the
        // first and makes no other account.
        if (auto known = Find(secret)) return Read(known->account);
        const std::string id = MakeNew();
        m_sql.Tell("INSERT INTO logins (secret, account) VALUES ($1, $2)", {engine::Sha256(secret), id});
        return Account{id, {}};
    });
}

Account Accounts::Enter(const std::string& secret, const Identity& identity) {
    return m_sql.Holding(identity.provider + " " + identity.subject, [&] {
        const auto found = m_sql.Ask("SELECT account FROM identities WHERE provider = $1 AND subject = $2",
                                     {identity.provider, identity.subject});
        const std::string id = found.empty() ? MakeNew() : found[0][0];
        if (found.empty())
            m_sql.Tell("INSERT INTO identities (provider, subject, account) VALUES ($1, $2, $3)",
                       {identity.provider, identity.subject, id});
        // The secret may already be signed in to some account. That row goes first, so the device
        // moves to the account of this identity.
        Leave(secret);
        m_sql.Tell("INSERT INTO logins (secret, account) VALUES ($1, $2)", {engine::Sha256(secret), id});
        return Read(id);
    });
}

std::optional<Account> Accounts::Link(const std::string& account, const Identity& identity) {
    return m_sql.Holding(identity.provider + " " + identity.subject, [&]() -> std::optional<Account> {
        // Finds who has this identity and also what this account has from the same provider. If
        // account A has subject 7, linking 8 finds (A, 7) and gives none; linking 7 again passes
        // and inserts nothing.
        const auto found =
            m_sql.Ask("SELECT account, subject FROM identities WHERE provider = $1 AND (subject = $2 OR account = $3)",
                      {identity.provider, identity.subject, account});
        for (auto& row : found)
            if (row[0] != account || row[1] != identity.subject) return std::nullopt;
        if (found.empty())
            m_sql.Tell("INSERT INTO identities (provider, subject, account) VALUES ($1, $2, $3)",
                       {identity.provider, identity.subject, account});
        return Read(account);
    });
}

void Accounts::Leave(const std::string& secret) {
    m_sql.Ask("DELETE FROM logins WHERE secret = $1", {engine::Sha256(secret)});
}

// One UPDATE both tests and marks, so no other write can slip in between. After number 5 of a run,
// 5 or 4 changes no row and gives false; 6 passes, and so does 1 of another run. An unknown secret
// gives false too.
bool Accounts::IsNew(const std::string& secret, const std::string& run, std::int64_t number) {
    return !m_sql
                .Ask(
                    "UPDATE logins SET run = $2, number = $3::bigint,"
                    " seen = CASE WHEN seen > now() - interval '1 day' THEN seen ELSE now() END"  // it has an index
                    " WHERE secret = $1 AND (run <> $2 OR number < $3::bigint) RETURNING account",
                    {engine::Sha256(secret), run, std::to_string(number)})
                .empty();
}

void Accounts::Note(const std::string& secret) {
    m_sql.Ask("UPDATE logins SET seen = now() WHERE secret = $1", {engine::Sha256(secret)});
}

std::map<std::string, std::int64_t> Accounts::Count(const std::string& who, const std::vector<std::string>& what) {
    std::string all;
    // The names travel as one parameter and are split at line breaks in SQL, so none may contain
    // one.
    for (auto& one : what) all.append(all.empty() ? "" : "\n").append(one);
    // The grouping adds up names given twice, as one INSERT may not update the same row twice. A
    // tally from an earlier hour starts again: 7 from the last hour becomes 1, not 8.
    const auto rows = m_sql.Ask(
        "INSERT INTO tallies AS old (who, what, hour, count)"
        " SELECT $1, what, floor(extract(epoch FROM now()) / 3600)::bigint, count(*)"
        " FROM string_to_table($2, E'\\n') what GROUP BY what"
        " ON CONFLICT (who, what) DO UPDATE SET hour = excluded.hour,"
        " count = CASE WHEN old.hour = excluded.hour THEN old.count ELSE 0 END + excluded.count"
        " RETURNING what, count::text",
        {who, all});
    std::map<std::string, std::int64_t> counts;
    for (auto& row : rows) counts[row[0]] = std::stoll(row[1]);
    return counts;
}

}  // namespace tundrel::server
