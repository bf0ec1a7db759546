#include "ui/rooms/room_picture.h"

#include <algorithm>

#include "items/inventory.h"

namespace tundrel {

using namespace engine;

float RoomWidth(const std::string& type) {
    constexpr float Cell = 250;
    return Cell * float(std::max(1, Inventory::Instance().GetTypeSlotSize(type)));
}

void ShowRoom(const std::string& type, float scale, Image& room, Image& things) {
    room.SetSprite("room-" + type);
    things.SetSprite(sprites::Find("room-" + type + "-front"));
    things.object().SetActive(bool(things.GetSprite()));
    for (Image* image : {&room, &things}) {
        image->object().SetScale(Vec3(scale));
        image->GetRect().SetPosition({-RoomWidth(type) * scale / 2, 0});  // drawn from the room's lower left corner
    }
}

}  // namespace tundrel
