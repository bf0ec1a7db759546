#include <gmock/gmock.h>

#include "core/file_based_prefs.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/text.h"
#include "game.h"
#include "items/kinds/alpaca_accessory.h"
#include "quests/gifts/daily_login_manager.h"
#include "quests/gifts/daily_reward.h"
#include "support/new_farm.h"
#include "support/shorthands.h"

using namespace tundrel;
using namespace engine;

namespace {

constexpr double Hour = 3600, Day = 24 * Hour;

/// The player has won his first six markets.
struct DailyLogin : testing::Test {
    Game game;

    DailyLogin() {
        const BiomLevel story{0, 5};
        game.progress().ResetProgress(&story, true);
    }
    static DailyLoginManager& presents() { return *DailyLoginManager::Instance; }
    static void Wait(double seconds) {
        engine::clock::MoveWallClock(std::int64_t(seconds * double(engine::clock::TicksPerSecond)));
        UnbiasedTime::GetNetworkTime(true);
    }
    /// A day begins at three: whoever came just after midnight waits longer than 24 hours.
    static void Sleep(int nights = 1) {
        Wait(double(ToSeconds(UnbiasedTime::GetLocalResetTime(true).Ticks - Now())) + 60 + (nights - 1) * Day);
    }
};

}  // namespace

TEST_F(DailyLogin, ADayBringsOnePresentAndAWeekSeven) {
    std::vector<DailyReward> taken;
    for (int day = 0; day < 15; ++day) {
        ASSERT_TRUE(presents().CheckDailyLogin()) << "day " << day + 1;
        taken.push_back(presents().RewardOf(presents().CurrentClaimableReward()));
        EXPECT_TRUE(presents().ClaimReward());
        EXPECT_FALSE(presents().ClaimReward()) << "a second tap";
        if (day == 4) game.Restart();
        Sleep(day == 9 ? 5 : 1);  // who stays away misses none
    }
    EXPECT_EQ(game.inventory().GetLootboxesCount(InventoryOwner::Me, "Mystery Box"), 2);
    EXPECT_EQ(taken[3], DailyReward::CrownAccessoire);
    EXPECT_NE(taken[7], taken[0]) << "the second week is another one";
    EXPECT_EQ(presents().CurrentPlayedWeek(), 14);
}

TEST_F(DailyLogin, ATakenPresentAndItsDayAreSavedTogether) {
    const int before = game.inventory().GetLootboxesCount(InventoryOwner::Me, "");
    presents().ClaimReward();
    game.Restart();
    EXPECT_EQ(game.inventory().GetLootboxesCount(InventoryOwner::Me, ""), before + 1);
    EXPECT_FALSE(presents().CheckDailyLogin());
}

TEST_F(DailyLogin, AClockThatWasAYearAheadKeepsNothingBack) {
    Wait(365 * Day);
    presents().ClaimReward();
    Wait(-365 * Day);
    EXPECT_TRUE(presents().CheckDailyLogin());
}

TEST_F(DailyLogin, WaitsForTheFirstMarkets) {
    const BiomLevel story{0, 4};
    game.progress().ResetProgress(&story, true);
    EXPECT_FALSE(presents().CheckDailyLogin());
}

TEST_F(DailyLogin, AnotherSaveHasItsOwnDays) {
    presents().ClaimReward();
    FileBasedPrefs::SetString(DailyLoginManager::DAILYSAVE_KEY, R"({"NRT": 5, "CDC": 9, "RTID": 2})", true);
    SaveOwners::Call(DailyLoginManager::DAILYSAVE_KEY, false);
    EXPECT_EQ(presents().CurrentClaimableReward(), 2);
    EXPECT_TRUE(presents().CheckDailyLogin());
}

/// Outfits are shown by a lesson; the crown is the player's also when that can't begin just now.
TEST_F(DailyLogin, TheCrownIsNeverLost) {
    for (int day = 0; day < 4; ++day) {
        presents().ClaimReward();
        Sleep();
    }
    const auto crowns = game.inventory().GetAlpacaAccessoirie(InventoryOwner::Me, true);
    ASSERT_EQ(crowns.size(), 1);
    EXPECT_EQ(crowns.front()->ItemRarity(), Rarity::legendary);
}

TEST_F(DailyLogin, WhatHasNoShelfYetComesAsCoins) {
    auto& purse = game.purse().PlayerPurse();
    for (const auto reward : {DailyReward::WoodLB, DailyReward::MetalLB}) {
        purse.AlpacaCoins = 0;
        const auto gift = GiftOf(reward);
        GiveToPlayer(gift);
        EXPECT_GT(purse.AlpacaCoins, 0);
        EXPECT_EQ(purse.AlpacaCoins, gift.amount) << "as the week shows it";
    }
}

struct DailyPanel : NewFarm {};

/// Dark figures on a dark picture.
TEST_F(DailyPanel, TheNumberOfTodaysPresentStandsBelowItsPicture) {
    FileBasedPrefs::SetString(DailyLoginManager::DAILYSAVE_KEY, R"({"CDC": 2})", true);  // tickets
    SaveOwners::Call(DailyLoginManager::DAILYSAVE_KEY, false);
    Ui().Open(Ui().DailyLoginPanel);
    game.Run(1);
    const Object& count = game.Find("Today/Paper/Disc/Count");
    const auto text = count.Get<Text>();
    EXPECT_EQ(text->GetText(), "15");
    constexpr float Half = 14;  // of a figure
    EXPECT_LT(text->GetRect().ToScreen(text->Bounds().center()).y + Half,
              ui::AreaOf(game.Find("Today/Paper/Disc/Thing"))->min.y);
}
