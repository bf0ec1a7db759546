#include "ui/farm/room_card.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/scene/farm_sounds.h"
#include "items/inventory.h"
#include "items/kinds/building.h"

namespace tundrel {

using namespace engine;

static const KnownType<RoomCard> known("RoomCard");

void RoomCard::Created() {
    KVREventManager::StartListeningGeneric(EventName::SelectBuildingRoom, this, &RoomCard::OnSelect);
    KVREventManager::StartListening(EventName::ScreenCancel, this, &RoomCard::Close);
}

void RoomCard::OnSelect(const EventArgs& room) {
    if (room.size() == 0 || room[0].valueString.empty()) return Close();
    const auto building = BaseGridSystem::Instance->getRoom(RoomId(room[0].valueInt), GridId(room[0].ID));
    if (building) Open(building->ItemTypeName(), building->Level());
}

void RoomCard::Open(const std::string& type, unsigned level) {
    m_title->SetText(LocaHelper::GetRoomName(type));
    m_level->SetText(LocaHelper::GetSingleWord("Level") + " " + std::to_string(level));
    m_words->SetText(LocaHelper::GetShortRoomDescription(type));
    ShowPicture(type);
    if (m_isOpen) return;
    m_isOpen = true;
    m_safe->SetActive(true);
    m_motion.Complete();
    const Vec3 home = m_paper->object().Position();
    m_paper->object().SetPosition(home - Vec3(0, 560, 0));
    m_motion = Tween::Move(m_paper->object(), home, 0.34f).Ease(Ease::OutBack).RealTime();
}

void RoomCard::Close() {
    if (!m_isOpen) return;
    m_isOpen = false;
    FarmSounds::Play("close");
    m_motion.Complete();
    const Vec3 home = m_paper->object().Position();
    m_motion =
        Tween::Move(m_paper->object(), home - Vec3(0, 560, 0), 0.2f).Ease(Ease::InQuad).RealTime().OnEnd([this, home] {
            m_safe->SetActive(false);
            m_paper->object().SetPosition(home);
        });
}

/// Wall and furniture are drawn from the room's lower left corner; the card shows its middle.
void RoomCard::ShowPicture(const std::string& type) {
    const bool isYard = type == "Entrance";
    m_room->SetSprite(isYard ? "yard" : "room-" + type);
    m_things->SetSprite(sprites::Find("room-" + type + "-front"));
    m_things->Visible = !isYard && m_things->GetSprite();
    const float width = 250 * float(isYard ? 2 : std::max(1, Inventory::Instance().GetTypeSlotSize(type)));
    const float scale = std::max(m_picture->Height() / 298, m_picture->Width() / width);
    for (const auto& image : {m_room, m_things}) {
        image->object().SetScale(Vec3(scale));
        image->GetRect().SetPosition({-width * scale / 2, 0});
    }
}

}  // namespace tundrel
