#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "engine/services/line.h"
#include "engine/services/value.h"

/// The game's shared memory on the net, one small interface for each duty. LocalBackend answers in its place. What a
/// far side lets players do stands in DataRules.
namespace engine {

/// What a sign-in provider vouches for. Neither logged nor stored.
struct Credential {
    std::string provider;  ///< "apple.com"
    std::string token;
    std::string nonce;
    std::string code;
};

struct User {
    std::string id;
    std::vector<std::string> providers;  ///< none for an anonymous user
};

class Accounts {
public:
    /// The credential belongs to another account, which can be entered with `updated`.
    struct Result : Answer<User> {
        std::optional<Credential> updated;
    };
    virtual ~Accounts() = default;
    virtual std::optional<User> Current() const = 0;  ///< also the one of an earlier run
    virtual Request<Result> SignInAnonymously() = 0;
    virtual Request<Result> SignIn(const Credential& credential) = 0;
    virtual Request<Result> Link(const Credential& credential) = 0;  ///< to the current user
    virtual void SignOut() = 0;
};

/// Paths are names joined by "/". A name that came from a player or a save must pass IsName before it goes into one.
class Database {
public:
    struct Committed {
        bool committed = false;  ///< false when the handler gave up
        Value value;             ///< what stands there now
    };
    /// Gets the value as this client knows it, which may be none although there is one, and gives back the new one, or
    /// none at all to give up. Runs again when the value was another one: nothing it does may outlast the run. It is
    /// never called after the routine that waits for the answer, or the owner of `Then`, is gone.
    using Handler = std::function<std::optional<Value>(const Value& current)>;

    /// What stands at a place as far as this player knows.
    struct Known {
        std::string path;
        Value value;
    };

    virtual ~Database() = default;
    /// Done with none: there is nothing. Failed says nothing about what is there.
    virtual Request<Answer<Value>> Read(const std::string& path) = 0;
    /// Writes several places below the path in one go, or none of them; a value of none removes. With `known`, only
    /// while the player is right about that place: the answer is false if he is not.
    virtual Request<Answer<bool>> Update(const std::string& path, std::map<std::string, Value> values,
                                         std::optional<Known> known = {}) = 0;
    virtual Request<Answer<Committed>> Change(const std::string& path, Handler handler) = 0;

    /// Up to 128 bytes, none of / . # $ [ ] and no control characters.
    static bool IsName(const std::string& name);
};

class FileStore {
public:
    struct Progress {
        std::int64_t bytes = 0;
        std::int64_t total = -1;  ///< -1 while it is not known
    };
    virtual ~FileStore() = default;
    /// The file is there whole or not at all. Nobody is told of progress who is gone, as with Database::Handler.
    virtual Request<Answer<bool>> Download(const std::string& remote, const std::filesystem::path& target,
                                           std::function<void(const Progress&)> progress = {}) = 0;
};

class RemoteConfig {
public:
    virtual ~RemoteConfig() = default;
    virtual Request<Answer<bool>> Fetch() = 0;
    virtual const Value& Get(const std::string& key) const = 0;  ///< as last fetched; none for an unknown key
};

class Analytics {
public:
    using Parameter = std::pair<std::string, std::variant<std::string, std::int64_t, double>>;
    virtual ~Analytics() = default;
    virtual void Log(const std::string& event, const std::vector<Parameter>& parameters) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
};

class Backend {
public:
    virtual ~Backend() = default;
    /// Checks that all is there that the services need. Nothing may be asked before it is done.
    virtual Request<Answer<bool>> Start() = 0;
    virtual Accounts& GetAccounts() = 0;
    virtual Database& GetDatabase() = 0;
    virtual FileStore& GetFiles() = 0;
    virtual RemoteConfig& GetConfig() = 0;
    virtual Analytics& GetAnalytics() = 0;
};

}  // namespace engine
