#include <gtest/gtest.h>

#include <algorithm>

#include "core/event_bus.h"
#include "core/fallback_state.h"
#include "core/file_based_prefs.h"
#include "core/hints.h"
#include "core/lessons.h"
#include "core/texts.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/overflow.h"
#include "economy/progress_manager.h"
#include "economy/resources.h"
#include "engine/app/headless.h"
#include "engine/app/system.h"
#include "engine/data/files.h"
#include "engine/data/nrbf.h"
#include "engine/render/sprite_renderer.h"
#include "engine/services/services.h"
#include "engine/ui/button.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/text.h"
#include "farm/jobs/process_manager.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/useables_loadout.h"
#include "items/kinds/worker.h"
#include "items/todays_replays.h"
#include "scenes/item_factory.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "trading/data/endless_save.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/outcome/loss_reason.h"
#include "trading/trading.h"
#include "tutorials/tutorial_manager.h"
#include "ui/messages/ui_validation_popup.h"
#include "ui/rooms/example_rooms.h"
#include "ui/ui_director_trading.h"
#include "world/replays/mission_replay_manager.h"

namespace tundrel {

using namespace engine;

namespace {

/// A farm whose booth has a team.
struct TradingScreens : NewFarm {
    TradingScreens() {
        Purse().AlpacaCoins = 1000;  // there is room for more
        SendTeamToBooth();
    }
    void Prepare(int area, int mission) {
        Bus::TriggerEventGeneric(EventName::OpenTradingMissionInfoUI,
                                 {EventArgSpec(TradingLevel{TradingLoadingManager::Mission(area, mission)},
                                               {.ID = area, .valueInt = mission})});
        game.Run(0.7);
    }
    void Go() {
        game.Press("Start");
        SetOff();
    }
    void SetOff() {
        game.Run(0.5);
        if (const auto navigator = PanelNavigator::Instance;
            navigator && navigator->Made("ValidationPopup") && navigator->Made("ValidationPopup")->object().IsActive())
            game.Press("Main");  // a place is free: we go all the same
        game.RunUntil([] { return Trading::Instance && Trading::Instance->IsRunning(); }, 30);
    }
    static void WhereFilmsAreOffered() {
        const BiomLevel story{0, 9};
        ProgressManager::Instance->ResetProgress(&story, true);
        dynamic_cast<LocalAds&>(*Services::Get().ads).SetFilms(2);
    }
    /// A tap on a face or a thing tells more about it, and one comes back.
    void LookAt(const char* thing, const char* sheet) {
        game.Press(thing);
        game.Run(0.5);
        const auto opened = PanelNavigator::Instance->Made(sheet);
        EXPECT_TRUE(opened && opened->object().IsActive()) << thing;
        Bus::TriggerEvent(EventName::ScreenCancel);
        game.Run(0.5);
        EXPECT_FALSE(opened && opened->object().IsActive()) << thing;
    }
    /// What would be left if the game were killed now.
    struct Disk {
        int coins = 0, food = 0, markets = -1;
    };
    static Disk OnDisk() {
        std::string reason;
        const auto save = nrbf::Read<FileBasedPrefsSaveFileModel>(
            ReadFile(app::HomeFolder() / FileBasedPrefs::SaveFileName), &reason);
        if (!save) throw StepFailed("the save is broken: " + reason);
        Disk disk;
        for (const auto& [key, value] : save->StringData) {
            if (key == BaseRessourcesManager::SAVEGAME_KEY_PURSE) {
                const auto purse = *json::Read<BaseRessourcesManager::Purse>(value);
                disk.coins = purse.AlpacaCoins;
                disk.food = purse.Food;
            }
            if (key == ProgressManager::PROGRESSSAVEKEY)
                disk.markets = json::Read<ProgressProfil>(value)->CompletedLevel.Level;
        }
        return disk;
    }
};

}  // namespace

TEST_F(TradingScreens, ShowInGroupsHowMuchAGrownBoothIsLiked) {
    const auto booth = Cast<Booth>(Inventory::Instance().GetFirstItem(std::string(Booth::BOOTH_KEY)));
    for (const auto& piece : booth->GetEquippedItem()) booth->UnequipItem(piece);
    for (const char* piece : {"Booth Fruit Stand", "Stage Campfire", "Addon Jukebox", "AddonMini Parrot"})
        booth->EquipItem(
            ItemFactory::Instance->GetFixedDecoItem(piece, true, 80, Rarity::legendary, InventoryOwner::Me));
    const auto stats = booth->GetEquippedCombatStats();
    const auto liked = std::ranges::find(stats, StatType::BaseAttraction, &CombatStat::Key);
    ASSERT_NE(liked, stats.end());
    ASSERT_GT(liked->Value, 999);
    Bus::TriggerEventGeneric(EventName::OpenBoothUI, {EventArgSpec(BoothTable::OfPlayer())});
    game.Run(1);
    game.Expect("Liked/Value", BaseRessourcesManager::RessourceFormating(int(liked->Value)));
}

/// All of it as a player does it: the bill, the match, its end, the reward, and home.
TEST_F(TradingScreens, LeadFromTheBillToTheRewardAndHome) {
    const auto& mission = *TradingLoadingManager::Mission(0, 0);
    Prepare(0, 0);
    Picture("prepare");
    LookAt("Member", "Human");
    LookAt("BoothButton", "Booth");
    LookAt("Item", "Item");
    const int food = Purse().Food, coins = Purse().AlpacaCoins;
    Go();
    EXPECT_EQ(Purse().Food, food - mission.FoodCost);
    game.RunUntil([] { return !Trading::Instance->attractionCustomers.empty(); }, 20);
    game.Run(2);
    Picture("match");
    game.Press("Speed");
    game.RunUntil([] { return Trading::Instance->IsResultReady(); }, 600);
    game.Run(4);
    Picture("won");
    EXPECT_EQ(Trading::Instance->endingCondition, TradingMatch::EndingCondition::Won);
    EXPECT_TRUE(ProgressManager::Instance->AllreadyCompleted(0, 0));
    const int won = Purse().AlpacaCoins;
    EXPECT_GT(won, coins);
    Bus::TriggerEvent(EventName::OpenTradingResultUI);
    game.Run(0.5);
    EXPECT_EQ(Purse().AlpacaCoins, won) << "a match is paid once";
    LookAt("Member", "Human");
    EXPECT_TRUE(game.Find("WonAlpaca").Get<RawImage>()->GetTexture()) << "the winners are still there";
    LookAt("Item", "Item");
    game.Press("Confirm");
    WaitForFarm(game);
    EXPECT_EQ(Purse().AlpacaCoins, won);
    EXPECT_EQ(Purse().Food, food - mission.FoodCost);

    Prepare(0, 0);
    EXPECT_TRUE(game.Find("Cup").IsActive()) << "nothing more to win there";
}

/// Some guests come for the rival: one sees what they love about him before, and whose guests they are when it is their
/// turn.
TEST_F(TradingScreens, TheRivalsGuestsWearHisColours) {
    Prepare(0, 7);
    EXPECT_TRUE(ui::FindShown("EnemyTeam/Member/Loved"));
    Go();
    EXPECT_FALSE(world::FindByName("Pennant")->IsActive()) << "on the hill one could count them";
    game.RunUntil([] { return world::FindByName("Pennant")->IsActive(); }, 90);
    const auto& pennant = *world::FindByName("Pennant")->Get<SpriteRenderer>();
    EXPECT_EQ(pennant.SpriteName(), "fan-rival");
    EXPECT_GT(pennant.Order, game.Find("Light").Get<SpriteRenderer>()->Order) << "the light washes out who waits";
}

/// A market of an earlier land, once more: against its own rival, and paid once.
TEST_F(TradingScreens, AReplayIsWonAndGone) {
    const BiomLevel story{1, 15};
    ProgressManager::Instance->ResetProgress(&story, true);
    auto& replays = Object::Make("Replays").Add<MissionReplayManager>();
    replays.InitReplay();
    ASSERT_FALSE(TodaysReplays().replayElements.empty());
    const ReplayElement replay = TodaysReplays().replayElements.back();
    const std::size_t offered = TodaysReplays().replayElements.size();
    ASSERT_TRUE(replays.TouchOnReplay(replay.BiomIndex, replay.MissionIndex));
    game.Run(0.7);
    Picture("replay");
    Go();
    EXPECT_EQ(Trading::Instance->tradingSequence->EnemyLevel, replay.EnemyLevel);
    EXPECT_EQ(Trading::Instance->tradingSequence->RequiredCustomer, replay.CustomerCount);
    const int coins = Purse().AlpacaCoins;
    Trading::Instance->PlayerBooth.WonCustomer = replay.CustomerCount;
    Trading::Instance->FinishInistantTrade();
    game.Run(2.5);
    const int won = Purse().AlpacaCoins;
    EXPECT_GT(won, coins);
    EXPECT_EQ(TodaysReplays().replayElements.size(), offered - 1);
    Bus::TriggerEvent(EventName::OpenTradingResultUI);
    game.Run(0.5);
    EXPECT_EQ(Purse().AlpacaCoins, won);
    EXPECT_EQ(TodaysReplays().replayElements.size(), offered - 1);
    EXPECT_EQ(ProgressManager::Instance->GetHighestCompletedLevel(false), std::pair(1, 15));
}

TEST_F(TradingScreens, AFilmDoublesTheRewardOnce) {
    WhereFilmsAreOffered();
    Prepare(0, 10);
    const int coins = Purse().AlpacaCoins;
    Go();
    Trading::Instance->PlayerBooth.WonCustomer = Trading::Instance->tradingSequence->RequiredCustomer;
    Trading::Instance->FinishInistantTrade();
    game.Run(2.5);
    const int won = Purse().AlpacaCoins - coins;
    game.Press("Double");
    game.Run(1);
    EXPECT_EQ(Purse().AlpacaCoins, coins + 2 * won);
}

/// Else he would hear of it with some later reward.
TEST_F(TradingScreens, WhoLeavesTheResultAtOnceHearsWhatFoundNoRoom) {
    Prepare(0, 10);
    Go();
    Purse().AlpacaCoins = BaseRessourcesManager::Instance->GetResourceCapacity(BaseRessourcesManager::ALPACACOINKEY);
    Trading::Instance->PlayerBooth.WonCustomer = Trading::Instance->tradingSequence->RequiredCustomer;
    Trading::Instance->FinishInistantTrade();
    game.RunUntil([] { return Overflow::Lost(BaseRessourcesManager::ALPACACOINKEY) > 0; }, 10);
    game.RunUntil([] { return bool(ui::FindShown("Confirm")); }, 5);
    ASSERT_GT(Overflow::Lost(BaseRessourcesManager::ALPACACOINKEY), 0);
    game.Press("Confirm");
    WaitForFarm(game);
    EXPECT_EQ(Overflow::Lost(BaseRessourcesManager::ALPACACOINKEY), 0);
}

TEST_F(TradingScreens, WhoPlaysForNothingReadsAllThatFindsNoRoom) {
    constexpr int ForCoinsAndWood = 13;
    Purse().lastSettedWoodMax = 1000;
    for (const auto& kind : Resources) Purse().*kind.held = kind.Limit();
    Prepare(0, ForCoinsAndWood);
    game.Press("Start");
    game.Run(0.5);
    Picture("no-room");
    game.Expect("MessageText", "No room in the storage for: Wood 85, Coins 1 100");
}

/// At any moment of the match, its result and the film: paid once at most, and mission and reward come together.
TEST_F(TradingScreens, AKilledGameHasAllOrNothing) {
    WhereFilmsAreOffered();
    Prepare(0, 10);
    ASSERT_TRUE(BaseRessourcesManager::Instance->AddAlpacaCoins(1, false, true));
    FileBasedPrefs::ManualySave();
    FileBasedPrefs::WaitForWriter();
    const Disk before = OnDisk();
    const auto& mission = *TradingLoadingManager::Mission(0, 10);
    const int reward = int(mission.Reward.at(0).itemLevel);
    int seen = 0;  // of what there was: nothing won, won, won twice
    const auto watch = [&](double seconds) {
        for (double time = 0; time < seconds; time += 0.1) {
            game.Run(0.1);
            const Disk now = OnDisk();
            const int won = now.coins - before.coins;
            ASSERT_TRUE(won == 0 || won == reward || won == 2 * reward) << won;
            ASSERT_EQ(now.markets > before.markets, won > 0);
            ASSERT_TRUE(now.food == before.food - mission.FoodCost || (now.food == before.food && won == 0));
            seen |= 1 << won / reward;
        }
    };
    Go();
    watch(5);
    Trading::Instance->PlayerBooth.WonCustomer = Trading::Instance->tradingSequence->RequiredCustomer;
    Trading::Instance->FinishInistantTrade();
    watch(4);
    game.Press("Double");
    watch(2);
    FileBasedPrefs::WaitForWriter();
    watch(0.1);
    EXPECT_EQ(seen, 0b111);
}

/// The app may end before the result is shown. What is tapped until then still counts.
TEST_F(TradingScreens, AWinIsKeptAsSoonAsTheMarketCloses) {
    Prepare(0, 10);
    const int coins = Purse().AlpacaCoins, reward = int(TradingLoadingManager::Mission(0, 10)->Reward.at(0).itemLevel);
    Go();
    auto& match = *Trading::Instance;
    match.PlayerBooth.WonCustomer = match.tradingSequence->RequiredCustomer;
    game.RunUntil([&] { return match.runningSimulationComplete; }, 5);
    FileBasedPrefs::WaitForWriter();
    EXPECT_EQ(OnDisk().markets, 10);
    EXPECT_EQ(OnDisk().coins - coins, reward);

    auto& tokens = match.Collectables;
    tokens.spawnedCollectables = {{TradingCollectableType::Gold, 0, false, &match.places.sides[0].Collectables[0]}};
    tokens.CollectItem(0);
    game.Run(0.1);
    const int all = reward + int(float(reward) * 0.02f);
    EXPECT_EQ(Purse().AlpacaCoins - coins, all);
    game.RunUntil([&] { return match.IsResultReady(); }, 5);
    game.Run(3);
    EXPECT_EQ(Purse().AlpacaCoins - coins, all);
}

TEST_F(TradingScreens, AMatchThatIsCutOffGivesBackWhatItCostButNotTwiceInARow) {
    const int food = Purse().Food, cost = TradingLoadingManager::Mission(0, 0)->FoodCost;
    const auto cutOff = [&](int mission) {
        Prepare(0, mission);
        Go();
        game.Open("scenes/MainMenu");
        WaitForFarm(game);
    };
    cutOff(0);
    EXPECT_EQ(Purse().Food, food);
    cutOff(0);
    EXPECT_EQ(Purse().Food, food - cost);
    cutOff(1);
    EXPECT_EQ(Purse().Food, food - cost);
}

/// He finds them where he had packed them, and as good as they were.
TEST_F(TradingScreens, AMatchThatIsCutOffGivesItsTricksBack) {
    SetLearned(Lesson::PremiumUseable);
    ExampleRoom("Research", 4);
    auto& inventory = Inventory::Instance();
    const auto loadout = inventory.OwnLoadout();
    loadout->EquipItem(UseableItem::Create(0, 3, "Confetti", true, InventoryOwner::Me));
    PremiumItem::Create(0, 1, goods::GoldenMegaphone, 2, true, InventoryOwner::Me);
    Prepare(0, 0);
    Go();
    game.RunUntil([] { return Trading::Instance->Undecided() != nullptr; }, 20);
    game.Press("Action1");
    game.Run(1.5);
    game.Press("Premium");
    EXPECT_TRUE(loadout->GetEquippedItem().empty());
    EXPECT_EQ(inventory.GetCountByType(goods::GoldenMegaphone), 1);
    game.Open("scenes/MainMenu");
    WaitForFarm(game);
    const auto packed = inventory.OwnLoadout()->GetEquippedItem();
    ASSERT_EQ(packed.size(), 1u);
    EXPECT_EQ(packed[0]->Level(), 3u);
    EXPECT_EQ(inventory.GetCountByType("Confetti"), 1);
    EXPECT_EQ(inventory.GetCountByType(goods::GoldenMegaphone), 2);
}

TEST_F(TradingScreens, TheBusRushTakesATicketAndCountsForTheWeek) {
    const auto open = [&] {
        Bus::TriggerEvent(EventName::OpenEndlessMode);
        game.Run(0.7);
    };
    const auto tickets = [] {
        return ProcessManager::Instance->GetExternalEventData(ExternalProcess::EndlessTicketCounter, 0);
    };
    const auto fabric = [] {
        const auto owned = Inventory::Instance().GetFirstItem("Magic Fabric");
        return owned ? int(owned->Level()) : 0;
    };
    const auto week = [] { return FileBasedPrefs::LoadOrNew<EndlessSave>(EndlessSave::SaveKey); };
    open();
    EXPECT_EQ(tickets(), 3u);
    const int before = fabric();
    Go();
    game.RunUntil([] { return Trading::Instance->AnnouncedTrend() > 0; }, 120);
    game.Run(1);
    Picture("rush");
    game.RunUntil([] { return Trading::Instance->waveCount > 2; }, 200);
    auto& match = *Trading::Instance;
    match.BusModeTime = match.passedSeconds + 1;
    game.RunUntil([&] { return match.IsResultReady(); }, 10);
    game.Run(2);
    Picture("rush-bus");
    game.Run(4);
    Picture("rush-end");
    const int won = fabric() - before, buses = match.waveCount - match.startWaveCount;
    EXPECT_EQ(won, match.GetEndlessPointValue() + match.startingWaveBonus);
    EXPECT_EQ(week().weeklyWaveCount, buses);
    Bus::TriggerEvent(EventName::OpenTradingResultUI);
    game.Run(0.5);
    EXPECT_EQ(fabric() - before, won) << "a run is paid once";
    game.Key("Escape");
    WaitForFarm(game);
    EXPECT_EQ(tickets(), 2u);

    auto record = week();
    record.CountRun(GamedataHandler::GetBusRushWeeklyRewardInfoData(0).BusTarget);
    FileBasedPrefs::Store(EndlessSave::SaveKey, record, true);
    open();
    game.Press("Claim");
    EXPECT_GT(fabric() - before, won);
    EXPECT_EQ(week().weeklyclaimedRewards, std::vector{0});
    game.Run(2);
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(0.5);

    constexpr double AWeek = 7 * 24 * 3600;
    game.Pause();
    game.Resume(AWeek);
    game.Run(1);
    open();
    EXPECT_EQ(week().weeklyWaveCount, 0);
    EXPECT_TRUE(week().weeklyclaimedRewards.empty());
    EXPECT_EQ(week().HighestWave, std::max(buses, record.HighestWave));
}

/// Wherever he is when the week ends: at home, before its panel, or away for long.
TEST_F(TradingScreens, WhatAWeekOfBusRushHasBroughtIsHandedOutAfterIt) {
    constexpr int Buses = 47, Weeks = 7 * 24 * 3600;
    const auto open = [&] {
        Bus::TriggerEvent(EventName::OpenEndlessMode);
        game.Run(1);
    };
    const auto owned = [] {
        const auto fabric = Inventory::Instance().GetFirstItem(goods::Fabric);
        return std::pair(fabric ? int(fabric->Level()) : 0, Inventory::Instance().GetCountByType("Market Crate"));
    };
    for (const bool isOpen : {false, true}) {
        for (const int weeks : {1, 2}) {
            SCOPED_TRACE(std::to_string(weeks) + (isOpen ? " open" : " closed"));
            EndlessSave week;
            week.BeginWeekIfDue();
            week.CountRun(Buses);
            FileBasedPrefs::Store(EndlessSave::SaveKey, week, true);
            if (isOpen) open();
            const auto before = owned();
            game.Pause();
            game.Resume(weeks * Weeks);
            game.Run(1);
            if (!isOpen) open();
            const auto after = owned();
            EXPECT_GT(after.first, before.first);
            EXPECT_EQ(after.second, before.second + 1);
            EXPECT_TRUE(ui::FindShown("OpenReward"));
            Bus::TriggerEvent(EventName::CloseAllPanels);
            game.Run(0.5);
            open();
            EXPECT_EQ(owned(), after) << "once";
            EXPECT_FALSE(ui::FindShown("OpenReward"));
            EXPECT_FALSE(ui::FindShown("BusReward/Claim"));
            Bus::TriggerEvent(EventName::CloseAllPanels);
            game.Run(0.5);
        }
    }
}

/// Who stands at the booth can be changed there, and an empty place is filled.
TEST_F(TradingScreens, TheBoothTakesWhoeverIsChosen) {
    const auto names = [] {
        std::vector<std::string> team;
        for (const auto& alpaca : Booth::GetBoothAlpaca()) team.push_back(alpaca->Name);
        return team;
    };
    const auto herd = Inventory::Instance().GetAlpacas(true, InventoryOwner::All);
    for (const auto& alpaca : herd) alpaca->ChangeOwner(InventoryOwner::Me, false);
    const auto first = Booth::GetBoothAlpaca().at(0);
    Bus::TriggerEvent(EventName::OpenBoothShowCaseUI);
    game.Run(0.5);
    Picture("showcase");
    Bus::TriggerEventGeneric(EventName::OpenEntitySwapUI, {EventArgSpec(Shared<Item>(first))});
    game.Run(0.7);
    Picture("swap");
    game.Press("Swap");
    game.Run(0.2);
    game.Press("Swap");  // the second half of a double tap would bring him back
    game.Run(0.5);
    ASSERT_EQ(names().size(), 1u);
    EXPECT_NE(names()[0], first->Name);
    EXPECT_NE(first->GetPlacedBuilding(), Inventory::Instance().GetFirstItem("BoothShowcase"));
}

/// Nobody sets off alone: the bill leads to those who could come.
TEST_F(TradingScreens, AnEmptyBoothIsFilledFromTheBill) {
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(true, InventoryOwner::All))
        alpaca->ChangeOwner(InventoryOwner::Me, false);
    Booth::GetBoothWorker().at(0)->SetRoomIndex(-1);
    Booth::GetBoothAlpaca().at(0)->SetRoomIndex(-1);
    Prepare(0, 0);
    const int food = Purse().Food;
    game.Press("Start");
    game.Run(0.5);
    game.Press("SubmitButton");  // nobody is at the booth
    game.Run(0.5);
    EXPECT_EQ(Purse().Food, food);
    game.Press("Swap");
    game.Run(0.5);
    Picture("choose");
    game.Press("Swap");
    game.Run(0.5);
    EXPECT_EQ(Booth::GetBoothAlpaca().size() + Booth::GetBoothWorker().size(), 1u);
    Bus::TriggerEvent(EventName::ScreenCancel);
    game.Run(0.5);
    Bus::TriggerEvent(EventName::ScreenCancel);
    game.Run(0.5);
    game.Press("FreePlace");
    game.Run(0.5);
    game.Press("Swap");
    game.Run(0.5);
    EXPECT_EQ(Booth::GetBoothAlpaca().size() + Booth::GetBoothWorker().size(), 2u);
}

/// At the bill, whoever fills up his food has said already that he wants to go. A full purse he hears of first.
TEST_F(TradingScreens, WhoBuysTheMissingFoodSetsOffAtOnce) {
    const std::string coins = BaseRessourcesManager::ALPACACOINKEY;
    Purse().AlpacaCoins = BaseRessourcesManager::Instance->GetResourceCapacity(coins);
    Purse().Food = 0;
    Purse().PremiumCoins = 500;
    Prepare(0, 1);
    EXPECT_TRUE(ui::FindShown("Start/Rest")) << "he knows it before he taps";
    const Vec2 onBoth(500, 222);  // on "Go", and on the diamonds that it opens
    game.Tap(onBoth.x, onBoth.y);
    game.Run(0.5);
    game.Tap(onBoth.x, onBoth.y);
    EXPECT_EQ(Purse().PremiumCoins, 500) << "the second half of a slow double tap";
    EXPECT_FALSE(ui::FindShown("TradingMissionInfo/Bill")) << "it would look out below the other card";
    game.Run(1.2);
    game.Press("BuyResourceButton");
    game.Run(0.7);
    EXPECT_LT(Purse().PremiumCoins, 500);
    EXPECT_EQ(Purse().Food, TradingLoadingManager::Mission(0, 1)->FoodCost);
    Picture("full-purse");
    game.Press("StorageUpgradeButton");
    game.Run(4);
    EXPECT_TRUE(ui::FindShown("UpgradeRoom"));
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(0.5);
    Prepare(0, 1);
    Go();
    EXPECT_EQ(Purse().Food, 0) << "he has heard of it";
}

/// There is no "Start" that asks the same again.
TEST_F(TradingScreens, WhoseStoreIsTooSmallForAMarketIsLedToEnlargeIt) {
    Purse().Food = Purse().GetFoodLimit();
    ASSERT_LT(Purse().Food, TradingLoadingManager::Mission(7, 0)->FoodCost);
    Prepare(7, 0);
    game.Press("Start");
    game.Run(1.2);
    Picture("store-too-small");
    EXPECT_FALSE(ui::FindShown("Message/SubmitButton"));
    game.Press("Message/StorageUpgradeButton");
    game.Run(4);
    EXPECT_TRUE(ui::FindShown("UpgradeRoom"));
}

/// On the first evening nobody has a kitchen yet, and the food is soon gone.
TEST_F(TradingScreens, WhoHasNoKitchenIsLedToBuildOne) {
    while (const auto kitchen = Inventory::Instance().GetFirstItem("Kitchen")) kitchen->Delete();
    Purse().Food = 0;
    Prepare(0, 1);
    game.Press("Start");
    game.Run(1.2);
    game.Press("SourceButton");
    game.Run(1);
    EXPECT_TRUE(IsHintRunning());
    EXPECT_FALSE(ui::FindShown("TradingMissionInfo"));
}

/// Who has knitted something and puts it on nobody is as weak as before.
TEST_F(TradingScreens, TheBillMarksWhoCouldWearSomethingBetter) {
    Prepare(0, 0);
    EXPECT_FALSE(ui::FindShown("Member/Better"));
    Bus::TriggerEvent(EventName::ScreenCancel);
    game.Run(0.5);
    FarmProduct::Create(0, 9, "Socks", true, {}, InventoryOwner::Me);
    Prepare(0, 0);
    EXPECT_TRUE(ui::FindShown("Member/Better"));
}

/// To be sent to feed somebody, and to be hardly stronger, is a let-down.
TEST_F(TradingScreens, ALossSpeaksOfBerriesOnlyWhereTheyAreNoticed) {
    SetLearned(Lesson::Bonbon);
    PremiumItem::Create(0, 1, goods::Berry, 6, true, InventoryOwner::Me);
    const auto reason = [](int area) {
        auto mission = *TradingLoadingManager::Mission(area, 1);
        mission.PlayerTraidingSet = mission.EnemyTraidingSet;
        return LossReason::Of(mission).kind;
    };
    EXPECT_EQ(reason(0), LossReason::Berry);
    EXPECT_NE(reason(6), LossReason::Berry);
}

TEST_F(TradingScreens, WhoKeepsLosingReadsWhatTheRivalHoldsBack) {
    FallbackState::Change([](auto& now) { now.LosesTillLastWon = 3; });
    Prepare(0, 6);
    constexpr int Most = 500;
    const auto alpaca = Booth::GetBoothAlpaca().at(0);
    for (int charm = 1; charm < Most && !ui::FindShown("EnemyPower/Help"); ++charm) {  // until they are equals
        alpaca->SetCombatStats({{StatType::BaseAttraction, charm}});
        Bus::TriggerEvent(EventName::UpdateBoothUI);
    }
    game.Run(0.1);
    game.Press("EnemyPower/Help");
    game.Run(0.5);
    Picture("rival-eases");
    EXPECT_NE(game.Find("InfoPopup/Words").Get<Text>()->GetText().find("30"), std::string::npos);
}

/// Whoever runs out of golden megaphones buys some while the match waits.
TEST_F(TradingScreens, ToolsAreUsedUpAndMegaphonesBought) {
    auto& inventory = Inventory::Instance();
    TutorialManager::Instance->tutorialSave.completedTutorials.push_back(int(Lesson::PremiumUseable));
    TutorialManager::Instance->SetSaveGame();
    ExampleRoom("Research", 4);
    Prepare(0, 0);
    game.Press("Slot0");
    game.Run(0.3);
    Picture("bag-empty");
    game.Press("Place0");
    game.Run(0.5);
    EXPECT_TRUE(ui::FindShown("UseablesCrafting")) << "an empty bag leads to where tricks are made";
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(0.5);
    UseableItem::Create(0, 1, "Confetti", true, InventoryOwner::Me);
    Purse().PremiumCoins = 5000;
    Prepare(0, 0);
    game.Press("Slot0");
    game.Press("Pocket0");
    game.Run(0.3);
    Picture("bag");
    game.Key("Escape");  // the phone's back button shuts the bag, and the bill stays
    game.Run(0.3);
    Go();
    game.RunUntil([] { return !Trading::Instance->attractionCustomers.empty(); }, 20);
    game.Run(1.5);
    Picture("match-tools");
    const auto guest = Trading::Instance->attractionCustomers.front();
    guest->DoDamage(guest->MaxHealth(), CustomerBehaviour::DecidedSide::Enemy, false, 0, {}, false, false);
    game.Press("Action1");
    EXPECT_EQ(inventory.GetCountByType("Confetti"), 1) << "who has decided would waste it";
    game.RunUntil([] { return Trading::Instance->Undecided() != nullptr; }, 20);
    game.Press("Action1");
    EXPECT_EQ(inventory.GetCountByType("Confetti"), 0);
    EXPECT_TRUE(Trading::Instance->tradingSequence->PlayerTradingUsableElements.tradingUsableElements.empty())
        << "a trick that was used is no reason for a loss";
    EXPECT_FALSE(game.Find("Action1").Get<Button>()->IsInteractable());

    game.Press("Premium");
    game.Run(0.5);
    Picture("megaphones");
    EXPECT_TRUE(Trading::Instance->StoppedSimulation);
    Purse().PremiumCoins = 0;  // so he is led to the shop; the match waits there, too
    GameDataManager::Instance->VexmoorIsInit = true;
    GameDataManager::IsStoreOpen = [] { return true; };
    game.Press("Main");
    game.Run(0.7);
    Picture("shop-at-market");
    game.Press("Pack1/Buy");
    game.Run(0.5);
    EXPECT_EQ(Purse().PremiumCoins, 200);
    game.Press("PremiumShop/Close");
    game.Run(0.5);
    EXPECT_TRUE(Trading::Instance->StoppedSimulation);
    game.Press("Main");
    game.Run(0.5);
    game.Press("Main");  // yes, I am sure
    game.Run(0.5);
    EXPECT_EQ(inventory.GetCountByType("Premiumphone"), 3);
    EXPECT_FALSE(Trading::Instance->StoppedSimulation);
    game.Press("Premium");
    game.Run(0.05);
    EXPECT_FALSE(game.Find("Premium").Get<Button>()->IsInteractable()) << "a second tap would cost another one";
    EXPECT_EQ(inventory.GetCountByType("Premiumphone"), 2);
    const int before = Trading::Instance->PlayerBooth.WonCustomer;
    game.RunUntil([&] { return Trading::Instance->PlayerBooth.WonCustomer > before; }, 30);
}

TEST_F(TradingScreens, ALostMatchBringsNothingAndIsRemembered) {
    texts::SetLanguage("fr");
    Prepare(0, 3);
    const int coins = Purse().AlpacaCoins;
    Go();
    Trading::Instance->FinishInistantTrade();
    game.Run(3);
    Picture("lost");
    std::string flags;
    for (const auto& flag : game.Find("Letters").Children())
        if (const auto letter = flag->GetInChildren<Text>()) flags += letter->GetText() + "|";
    EXPECT_EQ(flags, "T|A|N|T|P|I|S|!|") << "no flag is empty";
    EXPECT_TRUE(ui::FindShown("Why/Go"));
    EXPECT_EQ(Purse().AlpacaCoins, coins);
    EXPECT_FALSE(ProgressManager::Instance->AllreadyCompleted(0, 3));
    EXPECT_EQ(FileBasedPrefs::Load<FallbackState>(FallbackState::SaveKey)->LosesTillLastWon, 1);
    Bus::TriggerEvent(EventName::ScreenCancel);  // the phone's own way back
    WaitForFarm(game);
}

/// It would lead past what Sam is about to show.
TEST_F(TradingScreens, ALostLessonHasOneWayOnly) {
    Prepare(0, 3);
    Go();
    TutorialManager::Instance->tutorialSave.isRunning = true;
    Trading::Instance->FinishInistantTrade();
    game.Run(3);
    EXPECT_TRUE(ui::FindShown("Why"));
    EXPECT_FALSE(ui::FindShown("Why/Go"));
}

TEST_F(TradingScreens, ALostMatchNamesPowersAsTheFactsBesideIt) {
    Purse().Food = 10000;
    Prepare(7, 3);
    Go();
    TutorialManager::Instance->tutorialSave.isRunning = true;  // then it is about power
    Trading::Instance->FinishInistantTrade();
    game.Run(3);
    Picture("lost-power");
    std::string power = game.TextOf("Power/Theirs");
    ASSERT_GT(power.size(), 4u);
    power.replace(power.find(' '), 1, "\u00A0");  // no line ends within it
    EXPECT_NE(game.TextOf("Why/Words").find(power), std::string::npos) << game.TextOf("Why/Words");
}

}  // namespace tundrel
