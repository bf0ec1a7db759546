#include "tutorials/target.h"

#include <algorithm>
#include <limits>

#include "engine/input/picking.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/ui/events.h"
#include "engine/ui/find_shown.h"
#include "engine/ui/scroll_view.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/input/base_handler.h"
#include "farm/rooms/selection_behaviour.h"
#include "farm/rooms/types/booth_showcase_room.h"
#include "farm/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "world/areas/area_map_button.h"
#include "world/map/entry_checks.h"
#include "world/map/map_camera.h"
#include "world/map/over_world_manager.h"
#include "world/map/world_map_behavior.h"

namespace tundrel {

using namespace engine;
using Gate = UIInputControllerBehaviour;
using State = BaseHandler::BaseUpdateState;

namespace {

State WhereThePlayerIs() {
    return BaseHandler::Instance ? BaseHandler::Instance->CurrentBaseUpdateState() : State::InitAndLoading;
}

Box AreaOn(const Camera& camera, Vec3 low, Vec3 high) {
    Vec2 least(std::numeric_limits<float>::max()), most(std::numeric_limits<float>::lowest());
    for (int corner = 0; corner < 8; ++corner) {
        const Vec3 point(corner & 1 ? low.x : high.x, corner & 2 ? low.y : high.y, corner & 4 ? low.z : high.z);
        const Vec2 at(camera.WorldToScreen(point));
        least = glm::min(least, at);
        most = glm::max(most, at);
    }
    return {least, most - least};
}

/// Nothing of the interface lies over it, and it isn't half outside.
bool IsFree(const Camera& camera, const Box& area) {
    const Vec2 size = camera.PixelSize();
    return Box{size * 0.03f, size * 0.94f}.Contains(area.center()) && !ui::TopmostAt(area.center());
}

// --- The interface

struct Element : Target::Kind {
    std::string path;
    explicit Element(std::string path) : path(std::move(path)) {}

    std::optional<Sight> Look() const override {
        const auto found = ui::FindShown(path);
        const auto rect = found ? found->Get<Rect>() : nullptr;
        if (!rect) return std::nullopt;
        const auto list = found->GetInParents<ScrollView>();
        if (list && !list->IsDragged() && !list->object().Get<Rect>()->ContainsScreenPoint(rect->ScreenCenter()))
            list->Reveal(*rect);
        const auto topmost = ui::TopmostAt(rect->ScreenCenter());
        const Box local = rect->Local();
        const Vec2 low = rect->ToScreen(local.min), high = rect->ToScreen(local.max());
        return Sight{.element = rect,
                     .area = {low, high - low},
                     .isInReach = topmost && (topmost->IsInside(*found) || found->IsInside(*topmost))};
    }
    void Allow() const override {
        if (const auto found = ui::FindShown(path)) Gate::LockedAllowedUIElement.push_back(found);
    }
};

// --- The farm

struct OnFarm : Target::Kind {
    std::optional<Target> Way() const override {
        const auto state = WhereThePlayerIs();
        return state == State::OverWorldMapUpdate || state == State::AreaMapUpdate ? std::optional<Target>("MapButton")
                                                                                    : std::nullopt;
    }

protected:
    static std::optional<Sight> Seen(Ref<Object> thing, Vec3 low, Vec3 high) {
        const auto camera = Camera::Main();
        if (!camera || WhereThePlayerIs() != State::BaseSimulationUpdate) return std::nullopt;
        const Box area = AreaOn(*camera, low, high);
        return Sight{.thing = thing,
                     .area = area,
                     .tip = {(low.x + high.x) / 2, high.y, low.z},
                     .isInReach = IsFree(*camera, area)};
    }
    static std::optional<Sight> Seen(const Ref<Object>& body) {
        const auto box = body ? body->GetInChildren<BoxCollider>() : nullptr;
        if (!box) return std::nullopt;
        const auto [low, high] = box->Bounds();
        return Seen(body, low, high);
    }
};

struct ARoom : OnFarm {
    std::string type;
    explicit ARoom(std::string type) : type(std::move(type)) {}

    Ref<BaseRoom> Body() const {
        const auto room = FindRoom(type);
        return room && room->SpawnedMesh ? room->SpawnedMesh->Get<BaseRoom>() : nullptr;
    }
    std::optional<Sight> Look() const override {
        const auto room = Body();
        if (!room) return std::nullopt;
        const Box border = room->selectionBehaviour->Border(*room);
        auto sight = Seen(&room->object(), Vec3(border.min, 0), Vec3(border.max(), 0));
        if (sight) sight->tip = Vec3(border.center(), 0);
        return sight;
    }
    void Allow() const override {
        if (const auto room = FindRoom(type)) Gate::AllowedUniqueInterAction.push_back(room->UniqueID);
    }
    int Told() const override {
        const auto room = FindRoom(type);
        return room ? int(room->UniqueID) : 0;
    }
    std::vector<Vec3> Places() const override {
        const auto room = Body();
        return room ? std::vector{room->selectionBehaviour->CenterOfBorder(*room)} : std::vector<Vec3>{};
    }
};

struct ABubble : ARoom {
    PressableType kind;
    ABubble(std::string type, PressableType kind) : ARoom(std::move(type)), kind(kind) {}

    Ref<PressButtonUI> Bubble() const {
        const auto room = FindRoom(type);
        const auto bubbles = PressableButtonSubmitManager::Instance;
        if (!room || !bubbles) return nullptr;
        for (const auto& bubble : bubbles->PressButtonUIs()) {
            const auto somebody = Cast<Character>(bubble->spawnable);
            if (somebody ? somebody->GetPlacedBuilding() == room : bubble->spawnable == room) return bubble;
        }
        return nullptr;
    }
    std::optional<Sight> Look() const override {
        const auto bubble = Bubble();
        return bubble ? Seen(&bubble->object()) : std::nullopt;
    }
    void Allow() const override { Gate::PressableType = kind; }
    int Told() const override { return 0; }
};

struct Somebody : OnFarm {
    std::function<Shared<Character>()> who;
    explicit Somebody(std::function<Shared<Character>()> who) : who(std::move(who)) {}

    std::optional<Sight> Look() const override {
        const auto somebody = who();
        return somebody ? Seen(somebody->SpawnedMesh) : std::nullopt;
    }
    void Allow() const override {
        if (const auto somebody = who()) Gate::AllowedUniqueInterAction.push_back(somebody->UniqueID);
    }
    int Told() const override {
        const auto somebody = who();
        return somebody ? int(somebody->UniqueID) : 0;
    }
    std::vector<Vec3> Places() const override {
        const auto somebody = who();
        if (!somebody || !somebody->SpawnedMesh) return {};
        return {somebody->SpawnedMesh->WorldPosition() + Vec3(0, 1, 0)};
    }
};

/// The stall in the yard; it is known by its own id, or by that of what it looks like.
struct AStall : ARoom {
    AStall() : ARoom("BoothShowcase") {}
    std::optional<Sight> Look() const override {
        const auto room = Body();
        const auto box = room ? room->object().Find("ClickCollider") : nullptr;
        return box ? Seen(box) : ARoom::Look();
    }
    void Allow() const override { Gate::AllowedUniqueInterAction.push_back(uint(Told())); }
    int Told() const override {
        const auto room = Body();
        return room ? int(room->object().Get<BoothShowcaseRoom>()->GetUniqueBoothID()) : 0;
    }
};

struct ACell : OnFarm {
    GridId grid;
    GridPos cell;
    ACell(int grid, Vec2 cell) : grid(grid), cell{int(cell.x), int(cell.y)} {}

    std::pair<Vec3, Vec3> Corners() const {
        const auto& grids = *BaseGridSystem::Instance;
        const Vec3 low = grids.GetRealPosByGridcoords(cell, grid, 1);
        return {low, low + Vec3(grids.cellSize, 0)};
    }
    std::optional<Sight> Look() const override {
        const auto [low, high] = Corners();
        return Seen(nullptr, low, high);
    }
    void Allow() const override { Gate::AllowedGridCellsTarget.push_back({int(grid), cell}); }
    std::vector<Vec3> Places() const override {
        const auto [low, high] = Corners();
        return {(low + high) * 0.5f};
    }
};

// --- The maps

struct OnMap : Target::Kind {
    /// The signs are there as long as the farm; a player sees them while his map is open and the clouds are gone.
    std::optional<Sight> Look() const override {
        const auto maps = world::Find<OverWorldManager>();
        if (!maps || maps->IsBlending() || WhereThePlayerIs() != State()) return std::nullopt;
        const auto sign = Sign(*maps);
        const auto map = world::Find<MapCamera>();
        if (!sign.object || !map || !sign.object->IsActive()) return std::nullopt;
        const auto [low, high] = sign.box->Bounds();
        Box area = AreaOn(map->Eye(), low, high);
        const float width = map->Eye().PixelSize().x;
        if (area.center().x < width * 0.1f || area.center().x > width * 0.9f) {
            map->SetX((low.x + high.x) / 2);
            area = AreaOn(map->Eye(), low, high);
        }
        return Sight{.thing = sign.object, .area = area, .isInReach = IsFree(map->Eye(), area)};
    }
    void Allow() const override {
        if (const auto maps = world::Find<OverWorldManager>())
            Gate::LockedAllowed3DUIElement.push_back(Sign(*maps).object);
    }
    std::optional<Target> Way() const override {
        if (WhereThePlayerIs() == State::BaseSimulationUpdate) return "MapButton";
        return WhereThePlayerIs() == State::AreaMapUpdate ? std::optional<Target>("CloseButton") : std::nullopt;
    }

protected:
    struct TheSign {
        Ref<Object> object;
        Ref<BoxCollider> box;
    };
    virtual TheSign Sign(const OverWorldManager& maps) const = 0;
    virtual tundrel::State State() const { return tundrel::State::OverWorldMapUpdate; }
};

/// Lands count from 0, the places on the map from -1 downwards.
struct ALand : OnMap {
    int land;
    explicit ALand(int land) : land(land) {}
    TheSign Sign(const OverWorldManager& maps) const override {
        auto& button = maps.GetWorldMapButton(land);
        return {&button.object(), button.Collider()};
    }
};

struct AMarket : OnMap {
    int land, mission;
    AMarket(int land, int mission) : land(land), mission(mission) {}
    TheSign Sign(const OverWorldManager& maps) const override {
        auto& button = maps.GetAreaMapButton(land, mission);
        return {&button.object(), button.Collider()};
    }
    tundrel::State State() const override { return tundrel::State::AreaMapUpdate; }
    std::optional<Target> Way() const override {
        if (WhereThePlayerIs() == tundrel::State::OverWorldMapUpdate) return Land(land);
        const auto maps = world::Find<OverWorldManager>();
        return maps && !Sign(*maps).object->IsActive() ? OnMap::Way() : std::nullopt;
    }
};

template <class Thing, class... Args>
Target Make(Args... args) {
    return Target(std::static_pointer_cast<const Target::Kind>(std::make_shared<const Thing>(std::move(args)...)));
}

}  // namespace

Target::Target(const char* path) : Target(std::string(path)) {}
Target::Target(std::string path) : m_kind(std::make_shared<Element>(std::move(path))) {}
Target Target::Person(std::function<Shared<Character>()> somebody) { return Make<Somebody>(std::move(somebody)); }

Shared<Building> FindRoom(const std::string& type) {
    const auto rooms = Inventory::Instance().GetItemByName(type, InventoryOwner::Me);
    return rooms.empty() ? nullptr : Cast<Building>(rooms.front());
}

Target Room(std::string type) { return Make<ARoom>(std::move(type)); }
Target BubbleOf(std::string room, PressableType kind) { return Make<ABubble>(std::move(room), kind); }
Target TheBooth() { return Make<AStall>(); }
Target Cell(int grid, Vec2 cell) { return Make<ACell>(grid, cell); }
Target Land(int land) { return Make<ALand>(land); }
Target Market(int land, int mission) { return Make<AMarket>(land, mission); }
Target Place(MapPlace place) { return Make<ALand>(-1 - int(place)); }

}  // namespace tundrel
