#include "online/rules.h"

#include <gmock/gmock.h>

#include "core/league_time.h"
#include "engine/base/clock.h"
#include "engine/services/local_backend.h"

using namespace tundrel;
using engine::Value;

namespace {

struct FarSideTest : testing::Test {
    engine::LocalServer server;

    FarSideTest() {
        server.rules = FarSide().Rules();
        server.data = *Value::FromJson(R"({
            "PlayerRating": {"ben": {"PlayedTime": "9", "PlayerXP": "9"}},
            "RedeemCode": {"New": {"anna": {"Gems": 50}}, "Archive": {"anna": {"Reward0": {"Gems": 5}}}},
            "FarmersLeague": {"Info": {"ActivGroup": "A", "TimeStamp": "2027-01-03 12:00:00"},
                              "A": {"2": {"Player": {"anna": {"Score": 0}}}}, "B": {"1": {"Player": {"anna": {"Score": 3}}}}}})");
        engine::clock::Drive(DateTime(2027, 1, 1, 12).Ticks);  // a day after the period began
    }
    void Fill(const std::string& players, int count, const std::string& what) {
        for (int i = 0; i < count; ++i) server.data.Set(players + "/other" + std::to_string(i), *Value::FromJson(what));
    }
    bool Writes(const std::string& player, const std::string& path, const std::string& json) {
        return server.Write(player, {{path, json.empty() ? Value() : *Value::FromJson(json)}}).value;
    }
};

}  // namespace

TEST_F(FarSideTest, PlayersWriteOnlyWhatIsTheirs) {
    const struct {
        const char *path, *json;
        bool may;
    } cases[] = {
        {"PlayerRating/anna", R"({"PlayedTime":"3600","PlayerXP":"30001"})", true},
        {"PlayerRating/ben", R"({"PlayedTime":"3600","PlayerXP":"30001"})", false},
        {"PlayerRating/anna", R"({"PlayedTime":3600,"PlayerXP":"30001"})", false},
        {"PlayerRating/anna", R"({"PlayedTime":"3600","Admin":true})", false},
        {"PlayerRating/anna/PlayerXP", R"("30002")", true},
        {"PlayerRating/anna", "", true},
        {"PlayerRating", "", false},
        {"/DeleteFlags//anna/", R"({"datumtime":"2027-01-01 03:00:00"})", true},
        {"DeleteFlags/anna", R"({"datumtime":"tomorrow"})", false},
        {"RedeemCode/New/anna", R"({"Gems":999})", false},
        {"RedeemCode/New/anna", "", true},
        {"RedeemCode/Archive/anna/Reward0", R"({"Gems":7})", false},
        {"RedeemCode/Archive/anna/Reward1", R"({"Gems":7,"SaveGame":"empty"})", true},
        {"FarmersLeague/A/LastJoined", "3", false},
        {"FarmersLeague/A/2/Player/anna", R"({"FarmName":"Red Barn","Score":4000})", true},
        {"FarmersLeague/A/2/Player/anna", R"({"FarmName":"Red Barn","Score":4400})", false},
        {"FarmersLeague/A/1/Player/anna", R"({"FarmName":"Red Barn","Score":3})", false},
        {"FarmersLeague/B/1/Player/anna", R"({"FarmName":"Red Barn","Score":4})", false},
        {"FarmersLeague/A/2/Player/ben", R"({"FarmName":"Red Barn","Score":0})", false},
        {"FarmersLeague/A/2/Player/anna", "", false},
        {"FarmersLeague/A", "", false},
        {"FarmersLeague/Info", R"({"ActivGroup":"B"})", false},
        {"FarmersLeague/D/1/PlayerCount", "1", false},
        {"PlayerBrackets/1/BrackedInfo", R"({"PlayersCount":1})", true},
        {"PlayerBrackets/1/Players/anna", R"("2029-01-01 03:00:00")", false},
        {"PlayerBrackets/1/Levels/12/anna", R"({"DatumTime":"2027-01-01 03:00:00"})", true},
        {"PlayerBrackets/01/Levels/12/anna", R"({"DatumTime":"2027-01-01 03:00:00"})", false},
        {"Elsewhere", "1", false},
        {"", "1", false},
    };
    for (auto& [path, json, may] : cases) EXPECT_EQ(Writes("anna", path, json), may) << path << " = " << json;
    EXPECT_FALSE(Writes("", "PlayerRating/", R"({"PlayerXP":"1"})")) << "nobody is signed in";
    EXPECT_FALSE(server.Write("anna", {{"PlayerRating/anna/PlayerXP", "7"}, {"PlayerRating/ben/PlayerXP", "7"}}).value);
    EXPECT_TRUE(server.data.At("PlayerRating/anna").IsNone()) << "all or nothing";
}

TEST_F(FarSideTest, EachPlayerHasOnePlaceInTheLeague) {
    const auto join = [&](const std::string& player, int bracket) {
        return Writes(player, "FarmersLeague/A/" + std::to_string(bracket) + "/PlayerCount", "1");
    };
    const auto playersIn = [&](const std::string& bracket) {
        server.Read("anna", "FarmersLeague/A/" + bracket + "/PlayerCount");
        return server.data.At("FarmersLeague/A/" + bracket + "/PlayerCount").Whole();
    };
    EXPECT_FALSE(join("ben", 1'000'000)) << "others would have to look for him there";
    for (int i = 0; i < 60; ++i) join("ben", 1);
    EXPECT_EQ(playersIn("1"), 1);
    EXPECT_FALSE(join("ben", 2));
    Fill("FarmersLeague/A/1/Player", 49, R"({"Score": 1})");
    EXPECT_FALSE(join("cora", 1));
    EXPECT_TRUE(join("cora", 2));
    EXPECT_EQ(server.data.At("FarmersLeague/A/LastJoined").Whole(), 2);
    EXPECT_TRUE(join("ben", 2)) << "he has lost his save";
    EXPECT_EQ(playersIn("1"), 49);
    EXPECT_EQ(playersIn("2"), 3);
    EXPECT_FALSE(Writes("dora", "FarmersLeague/B/1/PlayerCount", "1")) << "that period is over";
    EXPECT_FALSE(
        server.Write("dora", {{"FarmersLeague/A/1/PlayerCount", 1}, {"FarmersLeague/A/2/PlayerCount", 1}}).value);
}

TEST_F(FarSideTest, PlayersReadTheirOwnAndWhatAllMaySee) {
    for (const char* path : {"PlayerRating/anna", "OnlineState/ben", "FarmersLeague/A/1/Player",
                             "FarmersLeague/A/1/Player/ben", "PlayerBrackets/2/Levels/30"})
        EXPECT_TRUE(server.Read("anna", path).IsDone()) << path;
    for (const char* path :
         {"PlayerRating/ben", "PlayerSaves", "OnlineState", "FarmersLeague", "RedeemCode/New/ben", ""})
        EXPECT_FALSE(server.Read("anna", path).IsDone()) << path;
    EXPECT_FALSE(server.Read("", "OnlineState/ben").IsDone());
}

TEST_F(FarSideTest, NobodyWritesWithoutEnd) {
    int written = 0;
    for (int i = 0; i < 1000; ++i)
        written += Writes("anna", "DeleteFlags/anna", i % 2 ? "" : R"({"datumtime":"2027-01-01 03:00:00"})");
    EXPECT_EQ(written, 60);
    EXPECT_TRUE(Writes("ben", "DeleteFlags/ben", R"({"datumtime":"2027-01-01 03:00:00"})"));
}

TEST_F(FarSideTest, APeriodOfTheLeagueBeginsByItself) {
    server.data =
        *Value::FromJson(R"({"FarmersLeague": {"Info": {"ActivGroup": "C", "TimeStamp": "2026-12-20 18:00:00"},
        "A": {"1": {"PlayerCount": 50}}, "C": {"1": {"Player": {"ben": {"Score": 9}}}}}})");
    engine::clock::Drive(DateTime(2027, 1, 1, 12).Ticks);
    const Value info = server.Read("anna", League::Info).value;
    EXPECT_EQ(info["ActivGroup"].Text(), "A");
    EXPECT_EQ(info["TimeStamp"].Text(), LeagueTime::EndOfPeriod(DateTime(2027, 1, 1, 12)).ToText());
    EXPECT_TRUE(server.data.At("FarmersLeague/A").IsNone()) << "the last who played there were others";
    EXPECT_TRUE(server.data.At("FarmersLeague/C/1/Player/ben")) << "its players still look for their rank";
    server.data = {};
    EXPECT_EQ(server.Read("anna", League::Info).value["ActivGroup"].Text(), "A");
}

TEST_F(FarSideTest, WhoPlaysAloneHasRivals) {
    server.rules = FarSide{.rivals = 24}.Rules();
    server.data = {};
    engine::clock::Drive(DateTime(2027, 1, 1, 12).Ticks);
    const auto points = [&](const std::string& group) {
        server.Read("anna", League::Info);
        int sum = 0;
        const Value players = server.Read("anna", "FarmersLeague/" + group + "/1/Player").value;
        for (auto& [id, row] : players.GetChildren()) sum += int(row["Score"].Whole());
        return sum;
    };
    const int first = points("A");
    engine::clock::MoveWallClock(DateTime::PerDay);
    const int later = points("A");
    EXPECT_GT(later, first);
    engine::clock::MoveWallClock(3 * DateTime::PerDay);
    const int final = points("A");
    EXPECT_GT(final, later) << "they went on while nobody looked";
    const int next = points("B");
    engine::clock::MoveWallClock(DateTime::PerDay);
    EXPECT_GT(points("B"), next);
    EXPECT_EQ(points("A"), final);
}
