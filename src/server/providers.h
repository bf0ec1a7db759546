#pragma once

#include "server/accounts.h"

namespace tundrel::server {

/// Those whose word counts for who a player is: they sign tokens, which change with every login, and the name in them,
/// which does not. Table "providers" lists them.
class Providers {
public:
    explicit Providers(Sql& sql) : m_sql(sql) {}

    /// `keys` is a JSON Web Key Set, or the https address where the provider shows his present one.
    void Set(const std::string& name, const std::string& issuer, const std::string& audience, const std::string& keys);

    /// None for a token that proves nothing: signed by others, for others, too old, or not the answer to this nonce.
    std::optional<Identity> Check(const std::string& name, const std::string& token, const std::string& nonce);

private:
    Sql& m_sql;
};

}  // namespace tundrel::server
