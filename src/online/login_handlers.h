#pragma once

#include <functional>
#include <string>

#include "engine/scene/component.h"

namespace tundrel {

/// The player's Apple account on this device. Stored as "APCS".
struct AppleCredentialSave {
    std::string UserID;  ///< empty while nobody is signed in
};
BOOST_DESCRIBE_STRUCT(AppleCredentialSave, (), (UserID))

/// Ties the farm to an account elsewhere, so that it follows its player to another phone. What the service vouches with
/// goes to the far side alone. Signing out here leaves the farm where it is.
class AppleLoginHandler : public engine::Component {
public:
    static inline engine::Ref<AppleLoginHandler> Instance;
    static constexpr const char* APPLE_USERID_KEY = "APCS";

    bool IsLoggedIn = false;
    void Login(std::function<void()> LoginComplete);
    void Logout();

private:
    void Created() override;
    void Init();
    void CheckLoginState();
    void Store(const std::string& userId);

    AppleCredentialSave m_creditalSave;
};

class FacebookLoginHandler : public engine::Component {
public:
    static inline engine::Ref<FacebookLoginHandler> Instance;

    bool IsLoggedIn = false;
    void Login(std::function<void()> LoginComplete);
    void Logout();

private:
    void Created() override;
};

}  // namespace tundrel
