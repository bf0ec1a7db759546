#include <gmock/gmock.h>

#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "economy/progress_manager.h"
#include "engine/app/headless.h"
#include "engine/app/system.h"
#include "engine/services/local_backend.h"
#include "engine/services/services.h"
#include "engine/ui/button.h"
#include "engine/ui/list.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "farm/scene/farm_scene.h"
#include "framework/panel_navigator.h"
#include "items/inventory.h"
#include "neighbours/online_player_list_button.h"
#include "neighbours/ui_farmers_league.h"
#include "neighbours/ui_multiplayer_list.h"
#include "online/firebase_manager.h"
#include "online/online_manager.h"
#include "online/rules.h"
#include "scenes/scene_cover.h"

namespace tundrel {

using namespace engine;

namespace {

/// A farm whose far side the test can look into.
struct OnlinePanels : testing::Test {
    Headless game;
    std::shared_ptr<LocalServer> server = std::make_shared<LocalServer>();
    Line* line = nullptr;

    void SetUp() override {
        server->rules = FarSide{.rivals = 24}.Rules();
        auto backend = std::make_unique<LocalBackend>(server, app::HomeFolder() / "user");
        line = &backend->GetLine();
        Services::Get().backend = std::move(backend);
        app::Pretend().online = true;
        game.Open("scenes/MainMenu");
        game.RunUntil([] { return FarmScene::Instance && FarmScene::Instance->IsOpen(); });
        game.Run(1);
    }
    static std::string Me() { return FirebaseManager::GetFirebaseID(); }
    static void JoinLeague() {
        ProgressManager::Instance->SetLastTriedLevel(1, 9);
        ProgressManager::Instance->CompleteLevel();
    }
    template <class Row>
    std::vector<Ref<Row>> Rows() const {
        std::vector<Ref<Row>> rows;
        for (const auto& row : PanelNavigator::Instance->currentActivePanel->object().GetAllInChildren<Row>())
            if (row->object().IsActive()) rows.push_back(row);
        return rows;
    }
    static std::string TextIn(const Component& row, const char* name) {
        return row.object().Find(name)->Get<Text>()->GetText();
    }
};

}  // namespace

TEST_F(OnlinePanels, TheLeagueShowsWhoPlaysAndWhereOneStands) {
    Bus::TriggerEvent(EventName::openFarmersLeaguePanel);
    game.Run(1);
    EXPECT_TRUE(game.Find("IsOutOfOrderOverlay").IsActive()) << "he has not come far enough";
    game.Press("Close");
    game.Run(1);

    JoinLeague();
    for (int match = 0; match < 30; ++match) OnlineManager::Instance->PlayedTradeMission();
    Bus::TriggerEvent(EventName::openFarmersLeaguePanel);
    game.RunUntil([&] { return Rows<MultiplayerRankingButton>().size() > 3; });
    int own = 0;
    for (const auto& row : Rows<MultiplayerRankingButton>())
        if (row->object().Find("YourRank")->IsActiveSelf()) {
            ++own;
            EXPECT_EQ(TextIn(*row, "ScoreText"), "30");
        }
    EXPECT_EQ(own, 1) << "he sees himself at once";
    EXPECT_NE(game.TextOf("TimeTillFinished"), "-");
    game.Press("Close");
    game.Run(1);

    line->CutOff(true);
    app::Pretend().online = false;
    Bus::TriggerEvent(EventName::openFarmersLeaguePanel);
    game.Run(1);
    EXPECT_TRUE(game.Find("IsOfflineOverlay").IsActive());
    EXPECT_GT(Rows<MultiplayerRankingButton>().size(), 3u) << "the last list";
    line->CutOff(false);
    app::Pretend().online = true;
    game.Run(3);
    EXPECT_TRUE(game.Find("TimeLeft").IsActive());
}

TEST_F(OnlinePanels, AFarSideThatIsSlowIsNoEmptyPanel) {
    JoinLeague();
    line->SetDelay(60);
    Bus::TriggerEvent(EventName::openFarmersLeaguePanel);
    game.Run(1);
    EXPECT_TRUE(game.Find("LoadingSymbol").IsActive());
    game.Run(7);
    EXPECT_TRUE(game.Find("IsOfflineOverlay").IsActive());
    EXPECT_TRUE(game.Find("Empty").IsActive());
    line->SetDelay(0);
    game.RunUntil([&] { return Rows<MultiplayerRankingButton>().size() > 3; }, 300);
    EXPECT_TRUE(game.Find("TimeLeft").IsActive());
}

TEST_F(OnlinePanels, AChestOfTheLeagueIsPaidOnce) {
    JoinLeague();
    const auto wins = [] { return ProgressManager::Instance->GetRawValue("WFL").AllTimeCollectedAmount(); };
    auto& record = OnlineManager::Instance->onlineHighscoreSaveList;
    for (const auto& [rank, chests] : {std::pair{1, 1}, {11, 0}}) {
        record.RewardedRank = rank;
        auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
        purse.AlpacaCoins = purse.Food = 0;  // all fits, and nobody is asked
        Bus::TriggerEvent(EventName::openFarmersLeaguePanel);
        game.Run(1);
        auto& panel = dynamic_cast<UI_FarmersLeague&>(*PanelNavigator::Instance->currentActivePanel);
        EXPECT_EQ(game.Find("RewardPanel").Find("RewardSlotPanel")->IsActiveSelf(), chests == 1);
        panel.ClaimReward();
        panel.ClaimReward();
        EXPECT_EQ(record.RewardedRank, 0);
        EXPECT_EQ(wins(), 1) << rank;
        game.Run(0.5);
        EXPECT_EQ(PanelNavigator::Instance->currentActivePanel != &panel, chests == 1) << "the chest opens";
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(1);
    }
}

/// His storage room is full, and he'd rather make room for it first.
TEST_F(OnlinePanels, WhoDoesNotTakeHisChestYetLeavesThePodium) {
    JoinLeague();
    auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    purse.AlpacaCoins = purse.Food = 1000000;
    OnlineManager::Instance->onlineHighscoreSaveList.RewardedRank = 2;
    for (const bool hasBackButton : {false, true}) {
        Bus::TriggerEvent(EventName::openFarmersLeaguePanel);
        game.Run(1);
        game.Press("RewardPanel/Main");
        game.Run(1);
        game.Press("ValidationPopup/Cancel");
        game.Run(1);
        EXPECT_TRUE(ui::FindShown("RewardPanel")) << "the chest waits";
        hasBackButton ? game.Key("Escape") : game.Press("FarmerRankingList/Close");
        game.Run(1);
        EXPECT_FALSE(PanelNavigator::Instance->HasOpenPanels());
    }
}

TEST_F(OnlinePanels, FriendsAreAddedAndVisited) {
    const std::string farm = FarmSnapshot::OfOwnFarm();
    server->data.Set("OnlineState/ben/Data", farm);
    server->data.Set("OnlineState/eve/Data", "rubbish");
    const auto add = [&](const std::string& code) {
        game.Press("AddfriendButton");
        game.Run(0.2);
        game.Type(code);
        game.Find("AddFriendPanel").Find("Main")->Get<Button>()->Click();
        game.Run(0.5);
    };
    const auto close = [&] {  // the message that nobody is there
        game.Run(0.5);
        Bus::TriggerEvent(EventName::ScreenCancel);
        game.Run(0.5);
    };
    game.Run(0.1);
    Bus::TriggerEvent(EventName::OpenMultiplayerListUI);
    game.Run(1);
    EXPECT_TRUE(game.Find("Nobody").IsActive());
    add("eve");
    close();
    EXPECT_TRUE(Rows<OnlinePlayerListButton>().empty());
    add(" ben ");
    ASSERT_EQ(Rows<OnlinePlayerListButton>().size(), 1u);

    const auto friendsFarm = OnlineManager::Instance->GetFriendList().front().onlinePlayerSave;
    friendsFarm->FarmName = "<color=#FF0000>Ben" + std::string(200, 'n');
    const auto looks = std::exchange(friendsFarm->FarmData, {});
    server->data.Set("OnlineState/ben", Value());
    auto& panel = dynamic_cast<UI_MultiplayerList&>(*PanelNavigator::Instance->currentActivePanel);
    panel.UpdateList();
    game.Run(0.2);
    const auto name = Rows<OnlinePlayerListButton>().front()->object().Find("Farm");
    EXPECT_THAT(name->Get<Text>()->GetText(), testing::StartsWith("<color"));
    EXPECT_TRUE(name->Parent()->Get<Mask>()) << "it stays on its card";

    const auto visit = [&] { Rows<OnlinePlayerListButton>().front()->object().Find("Visit")->Get<Button>()->Click(); };
    visit();
    close();
    EXPECT_EQ(world::SceneName(), "MainMenu") << "there is no farm to be seen";
    friendsFarm->FarmData = looks;
    visit();
    game.RunUntil([] { return world::SceneName() == "Multi" && !SceneCover::Instance; });
}

TEST_F(OnlinePanels, ALongListHasOnlyTheCardsInSight) {
    auto& online = *OnlineManager::Instance;
    const std::string farm = FarmSnapshot::OfOwnFarm();
    for (int i = 0; i < 200; ++i) online.GenerateFarmLookByCompressed("friend" + std::to_string(i), farm, 0);
    Bus::TriggerEvent(EventName::OpenMultiplayerListUI);
    game.Run(1);
    EXPECT_LT(Rows<OnlinePlayerListButton>().size(), 10u);
    const auto list = PanelNavigator::Instance->currentActivePanel->object().GetInChildren<RecyclingList>();
    list->MoveTo(199);
    game.Run(0.5);
    EXPECT_THAT(TextIn(*Rows<OnlinePlayerListButton>().back(), "Player"), testing::HasSubstr("friend"));
    EXPECT_TRUE(list->RowAt(199));
    EXPECT_LT(Rows<OnlinePlayerListButton>().size(), 10u);
}

}  // namespace tundrel
