#pragma once

#include "engine/render/sprite_renderer.h"

namespace tundrel {

class EventArgs;

/// The frame round the chosen room. The room gives way under the finger like paper.
class RoomSelection : public engine::Component {
private:
    void Created() override;
    void OnSelect(const EventArgs& room);
    void Hide();

    engine::Ref<engine::SpriteRenderer> m_frame;
    BOOST_DESCRIBE_CLASS(RoomSelection, (engine::Component), (), (), (m_frame))
};

}  // namespace tundrel
