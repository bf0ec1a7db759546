#pragma once

#include <functional>

#include "scenes/scene_cover.h"

namespace tundrel {

class Curtain;

/// The curtain of a stage shuts over one place and opens on the next. Who has to wait long sees the first picture.
class CurtainCall : public SceneCover {
public:
    bool IsClosing() const { return m_isClosing; }
    void WhenShut(std::function<void()> call) { m_waiting = std::move(call); }
    engine::Routine Leave() override;

private:
    void Created() override;
    engine::Routine Shut();

    bool m_isClosing = true;
    std::function<void()> m_waiting;
    engine::Ref<Curtain> m_curtain;
    engine::Ref<engine::Object> m_picture;

    BOOST_DESCRIBE_CLASS(CurtainCall, (SceneCover), (), (), (m_curtain, m_picture))
};

}  // namespace tundrel
