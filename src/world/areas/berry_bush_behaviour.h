#pragma once

#include "engine/input/picking.h"
#include "engine/scene/object.h"

namespace tundrel {

/// A bush of power berries beside the road: a small present, up to four times a day.
class BerryBushBehaviour : public engine::Component {
public:
    static constexpr int MaxDailyCount = 4;     ///< berries a day
    static constexpr int StartPercentage = 40;  ///< that one grows, right after the last was picked
    static constexpr int MorePercentage = 10;   ///< each time there was none

    /// Drawn each time a land is shown; each miss makes the next time likelier.
    static bool CheckBerrySpawn(bool hasPlace);
    static int PickedToday();  ///< a new day begins at three in the morning, as for everything else

    const engine::Ref<engine::BoxCollider>& Collider() const { return m_clickCollider; }
    void Collect();  ///< the player has one more; the bush goes

private:
    void Started() override;
    void FlyToPurse() const;

    engine::Ref<engine::BoxCollider> m_clickCollider;
    engine::Ref<engine::Object> m_fullTransform, m_emptyTransform;

    BOOST_DESCRIBE_CLASS(BerryBushBehaviour, (engine::Component), (), (),
                         (m_clickCollider, m_fullTransform, m_emptyTransform))
};

}  // namespace tundrel
