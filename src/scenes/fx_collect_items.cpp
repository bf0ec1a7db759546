#include "scenes/fx_collect_items.h"

#include <utility>

#include "engine/scene/type.h"
#include "scenes/item_factory.h"
#include "scenes/object_pooler.h"

namespace tundrel {

static const engine::KnownType<FX_CollectItems> known;

std::optional<engine::Vec3> FX_CollectItems::PlaceOf(engine::Vec2 pixel) {
    const auto camera = ObjectPooler::instance ? ObjectPooler::instance->uiCamera() : nullptr;
    return camera ? std::optional(engine::Vec3(engine::Vec2(camera->ScreenToWorld(pixel, 0)), 0)) : std::nullopt;
}

bool FX_CollectItems::Fly(engine::Vec3 origin, engine::Vec3 target, const std::string& itemType, int amount,
                          std::function<void()> firstArrives) {
    const auto pool = ObjectPooler::instance;
    const auto flight = pool ? pool->SpawnFromPool("FX_ItemCollect", origin) : nullptr;
    if (flight)
        flight->Get<FX_CollectItems>()->initCollectFX(origin, target, itemType, amount, std::move(firstArrives));
    return bool(flight);
}

void FX_CollectItems::initCollectFX(engine::Vec3 origin, engine::Vec3 target, const std::string& itemType, int amount,
                                    std::function<void()> firstArrives, std::function<void()> lastArrives) {
    constexpr float Spreading = 0.32f, Flight = 0.6f;  // when the last of many has come
    constexpr int Many = 10;
    auto& things = *particleSystem;
    things.object().SetWorldPosition(origin);
    things.SetSprite(ItemFactory::GetItemSprite(itemType));
    things.Bursts = {{.count = amount}};
    if (amount >= Many) things.Bursts.push_back({.count = 1, .repeats = 16, .interval = 0.02f});
    things.Clear();
    things.Play();
    things.FlyTo([target] { return target; }, Spreading, Flight, std::move(firstArrives), std::move(lastArrives));
}

void FX_CollectItems::Splash(engine::Vec3 place) {
    if (!ObjectPooler::instance) return;
    const auto drops = ObjectPooler::instance->SpawnFromPool("FX_ClickCollect", place, {1, 0, 0, 0}, 1);
    if (drops) drops->Child(0).SetWorldPosition(place);
}

}  // namespace tundrel
