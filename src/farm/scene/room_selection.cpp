#include "farm/scene/room_selection.h"

#include "core/event_bus.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/scene/farm_scene.h"

namespace tundrel {

using namespace engine;

static const KnownType<RoomSelection> known("RoomSelection");

void RoomSelection::Created() {
    KVREventManager::StartListeningGeneric(EventName::SelectBuildingRoom, this, &RoomSelection::OnSelect);
    KVREventManager::StartListening(EventName::ScreenCancel, this, &RoomSelection::Hide);
}

void RoomSelection::Hide() { m_frame->object().SetActive(false); }

void RoomSelection::OnSelect(const EventArgs& args) {
    Hide();
    const auto* room = args.size() > 0 ? FarmScene::Instance->FindRoom(args[0].ID, args[0].valueInt) : nullptr;
    if (!room || room->IsOpenAir() || !m_frame->GetSprite()) return;
    // It is drawn round a square of 1.6 units: what lies beyond that stays as it is
    const Vec2 drawn = m_frame->GetSprite()->Size(), pivot = m_frame->GetSprite()->pivot;
    m_frame->Size = drawn - 1.6f + Vec2(room->width, room->height);
    const Vec2 corner(pivot.x * drawn.x, (1 - pivot.y) * drawn.y);  // from the upper left of the picture to 0,0
    const Vec2 place = Vec2(room->corner.x, room->Top()) - Vec2(corner.x, -corner.y) +
                       Vec2(pivot.x * m_frame->Size.x, -(1 - pivot.y) * m_frame->Size.y);
    Object& frame = m_frame->object();
    frame.SetPosition({place, 0});
    frame.SetActive(true);
    Tween::KillAll(*m_frame);
    m_frame->Tint.a = 0;
    Tween::Of(*m_frame, &SpriteRenderer::Tint, &SpriteRenderer::Tint, Color{}, 0.15f);

    Object& picture = FarmScene::Instance->PictureOf(*room);
    Tween::KillAll(picture);
    Tween::Sequence()
        .Append(Tween::Scale(picture, {1, 0.965f, 1}, 0.07f))
        .Append(Tween::Scale(picture, 1, 0.22f).Ease(Ease::OutBack));
}

}  // namespace tundrel
