#pragma once

#include "engine/scene/component.h"
#include "engine/scene/routine.h"
#include "trading/stage/match_stage.h"

namespace tundrel {

/// What happens in a match is seen and heard without a number: who won a guest, who leads now, whose day it was.
class MatchMoments : public engine::Component {
private:
    void Created() override;
    void Started() override;
    engine::Routine Open();
    void GuestWon(int side, engine::Vec3 at);
    void CoinArrived(int side);
    void Closed();
    engine::Routine Shout(int side);  ///< the crowd, for a new leader

    engine::Ref<MatchStage> m_stage;
    int m_leader = -1;  // the side that was ahead last

    BOOST_DESCRIBE_CLASS(MatchMoments, (engine::Component), (), (), (m_stage))
};

}  // namespace tundrel
