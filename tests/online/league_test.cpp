#include <gmock/gmock.h>

#include <set>

#include "core/kvr_utils.h"
#include "core/unbiased_time.h"
#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/services/local_backend.h"
#include "game/game_data_manager.h"
#include "online/online_manager.h"
#include "online/phones.h"
#include "online/rules.h"
#include "support/frames.h"

using namespace tundrel;
using engine::LocalBackend;
using engine::Value;

namespace {

/// A player of the league with a phone of his own.
struct Farmer : engine::Component, FarmersLeague, LeaguePlayer {
    std::unique_ptr<LocalBackend> backend;
    OnlineHighscoreSaveList record;
    int rewards = 0;

    void Enter(const std::shared_ptr<engine::LocalServer>& server, const std::string& id) {
        server->users[id].id = id;
        m_firebaseUser = server->users[id];
        backend = std::make_unique<LocalBackend>(server, engine::app::HomeFolder() / "user");
        fireBaseInit = fireBaseInitAuth = true;
    }
    void Win(int matches) {
        record.CurrentTradeMissions += matches;
        UpdatePlayerFarmersLeague();
    }
    bool HasPlace() const { return leagueState == FarmersLeagueState::Registrated; }

    engine::Component& Host() override { return *this; }
    engine::Backend& GetBackend() override { return *backend; }
    LeaguePlayer* GetLeaguePlayer() override { return this; }
    bool FarmersLeagueIsActivated() const override { return true; }
    std::string GetOnlineFarmName() const override { return "Farm of " + m_firebaseUser->id; }
    int GetCurrentTradeMissions() const override { return record.CurrentTradeMissions; }
    void SetLastRank(int rank) override { record.LastSettedRank = rank; }
    void SetRewardedRank() override {
        ++rewards;
        record.Reward();
    }
    void ResetFarmersLeagueSetup() override { record.CurrentTradeMissions = 0; }
};

struct LeagueTest : testing::Test {
    std::shared_ptr<engine::LocalServer> server = std::make_shared<engine::LocalServer>();
    std::vector<Farmer*> farmers;

    LeagueTest() {
        server->rules = FarSide().Rules();
        engine::Object::Make("Clock").Add<UnbiasedTime>().SetServerOffset(0);
        engine::app::Pretend().online = true;
        PlayFrame();
    }
    Farmer& Join(const std::string& id) {
        auto& farmer = engine::Object::Make(id).Add<Farmer>();
        std::filesystem::remove(engine::app::HomeFolder() / "user");
        engine::StoreFile(engine::app::HomeFolder() / "user", id);
        farmer.Enter(server, id);
        farmers.push_back(&farmer);
        return farmer;
    }
    static void Wait(double seconds) {
        engine::clock::Sleep(seconds);
        PlayFrames(60);
    }
    static constexpr double Period = 3 * 86400;
    const Value& At(const std::string& path) const { return server->data.At("FarmersLeague/" + path); }
};

}  // namespace

TEST_F(LeagueTest, APeriodWithManyPlayersEndsAndBeginsAnew) {
    for (int i = 0; i < 200; ++i) Join("farmer" + std::to_string(i)).Win(i % 20 + 1);
    PlayFrames(300);
    for (const auto* farmer : farmers) ASSERT_TRUE(farmer->HasPlace()) << farmer->m_firebaseUser->id;
    for (const char* bracket : {"1", "2", "3", "4"}) {
        EXPECT_EQ(At(std::string("A/") + bracket + "/PlayerCount").Whole(), 50);
        EXPECT_EQ(At(std::string("A/") + bracket + "/Player").GetChildren().size(), 50u);
    }
    EXPECT_EQ(At("A/LastJoined").Whole(), 4);

    std::map<Farmer*, int> expected;
    for (auto* farmer : farmers) {
        std::set<std::int64_t> better;
        const auto& save = farmer->firebaseSaveFile;
        for (auto& [id, row] : At("A/" + std::to_string(save.SFLB) + "/Player").GetChildren())
            if (row["Score"].Whole() > farmer->record.CurrentTradeMissions) better.insert(row["Score"].Whole());
        expected[farmer] = int(better.size()) + 1;
    }
    for (int day = 0; day < 2; ++day) {  // some look at the list, some go on playing
        Wait(Period / 2);
        for (std::size_t i = 0; i < farmers.size(); ++i)
            i % 2 ? farmers[i]->UpdateFarmersLeagueRankList({}, {}) : farmers[i]->UpdatePlayerFarmersLeague();
        PlayFrames(300);
    }
    for (auto* farmer : farmers) {
        EXPECT_EQ(farmer->rewards, 1) << farmer->m_firebaseUser->id;
        EXPECT_EQ(farmer->record.RewardedRank, expected[farmer]) << farmer->m_firebaseUser->id;
        EXPECT_EQ(farmer->record.CurrentTradeMissions, 0);
        EXPECT_EQ(farmer->firebaseSaveFile.SFLG, "B");
    }
}

TEST_F(LeagueTest, BadLinesCostNobodyHisReward) {
    for (int i = 0; i < 30; ++i) Join("farmer" + std::to_string(i));
    const auto disturb = [&] {
        for (auto* farmer : farmers) {
            auto& line = farmer->backend->GetLine();
            line.SetDelay(engine::random::Range(0.0, 1.5));
            if (const int trouble = engine::random::Range(0, 6); trouble == 1)
                line.FailNext();
            else if (trouble == 2)
                line.LoseNext();
            else if (trouble == 3)
                line.CancelNext(2);
        }
    };
    for (int match = 0; match < 60; ++match) {
        disturb();
        for (auto* farmer : farmers) farmer->Win(1);
        Wait(1);
    }
    Wait(Period);
    for (int look = 0; look < 20; ++look) {
        disturb();
        for (auto* farmer : farmers) farmer->UpdateFarmersLeagueRankList({}, {});
        Wait(5);
    }
    for (auto* farmer : farmers) {
        farmer->backend->GetLine().SetDelay(0);
        farmer->backend->GetLine().FailNext(0);
    }
    Wait(10);
    for (auto* farmer : farmers) farmer->UpdatePlayerFarmersLeague();
    Wait(10);
    for (auto* farmer : farmers) {
        EXPECT_TRUE(farmer->HasPlace()) << farmer->m_firebaseUser->id;
        EXPECT_EQ(farmer->rewards, 1) << farmer->m_firebaseUser->id;
        EXPECT_LE(farmer->record.RewardedRank, 20);
    }
    for (const auto& [bracket, content] : At("A").GetChildren()) EXPECT_LE(content["PlayerCount"].Whole(), 50);
}

/// Where the far side leaves it to the players, the first one of a period begins it, and only he clears the group.
TEST_F(LeagueTest, PlayersBeginThePeriodWhereNobodyElseDoes) {
    server->rules = FarSide{.rotatesLeague = false}.Rules();
    server->data = *Value::FromJson(R"({"FarmersLeague":{"B":{"1":{"PlayerCount":50}}}})");
    Farmer &anna = Join("anna"), &ben = Join("ben");
    anna.Win(3);
    ben.Win(5);
    PlayFrames(60);
    EXPECT_EQ(At("Info/ActivGroup").Text(), "A");
    EXPECT_EQ(At("A/1/PlayerCount").Whole(), 2);
    EXPECT_EQ(At("A/LastJoined").Whole(), 1);

    Wait(Period);
    anna.UpdatePlayerFarmersLeague();
    ben.UpdatePlayerFarmersLeague();
    PlayFrames(60);
    EXPECT_EQ(At("Info/ActivGroup").Text(), "B");
    EXPECT_EQ(At("B/1/PlayerCount").Whole(), 2) << "the old players are gone, the new ones are not";
    EXPECT_EQ(anna.record.RewardedRank, 2);
    EXPECT_EQ(ben.record.RewardedRank, 1);

    Wait(5 * Period);
    anna.UpdatePlayerFarmersLeague();
    PlayFrames(60);
    EXPECT_EQ(At("Info/ActivGroup").Text(), "B") << "a league that nobody kept going is over";
    EXPECT_EQ(anna.leagueState, FarmersLeagueState::NoInit);
}

TEST_F(LeagueTest, EveryFailureLetsThePlayerTryAgain) {
    const std::pair<const char*, const char*> worlds[] = {
        {"an unreadable end", R"({"Info":{"ActivGroup":"A","TimeStamp":"soon"}})"},
        {"no end", R"({"Info":{"ActivGroup":"A"}})"},
        {"a full group", ""},
    };
    server->rules = FarSide{.rotatesLeague = false}.Rules();
    Farmer& anna = Join("anna");
    for (const auto& [name, league] : worlds) {
        Value world = *Value::FromJson(*league ? league : R"({"LastJoined":0})");
        for (int i = 0; !*league && i < 100 * 50; ++i)
            world.Set("A/" + std::to_string(i / 50 + 1) + "/Player/other" + std::to_string(i) + "/Score", 1);
        server->data.Set("FarmersLeague", world);
        anna.Win(1);
        PlayFrames(500);
        EXPECT_EQ(anna.leagueState, FarmersLeagueState::NoInit) << name;
    }
    server->data = {};
    for (int failures = 1; failures < 6; ++failures) {
        anna.backend->GetLine().FailNext(failures);
        anna.Win(1);
        PlayFrames(60);
        EXPECT_NE(anna.leagueState, FarmersLeagueState::IsInRegistration) << failures;
    }
    anna.backend->GetLine().FailNext(0);
    anna.Win(1);
    PlayFrames(60);
    EXPECT_TRUE(anna.HasPlace());
    EXPECT_EQ(At("A/1/Player/anna/Score").Whole(), anna.record.CurrentTradeMissions);
}

TEST_F(LeagueTest, OnlyMatchesOfThePeriodCount) {
    Farmer &anna = Join("anna"), &ben = Join("ben");
    anna.record.CurrentTradeMissions = 9'000;  // won in months without a place
    anna.Win(1);
    PlayFrames(60);
    ASSERT_TRUE(anna.HasPlace());
    const auto scoreOf = [&](const char* id) { return At("A/1/Player/" + std::string(id) + "/Score").Whole(); };
    EXPECT_EQ(scoreOf("anna"), League::MostMatches(engine::clock::UtcTicks(), anna.GetLeagueEndingStep()));
    Wait(Period * 0.9 - ToSeconds(engine::clock::UtcTicks()) % 1);
    ben.Win(0);
    PlayFrames(60);
    ben.Win(700);  // he was offline until now
    PlayFrames(60);
    EXPECT_EQ(At(ben.firebaseSaveFile.SFLG + "/1/Player/ben/Score").Whole(), 700);
}

/// Where nobody has won anything, all share the first place.
TEST_F(LeagueTest, BringsNothingForNothing) {
    Farmer& anna = Join("anna");
    for (const int matches : {0, 1}) {
        anna.Win(matches);
        PlayFrames(60);
        ASSERT_TRUE(anna.HasPlace());
        EXPECT_EQ(anna.record.LastSettedRank, matches);
        Wait(Period);
        anna.UpdateFarmersLeagueRankList({}, {});
        PlayFrames(60);
        EXPECT_EQ(anna.record.RewardedRank, matches);
    }
}

TEST(LeagueTimer, CountsDownUntilARewardWaits) {
    Phones phones;
    auto& client = phones.Take("phone");
    auto& end = client.firebaseSaveFile.CurrentFetchedFarmersLeagueGroupTimeStamp;
    const auto endsIn = [&](double seconds) {
        end = UnbiasedTime::GetServerTime().Ticks + std::int64_t(seconds * double(DateTime::PerSecond));
        return OnlineManager::LeagueTimeLeft();
    };
    end = 0;
    EXPECT_EQ(OnlineManager::LeagueTimeLeft(), "-");
    EXPECT_EQ(endsIn(2 * 3600 + 61), KVRUtils::ConvertSecToFormat(2 * 3600 + 61, 2));
    EXPECT_EQ(endsIn(0.5), "Done");
    OnlineManager::Instance->onlineHighscoreSaveList.RewardedRank = 3;
    EXPECT_EQ(endsIn(3600), "Done");
    GameDataManager::FARMERS_LEAGUE = false;
    EXPECT_EQ(endsIn(3600), "");
    GameDataManager::FARMERS_LEAGUE = true;
}
