#pragma once

#include <functional>

#include "engine/render/rig.h"
#include "engine/render/sprite_renderer.h"

namespace tundrel {

/// The name of the game, shown from the first frame on while the farm is put up behind it.
class FirstPicture : public engine::Component {
public:
    /// Opens on the farm as soon as the condition holds; a tap leaves out the fall into it.
    void OpenWhen(std::function<bool()> isReady, std::function<void()> opened);

private:
    void Created() override;
    engine::Routine Play(std::function<bool()> isReady, std::function<void()> opened);

    engine::Ref<engine::Object> m_letters, m_flowers, m_hill, m_far;
    engine::Ref<engine::Rig> m_alpaca;
    engine::Ref<engine::SpriteRenderer> m_sky;

    BOOST_DESCRIBE_CLASS(FirstPicture, (engine::Component), (), (),
                         (m_letters, m_flowers, m_hill, m_far, m_alpaca, m_sky))
};

}  // namespace tundrel
