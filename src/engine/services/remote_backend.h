#pragma once

#include <memory>

#include "engine/services/backend.h"
#include "engine/services/http_line.h"

namespace engine {

/// A backend on a server of our own, which other players share. src/server/api.h lists what it can be asked.
class RemoteBackend : public Backend {
public:
    /// `memory` is the file where this client remembers its user; without one it forgets him.
    explicit RemoteBackend(const HttpLine::Server& server, std::filesystem::path memory = {});
    ~RemoteBackend() override;

    Request<Answer<bool>> Start() override;
    Accounts& GetAccounts() override;
    Database& GetDatabase() override;
    FileStore& GetFiles() override;
    RemoteConfig& GetConfig() override;
    Analytics& GetAnalytics() override;

private:
    struct Client;
    std::shared_ptr<Client> m_client;
};

}  // namespace engine
