#include <algorithm>
#include <cmath>
#include <cstring>
#include <optional>

#include "engine/render/cut_out.h"
#include "engine/render/draw_list.h"
#include "engine/render/gl.h"
#include "engine/render/rig.h"
#include "engine/render/rig_model.h"
#include "engine/render/sprite_source.h"
#include "engine/render/texture_store.h"
#include "engine/scene/object.h"

namespace engine {
namespace {

constexpr Vec2 ShadowFall{10, 15};  // drawn units, to the right and down
constexpr Color ShadowTone{0.357f, 0.192f, 0.161f, 0.34f};

Color Times(const Color& a, const Color& b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

}  // namespace

/// Draws a whole figure as one thing: shadow, outline, parts. A crowd of figures goes out in three calls.
struct FigurePainter {
    Rig& rig;
    DrawList& list;
    const RigModel& model;
    Vec3 origin, right, down;  // of the drawing in the world
    int order;
    std::optional<float> rim;  // how far it has come out, round who is cut out of his page
    float pixels = 0;          // of the screen for a drawn unit
    std::uint16_t material = 0;
    Vec2 low{1e9f}, high{-1e9f};  // what the shadow covers

    void Begin(Run::Kind kind, const Material* coat) {
        Run run = list.StateOf(TextureStore::White(), {Color{}, order, coat});
        run.kind = kind;
        run.first = std::uint32_t(list.m_quads.size());
        run.clip = list.m_openClips.empty() ? -1 : list.m_openClips.back();
        list.m_runs.push_back(run);
    }
    void End() {
        Run& run = list.m_runs.back();
        run.count = std::uint32_t(list.m_quads.size()) - run.first;
        if (!run.count) list.m_runs.pop_back();
    }

    struct Bytes {
        std::uint8_t r, g, b, a;
        explicit Bytes(const Color& color)
            : r(Share8(color.r)), g(Share8(color.g)), b(Share8(color.b)), a(Share8(color.a)) {}
    };

    /// Most parts lie on the same pages; one that doesn't goes out by itself.
    void TurnTo(const TextureArray* pages) {
        const Run& run = list.m_runs.back();
        if (run.textures[0] != pages && run.first < list.m_quads.size()) {
            Run next = run;
            End();
            next.first = std::uint32_t(list.m_quads.size());
            list.m_runs.push_back(next);
        }
        list.m_runs.back().textures[0] = pages;
    }

    void Put(const Sprite& sprite, const glm::mat3x2& place, Bytes color) {
        const float grown = std::max(glm::length(place[0]), glm::length(place[1]));
        TextureStore::Show(*sprite.texture, grown * pixels / sprite.scale);
        TurnTo(TextureStore::Pages(*sprite.texture));
        const Vec2 size = sprite.DrawnSize();
        // The drawing's y goes down, so the lower left corner has the larger one.
        const Vec2 corner = place * Vec3(-sprite.pivot.x * size.x, sprite.pivot.y * size.y, 1);
        const Vec2 across = place[0] * size.x, upwards = place[1] * -size.y;
        Quad& quad = list.m_quads.emplace_back();
        for (int i = 0; i < 3; ++i) {
            quad.origin[i] = origin[i] + right[i] * corner.x + down[i] * corner.y;
            quad.right[i] = right[i] * across.x + down[i] * across.y;
            quad.up[i] = right[i] * upwards.x + down[i] * upwards.y;
        }
        const Sprite::Packed& packed = TextureStore::Pack(sprite);
        std::copy_n(packed.edges, 4, quad.uv);
        std::copy_n(packed.mask, 2, quad.mask);
        quad.layer = packed.layer;
        quad.maskLayer = packed.maskLayer;
        quad.material = material;
        std::memcpy(quad.color, &color, sizeof color);
    }

    void Cover(const Sprite& sprite, const glm::mat3x2& place) {
        const Vec2 size = sprite.DrawnSize();
        const Vec2 middle = place * Vec3((0.5f - sprite.pivot.x) * size.x, (sprite.pivot.y - 0.5f) * size.y, 1);
        const Vec2 reach = (glm::abs(place[0]) * size.x + glm::abs(place[1]) * size.y) * 0.5f;
        low = glm::min(low, middle - reach);
        high = glm::max(high, middle + reach);
    }

    struct Shown {
        const Sprite* sprite;
        glm::mat3x2 place;
        Bytes color;
    };

    /// A coat only dyes what has a mask; other effects reach everything.
    bool IsDyed(const std::vector<Shown>& shown) const {
        static const EffectInfo& coat = EffectInfo::Find("Coat");
        return list.StateOf(TextureStore::White(), {Color{}, 0, rig.Coat.get()}).effect != &coat ||
               std::ranges::any_of(shown, [](const Shown& part) { return part.sprite->mask != nullptr; });
    }

    static void DrawAt(Rig& rig, DrawList& list, const Mat4& place, int order, std::optional<float> rim = {});

    void Draw(float pixelsPerUnit) {
        if (list.IsBlind()) return;
        pixels = pixelsPerUnit / model.unit;
        rig.Settle(pixels);
        static std::vector<Shown> shown;
        shown.clear();
        for (std::size_t i = 0; i < rig.m_parts.size(); ++i) {
            const Sprite* sprite = rig.SpriteOf(rig.m_parts[i]);
            if (!sprite) continue;
            const auto& part = model.parts[i];
            shown.push_back(
                {sprite, On(rig.m_drawnPlaces[part.bone], part.place), Bytes(Times(rig.m_parts[i].Tint, rig.Tint))});
        }

        if (rig.Shadow && list.m_hasWall && !rim) {
            static const Name Global("ShadowColor");
            const Vec4 set = Material::Global(Global);
            const Color tone = set.w > 0 ? Color{set.x, set.y, set.z, set.w} : ShadowTone;
            // It falls the same way for figures that look to the left and to the right.
            const Vec3 stands = origin;
            const float length = glm::length(right);
            origin += Vec3(length * ShadowFall.x, -length * ShadowFall.y, 0);
            const Bytes dark(Color{1, 1, 1, tone.a * rig.Tint.a});
            Begin(Run::Kind::Shadow, nullptr);
            for (const Shown& part : shown)
                if (const Sprite* shadow = part.sprite->shadow.get()) {
                    Put(*shadow, part.place, dark);
                    Cover(*shadow, part.place);
                }
            End();
            if (low.x < high.x) {
                Begin(Run::Kind::ShadowArea, nullptr);
                const Vec2 size = high - low;
                Quad& area = list.m_quads.emplace_back();
                for (int i = 0; i < 3; ++i) {
                    area.origin[i] = origin[i] + right[i] * low.x + down[i] * high.y;
                    area.right[i] = right[i] * size.x;
                    area.up[i] = -down[i] * size.y;
                }
                const Vec4 white = TextureStore::Edges(TextureStore::White(), {Vec2(4), Vec2(0)});
                for (int i = 0; i < 4; ++i) area.uv[i] = Share16(white[i]);
                area.layer = TextureStore::PageLayer(TextureStore::White());
                area.color[0] = Share8(tone.r), area.color[1] = Share8(tone.g), area.color[2] = Share8(tone.b),
                area.color[3] = 255;
                End();
            }
            origin = stands;
        }

        // The coat's colours take several looks at textures for each pixel: people and outlines do without.
        const Bytes tint(rig.Tint), border(Color{1, 1, 1, rig.Tint.a * rim.value_or(1)});
        Begin(Run::Kind::Figure, nullptr);
        static const Name Rim("_Rim");
        if (rim || (rig.Coat && rig.Coat->Float(Rim) > 0))
            for (const Shown& part : shown)
                if (const auto& line = part.sprite->line)
                    if (const SpriteRef paper = sprites::Rim(*line)) Put(*paper, part.place, border);
        if (rig.Outline)
            for (const Shown& part : shown)
                if (part.sprite->line) Put(*part.sprite->line, part.place, tint);
        if (rig.Coat && IsDyed(shown)) {
            End();
            material = std::uint16_t(MaterialStore::Slot(*rig.Coat));
            Begin(Run::Kind::Figure, rig.Coat.get());
        }
        for (const Shown& part : shown) Put(*part.sprite, part.place, part.color);
        End();
        list.m_hasDrawn = true;
    }
};

/// Who only breathes moves by less than anybody sees from one picture to the next. As long as that is so he stands, and
/// what stands needn't be drawn again.
void Rig::Settle(float pixels) {
    constexpr float Seen = 0.25f, Reach = 100;  // pixels; how far a part reaches from its bone
    const auto isNear = [&](const glm::mat3x2& a, const glm::mat3x2& b) {
        const auto far = [](Vec2 way) { return std::abs(way.x) + std::abs(way.y); };
        return (far(a[2] - b[2]) + Reach * (far(a[0] - b[0]) + far(a[1] - b[1]))) * pixels < Seen;
    };
    if (!std::ranges::equal(m_places, m_drawnPlaces, isNear)) m_drawnPlaces = m_places;
}

void Rig::Draw(DrawList& list) {
    if (!Ready() || Tint.a <= 0) return;
    const Mat4& figure = object().WorldMatrix();
    // Room for every pose: no figure reaches farther than this.
    constexpr float Reach = 1200;
    const float unit = m_model->unit, reach = Reach / unit;
    if (!list.Sees({Vec2(-reach, -reach / 2), Vec2(2 * reach, 2 * reach)}, figure)) return;
    FigurePainter::DrawAt(*this, list, figure, Order);
}

void FigurePainter::DrawAt(Rig& rig, DrawList& list, const Mat4& place, int order, std::optional<float> rim) {
    if (!rig.Ready() || rig.Tint.a <= 0) return;
    rig.Place();
    const float unit = rig.m_model->unit;
    const Vec3 right = Vec3(place[0]) / unit, down = -Vec3(place[1]) / unit;
    FigurePainter{rig, list, *rig.m_model, Vec3(place[3]), right, down, order, rim}.Draw(list.PixelsPerUnit(place));
}

void DrawCutOut(Rig& figure, DrawList& list, const Mat4& place, int order, float rim) {
    FigurePainter::DrawAt(figure, list, place, order, rim);
}

}  // namespace engine
