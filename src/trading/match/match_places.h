#pragma once

#include <vector>

#include "engine/base/math.h"

namespace engine {
class RandomSource;
}

namespace tundrel {

/// A point of the market where somebody stands, comes or goes. Places are known by their address.
struct Place {
    engine::Vec3 position{0};
};

/// The market: x to the right from its middle, y up from the boards, z into the distance, where all is smaller.
struct MatchPlaces {
    struct Side {
        std::vector<Place> CustomerBoothPoints;  // the third one is for a whole crowd
        Place LeavingPos, HalfWayPosition, HalfWayPosition_2, Booth;
        std::vector<Place> Alpacas, Workers;  // the first place is for one alone, the others for several
        std::vector<Place> Collectables;      // where tokens that hop out of the booth come to rest
    };
    std::vector<Place> CustomerSpawns, CustomerEnterPoints, InAreaStartPos;
    Place AttractionInitPos, AttractionEndPos, AttractionLeftEndPos, AttractionRightEndPos;
    Place CustomerPremiumSpawn, BusSpawnPosition;
    std::vector<Place> BallonTargetPos;
    Side sides[2];  // the player's, and the rival's: its mirror

    /// Whoever is being won over is seen in the light long before he gets there: what counts is how he is charmed.
    struct Seen {
        engine::Vec3 position{0};
        bool isInLight = false, stillWaits = false;
    };
    Seen OnHisWay(engine::Vec3 position) const;
    /// The next one is seen to step out of the row of those who wait.
    engine::Vec3 BeforeTheOthers(engine::Vec3 position) const;

    static const MatchPlaces& Market();
};

/// Hands out places by chance, each once before any comes again.
class PlaceCycle {
public:
    explicit PlaceCycle(const std::vector<Place>& places);
    const Place* Next(engine::RandomSource& luck);

private:
    std::vector<const Place*> m_unused, m_used;
};

}  // namespace tundrel
