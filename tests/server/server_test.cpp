#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <unistd.h>

#include <numeric>
#include <set>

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

std::string Id(const Phone& phone) { return phone->GetAccounts().Current().value().id; }

std::int64_t Number(const Value& digits) { return digits ? std::stoi(digits.Text()) : 0; }
std::optional<Value> AddOne(const Value& count) { return Value(std::to_string(Number(count) + 1)); }

std::int64_t CountAt(const Phone& phone, const std::string& place) {
    const auto answer = AnswerTo(phone->GetDatabase().Read(place));
    EXPECT_TRUE(answer.IsDone()) << answer.error;
    return Number(answer.value);
}

void EndPeriod(const std::string& database = "postgres") {
    FarSideProcess::Get().Ask(
        "UPDATE tree SET value = '\"2020-01-01 18:00:00\"' WHERE path = 'FarmersLeague/Info/TimeStamp/'", database);
}

std::string ActiveGroup(const Phone& phone) {
    return AnswerTo(phone->GetDatabase().Read("FarmersLeague/Info/ActivGroup")).value.Text();
}

}  // namespace

TEST(Server, KeepsWhatItConfirmedThroughAnyBreak) {
    auto& server = FarSideProcess::Get();
    const auto phone = NewPhone(server.Port());
    const std::string place = "PlayerRating/" + Id(phone) + "/PlayedTime";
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
    const std::string place = "PlayerRating/" + Id(phone) + "/PlayedTime";
    int expected = 0;
    for (const auto trouble : {BadLine::Cut, BadLine::Half, BadLine::Late, BadLine::Twice}) {
        CountAt(phone, place);
        AnswerTo(phone->GetDatabase().Change(place, [&](const Value& count) {
            if (Number(count) == expected) line.Next(trouble);  // not while he still guesses
            return AddOne(count);
        }));
        EXPECT_TRUE(line.HadIt());
        EXPECT_EQ(CountAt(phone, place), ++expected) << "trouble " << trouble;
    }
    line.Next(BadLine::Nonsense);
    EXPECT_FALSE(AnswerTo(phone->GetDatabase().Read(place)).IsDone()) << "nonsense says nothing about what is there";
    EXPECT_EQ(CountAt(phone, place), expected);
    line.nonsense = R"({"ms":-9223372036854775808})";
    line.Next(BadLine::Nonsense);
    EXPECT_LT(AnswerTo(phone->GetDatabase().Read(".info/serverTimeOffset")).value.Whole(), 0);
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
    std::string many = "[1";
    while (many.size() < 7 << 20) many += ",1";
    many += "]";
    const std::tuple<const char*, std::string, int> cases[] = {
        {"read", "{", 400},
        {"read", std::string(10'000, '['), 400},
        {"read", std::string(100'000, '['), 413},
        {"read", "[]", 403},
        {"read", R"({"path":"FarmersLeague/Info' OR 1=1 --"})", 403},
        {"read", R"({"path":{"a":1}})", 403},
        {"write", R"({"values":[{"path":"PlayerSaves"}]})", 403},
        {"write", std::string(9 << 20, ' '), 413},
        {"write", many, 400},
        {"events", R"({"events":[{"number":"x'","name":"a\nb"},{"name":")" + std::string(200'000, 'x') + "\"}]}", 200},
        {"../etc/passwd", "{}", 404},
        {"part", R"({"name":"x","part":"y"})", 404},
        {"part", R"({"name":"\u0000"})", 403},
        {"file", "{\"name\":\"\xff\"}", 403},
        {"read", R"({"path":"FarmersLeague/A/2147483648/Player"})", 403},
        {"read", R"({"path":"PlayerBrackets/1/Levels/x"})", 403},
        {"read", "{\"path\":\"FarmersLeague/A/1/Player/\xff\"}", 403},
        {"enter", R"({"provider":"apple.com"})", 403},
        {"health", "{}", 200},
    };
    for (auto& [question, body, status] : cases)
        EXPECT_EQ(line.Ask(question, body, secret).status, status) << question << " " << body.substr(0, 60);
    EXPECT_EQ(line.Ask("enter", "{}", "short").status, 403);
    EXPECT_EQ(line.Ask("read", R"({"path":"FarmersLeague/Info"})", "somebody else's secret, or a guess").status, 401);
    auto fastest = std::chrono::steady_clock::duration::max();  // others may need the processor as well
    for (int tries = 0; tries < 10 && fastest > std::chrono::seconds(2); ++tries) {
        const auto start = std::chrono::steady_clock::now();
        EXPECT_EQ(line.Ask("write", many, "somebody else's secret, or a guess").status, 401);
        fastest = std::min(fastest, std::chrono::steady_clock::now() - start);
    }
    EXPECT_LT(fastest, std::chrono::seconds(2)) << "nobody reads that";
    EXPECT_EQ(server.Ask("SELECT count(*) FROM events WHERE name LIKE 'a%' OR name LIKE 'xx%'"), "0");
}

/// As it is done by the game, see FarmersLeague.
TEST(Server, GivesOnePlaceToEachOfMany) {
    std::vector<Phone> phones;
    for (int i = 0; i < 70; ++i) phones.push_back(NewPhone(FarSideProcess::Get().Port()));
    const std::string group = "FarmersLeague/" + ActiveGroup(phones[0]);
    FarSideProcess::Get().Ask("DELETE FROM league");
    std::vector<int> looking(phones.size());
    std::iota(looking.begin(), looking.end(), 0);
    for (const std::string bracket : {"1", "2"}) {
        std::vector<Request<Answer<Database::Committed>>> requests;
        for (const int i : looking)
            requests.push_back(phones[std::size_t(i)]->GetDatabase().Change(
                group + "/" + bracket + "/PlayerCount", [](const Value& count) -> std::optional<Value> {
                    if (count.Whole() >= 50) return std::nullopt;
                    return Value(count.Whole() + 1);
                }));
        std::vector<int> left;
        for (std::size_t i = 0; i < requests.size(); ++i) {
            const auto answer = AnswerTo(requests[i]);
            EXPECT_TRUE(answer.IsDone()) << answer.error;
            if (!answer.value.committed) left.push_back(looking[i]);
        }
        looking = left;
    }
    EXPECT_TRUE(looking.empty());
    const auto playersIn = [&](const std::string& bracket) {
        return AnswerTo(phones[0]->GetDatabase().Read(group + "/" + bracket + "/Player")).value.GetChildren().size();
    };
    EXPECT_EQ(playersIn("1"), 50u);
    EXPECT_EQ(playersIn("2"), 20u);
}

/// Phones share addresses by the thousand.
TEST(Server, LetsSomeInWhileTheirAddressIsFlooded) {
    auto& server = FarSideProcess::Get();
    const auto phone = NewPhone(server.Port());
    const auto crowdIn = [&](const std::string& minutes, const std::string& tally = "minute") {
        server.Ask("INSERT INTO tallies SELECT DISTINCT who, 'enter ' || " + tally +
                   ", floor(extract(epoch FROM now()) / 3600)::bigint, 300"
                   " FROM tallies, generate_series(0, 59) minute, generate_series(0, 59) second"
                   " WHERE what LIKE 'enter %' AND minute " +
                   minutes + " ON CONFLICT (who, what) DO UPDATE SET hour = excluded.hour, count = 300");
    };
    const std::string now =
        "(floor(extract(epoch FROM now()) / 60)::bigint % 60, "
        "(floor(extract(epoch FROM now()) / 60)::bigint + 1) % 60)";
    const auto enter = [&] {
        RemoteBackend guest({server.Address(), {}});
        return AnswerTo(guest.GetAccounts().SignInAnonymously()).IsDone();
    };
    crowdIn("NOT IN " + now);
    EXPECT_TRUE(enter()) << "that was a minute ago";
    crowdIn("IN " + now);
    EXPECT_TRUE(enter()) << "some come in at any time";
    crowdIn("IN " + now, "minute || ':' || second");
    EXPECT_FALSE(enter()) << "but not all";
    EXPECT_TRUE(AnswerTo(phone->GetDatabase().Read("FarmersLeague/Info")).IsDone()) << "who is known is no newcomer";
    server.Ask("DELETE FROM tallies WHERE what LIKE 'enter %'");
}

/// As games do it: they know three brackets, and each is the street in which the player lives.
struct Streets : testing::Test {
    FarSideProcess& server = FarSideProcess::Get();

    Streets() { server.Ask("DELETE FROM homes"); }

    static void CountIn(const Phone& phone, const std::string& bracket) {
        const auto count = [](const Value& info) -> std::optional<Value> {
            if (info["PlayersCount"].Whole() >= 1000) return std::nullopt;
            Value next = info;
            next.Set("PlayersCount", info["PlayersCount"].Whole() + 1);
            return next;
        };
        const std::string place = "PlayerBrackets/" + bracket + "/BrackedInfo";
        EXPECT_TRUE(AnswerTo(phone->GetDatabase().Change(place, count)).value.committed);
    }
    static void Show(const Phone& phone, const std::string& place) {
        const std::string path = "PlayerBrackets/" + place + "/" + Id(phone);
        EXPECT_TRUE(AnswerTo(phone->GetDatabase().Update(path, {{"DatumTime", "2027-01-01 12:00:00"}})).IsDone());
    }
    static std::vector<std::string> Seen(const Phone& phone, const std::string& place) {
        std::vector<std::string> players;
        const auto answer = AnswerTo(phone->GetDatabase().Read("PlayerBrackets/" + place));
        for (auto& [id, entry] : answer.value.GetChildren()) players.push_back(id);
        return players;
    }
    int StreetOf(const Phone& phone) const {
        const std::string street = server.Ask("SELECT street FROM homes WHERE account = '" + Id(phone) + "'");
        return street.empty() ? 0 : std::stoi(street);
    }
    /// Strangers who show their farms on level 30 live in all homes that are free.
    void FillUp() const {
        server.Ask(
            "INSERT INTO accounts (id) SELECT 'stranger ' || street || '-' || number FROM homes WHERE account IS NULL"
            " ON CONFLICT DO NOTHING");
        server.Ask(
            "UPDATE homes SET account = 'stranger ' || street || '-' || number, level = 30, shown = ''"
            " WHERE account IS NULL");
    }
};

TEST_F(Streets, AreTheSameInEachBracket) {
    const auto anna = NewPhone(server.Port()), ben = NewPhone(server.Port());
    CountIn(anna, "1");
    Show(anna, "1/Levels/12");
    CountIn(ben, "3");
    EXPECT_THAT(Seen(ben, "3/Levels/12"), testing::ElementsAre(Id(anna)));
    Show(anna, "2/Levels/13");
    EXPECT_THAT(Seen(ben, "3/Levels/12"), testing::IsEmpty());
    EXPECT_THAT(Seen(ben, "1/Levels/13"), testing::ElementsAre(Id(anna)));
    AnswerTo(anna->GetDatabase().Update("PlayerBrackets/1/Levels/12", {{Id(anna), {}}}));
    EXPECT_THAT(Seen(ben, "1/Levels/13"), testing::ElementsAre(Id(anna))) << "she was there before";
    AnswerTo(anna->GetDatabase().Update("PlayerBrackets/1/Levels/13", {{Id(anna), {}}}));
    EXPECT_THAT(Seen(ben, "1/Levels/13"), testing::IsEmpty());
}

TEST_F(Streets, AreAsManyAsPlayersNeed) {
    const auto anna = NewPhone(server.Port()), ben = NewPhone(server.Port()), cora = NewPhone(server.Port());
    CountIn(anna, "1");
    FillUp();
    Show(ben, "1/Levels/30");
    EXPECT_EQ(StreetOf(anna), 1);
    EXPECT_EQ(StreetOf(ben), 2);
    EXPECT_EQ(Seen(ben, "1/Levels/30").size(), 1000u) << "he would be alone";
    EXPECT_EQ(Seen(anna, "1/Levels/30").size(), 999u);

    server.Ask("DELETE FROM accounts WHERE id = (SELECT account FROM homes WHERE street = 1 AND level = 30 LIMIT 1)");
    CountIn(cora, "1");
    EXPECT_EQ(StreetOf(cora), 1) << "who is deleted makes room";
    FillUp();
    EXPECT_EQ(Seen(ben, "1/Levels/30").size(), 1000u) << "now he has neighbours of his own";
}

TEST_F(Streets, GiveOnWhatNobodyUses) {
    const auto anna = NewPhone(server.Port()), ben = NewPhone(server.Port());
    CountIn(anna, "1");
    FillUp();
    const auto stayAway = [&](int days) {
        server.Ask("UPDATE homes SET used = current_date - " + std::to_string(days) + " WHERE account = '" + Id(anna) +
                   "'");
    };
    stayAway(90);
    CountIn(ben, "1");
    EXPECT_EQ(StreetOf(ben), 2);
    FillUp();
    stayAway(91);
    const auto cora = NewPhone(server.Port());
    CountIn(cora, "1");
    EXPECT_EQ(StreetOf(cora), 1);
    EXPECT_EQ(StreetOf(anna), 0);
    Show(anna, "1/Levels/12");
    EXPECT_EQ(StreetOf(anna), 3) << "she is back";
}

TEST(Server, HangsUpOnWhoSaysNothing) {
    const auto server = FarSideProcess::Get().Another({"--patience", "1"});
    const auto phone = NewPhone(server->port);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(std::uint16_t(server->port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    std::vector<int> lines;
    for (int i = 0; i < 100; ++i) {
        lines.push_back(socket(AF_INET, SOCK_STREAM, 0));
        ASSERT_EQ(connect(lines.back(), reinterpret_cast<sockaddr*>(&address), sizeof(address)), 0);
        const std::string_view half = i % 2 ? "POST /read HTTP/1.1\r\nHost: farm" : "";
        send(lines.back(), half.data(), half.size(), MSG_NOSIGNAL);
    }
    const timeval patience{5, 0};
    for (const int line : lines) {
        char byte;
        setsockopt(line, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof(patience));
        EXPECT_EQ(recv(line, &byte, 1, 0), 0);
        close(line);
    }
    EXPECT_TRUE(AnswerTo(phone->GetDatabase().Read("FarmersLeague/Info")).IsDone()) << "he is only quiet";
}

TEST(Server, KnowsAGuestAgainWhomItHadForgotten) {
    auto& server = FarSideProcess::Get();
    const auto memory = app::HomeFolder() / "login";
    Phone phone;
    const auto begin = [&] {
        phone = std::make_unique<RemoteBackend>(HttpLine::Server{server.Address(), {}}, memory);
        AnswerTo(phone->Start());
        if (!phone->GetAccounts().Current()) {
            const auto answer = AnswerTo(phone->GetAccounts().SignInAnonymously());
            EXPECT_TRUE(answer.IsDone()) << answer.error;
        }
        return Id(phone);
    };
    const std::string guest = begin();
    const auto forget = [&](const std::string& who) {
        server.Ask("UPDATE logins SET secret = 'lost ' || secret WHERE account = '" + who + "'");
        EXPECT_FALSE(AnswerTo(phone->GetDatabase().Read("FarmersLeague/Info")).IsDone());
        EXPECT_FALSE(phone->GetAccounts().Current());
    };
    const auto remember = [&](const std::string& who) {
        server.Ask("UPDATE logins SET secret = substr(secret, 6) WHERE account = '" + who + "'");
    };
    forget(guest);
    remember(guest);
    AnswerTo(phone->GetAccounts().SignInAnonymously());
    EXPECT_EQ(Id(phone), guest) << "in the same run";

    forget(guest);
    const std::string other = begin();
    EXPECT_NE(other, guest) << "the game goes on";
    EXPECT_EQ(begin(), other);
    remember(guest);
    EXPECT_EQ(begin(), guest) << "days later";
    phone->GetAccounts().SignOut();
    EXPECT_NE(begin(), guest);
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
    const std::string group = ActiveGroup(phones[0]);
    const std::string next = group == "A"   ? "B"
                             : group == "B" ? "C"
                                            : "A",
                      last = next == "A"   ? "B"
                             : next == "B" ? "C"
                                           : "A";
    for (auto& old : {next, last})
        server.Ask("WITH old AS (INSERT INTO league_periods (league) VALUES ('" + old +
                   "') RETURNING period)"
                   " INSERT INTO league SELECT '" +
                   Id(phones[0]) + "', period, 9, 'Barn', 5 FROM old");
    EndPeriod();
    std::vector<Request<Answer<Value>>> requests;
    for (auto& phone : phones) requests.push_back(phone->GetDatabase().Read(info));
    for (auto& request : requests) EXPECT_EQ(AnswerTo(request).value["ActivGroup"].Text(), next);
    const auto players = [&](const std::string& of) {
        return AnswerTo(phones[0]->GetDatabase().Read("FarmersLeague/" + of + "/9/Player")).value;
    };
    EXPECT_TRUE(players(next).IsNone()) << "what lay there is three periods old";
    EXPECT_TRUE(players(last)) << "others can still be read";
}

TEST(Server, KeepsThePlaceOfWhoTakesHisNameAway) {
    auto& server = FarSideProcess::Get();
    const auto phone = NewPhone(server.Port());
    const std::string group = ActiveGroup(phone), place = "FarmersLeague/" + group + "/9/Player/" + Id(phone);
    server.Ask("INSERT INTO league SELECT '" + Id(phone) +
               "', max(period), 9, 'Barn', 1 FROM league_periods WHERE league = '" + group + "'");
    EXPECT_TRUE(AnswerTo(phone->GetDatabase().Update(place, {{"FarmName", Value()}})).value);
    const Value left = AnswerTo(phone->GetDatabase().Read(place)).value;
    EXPECT_EQ(left["Score"].Whole(), 1);
    EXPECT_FALSE(left["FarmName"]);
}

/// As the first version left it. Two servers start at once.
TEST(Server, TakesAnOlderDatabaseOver) {
    auto& server = FarSideProcess::Get();
    server.Ask("CREATE DATABASE old");
    const std::vector<std::string> there{"--database", server.Database("old")};
    auto running = server.Another(there);
    const auto anna = NewPhone(running->port), ben = NewPhone(running->port);
    const int port = running->port;
    running.reset();

    server.Ask("DROP TABLE versions, homes, league, league_periods, tree", "old");
    server.Ask(
        "CREATE TABLE tree (path bytea PRIMARY KEY, value text NOT NULL,"
        " owner text REFERENCES accounts ON DELETE CASCADE, written timestamptz NOT NULL DEFAULT now())",
        "old");
    server.Ask("DROP INDEX logins_seen", "old");
    const auto keep = [&](const std::string& path, const std::string& value, const Phone& owner) {
        server.Ask("INSERT INTO tree VALUES ('" + path + "', '" + value + "', '" + Id(owner) + "')", "old");
    };
    const std::string time = "\"2027-01-01 12:00:00\"", annas = Id(anna) + "/";
    keep("PlayerBrackets/3/Players/" + Id(ben) + "/", time, ben);
    keep("PlayerBrackets/2/Players/" + annas, time, anna);
    keep("PlayerBrackets/2/PlayTimes/" + annas, "60", anna);
    keep("PlayerBrackets/2/Levels/12/" + annas + "DatumTime/", time, anna);
    keep("PlayerBrackets/Homes/" + annas + "Bracket/", "\"2\"", anna);
    keep("FarmersLeague/Info/ActivGroup/", "\"C\"", anna);
    keep("FarmersLeague/Info/TimeStamp/",
         server.Ask("SELECT to_json(to_char(now() + '1 day', 'YYYY-MM-DD HH24:MI:SS'))"), anna);
    keep("FarmersLeague/C/1/Player/" + annas + "Score/", "7", anna);

    running = server.Begin(there, port);
    const auto second = server.Another(there);
    server.WaitFor(*running);
    const auto read = [&](const Phone& phone, const std::string& path) {
        return AnswerTo(phone->GetDatabase().Read(path)).value;
    };
    EXPECT_EQ(server.Ask("SELECT street FROM homes WHERE account = '" + Id(ben) + "'", "old"), "3");
    EXPECT_EQ(read(ben, "PlayerBrackets/3/Levels/12").GetChildren().size(), 1u) << "from next door";
    EXPECT_EQ(read(anna, "PlayerBrackets/1/Levels/12/" + annas + "DatumTime").Text(), "2027-01-01 12:00:00");
    EXPECT_EQ(server.Ask("SELECT count(*) FROM homes WHERE account IS NULL", "old"), "2998");

    const auto score = [&] { return read(anna, "FarmersLeague/C/1/Player/" + annas + "Score").Whole(); };
    AnswerTo(anna->GetDatabase().Update("FarmersLeague/C/1/Player/" + Id(anna), {{"Score", 8}}));
    for (const char* group : {"C", "A", "B"}) {
        EXPECT_EQ(read(ben, "FarmersLeague/Info")["ActivGroup"].Text(), group);
        EXPECT_EQ(score(), 8) << "it can be read until C begins anew";
        EndPeriod("old");
    }
    EXPECT_EQ(read(ben, "FarmersLeague/Info")["ActivGroup"].Text(), "C");
    EXPECT_EQ(score(), 0);
    running = {};
    running = server.Another(there, port);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(120);
    const std::string left = "SELECT count(*) FROM tree WHERE path > 'FarmersLeague/C' AND path < 'FarmersLeague/D'";
    while (server.Ask(left, "old") != "0" && std::chrono::steady_clock::now() < end) usleep(50'000);
    EXPECT_EQ(server.Ask(left, "old"), "0") << "it goes afterwards";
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

TEST(Server, KeepsAGiftUntilItIsFetched) {
    auto& server = FarSideProcess::Get();
    const auto phone = NewPhone(server.Port());
    const std::string place = "RedeemCode/New/" + Id(phone);
    const auto read = [&](const char* part) { return AnswerTo(phone->GetDatabase().Read(place + part)).value.Text(); };
    for (const char* nothing : {"{}", R"({"Gems":-5})", R"({"Gems":"many"})", R"({"ItemList":"empty"})"})
        EXPECT_THROW(server.Tell({"gift", Id(phone), nothing}), std::runtime_error) << nothing;
    server.Tell({"gift", Id(phone), R"({"Gems":50})"});
    EXPECT_THROW(server.Tell({"gift", Id(phone), R"({"Gems":5})"}), std::runtime_error);
    EXPECT_EQ(read("/Gems"), "50");
    std::set<std::string> times{"", read("/DatumTime")};
    for (const char* again : {R"({"Gems":50})", R"({"Gems":50,"DatumTime":""})"}) {
        AnswerTo(phone->GetDatabase().Update("", {{place, {}}}));
        server.Tell({"gift", Id(phone), again});
        EXPECT_EQ(read("/Gems"), "50");
        EXPECT_TRUE(times.insert(read("/DatumTime")).second) << "the phone would take it for the last one";
    }
}

TEST(Server, PassesOverARowThatIsNoJson) {
    auto& server = FarSideProcess::Get();
    const auto phone = NewPhone(server.Port());
    const std::string place = "PlayerRating/" + Id(phone);
    AnswerTo(phone->GetDatabase().Update(place, {{"PlayerXP", "12"}, {"PlayedTime", "60"}}));
    server.Ask("UPDATE tree SET value = '{' WHERE path = '" + place + "/PlayerXP/'");
    const auto rating = AnswerTo(phone->GetDatabase().Read(place)).value;
    EXPECT_TRUE(rating["PlayerXP"].IsNone());
    EXPECT_EQ(rating["PlayedTime"].Text(), "60");
}

TEST(Server, ForgetsGuestsWhoNeverCameBack) {
    auto& server = FarSideProcess::Get();
    const auto once = NewPhone(server.Port()), again = NewPhone(server.Port()), young = NewPhone(server.Port()),
               known = NewPhone(server.Port(), "ida");
    const auto enteredBefore = [&](const Phone& phone, int days, int stayed) {
        const std::string entered = " = now() - interval '" + std::to_string(days) + " days'";
        server.Ask("UPDATE accounts SET made" + entered + " WHERE id = '" + Id(phone) + "'");
        server.Ask("UPDATE logins SET seen" + entered + " + interval '" + std::to_string(stayed) +
                   " days' WHERE account = '" + Id(phone) + "'");
    };
    for (auto* phone : {&once, &again, &young, &known})
        AnswerTo((*phone)->GetDatabase().Update("PlayerRating/" + Id(*phone), {{"PlayerXP", "12"}}));
    enteredBefore(once, 91, 0);
    enteredBefore(again, 200, 2);
    enteredBefore(young, 89, 0);
    enteredBefore(known, 200, 0);
    server.Another();  // each begins with its chores
    const auto rows = [&](const Phone& phone) {
        return server.Ask("SELECT count(*) FROM tree WHERE owner = '" + Id(phone) + "'");
    };
    EXPECT_EQ(rows(once), "0");
    for (auto* phone : {&again, &young, &known}) EXPECT_EQ(rows(*phone), "1");
}

TEST(Server, RepeatsNoPartOfAPassword) {
    for (const std::string address :
         {"postgresql://anna:pass/word@127.0.0.1/farm", "postgresql://anna:pass@word@127.0.0.1/farm",
          "postgresql://anna:pass%word@127.0.0.1/farm", "host=127.0.0.1 password=pass word", "password='pass word"}) {
        try {
            FarSideProcess::Get().Another({"--database", address});
            ADD_FAILURE() << address;
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr("the address of the database can't be read"));
            EXPECT_THAT(error.what(), testing::Not(testing::ContainsRegex("pass[^w]|word@|word'")));
        }
    }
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
                     " -addext subjectAltName=DNS:localhost -keyout '" +
                     key + "' -out '" + certificate + "' 2>/dev/null")
                        .c_str()),
        0);
    const auto server = FarSideProcess::Get().Another({"--certificate", certificate, "--key", key});
    const std::string address = "https://localhost:" + std::to_string(server->port);
    RemoteBackend trusting({address, certificate}), stranger({address, {}});
    EXPECT_TRUE(AnswerTo(trusting.GetAccounts().SignInAnonymously()).IsDone());
    EXPECT_FALSE(AnswerTo(stranger.GetAccounts().SignInAnonymously()).IsDone()) << "anybody could be that server";
}
