#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/render/render_texture.h"
#include "engine/render/rig.h"
#include "engine/scene/object.h"
#include "engine/ui/events.h"

/// What tells one alpaca from the next: labels of the figure (assets/rigs/alpaca.xml) and two colours.
struct Look {
    const char *name, *hair, *eyes, *mark;
    std::uint32_t wool, hairColor;
};
extern const std::array<Look, 6> Looks;

/// Alpacas before a camera of their own. A RawImage on the same object shows them; whoever is tapped there is happy.
class GalleryStage : public engine::Component, public engine::PointerTarget {
public:
    /// An alpaca is 3 units high; its feet stand at 0, its middle at x.
    engine::Rig& Add(const Look& look, float x, const std::string& build = "");
    const std::shared_ptr<engine::Texture>& Texture();
    void Cheer();  ///< all of them are happy

    bool Takes(engine::PointerEvent::Kind kind) const override { return kind == engine::PointerEvent::Kind::Click; }
    void OnPointer(const engine::PointerEvent& event) override;

private:
    void Shown() override;
    void Hidden() override;
    void Destroyed() override;
    engine::Object& Root();

    float m_height = 3.9f;  // of what the camera sees: there is room for a jump
    engine::Vec2 m_middle{0, 1.75f};
    engine::Ref<engine::Object> m_root;
    std::vector<engine::Ref<engine::Rig>> m_alpacas;
    std::shared_ptr<engine::Texture> m_texture;

    BOOST_DESCRIBE_CLASS(GalleryStage, (engine::Component), (), (), (m_height, m_middle))
};
