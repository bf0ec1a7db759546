#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/object.h"

namespace tundrel {

class BaseRoom;
class Building;

/// Something that makes a room nicer and comes with one of its levels: fairy lights, a rug, flowers.
class RoomComfort : public engine::Component {
public:
    unsigned Level = 0;  // 0: the last one there is
    unsigned Until = 0;  // the level that brings something better in its place
    bool Once = false;   // rooms with one picture have one together

    BOOST_DESCRIBE_CLASS(RoomComfort, (engine::Component), (Level, Until, Once), (), ())
};

/// Below the room's walls. Where several rooms have one picture, only the first one's walls are drawn.
void ShowComforts(engine::Object& walls, const Building& room);

/// What this level has brought comes into sight alone, so many seconds from now, and shines for a while.
void PresentComforts(const BaseRoom& room, float after);

/// What the next level brings to a room, and to all that work together with it, glimmers there meanwhile.
class ComfortsToCome {
public:
    explicit ComfortsToCome(const Building& room);
    ~ComfortsToCome();
    ComfortsToCome(const ComfortsToCome&) = delete;
    ComfortsToCome& operator=(const ComfortsToCome&) = delete;

private:
    std::vector<engine::Ref<BaseRoom>> m_rooms;
    std::vector<engine::Ref<engine::Object>> m_glows;
};

}  // namespace tundrel
