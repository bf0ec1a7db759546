#pragma once

#include <filesystem>
#include <memory>
#include <optional>

#include "engine/services/local_backend.h"
#include "engine/services/services.h"
#include "game.h"
#include "game/game_data_manager.h"
#include "online/firebase_manager.h"
#include "online/rules.h"

namespace tundrel {

/// The player goes on with his farm from the cloud.
inline bool AcceptFarm(FirebaseManager& client) {
    const bool isRead = client.ApplySave(std::string(client.offeredSave.value()));
    client.DropOfferedSave();
    return isRead;
}

/// Several phones and one far side. One phone is in the player's hand; the others lie there with what they have saved.
struct Phones {
    std::shared_ptr<engine::LocalServer> server = std::make_shared<engine::LocalServer>();

    Phones() { server->rules = FarSide().Rules(); }

    /// Ends the game on the phone before, and begins it here.
    FirebaseManager& Take(const std::string& name, bool isOnline = true) {
        if (m_game) {
            if (!m_isKilled) FileBasedPrefs::ManualySave();
            FileBasedPrefs::WaitForWriter();
        }
        m_isKilled = false;
        const auto now = engine::clock::UtcTicks(), zone = engine::clock::LocalTicks() - now;
        m_game.reset();
        engine::world::Reset();
        engine::app::SetHomeFolder(m_home / name);
        engine::app::Pretend().online = isOnline;
        engine::clock::Drive(now, zone);
        auto backend = std::make_unique<engine::LocalBackend>(server, m_home / name / "user");
        line = &backend->GetLine();
        line->CutOff(!isOnline);
        engine::Services::Get().backend = std::move(backend);
        m_game.emplace();
        GameDataManager::IsFarmLoadedAndStyled = [] { return true; };
        PlayFrames(20);
        return *FirebaseManager::Instance;
    }
    void Kill() { m_isKilled = true; }  ///< what is not on the disk by now is lost when another one is taken
    void GoOnline() {
        line->CutOff(false);
        engine::app::Pretend().online = true;
        PlayFrame();
        Wait(2);
    }
    static void Wait(double seconds) {
        engine::clock::Sleep(seconds);
        PlayFrames(20);
    }

    engine::Line* line = nullptr;  ///< of the phone in the hand

private:
    std::optional<Game> m_game;
    bool m_isKilled = false;
    const std::filesystem::path m_home = engine::app::HomeFolder();
};

}  // namespace tundrel
