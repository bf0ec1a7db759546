#include "engine/ui/image.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/type.h"
#include "engine/ui/layout.h"

namespace engine {

static const KnownType<Image> knownImage("Image");
static const KnownType<RawImage> knownRawImage("RawImage");

SpriteRef Image::GetSprite() const {
    if (!m_found && !m_sprite.empty() && m_lookedUp != sprites::Version()) {
        m_found = sprites::Find(m_sprite);
        m_lookedUp = sprites::Version();  // finding it may have opened its bundle
    }
    return m_found;
}

void Image::SetSprite(SpriteRef sprite) {
    if (sprite == m_found && sprite) return;
    m_sprite = sprite ? sprite->name : std::string();
    m_found = std::move(sprite);
    GetRect().Touch();
}

void Image::SetSprite(const std::string& name) {
    if (name == m_sprite) return;
    m_sprite = name;
    m_found = nullptr;
    m_lookedUp = -1;
    GetRect().Touch();
}

void Image::SetFillAmount(float fill) {
    m_fill = fill > 0 ? std::min(fill, 1.0f) : 0;
}

void Image::SetNativeSize() {
    GetRect().SetSize(PreferredSize());
}

Vec2 Image::PreferredSize(float width) const {
    const SpriteRef sprite = GetSprite();
    if (!sprite) return GetRect().Size();
    const Vec2 size = sprite->DrawnSize();
    return width > 0 && size.x > width ? size * (width / size.x) : size;
}

void Image::Draw(DrawList& list, const Box& area, int order) {
    const Paint paint = PaintWith(order);
    const Mat4& place = object().WorldMatrix();
    Box part{Vec2(0), Vec2(1)};
    if (m_fill < 1) {
        if (m_fill <= 0) return;
        const bool lying = m_fillFrom == Side::Left || m_fillFrom == Side::Right;
        const int axis = lying ? 0 : 1;
        part.size[axis] = m_fill;
        if (m_fillFrom == Side::Right || m_fillFrom == Side::Top) part.min[axis] = 1 - m_fill;
    }
    const SpriteRef& sprite = m_stateSprite ? m_stateSprite : (GetSprite(), m_found);
    if (!sprite) {
        if (m_sprite.empty()) list.Fill({area.min + area.size * part.min, area.size * part.size}, place, paint);
        return;
    }
    Box box = area;
    if (m_keepAspect) {
        const Vec2 drawn = sprite->DrawnSize();
        box.size = drawn * std::min(area.size.x / drawn.x, area.size.y / drawn.y);
        box.min = area.center() - box.size * 0.5f;
    }
    list.Draw(*sprite, box, place, paint, 1, part);
}

Vec2 RawImage::PreferredSize(float width) const {
    if (!m_texture) return GetRect().Size();
    const Vec2 size = Vec2(m_texture->Width(), m_texture->Height()) * m_part.size;
    return width > 0 && size.x > width ? size * (width / size.x) : size;
}

void RawImage::Draw(DrawList& list, const Box& area, int order) {
    if (m_texture) list.Draw(*m_texture, area, object().WorldMatrix(), PaintWith(order), m_part);
}

}  // namespace engine
