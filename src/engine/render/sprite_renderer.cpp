/*
 * Draws sprites and texts at the place of their object. A sprite set by name is looked up when
 * GetSprite is called, and again after the store's version has changed; Bounds and Draw both go
 * through it. A text hands its settings to its TextBlock on each Draw, which lays out anew only
 * when they differ.
 */
#include "engine/render/sprite_renderer.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/draw_list.h"
#include "engine/scene/object.h"
#include "engine/scene/type.h"

namespace engine {
namespace {

const KnownType<SpriteRenderer> knownSprite;
const auto knownText = KnownType<WorldText>()
                           .With<&WorldText::SetFont>("font")
                           .With<&WorldText::SetFontSize>("fontSize")
                           .With<&WorldText::SetColor>("color")
                           .With<&WorldText::SetAlignX>("alignX")
                           .With<&WorldText::SetAlignY>("alignY")
                           .With<&WorldText::SetOutline>("outline")
                           .With<&WorldText::SetOutlineColor>("outlineColor");

}  // namespace

void SpriteRenderer::SetSprite(SpriteRef sprite) {
    // Without a name GetSprite looks nothing up, so this sprite stays.
    m_sprite.clear();
    m_shown = std::move(sprite);
}

void SpriteRenderer::SetSprite(const std::string& name) {
    if (name == m_sprite) return;
    m_sprite = name;
    m_shown = nullptr;
    // Versions count up from 0, so the next GetSprite is sure to look.
    m_lookedUp = -1;
}

const SpriteRef& SpriteRenderer::GetSprite() const {
    if (!m_sprite.empty() && m_lookedUp != sprites::Version()) {
        // What is shown stays when its bundle closes.
        if (auto found = sprites::FindShown(m_sprite)) m_shown = std::move(found);
        // Read after the lookup, which may fetch a bundle and so raise the version. A name that
        // was not found also rests until the next change.
        m_lookedUp = sprites::Version();
    }
    return m_shown;
}

Box SpriteRenderer::Bounds() const {
    const SpriteRef& sprite = GetSprite();
    if (!sprite) return {};
    const Vec2 size = Size == Vec2(0) ? sprite->Size() : Size;
    // A pivot of 0.5, 0 and a size of 200 by 100 give a box that starts at -100, 0.
    return {-sprite->pivot * size, size};
}

void SpriteRenderer::Draw(DrawList& list) {
    const SpriteRef& sprite = GetSprite();
    if (!sprite || Tint.a <= 0) return;
    const Mat4& place = object().WorldMatrix();
    const Box bounds = Bounds();
    if (list.Sees(bounds, place)) list.Draw(*sprite, bounds, place, {Tint, Order, Look.get()}, 0.01f);
}

WorldText::WorldText() {
    Style.alignX = AlignX::Center;
    Style.alignY = AlignY::Middle;
}

void WorldText::Draw(DrawList& list) {
    m_block.Set(m_text, Style, Area);
    m_block.Visible = VisibleLetters;
    const Mat4 scaled = glm::scale(object().WorldMatrix(), Vec3(0.01f));
    // The block counts from its lower left corner. This shift is in panel units: the default area
    // of 400 by 100 moves by 200 and 50, which is 2 and 0.5 in the world.
    const Mat4 place = glm::translate(scaled, Vec3(-Area / 2.f, 0));
    const Box letters = m_block.Bounds();
    const Vec2 rim(Style.size / 2);  // outlines and tails reach beyond their lines
    if (list.Sees({letters.min - rim, letters.size + 2.f * rim}, place)) list.Draw(m_block, place, {Tint, Order});
}

}  // namespace engine
