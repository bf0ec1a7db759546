#pragma once

#include <optional>
#include <string>

#include "engine/scene/component.h"
#include "engine/services/backend.h"
#include "online/backend/records.h"

namespace tundrel {

/// What all parts of the client share: the line to the far side, who is signed in, and what the save keeps of it.
class BackendSession {
public:
    virtual ~BackendSession() = default;

    bool fireBaseInit = false;      ///< the far side can be asked
    bool fireBaseInitAuth = false;  ///< the sign-in has ended, in whichever way
    std::optional<engine::User> m_firebaseUser;
    FirebaseSaveFile firebaseSaveFile;
    bool changedID = false;  ///< the record changed: the next frame stores it

    /// Nobody reads or writes records of his own without being signed in.
    bool IsSignedIn() const { return fireBaseInit && m_firebaseUser; }

protected:
    virtual engine::Component& Host() = 0;  ///< whose routines these are
    virtual engine::Backend& GetBackend() = 0;
    engine::Database& Data() { return GetBackend().GetDatabase(); }
    /// Is he still the one who plays? An answer may come after another has signed in.
    bool Is(const std::string& player) const { return m_firebaseUser && m_firebaseUser->id == player; }
    std::string Own(const std::string& folder) const { return folder + "/" + m_firebaseUser->id; }
};

}  // namespace tundrel
