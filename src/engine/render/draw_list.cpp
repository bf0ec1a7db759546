#include "engine/render/draw_list.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/render/font.h"
#include "engine/render/gl.h"
#include "engine/render/texture_store.h"

namespace engine {
namespace {

std::uint64_t Key(int order, float distance) {
    const std::uint32_t far = ~std::bit_cast<std::uint32_t>(std::max(distance, 0.f));
    return std::uint64_t(std::uint32_t(order) ^ 0x8000'0000u) << 32 | far;
}

Vec3 Way(const Mat4& place, int axis, float length) { return Vec3(place[axis]) * length; }
Vec3 At(const Mat4& place, Vec2 point) { return Vec3(place[3]) + Way(place, 0, point.x) + Way(place, 1, point.y); }

/// Bitmaps exist for every size of small letters and for some of large ones; what lies between is scaled down.
int GlyphSize(float pixels) {
    const int step = pixels <= 32 ? 1 : pixels <= 64 ? 4 : pixels <= 128 ? 8 : 32;
    const float size = pixels <= 32 ? std::round(pixels) : std::ceil(pixels / float(step)) * float(step);
    return int(std::clamp(size, 6.f, 320.f));
}

Box Meet(const Box& a, const Box& b) {
    const Vec2 low = glm::max(a.min, b.min), high = glm::min(a.max(), b.max());
    return {low, glm::max(high - low, Vec2(0))};
}

/// Sorted runs; within a crowd of neighbouring figures all shadows come first, so that nobody darkens a neighbour.
void Sort(std::vector<Run>& runs, std::vector<const Run*>& order) {
    std::sort(runs.begin(), runs.end(),
              [](const Run& a, const Run& b) { return a.key != b.key ? a.key < b.key : a.first < b.first; });
    order.clear();
    using Kind = Run::Kind;
    for (std::size_t i = 0; i < runs.size();) {
        if (runs[i].kind != Kind::Shadow) {
            order.push_back(&runs[i++]);
            continue;
        }
        std::size_t end = i;
        while (end < runs.size() &&
               (runs[end].kind == Kind::Shadow || runs[end].kind == Kind::ShadowArea || runs[end].kind == Kind::Figure))
            ++end;
        for (Kind kind : {Kind::Shadow, Kind::ShadowArea, Kind::Figure})
            for (std::size_t k = i; k < end; ++k)
                if (runs[k].kind == kind) order.push_back(&runs[k]);
        i = end;
    }
}

}  // namespace

DrawList::DrawList() = default;
DrawList::~DrawList() = default;

Run DrawList::StateOf(const Texture& texture, const Paint& paint) const {
    Run state;
    state.key = m_isFlat ? Key(paint.order, 0) : Key(paint.order, m_distance);
    state.textures[0] = TextureStore::Pages(texture);
    if (&texture == &TextureStore::White() && !paint.material) state.kind = Run::Kind::Fill;
    if (paint.material) {
        const Material& material = *paint.material;
        state.effect = material.m_effect;
        if (material.m_texture) state.textures[1] = TextureStore::Array(*material.m_texture);
        for (int i : {0, 1})
            if (material.m_stacks[i]) state.textures[2 + i] = TextureStore::Array(*material.m_stacks[i]);
    }
    return state;
}

Quad& DrawList::Add(Run& state, const Source& source, const Shape& shape, Vec4 edges, const Paint& paint) {
    if (m_runs.empty() || m_runs.back().key != state.key || !m_runs.back().SameState(state)) {
        state.first = std::uint32_t(m_quads.size());
        state.count = 0;
        m_runs.push_back(state);
    }
    ++m_runs.back().count;
    m_hasDrawn = true;

    Quad& quad = m_quads.emplace_back();
    for (int i = 0; i < 3; ++i)
        quad.origin[i] = shape.origin[i], quad.right[i] = shape.right[i], quad.up[i] = shape.up[i];
    for (int i = 0; i < 4; ++i) quad.uv[i] = Share16(edges[i]);
    quad.layer = TextureStore::LayerAndSize(source.texture);
    quad.picture = source.texture.m_number;
    quad.maskLayer = NoMask;
    if (source.sprite && source.sprite->mask) {
        const Sprite& mask = *source.sprite->mask;
        const Vec4 cut = edges - TextureStore::Edges(source.texture, source.sprite->pixels);
        const Vec4 corner = TextureStore::Edges(*mask.texture, mask.pixels) + cut;
        quad.mask[0] = Share16(corner.x), quad.mask[1] = Share16(corner.y);
        quad.maskLayer = TextureStore::PageLayer(*mask.texture);
    }
    quad.material = paint.material ? std::uint16_t(MaterialStore::Slot(*paint.material)) : 0;
    quad.color[0] = Share8(paint.color.r), quad.color[1] = Share8(paint.color.g);
    quad.color[2] = Share8(paint.color.b), quad.color[3] = Share8(paint.color.a);
    NoteSolid(state, source.texture, edges, paint);
    return quad;
}

void DrawList::NoteSolid(const Run& state, const Texture& texture, Vec4 edges, const Paint& paint) {
    if (!texture.m_stay.shape || paint.material || paint.color.a < 1 || state.kind > Run::Kind::Fill) return;
    const Vec4& solid = texture.m_stay.shape->solid;
    const Vec4 whole = TextureStore::Edges(texture, {Vec2(solid), Vec2(solid.z, solid.w) - Vec2(solid)});
    const Vec2 from(edges), span = Vec2(edges.z, edges.w) - from;
    if (solid.x >= solid.z || span.x <= 0 || span.y >= 0) return;
    const Vec4 part((Vec2(whole) - from) / span, (Vec2(whole.z, whole.w) - from) / span);
    const Vec4 cut = glm::clamp(part, 0.0f, 1.0f);
    if (cut.x < cut.z && cut.y < cut.w) m_solids.push_back({std::uint32_t(m_quads.size() - 1), cut});
}

bool DrawList::IsEmpty(const Texture& texture, const Box& pixels) {
    if (!texture.m_stay.shape) return false;
    const Vec4& empty = texture.m_stay.shape->empty;
    return pixels.min.x >= empty.x && pixels.min.y >= empty.y && pixels.max().x <= empty.z && pixels.max().y <= empty.w;
}

/// Flat, upright quads are cut here, so that a scroll view costs no call of its own. Others keep the clip for the
/// graphics side.
bool DrawList::Crop(Shape& shape, Vec4& edges, const Material* material, int& clip) const {
    clip = m_openClips.empty() ? -1 : m_openClips.back();
    if (clip < 0) return true;
    const Box& seen = m_clips[clip];
    if (seen.size.x <= 0 || seen.size.y <= 0) return false;
    if (!m_isFlat || material || shape.right.y != 0 || shape.up.x != 0 || shape.right.x <= 0 || shape.up.y <= 0)
        return true;

    clip = -1;
    const Vec2 low = Vec2(shape.origin), size(shape.right.x, shape.up.y);
    const Vec2 from = glm::max(seen.min, low), to = glm::min(seen.max(), low + size);
    if (from.x >= to.x || from.y >= to.y) return false;
    const Vec2 cutLow = (from - low) / size, cutHigh = (to - low) / size;
    const Vec2 start(edges.x, edges.y), span = Vec2(edges.z, edges.w) - start;
    edges = Vec4(start + span * cutLow, start + span * cutHigh);
    shape.origin = Vec3(from, shape.origin.z);
    shape.right.x = to.x - from.x;
    shape.up.y = to.y - from.y;
    return true;
}

/// Call it before anything else is asked of the texture.
void DrawList::Show(const Texture& texture, float scale, const Paint& paint) {
    const bool isPart = paint.material && paint.material->m_effect->showsPart;
    TextureStore::Show(texture, isPart ? 1 : scale);
}

void DrawList::Piece(const Source& source, Box pixels, Box area, const Box& fill, const Mat4& place,
                     const Paint& paint) {
    const Box part = Meet(area, fill);
    if (part.size.x <= 0 || part.size.y <= 0) return;
    if (m_isFlat && !Sees(part, place)) return;  // its picture needn't even be read
    if (part.size != area.size) {
        const Vec2 scale = pixels.size / area.size;
        pixels = {Vec2(pixels.min.x + (part.min.x - area.min.x) * scale.x,
                       pixels.min.y + (area.max().y - part.max().y) * scale.y),
                  part.size * scale};
    }
    Shape shape{At(place, part.min), Way(place, 0, part.size.x), Way(place, 1, part.size.y)};
    Show(source.texture, source.scale, paint);
    Vec4 edges = TextureStore::Edges(source.texture, pixels);
    if (!paint.material && IsEmpty(source.texture, pixels)) return void(m_hasDrawn = true);  // the middle of a frame
    Run state = StateOf(source.texture, paint);
    if (Crop(shape, edges, paint.material, state.clip)) Add(state, source, shape, edges, paint);
}

bool DrawList::IsBlind() {
    if (HasGl()) return false;
    m_hasDrawn = true;
    return true;
}

void DrawList::Draw(const Sprite& sprite, const Mat4& place, const Paint& paint) {
    if (IsBlind()) return;
    const Vec2 size = sprite.Size();
    const Box area{-sprite.pivot * size, size};
    Piece({*sprite.texture, ScaleOf(sprite.pixels, size, place), &sprite}, sprite.pixels, area, area, place, paint);
}

void DrawList::Draw(const Sprite& sprite, const Box& area, const Mat4& place, const Paint& paint, float cornerScale,
                    const Box& fill) {
    if (area.size.x <= 0 || area.size.y <= 0 || IsBlind()) return;
    const Box shown{area.min + fill.min * area.size, fill.size * area.size};
    const Vec4 border = sprite.border;
    if (border == Vec4(0)) {
        const float scale = ScaleOf(sprite.pixels, area.size, place);
        return Piece({*sprite.texture, scale, &sprite}, sprite.pixels, area, shown, place, paint);
    }

    // Corners shrink together when the area is smaller than they are.
    float scale = cornerScale / sprite.scale;
    if (border.x + border.z > 0) scale = std::min(scale, area.size.x / (border.x + border.z));
    if (border.y + border.w > 0) scale = std::min(scale, area.size.y / (border.y + border.w));
    const float x[] = {area.min.x, area.min.x + border.x * scale, area.max().x - border.z * scale, area.max().x};
    const float y[] = {area.min.y, area.min.y + border.y * scale, area.max().y - border.w * scale, area.max().y};
    const Box& px = sprite.pixels;
    const float u[] = {px.min.x, px.min.x + border.x, px.max().x - border.z, px.max().x};
    const float v[] = {px.max().y, px.max().y - border.y, px.min.y + border.w, px.min.y};  // from the top
    // The middle is alike all along. Where there is little room only a part of it is taken: squeezed it would blur.
    const auto cut = [scale](int index, float pixels, float length) {
        return index == 1 ? std::max(0.0f, pixels - std::max(1.0f, length / scale)) / 2 : 0;
    };
    const float shownScale = scale * PixelsPerUnit(place);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            const Box piece{Vec2(x[column], y[row]), Vec2(x[column + 1] - x[column], y[row + 1] - y[row])};
            if (piece.size.x <= 0 || piece.size.y <= 0) continue;
            Box from{Vec2(u[column], v[row + 1]), Vec2(u[column + 1] - u[column], v[row] - v[row + 1])};
            const Vec2 left(cut(column, from.size.x, piece.size.x), cut(row, from.size.y, piece.size.y));
            Piece({*sprite.texture, shownScale}, {from.min + left, from.size - 2.0f * left}, piece, shown, place,
                  paint);
        }
}

void DrawList::Draw(const Texture& texture, const Box& area, const Mat4& place, const Paint& paint, const Box& part) {
    if (IsBlind()) return;
    const Vec2 size(texture.Width(), texture.Height());
    const Box pixels{Vec2(part.min.x, 1 - part.max().y) * size, part.size * size};
    Piece({texture, ScaleOf(pixels, area.size, place)}, pixels, area, area, place, paint);
}

void DrawList::Fill(const Box& area, const Mat4& place, const Paint& paint) {
    if (IsBlind()) return;
    Piece({TextureStore::White(), 1}, {Vec2(2), Vec2(4)}, area, area, place, paint);
}

void DrawList::Draw(const Sprite& sprite, const Shape& shape, const Paint& paint) {
    if (IsBlind()) return;
    Shape cropped = shape;
    const Mat4 place(Vec4(shape.right, 0), Vec4(shape.up, 0), Vec4(0), Vec4(shape.origin, 1));
    const float scale = PixelsPerUnit(place) / sprite.pixels.size.y;
    Show(*sprite.texture, scale, paint);
    Vec4 edges = TextureStore::Edges(*sprite.texture, sprite.pixels);
    Run state = StateOf(*sprite.texture, paint);
    if (Crop(cropped, edges, paint.material, state.clip))
        Add(state, {*sprite.texture, scale, &sprite}, cropped, edges, paint);
}

void DrawList::Draw(const Sprite& sprite, const std::vector<Corner>& corners, const Paint& paint) {
    if (IsBlind()) return;
    float scale = 0;  // of the first triangle: the others are like it
    for (std::size_t i = 1; i < std::min<std::size_t>(corners.size(), 3); ++i) {
        const Corner &from = corners[i - 1], &to = corners[i];
        const Mat4 side(Vec4(0), Vec4(to.at - from.at, 0), Vec4(0), Vec4(from.at, 1));
        const float pixels = glm::length((to.point - from.point) * sprite.pixels.size);
        if (pixels > 0) scale = std::max(scale, PixelsPerUnit(side) / pixels);
    }
    Show(*sprite.texture, scale, paint);
    Run state = StateOf(*sprite.texture, paint);
    state.kind = Run::Kind::Triangles;
    state.clip = m_openClips.empty() ? -1 : m_openClips.back();
    const Vec4 edges = TextureStore::Edges(*sprite.texture, sprite.pixels);
    for (const Corner& corner : corners) {
        Quad& quad = Add(state, {*sprite.texture, scale}, {corner.at, Vec3(0), Vec3(0)}, edges, paint);
        quad.mask[0] = Share16(corner.point.x);
        quad.mask[1] = Share16(corner.point.y);
    }
}

void DrawList::Draw(const TextBlock& text, const Mat4& place, const Paint& paint) {
    if (text.m_glyphs.empty() || text.Visible == 0 || IsBlind()) return;
    const float pixels = PixelsPerUnit(place);
    const bool upright = m_isFlat && place[0][1] == 0 && place[1][0] == 0;
    auto draw = [&](const TextBlock::Glyph& glyph, float outline, Color color) {
        if (text.Visible >= 0 && glyph.character >= text.Visible) return;
        const float wanted = glyph.size * pixels;
        const int size = GlyphSize(wanted);
        const GlyphPicture& picture = glyph.font->Glyph(glyph.index, size, outline * float(size) / glyph.size);
        if (!picture.texture) return;
        // Letters that are drawn at their own size keep their pixels.
        const bool isExact = upright && std::abs(wanted - float(size)) <= 0.5f;
        const float unit = isExact ? 1 / pixels : glyph.size / float(size);
        Vec2 at = glyph.at;
        if (isExact) at.y = (std::round(place[3][1] + at.y * place[1][1]) - place[3][1]) / place[1][1];
        const Vec2 bitmap(picture.texture->Width(), picture.texture->Height());
        const Box area{at + Vec2(picture.left, picture.top - bitmap.y) * unit, bitmap * unit};
        Piece({*picture.texture, unit * pixels}, {Vec2(0), bitmap}, area, area, place,
              {{color.r * paint.color.r, color.g * paint.color.g, color.b * paint.color.b, color.a * paint.color.a},
               paint.order,
               paint.material});
    };
    if (text.m_style.outline > 0)
        for (const auto& glyph : text.m_glyphs) draw(glyph, text.m_style.outline, text.m_style.outlineColor);
    for (const auto& glyph : text.m_glyphs) draw(glyph, 0, glyph.plain ? text.m_style.color : glyph.color);
}

float DrawList::PixelsPerUnit(const Mat4& place) const {
    if (m_isFlat) return glm::length(Vec2(place[1]));
    const Vec4 low = m_view * place[3], high = m_view * (place[3] + place[1]);
    if (low.w <= 0 || high.w <= 0) return 1;
    return glm::length((Vec2(high) / high.w - Vec2(low) / low.w) * 0.5f * m_pixels);
}

/// Of something so large, made of these pixels.
float DrawList::ScaleOf(const Box& pixels, Vec2 size, const Mat4& place) const {
    const Vec2 scale = size / pixels.size;
    return std::max(scale.x, scale.y) * PixelsPerUnit(place);
}

Area DrawList::AreaOf(int clip) const {
    const Box& box = m_clips[std::size_t(clip)];
    const Vec2 low = glm::round(box.min - m_corner), high = glm::round(box.max() - m_corner);
    return {int(low.x), int(low.y), int(high.x), int(high.y)};
}

/// Down to half of its size a texture is smooth by itself.
static bool IsSmall(const Quad& quad, const TextureArray& texture, const Mat4& view, Vec2 screen) {
    const Vec3 origin(quad.origin[0], quad.origin[1], quad.origin[2]);
    const Vec4 from = view * Vec4(origin, 1);
    const Vec4 to = view * Vec4(origin + Vec3(quad.right[0], quad.right[1], quad.right[2]), 1);
    const float shown = glm::length((Vec2(to) / to.w - Vec2(from) / from.w) * screen * 0.5f);
    return shown < 0.49f * float(quad.uv[2] - quad.uv[0]) / 65535.f * float(texture.width);
}

void DrawList::MakeLevels() const {
    for (const Run& run : m_runs)
        for (std::uint32_t i = 0; i < run.count && run.textures[0]->lacksLevels; ++i)
            if (IsSmall(m_quads[run.first + i], *run.textures[0], m_view, m_pixels)) run.textures[0]->MakeLevels();
}

void DrawList::Arrange() {
    Sort(m_runs, m_order);
    const Area all{0, 0, int(m_pixels.x), int(m_pixels.y)};
    const auto pixel = [&](const Vec4& seen) { return (Vec2(seen) / seen.w + 1.f) * 0.5f * m_pixels; };
    const auto see = [&](const float* at, float w) { return m_view * Vec4(at[0], at[1], at[2], w); };
    for (const Run& run : m_runs) {
        const Area clip = run.clip < 0 ? all : all.Meet(AreaOf(run.clip));
        for (std::uint32_t i = run.first; i < run.first + run.count; i += run.Step()) {
            Vec2 low(1e6f), high(-1e6f);
            for (std::uint32_t k = i; k < i + run.Step(); ++k) {
                const Quad& quad = m_quads[k];
                const Vec4 origin = see(quad.origin, 1), right = see(quad.right, 0), up = see(quad.up, 0);
                for (const Vec4& corner : {origin, origin + right, origin + up, origin + right + up}) {
                    const Vec2 at = corner.w > 0 ? pixel(corner) : Vec2(0);
                    low = glm::min(low, at), high = glm::max(high, corner.w > 0 ? at : m_pixels);
                }
            }
            low = glm::clamp(low, Vec2(0), m_pixels), high = glm::clamp(high, Vec2(0), m_pixels);
            m_traces[i].shown = clip.Meet({int(low.x), int(low.y), int(high.x) + 1, int(high.y) + 1});
        }
    }
    for (const auto& [index, part] : m_solids) {
        const Quad& quad = m_quads[index];
        const Vec4 origin = see(quad.origin, 1), right = see(quad.right, 0), up = see(quad.up, 0);
        const Vec4 first = origin + right * part.x + up * part.y, last = origin + right * part.z + up * part.w;
        // Only what stands upright and straight before the camera.
        const float slant = std::abs(right.y) + std::abs(up.x) + std::abs(right.w) + std::abs(up.w);
        if (slant > 1e-6f || first.w <= 0 || right.x <= 0 || up.y <= 0) continue;
        const Vec2 low = glm::ceil(pixel(first)), high = glm::floor(pixel(last));
        if (low.x >= high.x || low.y >= high.y) continue;
        const Area& shown = m_traces[index].shown;
        m_traces[index].hides = shown.Meet({int(std::max(low.x, 0.f)), int(std::max(low.y, 0.f)),
                                            int(std::min(high.x, m_pixels.x)), int(std::min(high.y, m_pixels.y))});
    }
}

void DrawList::PushClip(const Box& area, const Mat4& place) {
    Vec2 low(1e9f), high(-1e9f);
    for (Vec2 corner : {area.min, area.max(), Vec2(area.min.x, area.max().y), Vec2(area.max().x, area.min.y)}) {
        const Vec3 at = At(place, corner);
        Vec2 pixel(at);
        if (!m_isFlat) {
            const Vec4 seen = m_view * Vec4(at, 1);
            pixel = (Vec2(seen) / std::max(seen.w, 1e-5f) + 1.f) * 0.5f * m_pixels;
        }
        low = glm::min(low, pixel);
        high = glm::max(high, pixel);
    }
    Box clip{low, high - low};
    if (!m_openClips.empty()) clip = Meet(clip, m_clips[m_openClips.back()]);
    m_openClips.push_back(int(m_clips.size()));
    m_clips.push_back(clip);
}

void DrawList::PopClip() {
    if (!m_openClips.empty()) m_openClips.pop_back();
}

bool DrawList::Sees(const Box& area, const Mat4& place) const {
    Vec2 low = m_corner, high = m_corner + m_pixels;
    if (!m_openClips.empty()) low = m_clips[m_openClips.back()].min, high = m_clips[m_openClips.back()].max();
    if (low.x >= high.x || low.y >= high.y) return false;
    int left = 0, right = 0, below = 0, above = 0, behind = 0;
    for (Vec2 corner : {area.min, area.max(), Vec2(area.min.x, area.max().y), Vec2(area.max().x, area.min.y)}) {
        const Vec3 at = At(place, corner);
        Vec2 pixel(at);
        if (!m_isFlat) {
            const Vec4 seen = m_view * Vec4(at, 1);
            if (seen.w <= 0) {
                ++behind;
                continue;
            }
            pixel = (Vec2(seen) / seen.w + 1.f) * 0.5f * m_pixels;
        }
        left += pixel.x <= low.x, right += pixel.x >= high.x, below += pixel.y <= low.y, above += pixel.y >= high.y;
    }
    return left + behind < 4 && right + behind < 4 && below + behind < 4 && above + behind < 4;
}

}  // namespace engine
