#pragma once

#include <memory>

#include "engine/data/files.h"
#include "engine/services/backend.h"
#include "engine/services/data_rules.h"

namespace engine {

/// The far side of a LocalBackend. Several clients can share one: two farms that visit each other in one test.
struct LocalServer {
    Value data;                                 ///< the shared database
    std::map<std::string, Value> config;        ///< what Fetch brings
    std::filesystem::path files;                ///< downloads come from here; none: every download fails
    std::int64_t clockOffset = 0;               ///< ms that its clock is ahead
    std::map<std::string, User> users;          ///< by id
    std::map<std::string, std::string> owners;  ///< who signs in with which credential
    int nextUser = 1;
    DataRules rules;

    /// One that remembers its data in a JSON file from run to run.
    static std::shared_ptr<LocalServer> Stored(const std::filesystem::path& file);
    void Save();  ///< in the background; done at the latest when the server ends

    // What a player may do, he does; all else fails.
    Answer<Value> Read(const std::string& player, const std::string& path);
    /// By full paths, all of them or none. False if what the player knows is wrong.
    Answer<bool> Write(const std::string& player, const std::map<std::string, Value>& values,
                       const std::optional<Database::Known>& known = {});

private:
    DataNow Now() const;
    void DoTasks(const std::string& path);
    bool IsTooOften(const std::string& player, const DataRule& rule);

    struct Writes {
        std::int64_t hour = 0;
        int count = 0;
    };
    std::map<std::string, Writes> m_writes;  // by player and rule
    std::filesystem::path m_file;
    FileWriter m_writer;
};

/// A backend that lives in this process and really answers.
class LocalBackend : public Backend {
public:
    /// `memory` is the file where this client remembers its user; without one it forgets him.
    explicit LocalBackend(std::shared_ptr<LocalServer> server, std::filesystem::path memory = {});
    ~LocalBackend() override;

    Request<Answer<bool>> Start() override;
    Accounts& GetAccounts() override;
    Database& GetDatabase() override;
    FileStore& GetFiles() override;
    RemoteConfig& GetConfig() override;
    Analytics& GetAnalytics() override;

    Line& GetLine();                                ///< to slow it down, let it fail or cut it off
    std::vector<std::string> LoggedEvents() const;  ///< "event name=value ..."

private:
    struct Client;
    std::shared_ptr<Client> m_client;
};

}  // namespace engine
