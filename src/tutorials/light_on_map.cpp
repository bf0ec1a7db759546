#include "tutorials/light_on_map.h"

#include <algorithm>
#include <optional>

#include "engine/render/rig.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/rect.h"
#include "world/areas/area_map_behavior.h"
#include "world/map/place_on_map.h"
#include "world/map/world_map_behavior.h"

namespace tundrel {

using namespace engine;

/// It hangs on a canvas of its own.
static std::optional<Box> NameOf(const PlaceOnMap& place) {
    const Object& board = place.Board().object();
    const Box own = place.Board().Local();
    const auto from = ui::PlaceOf(board, Vec3(board.WorldMatrix() * Vec4(own.min, 0, 1))),
               to = ui::PlaceOf(board, Vec3(board.WorldMatrix() * Vec4(own.max(), 0, 1)));
    return from && to && board.IsActive() ? std::optional(Box{*from, *to - *from}) : std::nullopt;
}

std::vector<Box> light_on_map::Names(const PlaceOnMap* except) {
    std::vector<Box> all;
    const auto map = world::Find<WorldMapPicture>();
    if (!map) return all;
    for (const auto* some : {&map->Lands, &map->Places})
        for (const auto& place : *some)
            if (const auto name = place.Get() == except ? std::nullopt : NameOf(*place)) all.push_back(*name);
    return all;
}

Box light_on_map::Around(const PlaceOnMap& place, const Box& area) {
    const float air = ui::ScreenSize().y / 36;  // for the edge of the light
    const Box own = NameOf(place).value_or(area);
    Vec2 low = glm::min(area.min, own.min), high = glm::max(area.max(), own.max());
    for (const Box& name : Names(&place)) {
        const Vec2 from = name.min - air, to = name.max() + air;
        if (from.x >= high.x || to.x <= low.x || from.y >= high.y || to.y <= low.y) continue;
        const float above = high.y - from.y, below = to.y - low.y, right = high.x - from.x, left = to.x - low.x;
        const float least = std::min({above, below, right, left});
        if (least == above)
            high.y = from.y;
        else if (least == below)
            low.y = to.y;
        else if (least == right)
            high.x = from.x;
        else
            low.x = to.x;
    }
    return {low, high - low};
}

bool light_on_map::IsOnMap(const Object& sign) {
    return sign.GetInParents<AreaMapBehavior>() || sign.Get<WorldMapButtonBehavior>();
}

std::vector<Ref<Object>> light_on_map::Visitors(const Object& sign) {
    const auto land = sign.GetInParents<AreaMapBehavior>();
    const auto onWorldMap = sign.Get<WorldMapButtonBehavior>();
    const Object* map = land ? &land->object() : onWorldMap && onWorldMap->Look ? &onWorldMap->Look->object() : nullptr;
    std::vector<Ref<Object>> all;
    if (map)
        for (const auto& figure : map->GetAllInChildren<Rig>()) all.push_back(&figure->object());
    return all;
}

}  // namespace tundrel
