#include "online/backend/neighbourhood.h"

#include <gmock/gmock.h>

#include "economy/progress_lookups.h"
#include "online/phones.h"

using namespace tundrel;
using engine::Value;
using testing::ElementsAre;

namespace {

struct Gallery : FarmGallery {
    std::vector<std::string> neighbours, farms;
    std::string GenerateOnlineSave() override { return "my farm"; }
    void GenerateFarmLookByCompressed(const std::string& id, const std::string& farm, int) override {
        if (farm == "rubbish") throw std::runtime_error("this is no farm");
        farms.push_back(id + ": " + farm);
    }
    void AddEmptyFarmNeighbour(const std::vector<NeighbourData>& found) override {
        neighbours.clear();
        for (auto& neighbour : found) neighbours.push_back(neighbour.ID + std::to_string(neighbour.PlayerLevel));
    }
};

struct NeighbourhoodTest : testing::Test {
    Phones phones;
    Gallery gallery;
    FirebaseManager& client = phones.Take("phone");

    NeighbourhoodTest() {
        client.farmGallery = &gallery;
        client.firebaseSaveFile.SelectedBracket = 1;
    }
    ~NeighbourhoodTest() { client.farmGallery = nullptr; }
    void Live(const std::string& id, int level) {
        phones.server->data.Set("PlayerBrackets/1/Levels/" + std::to_string(level) + "/" + id + "/DatumTime",
                                "2024-05-01 12:00:00");
    }
    static void ReachLevel(int level) {
        const_cast<ProgressLookups::PlayerLevel&>(ProgressLookups::GetPlayerLevel()).Level = level;
    }
};

}  // namespace

TEST_F(NeighbourhoodTest, TheNearestLevelsAreLookedAtFirst) {
    ReachLevel(12);
    for (const auto& [id, level] : {std::pair{"a", 12}, {"b", 13}, {"c", 11}, {"d", 14}, {"far", 40}}) Live(id, level);
    for (int i = 0; i < 6; ++i) Live("e" + std::to_string(i), 10);
    client.ResetNeighbour();
    EXPECT_TRUE(client.fetchingNeighbour);
    client.ResetNeighbour();  // he is impatient
    PlayFrames(30);
    EXPECT_FALSE(client.fetchingNeighbour);
    EXPECT_THAT(gallery.neighbours, testing::UnorderedElementsAre("a12", "b13", "c11", "d14", "e010", "e110", "e210",
                                                                  "e310", "e410", "e510"))
        << "he is no neighbour of his own";
    EXPECT_EQ(client.firebaseSaveFile.neighbourData.neighbourDatas.size(), 10u);
}

TEST_F(NeighbourhoodTest, WhoIsCutOffKeepsHisNeighbours) {
    const auto search = [&] {
        client.SelectBracket();
        EXPECT_TRUE(client.fetchingNeighbour);
        for (int i = 0; i < 500 && client.fetchingNeighbour; ++i) PlayFrame();
        EXPECT_FALSE(client.fetchingNeighbour);
    };
    ReachLevel(12);
    Live("a", 12);
    client.firebaseSaveFile.neighbourData.FetchTick = 0;
    search();
    ASSERT_THAT(gallery.neighbours, ElementsAre("a12"));
    phones.line->CutOff(true);
    client.firebaseSaveFile.neighbourData.FetchTick = 0;
    search();
    EXPECT_THAT(gallery.neighbours, ElementsAre("a12"));
    Live("b", 13);
    phones.line->CutOff(false);
    search();  // this week again
    EXPECT_THAT(gallery.neighbours, ElementsAre("a12", "b13"));
}

TEST_F(NeighbourhoodTest, TheEntryFollowsThePlayersLevel) {
    ReachLevel(9);
    client.ResetNeighbour();
    PlayFrames(10);
    const auto levels = [&] { return phones.server->data.At("PlayerBrackets/1/Levels"); };
    EXPECT_TRUE(levels().IsNone());
    EXPECT_FALSE(client.fetchingNeighbour);
    for (const char* level : {"10", "11"}) {
        ReachLevel(std::stoi(level));
        client.SelectBracket();
        PlayFrames(10);
        EXPECT_EQ(levels().GetChildren().size(), 1u);
        EXPECT_TRUE(levels()[level][FirebaseManager::GetFirebaseID()]);
    }
}

TEST_F(NeighbourhoodTest, AFullBracketIsLeftAlone) {
    client.firebaseSaveFile.SelectedBracket = 0;
    phones.server->data.Set("PlayerBrackets/1/BrackedInfo/PlayersCount", 1000);
    phones.server->data.Set("PlayerBrackets/2/BrackedInfo/PlayersCount", 999);
    for (int i = 0; i < 2; ++i) {
        client.SelectBracket();
        PlayFrames(10);
    }
    EXPECT_EQ(client.firebaseSaveFile.SelectedBracket, 2);
    EXPECT_EQ(phones.server->data.At("PlayerBrackets/2/BrackedInfo/PlayersCount").Whole(), 1000);
}

TEST_F(NeighbourhoodTest, AVisitNeedsAFarmThatCanBeShown) {
    phones.server->data.Set("OnlineState/ben/Data", "red barn");
    phones.server->data.Set("OnlineState/eve/Data", "rubbish");
    int done = 0;
    for (const char* id : {"ben", "eve", "nobody", "", "../PlayerSaves/ben", "ben/Data", "b\xC3\xA4r"})
        client.CheckOnlineSaveState(id, [&] { ++done; }, 0);
    PlayFrames(10);
    EXPECT_EQ(done, 7);
    EXPECT_THAT(gallery.farms, ElementsAre("ben: red barn"));
}
