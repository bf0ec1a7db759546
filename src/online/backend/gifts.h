#pragma once

#include "online/backend/backend_session.h"

namespace tundrel {

struct RedeemModul;

/// The makers of the game leave parcels for a player on the far side. One at a time is taken from there and waits on
/// the phone, see RedeemParcel. In its place comes a receipt, which tells who has got it, whatever breaks off in
/// between.
class Gifts : public virtual BackendSession {
public:
    bool hasReceviedRedeem = false;  ///< something came that the player was not told of yet

protected:
    void LoadRedeem();  ///< the one of an earlier run
    engine::Routine FetchRedeem();

private:
    void Receive(const RedeemModul& parcel);

    bool m_isFetching = false;
};

}  // namespace tundrel
