#pragma once

#include <memory>

#include "engine/services/ads.h"
#include "engine/services/backend.h"
#include "engine/services/data_rules.h"
#include "engine/services/partners.h"
#include "engine/services/phone.h"

namespace engine {

/// All services outside of the game. Anyone can be replaced, before the game starts, by one that talks to the world.
struct Services {
    std::unique_ptr<Backend> backend;
    std::unique_ptr<RewardedAds> ads;
    std::unique_ptr<Publisher> publisher;
    std::unique_ptr<Attribution> attribution;
    std::unique_ptr<SignInProvider> apple;
    std::unique_ptr<SignInProvider> social;
    std::unique_ptr<Notifications> notifications;
    std::unique_ptr<ShareSheet> shareSheet;
    std::unique_ptr<WebView> webView;
    std::unique_ptr<Web> web;

    /// Those of this game. They are local ones, made when first asked for, and forgotten when the world is reset.
    static Services& Get();
    /// What the local backend goes by: set once, by the game.
    static DataRules (*RulesOfTheGame)();
    /// From now on the backend is the server at this address. Throws std::invalid_argument for one that may not be
    /// used.
    static void UseServer(const std::string& address);
    /// Starts those that must be started; true when all of them are ready.
    Request<Answer<bool>> Start();
};

}  // namespace engine
