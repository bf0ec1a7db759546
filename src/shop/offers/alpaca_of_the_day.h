#pragma once

#include "data/goods.h"
#include "engine/base/shared.h"

namespace tundrel {

class Alpaca;

/// One fine alpaca waits each day to be taken home. Whoever has the means takes it: look it up when it is needed, for
/// tomorrow it is another one.
struct AlpacaOfTheDay {
    static engine::Shared<Alpaca> Get();  ///< none when it was taken
    static void Renew();                  ///< another one, with another coat
    static void AskedFor();               ///< the player is about to pay for this one: he gets it, whenever that is
    static bool HasPlace();               ///< in the stables
    static bool TakeHome();               ///< false without one
    static bool TakeForVoucher();         ///< takes the voucher only with the alpaca

    /// The one in the booth who sells least; the first of equal ones, none without a team.
    static engine::Shared<Alpaca> WeakestOfTeam();
    static void TeachToMatchTeam(Alpaca& alpaca);  ///< a step more than the weakest knows
    static constexpr const char *Product = "com.quillmere.tundrel.woollyfriend", *Voucher = goods::AlpacaVoucher;
};

}  // namespace tundrel
