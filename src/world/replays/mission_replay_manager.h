#pragma once

#include "engine/scene/component.h"

namespace tundrel {

/// Markets of lands left behind that can be played once more today. Stands beside OverWorldManager in the farm scene.
class MissionReplayManager : public engine::Component {
public:
    static engine::Ref<MissionReplayManager> Instance;

    static bool CheckCondition();  ///< the player has come far enough
    void InitReplay();             ///< each time the world map has opened: a new day brings new ones
    bool IsReplay(int biomIdx, int mission) const;
    int BiomCount(int biomIndex) const;         ///< on offer in this land; UpdatedDaily tells of changes
    bool TouchOnReplay(int biom, int mission);  ///< opens its preparation

    // Badges of the auction house on the world map
    static bool HasAvailableHeroAlpaca();
    static bool HasNewAuctionHouseOffer();

private:
    void Created() override { Instance = this; }
};

}  // namespace tundrel
