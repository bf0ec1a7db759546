#include "ui/characters/alpaca/auction.h"

#include <gtest/gtest.h>

#include "core/unbiased_time.h"
#include "game.h"

namespace tundrel {

TEST(Auction, BringsOthersAfterFourHoursWhateverTheClockOnceShowed) {
    Game game;
    const auto now = UnbiasedTime::GetNetworkTime().Ticks;
    const AuctionSafe safe{.InitTimeTick = now + 365 * 24 * 3600 * DateTime::PerSecond};
    FileBasedPrefs::Store(AuctionSafe::AUCTIONSAVE_KEY, safe, true);
    const auto comesBackAfter = [](double seconds) {
        engine::clock::Sleep(seconds);
        PlayFrame();
        Auction auction;
        auction.Load();
        return auction.CheckRefresh();
    };
    EXPECT_FALSE(comesBackAfter(0));
    EXPECT_FALSE(comesBackAfter(3 * 3600));
    EXPECT_TRUE(comesBackAfter(3601));
    EXPECT_EQ(Auction::Offers().size(), std::size_t(Auction::Cards));
}

}  // namespace tundrel
