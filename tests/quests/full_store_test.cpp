#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "core/save_owners.h"
#include "data/goods.h"
#include "economy/overflow.h"
#include "economy/progress_manager.h"
#include "economy/resources.h"
#include "engine/app/headless.h"
#include "engine/base/log.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "quests/example_quests.h"
#include "quests/gifts/daily_login_manager.h"
#include "quests/gifts/daily_reward.h"
#include "quests/quest_claims.h"
#include "show/show_rewards.h"
#include "support/new_farm.h"
#include "trading/outcome/mission_reward.h"
#include "tutorials/tutorial_manager.h"
#include "ui/ui_director.h"
#include "visitors/games/lucky_wheel.h"
#include "world/hikes/hike_rewards.h"

/// The storage room is full. Nothing that was earned goes without a word.
namespace tundrel {

using namespace engine;

namespace {

constexpr auto Me = InventoryOwner::Me;

struct Reward {
    const char* name;
    std::function<void()> offer;
    const char* tap;
};

struct FullStore {
    Headless game;

    FullStore() {
        OpenFarm(game);
        LearnEverything();
        TutorialManager::Instance->tutorialSave.isRunning = false;
        Fill();
    }
    static void Fill() {
        auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
        for (const auto& kind : Resources) purse.*kind.held = kind.Limit();
    }
    void Offer(const Reward& reward) {
        reward.offer();
        game.Run(1.5);
        Fill();
    }
    static int Lost() {
        int all = 0;
        for (const auto& kind : Resources) all += Overflow::Lost(kind.item);
        return all;
    }
    static bool IsAsked() {
        auto& ui = UI_Director::Get();
        return ui.IsOnTop(ui.ValidationPopupPanel);
    }
    void Press(const char* element) {
        SCOPED_TRACE(element);
        EXPECT_NO_THROW(game.Press(element));
        game.Run(0.4);
    }
};

void Example(const char* panel) { PanelExample::Find(panel)->Open(); }

Shared<Item> Box(const char* type, int count = 1) { return LootboxItem::Create(0, 1, type, true, Me, count); }

const Reward rewards[] = {
    {"a splendid box", [] { Box("Splendid Box"), Bus::TriggerEvent(EventName::OpenLootboxUI); }, "Lootbox/OpenButton"},
    {"five crates", [] { Box("Market Crate", 5), Bus::TriggerEvent(EventName::OpenLootboxUI); }, "Lootbox/OpenFive"},
    {"a crate from the bag",
     [] { Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(Box("Market Crate"))}); },
     "Item/OpenButton"},
    {"a task", [] { FillExampleQuests(), Bus::TriggerEventWithID(EventName::OpenQuestLogUI, 1); },
     "Sheet/ClaimRewardButton"},
    {"the chest of a chapter", [] { Example("QuestLog-Chest"); }, "WayChest"},
    {"the chest for scrolls",
     [] {
         BaseRessourcesManager::Instance->AddResource(ResourceItem(1000, goods::Scrolls, Me));
         Example("QuestLog-Today");
     },
     "QuestLog/Chest"},
    {"the present of the day",
     [] {
         const BiomLevel story{1, 0};
         ProgressManager::Instance->ResetProgress(&story, true);
         FileBasedPrefs::SetString(DailyLoginManager::DAILYSAVE_KEY, R"({"CDC": 7, "RTID": 1})", true);  // coins
         SaveOwners::Call(DailyLoginManager::DAILYSAVE_KEY, false);
         auto& ui = UI_Director::Get();
         ui.Open(ui.DailyLoginPanel);
     },
     "DailyLogin/Collect"},
    {"the chest of the league", [] { Example("FarmerRankingList-Won"); }, "FarmerRankingList/Main"},
};

}  // namespace

TEST(FullStore, IsToldBeforeARewardIsTaken) {
    for (const auto& reward : rewards) {
        SCOPED_TRACE(reward.name);
        FullStore farm;
        const log::Capture lines;
        farm.Offer(reward);
        farm.Press(reward.tap);
        EXPECT_TRUE(farm.IsAsked());
        if (!farm.IsAsked()) continue;
        farm.Press("ValidationPopup/Cancel");
        EXPECT_EQ(farm.Lost(), 0);

        farm.Press(reward.tap);  // it still waits
        EXPECT_TRUE(farm.IsAsked());
        if (!farm.IsAsked()) continue;
        farm.Press("ValidationPopup/Main");
        EXPECT_FALSE(farm.IsAsked());
        EXPECT_GT(farm.Lost(), 0) << "he wanted it";
        for (const auto& line : lines.lines()) EXPECT_NE(line.level, log::Level::Error) << line.text;
    }
}

TEST(FullStore, AsksNobodyWhoIsTaught) {
    for (const auto& reward : rewards) {
        SCOPED_TRACE(reward.name);
        FullStore farm;
        farm.Offer(reward);
        TutorialManager::Instance->tutorialSave.isRunning = true;
        farm.Press(reward.tap);
        EXPECT_FALSE(farm.IsAsked());
        EXPECT_GT(farm.Lost(), 0);
    }
}

/// What comes by itself can't wait: he hears what is lost.
TEST(FullStore, IsToldWhereNobodyCanWait) {
    FullStore farm;
    const auto coins = [] { return std::make_shared<ResourceItem>(100, BaseRessourcesManager::ALPACACOINKEY, Me); };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"the wheel", [] { lucky_wheel::Pay(RewardTag::CommonGold); }},
        {"a hike", [] { hike_rewards::GetReward(RewardKey::PossibleGold, Rarity::common); }},
        {"the talent show", [] { talent_show::Pay(TalentReward::CommonGold); }},
        {"a market", [&] { MissionReward::Grant({coins()}); }},
    };
    for (const auto& [name, come] : ways) {
        const int before = farm.Lost();
        come();
        EXPECT_GT(farm.Lost(), before) << name;
    }
}

}  // namespace tundrel
