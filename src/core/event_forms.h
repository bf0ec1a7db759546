#pragma once

#include <string>

#include "core/event_bus.h"

/// What comes with each event, as core/events.inc says.
namespace tundrel::event_forms {

std::string NameOf(EventName event);

/// What is wrong with listening to an event in this way, or with raising it with these arguments; empty if nothing is.
std::string WhyNotHeard(EventName event, EventKind kind);
std::string WhyNotRaised(EventName event, EventKind kind, const EventArgs& args = {});

}  // namespace tundrel::event_forms
