#include "tutorials/lit_figures.h"

#include "engine/render/camera.h"
#include "engine/render/cut_out.h"
#include "engine/render/draw_list.h"
#include "engine/render/rig.h"
#include "engine/scene/type.h"
#include "items/kinds/character_model.h"

namespace tundrel {

using namespace engine;

static const KnownType<LitFigures> known;

bool LitFigures::IsFigure(const Object& thing) { return bool(thing.GetInChildren<CharacterModel>(true)); }

void LitFigures::Draw(DrawList& list, const Box&, int order) {
    for (const auto& somebody : Who)
        if (somebody) PutSun(list, *somebody, order);
    for (const auto* all : {&Company, &Who})
        for (const auto& somebody : *all)
            if (somebody) CutOut(list, *somebody, Vec2(0), 1, order);
    if (Mimed.whom && Mimed.size > 0) CutOut(list, *Mimed.whom, Mimed.away, Mimed.size, order);
}

void LitFigures::PutSun(DrawList& list, const Object& somebody, int order) const {
    constexpr float Belly = 1, Reach = 1.3f, Drawn = 1;
    const auto glow = sprites::Find("guide-glow");
    const auto rig = somebody.GetInChildren<Rig>();
    if (!glow || !rig) return;
    const Mat4& there = rig->object().WorldMatrix();
    const Vec3 feet(there[3]), up(there[1]);
    const auto camera = Camera::ThatShows(rig->object(), feet + up);
    if (!camera) return;
    const Vec2 at(camera->WorldToScreen(feet + up * Belly));
    const float scale = Sun * glm::distance(at, Vec2(camera->WorldToScreen(feet + up * (Belly + Reach)))) / Drawn;
    Paint paint = PaintWith(order);
    list.Draw(*glow, Mat4(Vec4(scale, 0, 0, 0), Vec4(0, scale, 0, 0), Vec4(0, 0, 1, 0), Vec4(at, 0, 1)), paint);
}

/// A figure is flat, so wherever a camera shows it, it is only moved and scaled. He covers himself, so that only the
/// rim has to fade: parts of half a figure would be seen through each other.
void LitFigures::CutOut(DrawList& list, const Object& somebody, Vec2 away, float size, int order) {
    for (const auto& rig : somebody.GetAllInChildren<Rig>()) {
        const Mat4& there = rig->object().WorldMatrix();
        const Vec3 feet(there[3]);
        const auto camera = rig->Visible ? Camera::ThatShows(rig->object(), feet + Vec3(there[1])) : nullptr;
        if (!camera) continue;
        const Vec2 at(camera->WorldToScreen(feet));
        const auto way = [&](const Vec4& side) {
            return Vec4((Vec2(camera->WorldToScreen(feet + Vec3(side))) - at) * size, 0, 0);
        };
        const Mat4 place(way(there[0]), way(there[1]), Vec4(0, 0, 1, 0), Vec4(at + away, 0, 1));
        DrawCutOut(*rig, list, place, order, Alpha());
    }
}

}  // namespace tundrel
