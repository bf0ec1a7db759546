#pragma once

#include <vector>

#include "core/event_bus.h"
#include "engine/scene/component.h"

namespace tundrel {

class Building;

/// Leads every tap and drag to whom it is meant for: bubbles first, then guests, characters, and the rooms at last.
class BaseHandler : public engine::Component {
public:
    static engine::Ref<BaseHandler> Instance;
    enum class BaseUpdateState : int { BaseSimulationUpdate, OverWorldMapUpdate, AreaMapUpdate, InitAndLoading };

    BaseUpdateState CurrentBaseUpdateState() const { return m_state; }
    bool IsOnFarm() const { return m_state == BaseUpdateState::BaseSimulationUpdate; }
    bool IsOnMap() const;  ///< of the world or of an area
    engine::Shared<Building> SelectedRoom;

private:
    void Created() override;
    void Started() override;
    void Frame() override;
    void UpdateFarm();
    void PutRoomDown();
    void UpdateMaps();
    void OpenWorldMap();
    void ComeHome();
    void ShowFarm(bool on);
    static void StepBack(bool on);
    void Tap();
    void Drag(const engine::Shared<Building>& over);
    void Drop(const engine::Shared<Building>& room);
    void Unhover();
    void SelectRoomUI(const EventArgs& room);
    void SelectRoomForEdit(const EventArgs& room);
    void SwitchUpdateState(int state);
    void OnMapButton();
    void OnCloseButton();
    void LockSceneInteraction() { m_lockSceneInteraction = true; }
    void ZoomTo(const Building& room) const;

    BaseUpdateState m_state = BaseUpdateState::InitAndLoading;
    std::vector<engine::Ref<engine::Object>> m_farmCamera;  // and who leads it
    engine::Shared<Building> OldSelectedRoom, OldHoveredRoom, StartHoveredRoom;
    bool m_lockSceneInteraction = false;  // until the finger that closed a panel is lifted
};

}  // namespace tundrel
