#include "core/at_home.h"

#include <utility>

#include "engine/scene/world.h"

namespace tundrel {

static std::function<void()> s_wish;
static const engine::world::OnReset s_onReset([] { s_wish = {}; });

void AtHome::Open(std::function<void()> what) { s_wish = std::move(what); }

bool AtHome::IsAwaited() { return bool(s_wish); }

bool AtHome::Begin(bool isFree) {
    const auto open = std::exchange(s_wish, {});
    if (!open || !isFree) return false;
    open();
    return true;
}

}  // namespace tundrel
