#include "engine/services/services.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/app/system.h"
#include "engine/services/local_backend.h"
#include "engine/services/video.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "support/frames.h"

using namespace engine;
using testing::ElementsAre;

namespace {

Answer<bool> Works() { return Answer<bool>::Done(true); }

/// Waits as a routine would, and gives back the answer.
template <class T>
T AnswerTo(const Request<T>& request) {
    for (int i = 0; i < 600 && !request.IsDone(); ++i) PlayFrame();
    return request.Get();
}

Value Add(const Value& count) { return count.Whole() + 1; }

struct Visitor : Component {
    /// What it gives along refers to things that live only as long as the routine.
    Routine Enter(Backend& backend, std::vector<std::string>& told) {
        const std::string name = object().Name();
        co_await backend.GetDatabase().Change("Visitors", [&](const Value& count) {
            told.push_back(name + " counts");
            return Add(count);
        });
        co_await backend.GetFiles().Download("map.kvr", app::HomeFolder() / name,
                                             [&](auto& now) { told.push_back(name + " loads"); });
    }
};

}  // namespace

TEST(Line, AnswersLaterInOrderWhateverHappens) {
    Line line;
    std::string heard;
    auto ask = [&](const char* name) {
        line.Ask<bool>(Works).Then(
            [&, name](const Answer<bool>& answer) { heard += name + std::string(answer.IsDone() ? "+ " : "- "); });
    };
    line.SetDelay(1);
    ask("slow");
    line.SetDelay(0);
    line.FailNext();
    ask("refused");
    ask("quick");
    PlayFrames(30);
    EXPECT_EQ(heard, "") << "the quick answer waits for the slow one";
    PlayFrames(40);
    EXPECT_EQ(heard, "slow+ refused- quick+ ");
    line.SetDelay(0.2);
    ask("cut off");
    line.CutOff(true);
    PlayFrames(2);
    line.CutOff(false);
    PlayFrames(12);
    line.SetDelay(0);
    line.Ask<bool>([]() -> Answer<bool> { throw std::runtime_error("fuse"); }).Then([&](auto& answer) {
        heard += answer.error;
    });
    PlayFrames(2);
    EXPECT_EQ(heard, "slow+ refused- quick+ cut off- the service broke down");
    line.Send([](const Line::Way&) { throw std::runtime_error("fuse"); });
    line.SetDelay(0.1);
    ask("after it");
    PlayFrames(20);
    EXPECT_EQ(heard, "slow+ refused- quick+ cut off- the service broke downafter it+ ");
}

TEST(Line, AFilmEndsWhileThePlayerIsAway) {
    LocalAds ads;
    int rewards = 0;
    ads.OnRewarded.Add([&](const std::string&) { ++rewards; });
    ads.SetFilms(1);
    ads.GetLine().SetDelay(30);
    ads.Show("SpinningWheel");
    PlayFrames(2);
    clock::Sleep(31);
    PlayFrame();
    EXPECT_EQ(rewards, 1);
}

TEST(Line, AnAnswerMayAskAgainAndTheServiceMayBeGone) {
    int answers = 0;
    {
        Line line;
        std::function<void(const Answer<bool>&)> again = [&](auto&) {
            ++answers;
            line.Ask<bool>(Works).Then(again);
        };
        line.Ask<bool>(Works).Then(again);
        for (int frame = 1; frame <= 5; ++frame) {
            PlayFrame();
            EXPECT_EQ(answers, frame) << "no answer comes in the frame of its question";
        }
    }
    PlayFrames(3);
    EXPECT_EQ(answers, 5);
}

TEST(Value, ChildrenComeInTheOrderOfTheirKeys) {
    Value value;
    for (const char* name : {"b", "10", "a", "9", "010"}) value.Set(name, 1);
    EXPECT_EQ(value.ToJson(), R"({"9":1,"10":1,"010":1,"a":1,"b":1})");
}

TEST(Value, SettingNothingRemovesAlsoEmptyParents) {
    Value value;
    value.Set("League/A/1/PlayerCount", 50);
    value.Set("League/Info", "x");
    EXPECT_EQ(value.At("League/A/1/PlayerCount").Whole(), 50);
    value.Set("League/A/1/PlayerCount", {});
    EXPECT_EQ(value.ToJson(), R"({"League":{"Info":"x"}})");
    EXPECT_TRUE(value.At("League/B/3").IsNone());
    EXPECT_EQ(Value::FromJson(R"({"ticks":638501616000000000,"half":0.5,"no":null,"list":[true]})")->ToJson(),
              R"({"half":0.5,"list":{"0":true},"ticks":638501616000000000})");
    for (const char* broken : {"", "{", "{\"a\":1}x", "nul"}) EXPECT_FALSE(Value::FromJson(broken)) << broken;
    EXPECT_FALSE(Value::FromJson(std::string(100000, '['))) << "depth is limited";
}

TEST(Backend, AsksNobodyWhoIsGone) {
    auto server = std::make_shared<LocalServer>();
    server->files = app::HomeFolder() / "files";
    std::filesystem::create_directories(server->files);
    std::ofstream(server->files / "map.kvr") << "hills";
    LocalBackend backend(server);
    backend.GetLine().SetDelay(0.2);
    std::vector<std::string> told;
    const auto enter = [&](const char* name) -> Visitor& {
        auto& visitor = Object::Make(name).Add<Visitor>();
        visitor.Start(visitor.Enter(backend, told));
        return visitor;
    };
    enter("Destroyed").object().Destroy();
    enter("Hidden").object().SetActive(false);
    enter("Stopped").StopAll();
    auto& owner = Object::Make("Owner").Add<Visitor>();
    backend.GetDatabase()
        .Change("Visitors", [&](const Value&) { return told.emplace_back("the owner is asked"); })
        .Then(owner, [](auto&) {});
    owner.object().Destroy();
    Visitor& here = enter("Here");
    backend.GetDatabase().Change("Visitors", Add);  // nobody waits, and it is done all the same
    PlayFrames(15);
    EXPECT_THAT(told, ElementsAre("Here counts", "Here loads"));
    here.object().Destroy();
    PlayFrames(30);
    EXPECT_EQ(told.size(), 2u);
    EXPECT_EQ(server->data["Visitors"].Whole(), 2);
}

TEST(Backend, WritesManyPlacesAndReadsWhatIsThere) {
    auto server = std::make_shared<LocalServer>();
    server->clockOffset = 1500;
    LocalBackend backend(server);
    auto& data = backend.GetDatabase();
    AnswerTo(data.Update("Players/7", {{"Score", 5}, {"Farm/Name", "Red Barn"}, {"Old", Value()}}));
    EXPECT_EQ(AnswerTo(data.Read("Players")).value.ToJson(), R"({"7":{"Farm":{"Name":"Red Barn"},"Score":5}})");
    EXPECT_TRUE(AnswerTo(data.Read("Nobody")).IsDone());
    EXPECT_TRUE(AnswerTo(data.Read("Nobody")).value.IsNone());
    EXPECT_EQ(AnswerTo(data.Read(".info/serverTimeOffset")).value.Whole(), 1500);
    backend.GetLine().CutOff(true);
    EXPECT_FALSE(AnswerTo(data.Read("Players")).IsDone());
    for (const char* name : {"", "a/b", "a.b", "#", "$", "[", "]", "a\n"}) EXPECT_FALSE(Database::IsName(name)) << name;
    EXPECT_TRUE(Database::IsName("farmer1 Ä"));
}

TEST(Backend, RemembersWhoSignedIn) {
    const auto file = app::HomeFolder() / "server.json", memory = app::HomeFolder() / "user";
    const Credential apple{"apple.com", "secret token"};
    std::string id;
    {
        LocalBackend backend(LocalServer::Stored(file), memory);
        EXPECT_FALSE(backend.GetAccounts().Current());
        id = AnswerTo(backend.GetAccounts().SignInAnonymously()).value.id;
        EXPECT_TRUE(AnswerTo(backend.GetAccounts().Link(apple)).IsDone());
    }
    LocalBackend backend(LocalServer::Stored(file), memory);
    ASSERT_TRUE(backend.GetAccounts().Current());
    EXPECT_EQ(backend.GetAccounts().Current()->id, id);
    EXPECT_THAT(backend.GetAccounts().Current()->providers, ElementsAre("apple.com"));

    LocalBackend other(LocalServer::Stored(file));
    EXPECT_NE(AnswerTo(other.GetAccounts().SignInAnonymously()).value.id, id);
    auto taken = AnswerTo(other.GetAccounts().Link(apple));
    EXPECT_FALSE(taken.IsDone());
    ASSERT_TRUE(taken.updated);
    other.GetLine().CancelNext();
    EXPECT_EQ(AnswerTo(other.GetAccounts().Link(apple)).state, Outcome::Cancelled);
    EXPECT_EQ(AnswerTo(other.GetAccounts().SignIn(*taken.updated)).value.id, id);
    EXPECT_EQ(std::string(std::istreambuf_iterator(std::ifstream(file).rdbuf()), {}).find("secret"), std::string::npos);

    auto damaged = LocalServer::Stored(file);
    damaged->users.clear();
    LocalBackend third(damaged);
    EXPECT_TRUE(AnswerTo(third.GetAccounts().SignIn(apple)).IsDone()) << "whose account is lost gets a new one";
}

TEST(Backend, DownloadsAreThereWholeOrNotAtAll) {
    auto server = std::make_shared<LocalServer>();
    server->files = app::HomeFolder() / "files";
    std::filesystem::create_directories(server->files);
    std::ofstream(server->files / "1.0.52_tent.kvr") << "canvas";
    std::ofstream(app::HomeFolder() / "secret") << "x";
    LocalBackend backend(server);
    const auto target = app::HomeFolder() / "Downloads" / "tent.kvr";
    std::vector<std::int64_t> bytes;
    auto progress = [&](const FileStore::Progress& now) { bytes.push_back(now.bytes * 100 / now.total); };
    EXPECT_TRUE(AnswerTo(backend.GetFiles().Download("store/Assets/1.0.52_tent.kvr", target, progress)).IsDone());
    EXPECT_THAT(bytes, ElementsAre(50, 100));
    EXPECT_EQ(std::filesystem::file_size(target), 6u);
    std::filesystem::remove(target);
    for (const char* remote : {"nothing.kvr", "../secret", "..", ""})
        EXPECT_FALSE(AnswerTo(backend.GetFiles().Download(remote, target)).IsDone()) << remote;
    backend.GetLine().FailNext();
    EXPECT_FALSE(AnswerTo(backend.GetFiles().Download("1.0.52_tent.kvr", target)).IsDone());
    EXPECT_FALSE(std::filesystem::exists(target));
}

TEST(Publisher, TellsOfAPaymentUntilItIsSettled) {
    const auto buy = [](const char* pack) { return AnswerTo(Services::Get().publisher->Buy(pack)).state; };
    const auto open = [] {
        std::string packs;
        for (const auto& [id, pack] : Services::Get().publisher->Payments()) packs += pack + id.substr(0, 2) + " ";
        return packs;
    };
    EXPECT_EQ(buy("booth"), Outcome::Done);
    static_cast<LocalPublisher&>(*Services::Get().publisher).GetLine().CancelNext();
    EXPECT_EQ(buy("pet"), Outcome::Cancelled);
    EXPECT_EQ(buy("booth"), Outcome::Done);
    const auto home = app::HomeFolder();
    world::Reset();
    app::SetHomeFolder(home);
    EXPECT_EQ(open(), "booth1- booth2- ");
    const std::string first = Services::Get().publisher->Payments().front().id;
    for (const std::string& id : {first, first, std::string("none")}) Services::Get().publisher->Settle(id);
    EXPECT_EQ(buy("booth"), Outcome::Done);
    EXPECT_EQ(open(), "booth2- booth3- ");
}

TEST(Services, AllStartAndReportReady) {
    EXPECT_TRUE(AnswerTo(Services::Get().Start()).IsDone());
    EXPECT_TRUE(Services::Get().publisher->IsReady());
    EXPECT_TRUE(Services::Get().publisher->IsStoreOpen());
    EXPECT_FALSE(Services::Get().ads->IsReady()) << "without a network there are no films";
    auto& backend = *Services::Get().backend;
    EXPECT_TRUE(backend.GetConfig().Get("FarmersLeague").IsNone());
    EXPECT_TRUE(AnswerTo(backend.GetConfig().Fetch()).IsDone());
    auto video = Video::Make();
    EXPECT_FALSE(video->IsPrepared());
    AnswerTo(video->Prepare("splash.mp4"));
    EXPECT_TRUE(video->IsPrepared());
}

TEST(Services, WhatIsOnItsWayAtTheEndGoesWithThem) {
    bool isAnswered = false;
    Services::Get().backend->GetAccounts().SignInAnonymously().Then([&](auto&) { isAnswered = true; });
    world::Reset();  // the leak check sees what is left
    PlayFrames(3);
    EXPECT_FALSE(isAnswered);
}

TEST(Services, AHomeThatTakesNoFilesKeepsNobodyOut) {
    const auto folder = app::HomeFolder() / "backend";
    std::ofstream(folder) << "in the way";
    auto& accounts = Services::Get().backend->GetAccounts();
    EXPECT_TRUE(AnswerTo(accounts.SignInAnonymously()).IsDone());
    std::filesystem::remove(folder);
    std::filesystem::create_directories(folder / "user" / "in the way");
    EXPECT_TRUE(AnswerTo(accounts.SignInAnonymously()).IsDone());
    world::Reset();  // waits for the files
    EXPECT_TRUE(std::filesystem::exists(folder / "server.json")) << "there is room again";
    EXPECT_FALSE(std::filesystem::exists(folder / "user.new")) << "half a replacement is left";
}

TEST(Services, AFilmRewardsOnceAndOnlyIfItWasWatched) {
    LocalAds ads;
    std::vector<std::string> rewards;
    const CallId listener = ads.OnRewarded.Add([&](const std::string& placement) { rewards.push_back(placement); });
    ads.Show("SpinningWheel");
    PlayFrames(2);
    EXPECT_TRUE(rewards.empty()) << "there was no film";
    ads.SetFilms(3);
    ads.Show("SpinningWheel");
    EXPECT_TRUE(rewards.empty());
    PlayFrames(3);
    EXPECT_THAT(rewards, ElementsAre("SpinningWheel"));
    ads.GetLine().FailNext();
    ads.Show("Stopped");
    PlayFrames(2);
    ads.OnRewarded.Remove(listener);
    ads.Show("Unheard");
    PlayFrames(2);
    EXPECT_THAT(rewards, ElementsAre("SpinningWheel"));
}

TEST(Services, PlayersMayRefuse) {
    LocalNotifications notifications;
    notifications.SetAnswer(false);
    EXPECT_TRUE(notifications.NeedsPermission());
    EXPECT_FALSE(AnswerTo(notifications.AskPermission()).value);
    EXPECT_TRUE(notifications.NeedsPermission());

    LocalSignIn apple("apple.com");
    EXPECT_FALSE(apple.IsSupported());
    apple.SetPlayer("");
    EXPECT_EQ(AnswerTo(apple.LogIn("nonce")).state, Answer<SignInProvider::Identity>::State::Cancelled);
    EXPECT_FALSE(apple.IsLoggedIn());
    apple.SetPlayer("sam");
    auto identity = AnswerTo(apple.LogIn("nonce")).value;
    EXPECT_TRUE(apple.IsLoggedIn());
    EXPECT_EQ(identity.credential.nonce, "nonce");
    EXPECT_EQ(AnswerTo(apple.Check("sam")).value, SignInProvider::State::Authorized);
    EXPECT_EQ(AnswerTo(apple.Check("tom")).value, SignInProvider::State::NotFound);
}

TEST(Services, APanelMakesRoomForTheirAnswer) {
    Object& news = Object::Make("News");
    news.Add<Rect>();
    news.Add<Column>().Fit = true;
    Object& line = Object::Make("Line", &news);
    line.Add<FitContent>();
    auto& text = line.Add<Text>();
    LocalWeb web;
    web.SetPage("news", "Otto has<br>eaten<br>the map");
    web.Get("news").Then([&](const Answer<std::string>& answer) {
        text.SetText(answer.value);
        ui::Relayout(news);
    });
    PlayFrames(2);
    EXPECT_GT(news.Get<Rect>()->Height(), 50);
}
