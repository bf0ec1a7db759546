#pragma once

#include <map>

#include "server/sql.h"

namespace tundrel::server {

/// The id of an account is also the name of its player's places in the tree. No other name looks like it.
bool IsAccount(std::string_view name);

/// What a provider vouches for: the name that a player keeps there for ever.
struct Identity {
    std::string provider;
    std::string subject;
};

struct Account {
    std::string id;
    std::vector<std::string> providers;
};

/// A device makes up a secret and signs in with it. Of the secret only its sum is kept, and who asks twice because an
/// answer was lost gets the same account.
class Accounts {
public:
    explicit Accounts(Sql& sql) : m_sql(sql) {}

    struct Caller {
        std::string account;
        std::int64_t now;  ///< when he calls, in ms since 1970
    };
    std::optional<Caller> Find(const std::string& secret);
    Account EnterAsNobody(const std::string& secret);
    Account Enter(const std::string& secret, const Identity& identity);
    /// None when it belongs to somebody else: to another account, or this one has an owner from there already.
    std::optional<Account> Link(const std::string& account, const Identity& identity);
    void Leave(const std::string& secret);

    /// In the transaction that writes: false if this write of a device has been done before. Each run of a game counts
    /// its own.
    bool IsNew(const std::string& secret, const std::string& run, std::int64_t number);
    /// That this device is in use.
    void Note(const std::string& secret);
    /// Notes each of these once more, and tells how often that is in this hour.
    std::map<std::string, std::int64_t> Count(const std::string& who, const std::vector<std::string>& what);

private:
    std::string MakeNew();
    Account Read(const std::string& id);

    Sql& m_sql;
};

}  // namespace tundrel::server
