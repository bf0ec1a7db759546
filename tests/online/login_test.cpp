#include <gtest/gtest.h>

#include "engine/services/services.h"
#include "game.h"
#include "online/firebase_manager.h"
#include "online/login_handlers.h"

namespace tundrel {

using namespace engine;

/// Whoever signs in is known on the next day, until he takes the permission back; his farm stays with him.
TEST(Login, IsKeptUntilItIsRevoked) {
    auto apple = std::make_unique<LocalSignIn>("apple.com");
    apple->SetPlayer("daisy");
    Services::Get().apple = std::move(apple);
    Game game;
    const auto& handler = AppleLoginHandler::Instance;
    int told = 0;
    handler->Login([&] { ++told; });
    PlayFrames(60);
    EXPECT_TRUE(handler->IsLoggedIn);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(FileBasedPrefs::Load<AppleCredentialSave>(AppleLoginHandler::APPLE_USERID_KEY)->UserID, "daisy");
    const std::string player = FirebaseManager::GetFirebaseID();
    Services::Get().apple->OnRevoked.Raise();
    EXPECT_FALSE(handler->IsLoggedIn);
    EXPECT_EQ(FileBasedPrefs::Load<AppleCredentialSave>(AppleLoginHandler::APPLE_USERID_KEY)->UserID, "");
    EXPECT_EQ(FirebaseManager::GetFirebaseID(), player);
}

/// The far side has deleted it: he comes back as somebody new.
TEST(Login, EndsWithTheAccount) {
    auto apple = std::make_unique<LocalSignIn>("apple.com");
    apple->SetPlayer("daisy");
    Services::Get().apple = std::move(apple);
    Game game;
    AppleLoginHandler::Instance->Login({});
    PlayFrames(60);
    const std::string player = FirebaseManager::GetFirebaseID();
    Services::Get().backend->GetAccounts().SignOut();
    PlayFrames(320, 0.1);
    EXPECT_NE(FirebaseManager::GetFirebaseID(), player);
    EXPECT_FALSE(AppleLoginHandler::Instance->IsLoggedIn);
    EXPECT_EQ(FileBasedPrefs::Load<AppleCredentialSave>(AppleLoginHandler::APPLE_USERID_KEY)->UserID, "");
}

}  // namespace tundrel
