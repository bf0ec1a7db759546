#include "core/calls.h"

#include "core/event_bus.h"

namespace tundrel {

void Travel(Journey to) { Bus::TriggerIdValueEvent(EventName::LoadLevel, -1, int(to)); }

void ShowHud(bool on) { Bus::TriggerEventWithID(EventName::AnimateIngameUI, on); }

}  // namespace tundrel
