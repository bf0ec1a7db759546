#pragma once

#include <vector>

#include "engine/base/math.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/object.h"

namespace tundrel {

class BaseRoom;
enum class SelectionState : int { Selected, Hover, SelfHover, NotAllowedHover };

/// The frame round a room and those that work with it.
class SelectionBehaviour : public engine::Component {
public:
    void SetSelection(SelectionState state, const BaseRoom& room);
    void DisableSelection();
    bool IsShown() const { return m_frame->object().IsActiveSelf(); }
    void SetReadyEventState(bool isReady, const BaseRoom& room);  ///< there is something to collect
    void HideReady(bool on) { m_ready->Visible = !on; }           ///< behind a paper

    static engine::Box Border(const BaseRoom& room);  ///< round all rooms that work together
    engine::Vec3 CenterOfBorder(const BaseRoom& room) const;
    std::vector<engine::Vec3> BorderPositions(const BaseRoom& room) const;

private:
    engine::Ref<engine::SpriteRenderer> m_frame, m_ready;  // also round the rooms beside it that work with it
    engine::Ref<engine::Object> m_lock;

    BOOST_DESCRIBE_CLASS(SelectionBehaviour, (engine::Component), (), (), (m_frame, m_ready, m_lock))
};

}  // namespace tundrel
