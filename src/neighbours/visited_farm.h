#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "engine/scene/component.h"
#include "engine/scene/object.h"
#include "engine/ui/text.h"
#include "farm/scene/houses.h"
#include "items/look.h"

namespace tundrel {

class Building;
class CameraBehavior;
class Character;
class FarmDress;
class OnlineManager;

/// Somebody else's farm, to look at. It shows what OnlineManager has put into the inventory of visits, and has none of
/// the managers of a farm: nothing is produced here, nobody can be moved, and the player's own farm is not touched.
class VisitedFarm : public engine::Component {
public:
    void GoHome();
    void JumpLeft() { Jump(false); }  ///< to the house
    void JumpRight() { Jump(true); }  ///< to the barn

private:
    struct Room {
        engine::Shared<Building> building;
        RoomPlace place;
        std::map<std::string, int> taken;  // of each kind of its places
    };
    struct Seat {
        engine::Vec3 place{0};
        bool looksLeft = false;
        std::string pose;
    };

    void Started() override;
    void Frame() override;
    std::vector<GridShape> PlaceRooms();
    void ShowRooms();
    void ShowRoom(const Room& room, const std::string& picture, bool isDrawn);
    void DressFarm(const std::vector<GridShape>& grids);
    void ShowPeople();
    void Show(const engine::Shared<Character>& who, const char* places);
    void Dress(engine::Object& figure, const engine::Shared<Character>& who) const;
    Seat SeatFor(const Character& who, const char* places);
    void Introduce();
    void Leave(void (OnlineManager::*way)());
    std::optional<float> MiddleOf(bool barn) const;
    void Jump(bool toBarn) const;

    bool m_isLeaving = false;
    std::vector<Room> m_rooms;
    std::vector<RoomPlace> m_places;
    engine::Ref<CameraBehavior> m_view;
    engine::Ref<FarmDress> m_land;
    engine::Ref<engine::Object> m_houses, m_people, m_bounds, m_toHouse, m_toBarn;
    engine::Ref<engine::Text> m_name, m_level, m_herd;

    BOOST_DESCRIBE_CLASS(VisitedFarm, (engine::Component), (), (),
                         (m_land, m_houses, m_people, m_bounds, m_toHouse, m_toBarn, m_name, m_level, m_herd))
};

}  // namespace tundrel
