#pragma once

#include <cstdint>
#include <vector>

#include "data/enums.h"
#include "engine/base/shared.h"
#include "engine/data/json.h"

namespace tundrel {

class Alpaca;

/// How often a hero was on offer.
struct HeroDrop {
    int I = 0, C = 0;
};
BOOST_DESCRIBE_STRUCT(HeroDrop, (), (I, C))

/// What the auction house remembers.
struct AuctionSafe {
    static constexpr const char* AUCTIONSAVE_KEY = "ACS";

    std::int64_t InitTimeTick = 0;  // when new alpacas arrive
    float HDC = 50;                 // the chance of a hero, in percent; it grows until one comes
    std::vector<HeroDrop> HD;
};
BOOST_DESCRIBE_STRUCT(AuctionSafe, (), (InitTimeTick, HDC, HD))

/// The rules of the auction: three alpacas are on offer, and every four hours three others.
class Auction {
public:
    static constexpr int Cards = 3, constRefreshSecs = 14400, DiamondCost = 5;

    void Load();
    bool CheckRefresh();  ///< brings new ones when it is time; true if it was
    int SecondsLeft() const;
    void EndNow();  ///< the next check brings new ones
    bool HasJustBegun() const;

    static void CallOthers();  ///< who looks in next finds others than now
    static std::vector<engine::Shared<Alpaca>> Offers();

    /// 0: it can't be had that way.
    static int TicketPrice(const Alpaca& alpaca);
    static int DiamondPrice(const Alpaca& alpaca);
    enum class Refusal { None, Gone, HerdIsFull, TooFewTickets, TooFewDiamonds };
    /// Pays what is shown and takes the alpaca home, or changes nothing.
    static Refusal Buy(const engine::Shared<Alpaca>& alpaca, bool withDiamonds);

private:
    void Store() const;
    void refreshShop();
    engine::Shared<Alpaca> MakeHero(int hero);
    engine::Shared<Alpaca> MakeAlpaca(int bonusLevels);
    int DrawHero();

    AuctionSafe m_safe;
};

}  // namespace tundrel
