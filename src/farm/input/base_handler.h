#pragma once

#include "engine/scene/component.h"

namespace tundrel {

class Building;

/// What the player looks at, the farm or a map, and the room that he has chosen. There is one as long as the farm is
/// there. Who gets his taps: flow/taps.cpp.
class BaseHandler : public engine::Component {
public:
    static inline engine::Ref<BaseHandler> Instance;
    enum class BaseUpdateState : int { BaseSimulationUpdate, OverWorldMapUpdate, AreaMapUpdate, InitAndLoading };

    BaseUpdateState CurrentBaseUpdateState() const { return m_state; }
    bool IsOnFarm() const { return m_state == BaseUpdateState::BaseSimulationUpdate; }
    bool IsOnMap() const {  ///< of the world or of an area
        return m_state == BaseUpdateState::OverWorldMapUpdate || m_state == BaseUpdateState::AreaMapUpdate;
    }
    engine::Shared<Building> SelectedRoom;

protected:
    BaseUpdateState m_state = BaseUpdateState::InitAndLoading;
};

}  // namespace tundrel
