#pragma once

#include <string>

#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace tundrel {

/// Another player's farm in the list of friends and neighbours. Its list goes there, and forgets friends.
class OnlinePlayerListButton : public engine::Component {
public:
    struct Farm {
        std::string FireID, FarmName;
        int PlayerLevel = 0;
    };
    void InitButton(const Farm& friendsFarm);
    void InitButtonNeighbour(const Farm& farm);

    void VisitFarm();  ///< only the first tap counts
    void DeleteID() { OnDelete.Raise(m_id); }

    engine::Calls<const std::string&> OnVisit, OnDelete;  ///< with the id of that player

private:
    void Init(const Farm& farm, bool isFriend);

    std::string m_id;
    bool startedInFarm = false;
    engine::Ref<engine::Text> FarmNameLevel, PlayerID;
    engine::Ref<engine::Object> DeleteButton;
    BOOST_DESCRIBE_CLASS(OnlinePlayerListButton, (engine::Component), (), (), (FarmNameLevel, PlayerID, DeleteButton))
};

}  // namespace tundrel
