#pragma once

#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "online/farm_snapshot.h"

namespace tundrel {

class AlpacaUIRendererBehavior;

/// Another farm in the list of friends or neighbours. Its list goes there, and forgets friends.
class OnlinePlayerListButton : public engine::Component {
public:
    void InitButton(const OnlinePlayerSave& friendsFarm) { Init(friendsFarm, true); }
    void InitButtonNeighbour(const OnlinePlayerSave& farm) { Init(farm, false); }

    void VisitFarm();  ///< only the first tap counts, until the list is made anew
    void DeleteID() { OnDelete.Raise(m_id); }

    engine::Calls<const std::string&> OnVisit, OnDelete;  ///< with the id of that player

private:
    void Init(const OnlinePlayerSave& farm, bool isFriend);

    std::string m_id;
    bool startedInFarm = false;
    engine::Ref<engine::Text> FarmNameLevel, PlayerID, Level;
    engine::Ref<engine::Object> DeleteButton, m_door;
    std::vector<engine::Ref<engine::Image>> m_gate;  // all that has the colour of the roof
    engine::Ref<engine::Button> VisitButton;
    engine::Ref<AlpacaUIRendererBehavior> Host;
    BOOST_DESCRIBE_CLASS(OnlinePlayerListButton, (engine::Component), (), (),
                         (FarmNameLevel, PlayerID, Level, DeleteButton, m_door, m_gate, VisitButton, Host))
};

}  // namespace tundrel
