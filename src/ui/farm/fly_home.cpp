#include "ui/farm/fly_home.h"

#include "core/event_bus.h"
#include "engine/scene/feel.h"
#include "engine/scene/world.h"
#include "engine/ui/afterimage.h"
#include "engine/ui/canvas.h"
#include "scenes/fx_collect_items.h"
#include "ui/farm/farm_ways.h"
#include "ui/farm/in_game_ui.h"
#include "ui/farm/purse_bar.h"

namespace tundrel {

using namespace engine;

namespace {

/// Where such things are kept: it gives a little when they arrive.
struct Home {
    explicit Home(const std::string& itemType) : item(itemType), purse(world::Find<PurseBar>()) {
        constexpr bool BehindAPanel = true;  // it is there again when the thing arrives
        const auto ways = world::Find<FarmWays>(BehindAPanel);
        if (!purse) purse = world::Find<PurseBar>(BehindAPanel);
        if (purse) place = purse->IconPosition(itemType);
        if (place && ways) place = ways->AtHome(purse->object(), *place);
        if (!place) bag = world::Find<InGameUI>(BehindAPanel);
        if (bag) place = bag->HomeOf(itemType);
    }
    void Receive() const {
        Bus::TriggerEvent(EventName::UpdateResourceUI);
        if (bag)
            bag->Receive(item);
        else if (purse)
            purse->Give(item);
    }

    std::string item;
    Ref<PurseBar> purse;
    Ref<InGameUI> bag;
    std::optional<Vec3> place;
};

}  // namespace

void FlyHome(Vec3 from, const std::string& itemType, int pieces, std::optional<Vec3> target) {
    const auto counted = [] { Bus::TriggerEvent(EventName::UpdateResourceUI); };
    std::function<void()> arrives = counted;
    if (!target) {
        const Home home(itemType);
        target = home.place;
        arrives = [home] { home.Receive(); };
    }
    if (!target || !FX_CollectItems::Fly(Vec3(Vec2(from), 0), *target, itemType, pieces, arrives)) counted();
}

void FlyHome(const Rect& picture, const std::string& itemType, Vec3 showsItselfAt, float staysFor) {
    constexpr int OverWhatLeaves = 200;
    constexpr float Comes = 0.3f, Large = 1.5f;
    const Home home(itemType);
    const auto thing = home.place ? ui::TakeAfterimage(picture) : nullptr;
    if (!thing) return home.Receive();
    const Ref<Object> air = &Object::Make("Air");
    air->Add<Rect>();
    air->Add<Canvas>().SetOrder(OverWhatLeaves);
    Object& seen = thing->object();
    seen.SetParent(air.Get());
    const auto inAir = [&](Vec3 place) { return Vec3(glm::inverse(air->WorldMatrix()) * Vec4(place, 1)); };
    Tween::Sequence()
        .Append(Tween::Move(seen, inAir(showsItselfAt), Comes))
        .Join(Tween::Scale(seen, Large, Comes).Ease(Ease::OutBack))
        .Interval(staysFor - Comes)
        .RealTime()
        .OnEnd([air, home, &seen, to = inAir(*home.place)] {
            seen.SetScale(Vec3(1));
            Tween flight = feel::Fly(seen, to);
            seen.SetScale(Vec3(Large));
            flight.RealTime().OnEnd([air, home] {
                if (air) air->Destroy();
                home.Receive();
            });
        });
}

}  // namespace tundrel
