#include "engine/services/services.h"

#include "engine/app/system.h"
#include "engine/scene/world.h"
#include "engine/services/local_backend.h"
#include "engine/services/remote_backend.h"

namespace engine {
namespace {

std::unique_ptr<Services> s_services;

std::string s_server;

const world::OnReset s_onReset([] { s_services.reset(); });

std::unique_ptr<Backend> MakeBackend(const std::filesystem::path& folder) {
    if (!s_server.empty()) return std::make_unique<RemoteBackend>(HttpLine::Server{s_server, {}}, folder / "login");
    auto server = LocalServer::Stored(folder / "server.json");
    server->files = folder / "files";
    if (Services::RulesOfTheGame) server->rules = Services::RulesOfTheGame();
    return std::make_unique<LocalBackend>(server, folder / "user");
}

std::unique_ptr<Services> MakeLocal() {
    auto services = std::make_unique<Services>();
    const auto folder = app::HomeFolder() / "backend";
    services->backend = MakeBackend(folder);
    services->ads = std::make_unique<LocalAds>();
    services->publisher = std::make_unique<LocalPublisher>(folder / "payments.json");
    services->attribution = std::make_unique<LocalAttribution>();
    services->apple = std::make_unique<LocalSignIn>("apple.com");
    services->social = std::make_unique<LocalSignIn>("social");
    services->notifications = std::make_unique<LocalNotifications>();
    services->shareSheet = std::make_unique<LocalShareSheet>();
    services->webView = std::make_unique<LocalWebView>();
    services->web = std::make_unique<LocalWeb>();
    return services;
}

}  // namespace

DataRules (*Services::RulesOfTheGame)() = nullptr;

void Services::UseServer(const std::string& address) {
    if (!address.empty()) HttpLine::Check(address);
    s_server = address;
    s_services.reset();
}

Services& Services::Get() {
    if (!s_services) s_services = MakeLocal();
    return *s_services;
}

Request<Answer<bool>> Services::Start() {
    auto all = Request<Answer<bool>>::Make();
    auto left = std::make_shared<int>(0);
    for (auto& one : {backend->Start(), publisher->Start(), apple->Start(), social->Start()}) {
        ++*left;
        one.Then([all, left](const Answer<bool>& answer) {
            if (!answer.IsDone()) all.Deliver(answer);  // the first fault is the answer
            if (--*left == 0) all.Deliver(Answer<bool>::Done(true));
        });
    }
    return all;
}

}  // namespace engine
