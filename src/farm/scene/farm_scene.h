#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "farm/scene/houses.h"

namespace tundrel {

class Building;
class CameraBehavior;
class FarmDress;

/// The farm on the screen: makes a new one or takes the saved one, and puts up all that is owned.
/// Until it stands, nothing is saved.
class FarmScene : public engine::Component {
public:
    static engine::Ref<FarmScene> Instance;

    bool IsReady() const { return m_isReady; }
    bool IsComplete() const;                  ///< all houses stand, and everybody is there
    bool IsOpen() const { return m_isOpen; }  ///< the player sees it
    const std::vector<RoomPlace>& Rooms() const { return m_rooms; }
    const engine::Ref<FarmDress>& Dress() const { return m_land; }
    /// The meadow goes on far beyond the last room, the view doesn't: nobody is sent where the player can't look.
    static bool IsInSight(const Building& room);

private:
    void Created() override;
    void Started() override;
    engine::Routine PutUpBehindThePicture();
    void PutUp();
    void BeginView();
    void Open();
    void BuildAnew();
    void Frame() override;

    std::vector<RoomPlace> m_rooms;
    engine::Ref<FarmDress> m_land;
    engine::Ref<engine::Object> m_panels, m_bounds;
    engine::Ref<CameraBehavior> m_view;
    bool m_isReady = false, m_isOpen = false;

    BOOST_DESCRIBE_CLASS(FarmScene, (engine::Component), (), (), (m_land, m_panels, m_bounds))
};

}  // namespace tundrel
