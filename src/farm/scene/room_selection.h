#pragma once

#include "engine/scene/component.h"
#include "engine/scene/ref.h"

namespace tundrel {

class BaseRoom;
class EventArgs;

/// The chosen room has a frame, and gives way under the finger like paper.
class RoomSelection : public engine::Component {
private:
    void Created() override;
    void OnSelect(const EventArgs& room);
    void Deselect();

    engine::Ref<BaseRoom> m_room;
    BOOST_DESCRIBE_CLASS(RoomSelection, (engine::Component), (), (), ())
};

}  // namespace tundrel
