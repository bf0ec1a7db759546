#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "data/costs.h"
#include "items/golden_booths.h"

namespace tundrel {

enum class OfferType : int {
    None,
    StarterPack,
    GoldenBooth,
    SkinPackage,
    Alpaca,
    SuperSale,
    AlpacaLove,
    BigPack,
    BerryPack
};

/// What a save knows of the offers. Moments are ticks of the game's clock.
struct SpecialOfferSave {
    bool HFP = false;              // there was an earlier golden booth: the next ones show themselves
    std::int64_t GBET = 0;         // end of the golden booth
    int SGB = 0;                   // golden booth on offer, counted from 1; 0 is none
    int LSGB = 0;                  // the last one that was
    int SWGB = 0;                  // sessions in a row without one
    std::vector<std::string> PPP;  // farm looks that the player has
    std::int64_t AET = 0;          // next alpaca
    std::int64_t SSTS = 0;         // end of the super sale
    std::vector<int> LSO;          // kinds that have come by themselves in this round
    bool FOO = false;              // one of them has
    int RSI = 0;                   // farm look of the day
    std::int64_t SKET = 0;         // and its end
    std::int64_t BPTS = 0;         // end of the big pack
    bool PBP = false;              // the player has this one
    std::int64_t BYPTS = 0;        // end of the berry pack's rest
    bool PBYP = false;             // it rests

    bool operator==(const SpecialOfferSave&) const = default;
};
BOOST_DESCRIBE_STRUCT(SpecialOfferSave, (),
                      (HFP, GBET, SGB, LSGB, SWGB, PPP, AET, SSTS, LSO, FOO, RSI, SKET, BPTS, PBP, BYPTS, PBYP))

/// Which offers there are, and until when: functions of a clock. Nothing runs in the background; whoever asks moves the
/// timers on. An end that lies further away than its timer can last comes from a wrong clock, and is over.
namespace offers {

constexpr int BoothCount =
    int(GoldenBooths.size());  ///< golden booths have numbers from 1; a land's own is one more than the land's
constexpr int HoursOfGoldenBooth = 48;

struct Clock {
    std::int64_t now = 0;
    std::int64_t nextMorning = 0;  ///< 03:00 tomorrow
};

/// What the player has reached and has.
struct Story {
    BiomLevel completed{0, -1};  // the furthest mission
    std::vector<int> missions;   // so many in each land
    bool isPurchaser = false, hadStarterPack = false, hadAlpacaLove = false;
    bool canDressFarm = false, canSewOutfits = false;  // has learned it
    bool hasFarmLook = false;                          // there is one for him
    bool ownsLastBooth = false;                        // the golden booth that was offered last
    bool hasAlpaca = false;                            // one waits to be taken home
    std::function<bool()> isTeamTooWeak;               // for the next market

    bool HasReached(int land, int mission) const;
};

// Windows
bool IsInSuperSale(const SpecialOfferSave& save, std::int64_t now);              ///< three hours
bool IsInBigPackSale(const SpecialOfferSave& save, std::int64_t now);            ///< a day
std::int64_t RestOfGoldenBooth(const SpecialOfferSave& save, std::int64_t now);  ///< whole seconds

/// True once a day: the alpaca of yesterday goes and a new one comes.
bool IsTimeForNewAlpaca(SpecialOfferSave& save, const Story& story, const Clock& clock);
/// All there are now, always in the same order.
std::vector<OfferType> Available(SpecialOfferSave& save, const Story& story, const Clock& clock);
/// The one among them that comes by itself: each comes once, those that end soon first. None without any.
std::vector<OfferType> ForStart(SpecialOfferSave& save, const std::vector<OfferType>& available);
/// One of these farm looks for the day, and another one tomorrow.
int LookOfTheDay(SpecialOfferSave& save, const std::vector<int>& possible, const Clock& clock);
/// The player has the berry pack: it rests for some days.
void RestBerryPack(SpecialOfferSave& save, std::int64_t now);

}  // namespace offers

}  // namespace tundrel
