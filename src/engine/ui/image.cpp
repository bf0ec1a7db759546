/*
 * Draws sprites, plain colours and textures into the box that Draw is given. An Image may hold
 * just a name: GetSprite looks for the picture when it is needed and keeps what it finds, and both
 * setters touch the rectangle so that layouts follow. Except for what is shown as drawn, sprites
 * are fitted by their solid part, and their air is added around it just before drawing.
 */
#include "engine/ui/image.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

#include "engine/render/camera.h"
#include "engine/render/render_texture.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"

namespace engine {

static const KnownType<Image> knownImage;
static const KnownType<RawImage> knownRawImage;

namespace {

/// What one sees of a sprite as a thing, without its shadow.
Vec2 SolidSize(const Sprite& sprite) {
    return sprite.DrawnSize() - Vec2(sprite.air.x + sprite.air.z, sprite.air.y + sprite.air.w) / sprite.scale;
}

/// The box of the whole picture whose solid part fills `paper`.
Box WithAir(const Sprite& sprite, const Box& paper) {
    Vec2 scale(1 / sprite.scale);
    // Without borders the air grows with the picture: at scale 1, a solid part 100 wide with 10 of
    // air on each side fills paper 200 wide with 20 of air, a box of 240. With borders the air
    // keeps its size.
    if (sprite.border == Vec4(0)) scale *= paper.size / SolidSize(sprite);
    const Vec2 before = Vec2(sprite.air.x, sprite.air.y) * scale, after = Vec2(sprite.air.z, sprite.air.w) * scale;
    return {paper.min - before, paper.size + before + after};
}

}  // namespace

SpriteRef Image::GetSprite() const {
    // A name that isn't found is tried again only once the version has changed, not at each call.
    if (!m_found && !m_sprite.empty() && m_lookedUp != sprites::Version()) {
        m_found = sprites::FindShown(m_sprite);
        m_lookedUp = sprites::Version();  // finding it may have opened its bundle
    }
    return m_found;
}

void Image::SetSprite(SpriteRef sprite) {
    // Null goes on even when nothing was found, so that a name still waiting for its picture is
    // cleared, too.
    if (sprite == m_found && sprite) return;
    m_sprite = sprite ? sprite->name : std::string();
    m_found = std::move(sprite);
    GetRect().Touch();
}

void Image::SetSprite(const std::string& name) {
    if (name == m_sprite && (m_found == nullptr || !name.empty())) return;  // loaded pictures have no name
    m_sprite = name;
    m_found = nullptr;
    m_lookedUp = -1;
    GetRect().Touch();
}

void Image::SetFillAmount(float fill) { m_fill = fill > 0 ? std::min(fill, 1.0f) : 0; }

Vec2 Image::PreferredSize(float width) const {
    const SpriteRef sprite = GetSprite();
    if (!sprite) return GetRect().Size();
    const Vec2 size = SolidSize(*sprite);
    return width > 0 && size.x > width ? size * (width / size.x) : size;
}

void Image::Draw(DrawList& list, const Box& area, int order) {
    const Paint paint = PaintWith(order);
    if (m_fill <= 0 || paint.color.a <= 0) return;  // many see-through ones only take presses
    const Mat4& place = object().WorldMatrix();
    Box part{Vec2(0), Vec2(1)};
    if (m_fill < 1 && m_fillFrom != Side::Around) {
        const int axis = m_fillFrom == Side::Left || m_fillFrom == Side::Right ? 0 : 1;
        part.size[axis] = m_fill;
        if (m_fillFrom == Side::Right || m_fillFrom == Side::Top) part.min[axis] = 1 - m_fill;
    }
    const SpriteRef sprite = m_stateSprite ? m_stateSprite : GetSprite();
    if (!sprite) {
        // A name without its picture draws nothing, rather than a coloured box that the picture
        // then replaces.
        const bool awaitsSprite = m_keepAspect || m_asDrawn || m_tiled;
        if (m_sprite.empty() && !awaitsSprite)
            list.Fill({area.min + area.size * part.min, area.size * part.size}, place, paint);
        return;
    }
    if (m_asDrawn) {
        const Vec2 size = sprite->DrawnSize();
        return list.Draw(*sprite, {area.center() - sprite->pivot * size, size}, place, paint);
    }
    if (m_tiled) return DrawTiles(list, *sprite, area, paint);
    Box paper = area;
    // Heights count upwards, so a smaller size lowers the upper edge and leaves the lower one.
    if (m_stateSprite) paper.size.y -= m_sunk;
    const Vec2 solid = SolidSize(*sprite);
    if (m_keepAspect) {
        // The smaller factor wins: a solid part of 100 by 50 in 200 by 200 becomes 200 by 100.
        paper.size = solid * std::min(paper.size.x / solid.x, paper.size.y / solid.y);
        paper.min = area.center() - paper.size * 0.5f;
    }
    if (m_fill < 1 && m_fillFrom == Side::Around) return DrawAround(list, *sprite, WithAir(*sprite, paper), paint);
    list.Draw(*sprite, WithAir(*sprite, paper), place, paint, 1, part);
}

void Image::DrawTiles(DrawList& list, const Sprite& sprite, const Box& area, const Paint& paint) const {
    const int axis = area.size.x >= area.size.y ? 0 : 1;
    // Rounded to whole tiles, which then stretch a little: 100 along with solid parts of 30 gives
    // 3 tiles of 33.3. One is the least.
    const float count = std::max(1.0f, std::round(area.size[axis] / SolidSize(sprite)[axis]));
    Box tile = area;
    tile.size[axis] /= count;
    for (int i = 0; i < int(count); ++i, tile.min[axis] += tile.size[axis])
        list.Draw(sprite, WithAir(sprite, tile), object().WorldMatrix(), paint);
}

/// Slices of a cake, each a triangle from the middle to the edge of the picture.
void Image::DrawAround(DrawList& list, const Sprite& sprite, const Box& area, const Paint& paint) const {
    // A multiple of 8, so that slices meet exactly in the corners, at 1/8, 3/8 and so on; else the
    // corners would be cut off.
    constexpr int Slices = 32;  // of a whole one
    std::vector<DrawList::Corner> corners;
    const auto add = [&](Vec2 point) {
        corners.push_back({Vec3(object().WorldMatrix() * Vec4(area.min + area.size * point, 0, 1)), point});
    };
    const auto edge = [](float share) {
        const float angle = share * 2 * glm::pi<float>();
        const Vec2 way(std::sin(angle), std::cos(angle));
        return Vec2(0.5f) + way * (0.5f / std::max(std::abs(way.x), std::abs(way.y)));
    };
    for (int i = 0; i < Slices && float(i) < m_fill * Slices; ++i) {
        add(Vec2(0.5f));
        add(edge(float(i) / Slices));
        // The last slice ends at the fill itself: 0.51 takes 17 slices, the last from 0.5 to 0.51.
        add(edge(std::min(float(i + 1) / Slices, m_fill)));
    }
    list.Draw(sprite, corners, paint);
}

void RawImage::SetTexture(std::shared_ptr<Texture> texture) {
    m_texture = std::move(texture);
    // GetTexture prefers the camera, which would hide the new texture.
    m_camera = nullptr;
}

std::shared_ptr<Texture> RawImage::GetTexture() const { return m_camera ? m_camera->Target : m_texture; }

Vec2 RawImage::PreferredSize(float width) const {
    const auto texture = GetTexture();
    if (!texture) return GetRect().Size();
    const Vec2 size = Vec2(texture->Width(), texture->Height()) * m_part.size;
    return width > 0 && size.x > width ? size * (width / size.x) : size;
}

void RawImage::Draw(DrawList& list, const Box& area, int order) {
    const auto texture = GetTexture();
    if (!texture) return;
    const Vec2 more = area.size * m_overhang;
    // The lower edge stays: 100 by 200 with an overhang of 0.1 and 0.2 begins 10 further left and
    // is 120 by 240.
    const Box whole{area.min - Vec2(more.x, 0), area.size + Vec2(2 * more.x, more.y)};
    list.Draw(*texture, whole, object().WorldMatrix(), PaintWith(order), m_part);
}

}  // namespace engine
