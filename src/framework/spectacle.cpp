#include "framework/spectacle.h"

#include "engine/base/clock.h"
#include "engine/scene/world.h"

namespace tundrel {

static double s_until = 0;
static const engine::world::OnReset s_onReset([] { s_until = 0; });

void Spectacle::Begin(float seconds) { s_until = engine::clock::UnscaledNow() + double(seconds); }
bool Spectacle::IsOn() { return engine::clock::UnscaledNow() < s_until; }

}  // namespace tundrel
