#include "tutorials/lit_figures.h"

#include "engine/render/camera.h"
#include "engine/render/cut_out.h"
#include "engine/render/rig.h"
#include "engine/scene/type.h"
#include "items/kinds/character_model.h"

namespace tundrel {

using namespace engine;

static const KnownType<LitFigures> known("LitFigures");

bool LitFigures::IsFigure(const Object& thing) { return bool(thing.GetInChildren<CharacterModel>(true)); }

/// A figure is flat, so wherever a camera shows it, it is only moved and scaled.
void LitFigures::Draw(DrawList& list, const Box&, int order) {
    for (const auto& somebody : Who) {
        if (!somebody) continue;
        for (const auto& rig : somebody->GetAllInChildren<Rig>()) {
            const Mat4& there = rig->object().WorldMatrix();
            const Vec3 feet(there[3]);
            const auto camera = rig->Visible ? Camera::ThatShows(rig->object(), feet + Vec3(there[1])) : nullptr;
            if (!camera) continue;
            const Vec2 at(camera->WorldToScreen(feet));
            const auto way = [&](const Vec4& side) {
                return Vec4(Vec2(camera->WorldToScreen(feet + Vec3(side))) - at, 0, 0);
            };
            const Mat4 place(way(there[0]), way(there[1]), Vec4(0, 0, 1, 0), Vec4(at, 0, 1));
            const Color tint = rig->Tint;
            rig->Tint.a *= Alpha();
            DrawCutOut(*rig, list, place, order);
            rig->Tint = tint;
        }
    }
}

}  // namespace tundrel
