#pragma once

#include <cstdint>

namespace tundrel {

/// Everything that is announced on the event bus. core/events.inc lists them all, and what comes with each.
enum class EventName : std::int32_t {
#define EVENT(name, number, form) name = number,
#include "core/events.inc"
#undef EVENT
};

}  // namespace tundrel
