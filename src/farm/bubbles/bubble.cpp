#include <algorithm>

#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/base_room.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/bubbles/unhappy_symbol.h"
#include "farm/edit/drag_preview.h"
#include "farm/rooms/selection_behaviour.h"
#include "items/kinds/building.h"

namespace tundrel {

static const engine::KnownType<PressButtonUI> knownBubble("PressButtonUI");
static const engine::KnownType<FollowObject> knownFollower("FollowObject");
static const engine::KnownType<UnhappySymbol> knownSymbol("UnhappySymbol");

/// It pops up and goes on bobbing, so that one wants to pop it.
void PressButtonUI::Created() {
    using engine::Ease, engine::Tween;
    if (object().ChildCount() == 0) return;
    auto& face = object().Child(0);
    const auto size = face.Scale();
    face.SetScale(engine::Vec3(0));
    Tween::Scale(face, size, 0.35f).Ease(Ease::OutBack);
    Tween::MoveY(face, face.Position().y + 0.08f, 0.9f).Ease(Ease::InOutSine).LoopForthAndBack();
}

void PressButtonUI::SetFull(bool isFull) {
    IsFull = isFull;
    if (!BackGroundIndicator || !ButtonImage) return;
    constexpr float Pale = 0.38f;
    BackGroundIndicator->SetSprite(isFull ? "kit-bubble-full" : "kit-bubble-paper");
    ButtonImage->Tint.a = isFull ? Pale : 1;
}

/// Pictures of things are drawn in all sizes; here each fills the bubble.
void PressButtonUI::SetPicture(const std::string& sprite) {
    if (!ButtonImage) return;
    ButtonImage->SetSprite(sprite);
    ButtonImage->Size = engine::Vec2(0);
    const auto drawn = ButtonImage->Bounds().size;
    constexpr float width = 0.6f;
    if (const float larger = std::max(drawn.x, drawn.y); larger > 0) ButtonImage->Size = drawn * (width / larger);
}

void FollowObject::StayOver(const BaseRoom& room, engine::Vec3 fromItsMiddle) {
    target = &room.object();
    const auto middle = room.selectionBehaviour
                            ? room.selectionBehaviour->CenterOfBorder(room) - target->WorldPosition()
                            : engine::Vec3(room.m_buildingData->GetRoomGridCenterPosition(), 0);
    Offset = middle + fromItsMiddle;
    UpdatePos();
}

/// Over who has just been carried it stays where he is seen.
void FollowObject::UpdatePos() {
    if (target) {
        const auto picture = DragPreview::PictureOf(*target);
        auto place = (picture ? picture : target)->WorldPosition() + Offset;
        if (ForceZOffsetPos) place.z = Offset.z;
        object().SetWorldPosition(place);
        return;
    }
    const auto bubble = object().Get<PressButtonUI>();
    if (const auto item = bubble ? engine::Cast<ISpawnable>(bubble->spawnable) : nullptr)
        target = item->GetSpawnedMesh();
}

}  // namespace tundrel
