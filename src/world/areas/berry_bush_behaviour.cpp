#include "world/areas/berry_bush_behaviour.h"

#include "core/event_bus.h"
#include "core/report.h"
#include "core/unbiased_time.h"
#include "data/goods.h"
#include "economy/progress_manager.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "scenes/fx_collect_items.h"
#include "scenes/play_sound.h"
#include "ui/farm/fly_home.h"
#include "ui/farm/purse_bar.h"
#include "world/map/map_camera.h"

namespace tundrel {

using namespace engine;

static const KnownType<BerryBushBehaviour> known;

namespace {

using goods::Berry;
constexpr const char *Today = "DCAB", *Ever = "CAB";

/// Days as farmers count them, from three to three.
int FarmDay() {
    constexpr int Night = 3 * 3600;
    return int(ToDays(UnbiasedTime::GetNetworkTime().AddSeconds(-Night).Ticks));
}

/// A clock that was set back by a day brings no second helping; one that had gone far ahead doesn't keep the bushes
/// empty for good.
void BeginDay() {
    constexpr const char* LastDay = "DCABD";
    auto& progress = *ProgressManager::Instance;
    const int today = FarmDay(), last = progress.GetRawValue(LastDay).currentValue();
    if (today == last || today == last - 1) return;
    progress.ResetValue(FilterCategory::Time, Today);
    progress.ChangeValue(FilterCategory::Amount, LastDay, today - last);
}

}  // namespace

int BerryBushBehaviour::PickedToday() {
    BeginDay();
    return ProgressManager::Instance->GetRawValue(Today).AllTimeCollectedAmount();
}

bool BerryBushBehaviour::CheckBerrySpawn(bool hasPlace) {
    if (PickedToday() >= MaxDailyCount) return false;
    int& chance = ProgressManager::Instance->CurrentAreaBerryChance;
    const int drawn = random::RangeInclusive(0, 100);
    if (hasPlace && drawn < chance) return true;
    chance += MorePercentage;
    return false;
}

void BerryBushBehaviour::Started() {
    Tween::Sequence()
        .Append(Tween::ShakeRotation(*m_fullTransform, {0, 0, 10}, 0.6f, {.perSecond = 15}).Ease(Ease::InOutSine))
        .Interval(1.5f)
        .Loop()
        .Delay(1.5f);
}

void BerryBushBehaviour::Collect() {
    m_clickCollider->SetEnabled(false);
    PremiumItem::Create(0, 1, Berry, 1, true, InventoryOwner::Me);
    FlyToPurse();

    auto& progress = *ProgressManager::Instance;
    PickedToday();
    progress.ChangeValue(FilterCategory::Amount, Today, 1);
    progress.ChangeValue(FilterCategory::Amount, Ever, 1);
    progress.CurrentAreaBerryChance = StartPercentage;
    Report("areamap_berrys_collected", {{"daily_collected_areamap_berry", PickedToday()}});
    Inventory::Instance().SaveInventory(false);

    m_fullTransform->SetActive(false);
    m_emptyTransform->SetActive(true);
    PlaySound(SoundType::ItemCollect_Generic);
    Tween::Scale(object(), 0, 0.5f).Ease(Ease::InSine);
    object().Destroy(1);
}

void BerryBushBehaviour::FlyToPurse() const {
    const auto camera = world::Find<OverWorldCamera>();
    const auto purse = world::Find<PurseBar>();
    const auto counter = purse ? purse->IconPosition(Berry) : std::nullopt;
    const auto origin =
        camera ? FX_CollectItems::PlaceOf(Vec2(camera->Eye().WorldToScreen(object().WorldPosition()))) : std::nullopt;
    if (!origin || !counter) return Bus::TriggerEvent(EventName::UpdateResourceUI);
    FlyHome(*origin, Berry, 1, counter);
}

}  // namespace tundrel
