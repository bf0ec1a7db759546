/*
 * Shows a text at the market that rises for LiveTime seconds and then removes its own object.
 * InitLog sets it up and starts MoveText, which moves it frame by frame.
 */
#include "trading/extras/combat_scroll_log.h"

#include <utility>

#include "engine/base/clock.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<CombatScrollLog> known;

void CombatScrollLog::InitLog(const std::string& text, Ref<Object> target, bool clamp,
                              CustomerBehaviour::DecidedSide decidedSide) {
    const bool isRival = decidedSide == CustomerBehaviour::DecidedSide::Enemy;
    m_offset = isRival ? EnemyOffset : PlayerOffset;
    Target = std::move(target);
    ClampOnTarget = clamp;
    ScrollingText->SetText(text);
    ScrollingText->SetColor(isRival ? Color{1, 0, 0, 1} : Color{0, 0, 1, 1});
    // The offset is added to where the object already stands, so it has to be placed before
    // InitLog is called.
    object().SetWorldPosition(object().WorldPosition() + m_offset);
    Start(MoveText());
}

Routine CombatScrollLog::MoveText() {
    for (float time = 0; time < LiveTime; time += clock::Delta()) {
        Vec3 at = object().WorldPosition() + Vec3(0, ScrollSpeed * clock::Delta(), 0);
        // Only x and z follow the target; the height keeps growing by itself. Without a target the
        // text rises straight up.
        if (ClampOnTarget && Target) {
            at.x = Target->WorldPosition().x + m_offset.x;
            at.z = Target->WorldPosition().z + m_offset.z;
        }
        object().SetWorldPosition(at);
        co_await NextFrame();
    }
    object().Destroy();
}

}  // namespace tundrel
