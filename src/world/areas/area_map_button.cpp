/*
 * Draws one market in the state it is given. Dress sets the sprites that depend on the land, init
 * switches on the one look that fits the state, and Shown starts or stops the movement, so init
 * has to come before the object is shown. The sign with the name stays hidden until ShowName is
 * called.
 */
#include "world/areas/area_map_button.h"

#include <algorithm>

#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<AreaMapButton> known;

void AreaMapButton::Dress(const std::string& land, const std::string& boss) {
    CompletedState_Obj->SetSprite(land + "-won");
    for (const auto& look : {CurrentBossState_Obj, LockedBossState_Obj})
        look->object().Find("Face")->Get<SpriteRenderer>()->SetSprite("item-" + boss);
}

// A boss looks different only while he is Current or Locked; in the other states his market looks
// like the rest.
Ref<SpriteRenderer> AreaMapButton::LookOf(MapButtonState state, bool isBoss) const {
    switch (state) {
        case MapButtonState::Current:
            return isBoss ? CurrentBossState_Obj : CurrentState_Obj;
        case MapButtonState::Locked:
            return isBoss ? LockedBossState_Obj : LockedState_Obj;
        case MapButtonState::Completed:
            return CompletedState_Obj;
        case MapButtonState::ComingSoon:
            return ComingSoonState_Obj;
        case MapButtonState::ReplayFlagged:
            return ReplayState_Obj;
    }
    return nullptr;
}

void AreaMapButton::init(MapButtonState state, bool isBossLevel, bool commingSoonOverride) {
    constexpr Color ActivatedColor, DisabledColor{1, 1, 1, 0.4f};
    m_buttonState = state;
    m_previousIsCommingSoon = commingSoonOverride;
    // Buttons are used again, so the look and the sign of the last visit go off before the new
    // look comes on.
    for (const auto& look : {LockedState_Obj, CompletedState_Obj, CurrentState_Obj, CurrentBossState_Obj,
                             LockedBossState_Obj, ReplayState_Obj, ComingSoonState_Obj})
        look->object().SetActive(false);
    m_sign->SetActive(false);
    const auto look = LookOf(state, isBossLevel);
    if (!look) return;
    look->object().SetActive(true);
    look->Tint = commingSoonOverride ? DisabledColor : ActivatedColor;
}

/// The next market breathes, so that it is found at once.
void AreaMapButton::Shown() {
    constexpr float Breath = 0.8f;
    // A button that was Current last time would still be breathing; the old tween ends and the
    // size returns to 1 before a new one starts.
    Tween::KillAll(object());
    object().SetScale(Vec3(1));
    if (m_buttonState == MapButtonState::Current)
        Tween::Scale(object(), 1.06f, Breath).Ease(Ease::InOutSine).LoopForthAndBack();
}

void AreaMapButton::ShowName(const std::string& name, float left, float right) {
    constexpr float Margins = 36, Height = 42;  // of the drawing
    const auto text = m_sign->GetInChildren<WorldText>(true);
    text->SetText(name);
    // In pixels of the drawing, 100 to a unit: a text of 164 gives 200, a sign 2 units wide.
    const float width = TextBlock::Measure(name, text->Style).x + Margins;
    m_sign->Get<SpriteRenderer>()->Size = Vec2(width, Height) / 100.f;
    const float middle = object().Position().x, half = width / 200;
    // How far the sign moves off its button to stay inside. With half = 1, left = -5.15 and the
    // button at -5, its middle is held at -4.15, so aside is 0.85. The max keeps the upper bound
    // from falling below the lower one, which clamp forbids; a sign too wide for the space keeps
    // to the left end.
    const float aside = std::clamp(middle, left + half, std::max(left + half, right - half)) - middle;
    m_sign->SetPosition({aside, m_sign->Position().y, 0});
    m_sign->SetActive(true);
}

void AreaMapButton::SelectForHint() { m_arrowAnimation->SetActive(true); }
void AreaMapButton::DeselectForHint() { m_arrowAnimation->SetActive(false); }

void AreaMapButton::Refuse() { Tween::Shake(object(), {0.06f, 0, 0}, 0.3f, {.perSecond = 20}); }

}  // namespace tundrel
