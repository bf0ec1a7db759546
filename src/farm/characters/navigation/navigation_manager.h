#pragma once

#include <functional>
#include <vector>

#include "data/ids.h"
#include "farm/characters/navigation/nav_room_modul.h"
#include "farm/characters/navigation/room_ways.h"
#include "farm/rooms/room_slot.h"

namespace tundrel {

/// Finds the ways through the farm and moves everybody along them.
class NavigationManager : public engine::Component {
public:
    static inline engine::Ref<NavigationManager> Instance;
    enum class MovementType : int { Walking, Running, RunningSpecialTutorial };

    /// Home, to his own place.
    void MoveMoveableToRoom(engine::Ref<RoomSlot> slot, const engine::Shared<Building>& start,
                            std::function<void()> reachedAction);
    /// On a visit: `slot` is his own, `picked` the one he has borrowed. With speed 2 he runs.
    void MoveMoveableToRoom(engine::Ref<RoomSlot> slot, const engine::Shared<Building>& start,
                            const engine::Shared<Building>& target, engine::Ref<RoomSlot> picked,
                            std::function<void()> reachedAction, int SpeedOverride);
    void SendMoveableToGateAndDelete(const engine::Shared<Character>& character);
    void AnimateRoom(Character& character, engine::Vec3 target, MovementType movement);  ///< one frame of a few steps
    /// Units a second, and what the figure is told; other types change nothing.
    static void SetMovementValues(float& movementSpeed, float& animationSpeed, MovementType movement);

    /// From where he stands to the door of another room, point after point. Empty when nothing leads there.
    std::vector<engine::Vec3> WayToDoor(const Character& character, const engine::Shared<Building>& room) const;

    bool IsWalking(UniqueId id) const;
    void StopMovement(UniqueId id);
    void StartMovement(UniqueId id);
    void SetInstantToTarget(int uniqueID);  ///< -1: everybody
    void RemoveDynamicID(UniqueId id);
    void ResetManager();

    /// Ends in the middle of the target room. Without any way only how one leaves the first room.
    std::vector<PathElement> GetPath(const engine::Shared<Building>& target, const engine::Shared<Building>& start,
                                     int& touchedRooms, const std::vector<PathElement>& before = {}) const;
    std::vector<PathElement> GetPath(const RoomSlot& slot, const engine::Shared<Building>& start, int& touchedRooms,
                                     const std::vector<PathElement>& before = {}) const;
    bool RecursivePath(std::vector<PathElement>& path, const engine::Shared<Building>& current,
                       const engine::Shared<Building>& target, int& touchedRooms) const;

private:
    /// Somebody on his way.
    struct PathLog {
        engine::Shared<Character> character;
        MovementType movementType{};
        std::vector<PathElement> points;
        engine::Ref<RoomSlot> slot, originSlot;  // his own, and the borrowed one at the end
        engine::Shared<Building> targetRoom;
        std::function<void()> reachedAction;
        std::size_t currentPoint = 0;
    };

    void Created() override;
    void Started() override { initSpeed(); }
    void Frame() override;
    void Destroyed() override { SetInstantToTargetOnDestroy(); }
    void initSpeed();  // good stables and living quarters make quick feet
    void StopMoving(int state) { m_stopMoving = state == 1; }
    void SetInstantToTargetOnDestroy();

    void Register(PathLog walk, const engine::Shared<Building>& start);
    bool Advance(PathLog& walk) const;  // true at the end of the way
    static void Arrive(const PathLog& walk);
    static void LoseWay(const PathLog& walk);
    static void Append(std::vector<PathElement>& path, const engine::Shared<Building>& room, const PathRoute& route);

    std::vector<PathLog> movedPairs;
    std::vector<uint> stoppedMoveableIds;  // as often as he was stopped
    bool m_stopMoving = false;
    float humanMultiplier = 1, alpacaMultiplier = 1;
    mutable RoomWays m_ways;
    static constexpr float SwitchDistance = 0.1f;  // near enough to a point to go for the next one
};

}  // namespace tundrel
