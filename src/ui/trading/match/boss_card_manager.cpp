#include "ui/trading/match/boss_card_manager.h"

#include <string>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<BossCardManager> known;

void BossCardManager::Created() {
    Bus::StartIDListening(EventName::LoadBossCard, this, &BossCardManager::LoadBossCard);
    Bus::StartListening(EventName::TriggerBossCard, this, &BossCardManager::activateBossCard);
}

void BossCardManager::LoadBossCard(int bossIndex) {
    constexpr int Bosses = 10;
    if (bossIndex < 0 || bossIndex >= Bosses) return;
    const std::string boss = "Boss" + std::to_string(bossIndex + 1);
    m_picture->SetSprite("item-" + boss);
    m_bossName->SetText(LocaHelper::GetItemName(boss));
    m_words->SetText(LocaHelper::GetItemDescription(boss));
}

void BossCardManager::activateBossCard() {
    constexpr float Drop = 0.35f, Leave = 0.2f;
    bossCard->SetActive(true);
    bossCard->SetScale(Vec3(0));
    Tween::Sequence()
        .Append(Tween::Scale(*bossCard, 1, Drop).Ease(Ease::OutBack))
        .Interval(BOSS_CARD_TIMER - Drop - Leave)
        .Append(Tween::Scale(*bossCard, 0, Leave).Ease(Ease::InQuad))
        .RealTime()
        .OnEnd([this] { bossCard->SetActive(false); });
}

}  // namespace tundrel
