#include "ui/trading/match/combat_log_behvaior.h"

#include <algorithm>
#include <string>

#include "core/game_data_manager.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/text.h"
#include "trading/match/match_audience.h"

namespace tundrel {

using namespace engine;

static const KnownType<CombatLogBehvaior> known("CombatLogBehvaior");

void CombatLogBehvaior::Created() {
    m_isCombatLogEnabled = GameDataManager::Instance->OptionsSetting().ViewCombat;
    KVREventManager::StartListeningGeneric(EventName::CombatLogText, this, &CombatLogBehvaior::displayCombatLog);
    KVREventManager::StartListening(EventName::ToggleCombatLog, this, &CombatLogBehvaior::toggleCombatLog);
}

/// One too many is not seen.
void CombatLogBehvaior::displayCombatLog(const EventArgs& args) {
    const auto& hit = args.Value<CombatLogEventData>(0);
    const auto& pool = hit.isCrit ? m_critTextPool : m_stdTextPool;
    const auto free = std::ranges::find_if(pool, [](const auto& sign) { return !sign->IsActiveSelf(); });
    if (free != pool.end()) Pop(**free, hit, args.Value<Vec3>(1));
}

void CombatLogBehvaior::Pop(Object& sign, const CombatLogEventData& hit, Vec3 at) {
    constexpr const char* Kinds[] = {"hit-plain", "hit-green", "hit-fun", "hit-grand"};
    constexpr float Unit = 100, AboveHead = 3.5f, TowardsGuest = 0.46f;
    sign.SetPosition(
        {(at.x + (hit.DecidedSide == 0 ? TowardsGuest : -TowardsGuest)) * Unit, (at.y + AboveHead) * Unit, 0});
    if (!hit.isCrit) sign.Get<Image>()->SetSprite(Kinds[std::clamp(hit.DamangeType, 0, 3)]);
    const auto number = sign.GetInChildren<Text>(true);
    number->SetText(std::to_string(hit.DamageValue));
    number->Visible = m_isCombatLogEnabled;
    sign.SetScale(Vec3(0.2f));
    sign.SetActive(true);
    Tween::Sequence()
        .Append(Tween::Scale(sign, 1.15f, 0.12f))
        .Append(Tween::Scale(sign, 1, 0.1f))
        .Interval(COMBAT_TEXT_LIFESPAN - 0.22f)
        .Append(Tween::Scale(sign, 0, 0.18f).Ease(Ease::InQuad))
        .OnEnd([&sign] { sign.SetActive(false); });
}

}  // namespace tundrel
