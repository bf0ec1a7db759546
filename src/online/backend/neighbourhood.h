#pragma once

#include <functional>
#include <string>
#include <vector>

#include "online/backend/backend_session.h"

namespace tundrel {

/// Farms as players show them to each other. Set by whoever draws them; without one nobody visits anybody.
class FarmGallery {
public:
    virtual ~FarmGallery() = default;
    virtual std::string GenerateOnlineSave() = 0;  ///< the player's own farm
    /// Another's farm, as it came from him. Throws if it can't be shown. 0 is a friend, 1 a neighbour.
    virtual void GenerateFarmLookByCompressed(const std::string& id, const std::string& compressedDataJson,
                                              int EntityType) = 0;
    virtual void AddEmptyFarmNeighbour(const std::vector<NeighbourData>& neighbourDatas) = 0;
};

/// Players of about the same level find each other in a directory, and leave a picture of their farm for visitors.
class Neighbourhood : public virtual BackendSession {
public:
    FarmGallery* farmGallery = nullptr;
    bool fetchingNeighbour = false;  ///< a search runs

    void SubmitOnlineState();  ///< shows the farm as it is now
    /// Fetches another's farm. The action runs in any case; a player without a farm is told of.
    void CheckOnlineSaveState(const std::string& FirebaseID, std::function<void()> doneAction, int EntityType);
    void SelectBracket();  ///< the player's entry in the directory follows his level
    void ResetNeighbour();

private:
    void FetchPlayerNeighbourhood();
    engine::Routine JoinBracket(int bracket);
    engine::Routine MoveEntry(int currentLevel);
    engine::Routine LookUp(int level);
    std::string Directory(int level) const;

    int lastTriedBracket = 0;
    bool m_isJoining = false;
};

}  // namespace tundrel
