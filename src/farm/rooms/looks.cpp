#include <algorithm>

#include "core/event_bus.h"
#include "engine/scene/tween.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/rooms/construction_building.h"
#include "farm/rooms/room_comfort.h"
#include "farm/rooms/selection_behaviour.h"
#include "items/kinds/building.h"

// What one sees of a room.
namespace tundrel {

/// Two or three rooms that work together have one picture, which their controller shows. A longer row is drawn one by
/// one, and so is grass.
void BaseRoom::SetMesh(bool checkNeighbours) {
    if (checkNeighbours) RefreshNeighbours();
    if (!m_buildingData || !m_walls || !BaseGridSystem::Instance) return;
    const auto& type = m_buildingData->ItemTypeName();
    const auto leader = BaseGridSystem::Instance->getRoom(RoomId(m_buildingData->controllerRoom()), GridID);
    const auto size = leader ? std::max<std::size_t>(leader->combinedRooms->size(), 1) : 1;
    const bool isOnePicture = size > 1 && size <= 3 && type != "Field";
    const bool isTop = type == "Stairs" && !BaseGridSystem::Instance->HasStairsOnTop(RoomID, GridID);

    std::string picture = "room-" + type;
    if (isOnePicture) picture += "-" + std::to_string(size);
    if (isTop) picture += "-top";
    const bool isSeen = !isOnePicture || IsController();
    m_walls->SetSprite(picture);
    m_walls->SetEnabled(isSeen);
    ShowComforts(m_walls->object(), *m_buildingData);
    if (!m_front) return;
    m_front->SetSprite(picture + "-front");
    m_front->SetEnabled(isSeen && !isTop);
}

/// Stairs end where none follow, and a group changes its picture when one more joins it.
void BaseRoom::RefreshNeighbours() {
    for (const auto& room : ConnectedBaseRooms())
        for (const auto& member : room->Group())
            if (member.Get() != this) member->SetMesh(false);
}

void BaseRoom::UpdateBuildingState() {
    if (!m_buildingData) return;
    if (!m_buildingData->IsBuilded && IsController()) {
        if (!m_site) m_site = &ConstructionBuilding::Of(*this);
        m_site->InitConstruction(m_buildingData->GetUsedCells());
    } else if (m_site) {
        m_site->CompleteSequence();
    }
    if (!m_buildingData->IsField()) Bus::TriggerEvent(EventName::UpdateUI);
}

void BaseRoom::SelectBuilding(SelectionState state) {
    if (selectionBehaviour) selectionBehaviour->SetSelection(state, *this);
}

void BaseRoom::DeselectBuilding() {
    if (selectionBehaviour) selectionBehaviour->DisableSelection();
}

void BaseRoom::GiveWay() {
    for (const auto& picture : {m_walls, m_front}) {
        if (!picture) continue;
        engine::Tween::KillAll(picture->object());
        engine::Tween::Sequence()
            .Append(engine::Tween::ScaleY(picture->object(), 0.965f, 0.07f))
            .Append(engine::Tween::ScaleY(picture->object(), 1, 0.22f).Ease(engine::Ease::OutBack));
    }
}

void BaseRoom::DisplayConnection(bool ignoreController) {
    if (!m_notConnected || !m_buildingData || (!ignoreController && !IsController())) return;
    if (selectionBehaviour) m_notConnected->SetWorldPosition(selectionBehaviour->CenterOfBorder(*this));
    m_notConnected->SetActive(!IsConnected() || BaseGridSystem::Instance->IsOverHanging(*m_buildingData));
}

}  // namespace tundrel
