#include <gmock/gmock.h>

#include <fstream>

#include "engine/app/system.h"
#include "engine/services/remote_backend.h"
#include "support/answers.h"
#include "support/bad_line.h"
#include "support/far_side.h"

using namespace engine;

namespace {

using Phone = std::unique_ptr<RemoteBackend>;

Phone NewPhone(int port, const std::string& player = {}) {
    auto phone = std::make_unique<RemoteBackend>(HttpLine::Server{"http://127.0.0.1:" + std::to_string(port), {}});
    auto& accounts = phone->GetAccounts();
    const auto answer =
        AnswerTo(player.empty() ? accounts.SignInAnonymously() : accounts.SignIn(FarSideProcess::SignIn(player)));
    EXPECT_TRUE(answer.IsDone()) << answer.error;
    return phone;
}

std::string Id(const Phone& phone) { return phone->GetAccounts().Current()->id; }

std::optional<Value> AddOne(const Value& count) { return Value(count.Whole() + 1); }

std::int64_t CountAt(const Phone& phone, const std::string& place) {
    const auto answer = AnswerTo(phone->GetDatabase().Read(place));
    EXPECT_TRUE(answer.IsDone()) << answer.error;
    return answer.value.Whole();
}

}  // namespace

TEST(Server, KeepsWhatItConfirmedThroughAnyBreak) {
    auto& server = FarSideProcess::Get();
    const auto phone = NewPhone(server.Port());
    const std::string place = "FarmersLeague/B/1/PlayerCount";
    int confirmed = 0, failed = 0;
    const auto count = [&](int times) {
        std::vector<Request<Answer<Database::Committed>>> requests;
        for (int i = 0; i < times; ++i) requests.push_back(phone->GetDatabase().Change(place, AddOne));
        PlayFrames(3);
        return requests;
    };
    const auto hear = [&](auto&& requests) {
        for (auto& request : requests) ++(AnswerTo(request).IsDone() ? confirmed : failed);
    };
    auto asked = count(5);
    server.KillServer();
    server.StartServer();
    hear(asked);
    asked = count(5);
    server.KillDatabase();
    server.StartDatabase();
    hear(asked);
    while (!AnswerTo(phone->GetDatabase().Read(place)).IsDone()) PlayFrame();  // the database reads its journal
    hear(count(5));
    EXPECT_GE(confirmed, 5);
    EXPECT_GE(CountAt(phone, place), confirmed);
    EXPECT_LE(CountAt(phone, place), confirmed + failed) << "something was done twice";
}

TEST(Server, DoesNothingTwiceOnABadLine) {
    BadLine line(FarSideProcess::Get().Port());
    const auto phone = NewPhone(line.Port());
    const std::string place = "FarmersLeague/B/2/PlayerCount";
    int expected = 0;
    for (const auto trouble : {BadLine::Cut, BadLine::Half, BadLine::Late, BadLine::Twice}) {
        CountAt(phone, place);
        AnswerTo(phone->GetDatabase().Change(place, [&](const Value& count) {
            if (count.Whole() == expected) line.Next(trouble);  // not while he still guesses
            return AddOne(count);
        }));
        EXPECT_TRUE(line.HadIt());
        EXPECT_EQ(CountAt(phone, place), ++expected) << "trouble " << trouble;
    }
    line.Next(BadLine::Nonsense);
    EXPECT_FALSE(AnswerTo(phone->GetDatabase().Read(place)).IsDone()) << "nonsense says nothing about what is there";
    EXPECT_EQ(CountAt(phone, place), expected);
}

TEST(Server, EntersNobodyWithAForgedToken) {
    auto& server = FarSideProcess::Get();
    const auto phone = NewPhone(server.Port());
    const auto change = [](const char* name, const Value& value) {
        Value changes;
        changes.Set(name, value);
        return FarSideProcess::Forge("anna", changes);
    };
    auto unsigned_ = FarSideProcess::SignIn("anna"), replayed = unsigned_, unknown = unsigned_;
    unsigned_.token =
        "eyJhbGciOiJub25lIn0" +
        unsigned_.token.substr(unsigned_.token.find('.'), unsigned_.token.rfind('.') + 1 - unsigned_.token.find('.'));
    replayed.nonce = "another";
    unknown.provider = "somebody";
    const std::pair<const char*, Credential> cases[] = {
        {"too old", change("exp", std::time(nullptr) - 1)},
        {"for others", change("aud", "another game")},
        {"by others", change("iss", "somebody")},
        {"nobody", change("sub", "")},
        {"another key", FarSideProcess::Forge("anna", {}, "a key that everybody may know.................")},
        {"unsigned", unsigned_},
        {"replayed", replayed},
        {"unknown provider", unknown},
        {"no token", {"apple.com", "...", "", ""}},
    };
    for (auto& [what, credential] : cases) {
        EXPECT_FALSE(AnswerTo(phone->GetAccounts().SignIn(credential)).IsDone()) << what;
        EXPECT_FALSE(AnswerTo(phone->GetAccounts().Link(credential)).IsDone()) << what;
    }
    EXPECT_TRUE(AnswerTo(phone->GetAccounts().Link(FarSideProcess::SignIn("dora"))).IsDone());
}

TEST(Server, StandsWhateverItIsAsked) {
    auto& server = FarSideProcess::Get();
    HttpLine line({server.Address(), {}});
    const std::string secret = "a secret that is as long as it has to be";
    EXPECT_EQ(line.Ask("enter", "{}", secret).status, 200);
    const std::tuple<const char*, std::string, int> cases[] = {
        {"read", "{", 400},
        {"read", std::string(100'000, '['), 400},
        {"read", "[]", 403},
        {"read", R"({"path":"FarmersLeague/Info' OR 1=1 --"})", 403},
        {"read", R"({"path":{"a":1}})", 403},
        {"write", R"({"values":[{"path":"PlayerSaves"}]})", 403},
        {"write", std::string(9 << 20, ' '), 413},
        {"../etc/passwd", "{}", 404},
        {"part", R"({"name":"x","part":"y"})", 404},
        {"enter", R"({"provider":"apple.com"})", 403},
        {"health", "{}", 200},
    };
    for (auto& [question, body, status] : cases)
        EXPECT_EQ(line.Ask(question, body, secret).status, status) << question << " " << body.substr(0, 60);
    EXPECT_EQ(line.Ask("enter", "{}", "short").status, 403);
    EXPECT_EQ(line.Ask("read", R"({"path":"FarmersLeague/Info"})", "somebody else's secret, or a guess").status, 401);
}

TEST(Server, SharesItsPlayersWithOthersOnTheSameDatabase) {
    auto& server = FarSideProcess::Get();
    const auto second = server.Another();
    auto here = NewPhone(server.Port(), "emil");
    const auto there = NewPhone(second->port, "emil");
    ASSERT_EQ(Id(here), Id(there));
    const std::string place = "PlayerRating/" + Id(here);
    AnswerTo(here->GetDatabase().Update(place, {{"PlayerXP", "12"}}));
    EXPECT_EQ(AnswerTo(there->GetDatabase().Read(place + "/PlayerXP")).value.Text(), "12");
    here->GetAnalytics().Log("farm_close", {});
    here.reset();
    EXPECT_EQ(server.Ask("SELECT count(*) FROM events WHERE name = 'farm_close'"), "1")
        << "what waits goes out at the end";
}

TEST(Server, BeginsALeaguePeriodOnceForAll) {
    auto& server = FarSideProcess::Get();
    std::vector<Phone> phones;
    for (int i = 0; i < 8; ++i) phones.push_back(NewPhone(server.Port()));
    const std::string info = "FarmersLeague/Info";
    const std::string group = AnswerTo(phones[0]->GetDatabase().Read(info + "/ActivGroup")).value.Text();
    const std::string next = group == "A"   ? "B"
                             : group == "B" ? "C"
                                            : "A",
                      last = next == "A"   ? "B"
                             : next == "B" ? "C"
                                           : "A";
    for (auto& old : {next, last}) {
        Value row;
        row.Set("FarmName", "Red Barn");
        row.Set("Score", 5);
        AnswerTo(phones[0]->GetDatabase().Update("", {{"FarmersLeague/" + old + "/9/Player/" + Id(phones[0]), row}}));
    }
    server.Ask("UPDATE tree SET value = '\"2020-01-01 18:00:00\"' WHERE path = 'FarmersLeague/Info/TimeStamp/'");
    std::vector<Request<Answer<Value>>> requests;
    for (auto& phone : phones) requests.push_back(phone->GetDatabase().Read(info));
    for (auto& request : requests) EXPECT_EQ(AnswerTo(request).value["ActivGroup"].Text(), next);
    const auto players = [&](const std::string& of) {
        return AnswerTo(phones[0]->GetDatabase().Read("FarmersLeague/" + of + "/9/Player")).value;
    };
    EXPECT_TRUE(players(next).IsNone()) << "what lay there is three periods old";
    EXPECT_TRUE(players(last)) << "others can still be read";
}

TEST(Server, ForgetsAMarkedPlayerAfterAWhile) {
    auto& server = FarSideProcess::Get();
    const auto leaving = NewPhone(server.Port(), "finn"), back = NewPhone(server.Port(), "gerda"),
               young = NewPhone(server.Port());
    const std::string id = Id(leaving);
    for (auto* phone : {&leaving, &back, &young}) {
        auto& data = (*phone)->GetDatabase();
        AnswerTo(data.Update("", {{"PlayerRating/" + Id(*phone) + "/PlayerXP", "12"},
                                  {"DeleteFlags/" + Id(*phone) + "/datumtime", "2024-05-01 12:00:00"}}));
        (*phone)->GetAnalytics().Log("farm_open", {{"level", std::int64_t(3)}});
        AnswerTo(data.Read("FarmersLeague/Info"));  // takes the events along
    }
    server.Tell({"gift", id, R"({"Gems":50})"});
    EXPECT_EQ(server.Ask("SELECT name || parameters FROM events WHERE account = '" + id + "'"),
              R"(farm_open{"level":3})");
    server.Ask("UPDATE tree SET written = now() - interval '31 days' WHERE owner <> '" + Id(young) + "'");
    AnswerTo(back->GetDatabase().Update("DeleteFlags", {{Id(back), {}}}));
    server.Another();  // each begins with its chores
    for (const char* table : {"accounts WHERE id", "identities WHERE account", "logins WHERE account",
                              "tree WHERE owner", "events WHERE account"})
        EXPECT_EQ(server.Ask("SELECT count(*) FROM " + std::string(table) + " = '" + id + "'"), "0") << table;
    EXPECT_FALSE(AnswerTo(leaving->GetDatabase().Read("PlayerRating/" + id)).IsDone());
    EXPECT_FALSE(leaving->GetAccounts().Current()) << "his phone knows it, too";
    for (auto* phone : {&back, &young})
        EXPECT_EQ(AnswerTo((*phone)->GetDatabase().Read("PlayerRating/" + Id(*phone) + "/PlayerXP")).value.Text(),
                  "12");
    EXPECT_NE(Id(NewPhone(server.Port(), "finn")), id) << "he may begin anew";
}

TEST(Server, SpeaksToOtherMachinesOnlyInCipher) {
    EXPECT_THROW(RemoteBackend({"http://farm.example", {}}), std::invalid_argument);
    EXPECT_THROW(RemoteBackend({"http://localhost.farm.example", {}}), std::invalid_argument);
    EXPECT_THROW(FarSideProcess::Get().Another({"--listen", "0.0.0.0:0"}), std::runtime_error);

    const auto folder = app::HomeFolder();
    std::filesystem::create_directories(folder);
    const std::string key = folder / "key.pem", certificate = folder / "certificate.pem";
    ASSERT_EQ(
        std::system(("openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -subj /CN=localhost"
                     " -addext subjectAltName=DNS:localhost -keyout " +
                     key + " -out " + certificate + " 2>/dev/null")
                        .c_str()),
        0);
    const auto server = FarSideProcess::Get().Another({"--certificate", certificate, "--key", key});
    const std::string address = "https://localhost:" + std::to_string(server->port);
    RemoteBackend trusting({address, certificate}), stranger({address, {}});
    EXPECT_TRUE(AnswerTo(trusting.GetAccounts().SignInAnonymously()).IsDone());
    EXPECT_FALSE(AnswerTo(stranger.GetAccounts().SignInAnonymously()).IsDone()) << "anybody could be that server";
}
