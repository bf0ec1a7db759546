#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/services/backend.h"

/// The server that players share, as a process of its own with a database of its own. It starts with the first test
/// that asks for it, and ends with the tests.
class FarSideProcess {
public:
    static FarSideProcess& Get();
    static inline bool s_outlivesPowerCuts = false;  ///< tests are faster without

    int Port() const { return m_server->port; }
    std::string Address() const { return "http://127.0.0.1:" + std::to_string(Port()); }
    std::string Database(const std::string& name = "postgres") const {
        return "host='" + m_folder + "/database' user=tundrel dbname=" + name;
    }

    void StartDatabase();
    void KillDatabase();
    void StartServer();  ///< on the same port as before
    void KillServer() { m_server->Kill(); }

    struct Server {
        int port = 0;
        int process = 0;
        std::string output;
        void Kill();  ///< as a power cut does
        ~Server();
    };
    /// A further one on the same database.
    std::unique_ptr<Server> Another(const std::vector<std::string>& options = {}, int port = 0) const;
    std::unique_ptr<Server> Begin(const std::vector<std::string>& options = {}, int port = 0) const;
    void WaitFor(Server& server) const;  ///< until it answers

    /// What operators say, such as {"setting", "FarmersLeague", "true"}.
    void Tell(const std::vector<std::string>& command) const;
    /// The first value of the first row.
    std::string Ask(const std::string& statement, const std::string& database = "postgres") const;

    /// What a provider gives to a player who signs in there: a new token each time.
    static engine::Credential SignIn(const std::string& player);
    /// Some fields of the token are changed, or it is signed with another key.
    static engine::Credential Forge(const std::string& player, const engine::Value& changes,
                                    const std::string& key = {});

private:
    FarSideProcess();
    ~FarSideProcess();

    std::string m_folder;
    int m_database = 0;
    std::unique_ptr<Server> m_server = std::make_unique<Server>();
};
