#include <vector>

#include "engine/base/clock.h"
#include "engine/render/draw_list.h"
#include "engine/render/painter.h"
#include "engine/render/render_texture.h"
#include "engine/render/visual.h"
#include "engine/scene/type.h"

namespace engine {
namespace {

/// Shows a speck of each effect that the game uses, one after the other. The graphics side learns an effect, and each
/// kind of texture that goes with it, when it first draws them: that takes up to three frames. So this stands where
/// nobody minds.
class Rehearsal : public Visual {
    struct Turn {
        MaterialRef material;
        std::shared_ptr<Texture> texture;  // none: a picture on a page
        Vec2 size{1};
    };

    void Created() override {
        if (s_next > 0) return;
        const auto stack = std::make_shared<TextureStack>(std::vector{Picture(8, 8, Color{})});
        const auto mask = MaskTexture::Make(6, 6);
        for (const char* name : {"Sprite", "Coat", "Cutout", "Progress", "Portrait", "Rays", "Drag", "Fade"}) {
            const auto material = Material::Make(name);
            for (const char* slot : {"_GradientTexture", "_PatternTexture"}) material->Set(slot, stack);
            for (const char* slot : {"_Blend", "_BlendTex"}) material->Set(slot, mask);
            m_turns.push_back({material, nullptr});
        }
        // What cameras have drawn is shown large or small, heads are cut from a portrait, and fleeces are shorn.
        const auto stage = RenderTexture::Get(6, 6);
        const auto shorn = Material::Make("Shear");
        shorn->Set("_Blend", mask);
        for (const Vec2 size : {Vec2(6), Vec2(1)})
            for (const MaterialRef& material : {MaterialRef(), shorn}) m_turns.push_back({material, stage, size});
        m_turns.push_back({Material::Make("Portrait"), RenderTexture::GetLarge(8, 8), Vec2(8)});
    }

    void Frame() override {
        if (HasGl() && s_next < m_turns.size()) ++s_next;
    }

    void Draw(DrawList& list) override {
        if (s_next >= m_turns.size()) return;
        const Turn& turn = m_turns[s_next];
        constexpr Color HardlySeen{1, 1, 1, 1 / 255.0f};
        const Paint paint{HardlySeen, 1000, turn.material.get()};
        const Box area{Vec2(0), turn.size};
        if (s_next == 0) Painter::RehearseShadow(list, area, {HardlySeen, paint.order});
        if (turn.texture)
            list.Draw(*turn.texture, area, Mat4(1), paint);
        else
            list.Fill(area, Mat4(1), paint);
    }

    bool IsOverlay() const override { return true; }

    static inline std::size_t s_next = 0;  // what was learned stays
    std::vector<Turn> m_turns;
    BOOST_DESCRIBE_CLASS(Rehearsal, (Visual), (), (), ())
};

const KnownType<Rehearsal> known("Rehearsal");

}  // namespace
}  // namespace engine
