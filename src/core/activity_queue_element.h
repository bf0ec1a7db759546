#pragma once

#include <cstdint>

namespace tundrel {

/// Something to do on the farm that a sign over a room or an alpaca will ask for. Times are ticks of the game's clock.
struct ActivityQueueElement {
    std::uint32_t UID = 0;  // the room or the alpaca
    std::int64_t StartStamp = 0;
    bool Started = false;    // the sign is shown
    bool Completed = false;  // it was tapped
    std::int64_t ResetStamp = 0;
    int EventCategory = 0, EventType = 0, SubEventType = 0;
};

}  // namespace tundrel
