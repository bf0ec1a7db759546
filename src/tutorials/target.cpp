#include "tutorials/target.h"

#include <algorithm>

#include "engine/input/picking.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/events.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/rect.h"
#include "engine/ui/scroll_view.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/input/base_handler.h"
#include "farm/rooms/selection_behaviour.h"
#include "farm/rooms/types/booth_showcase_room.h"
#include "framework/panel_navigator.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_sequnce.h"
#include "visitors/human_hire_special_event.h"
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

/// Most of it is on the screen, and nothing of the interface lies over it.
std::optional<Sight> SightOf(const Ref<Object>& thing) {
    const auto area = thing ? ui::AreaOf(*thing) : std::nullopt;
    if (!area) return std::nullopt;
    const bool isInside = Box{Vec2(0), ui::ScreenSize()}.Contains(area->center());
    return Sight{thing, *area, isInside && !ui::TopmostAt(area->center())};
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
        const auto area = ui::AreaOf(*found);
        if (!area) return std::nullopt;
        const auto topmost = ui::TopmostAt(area->center());
        return Sight{found, *area, topmost && (topmost->IsInside(*found) || found->IsInside(*topmost))};
    }
    void Allow(const Sight& sight) const override { Gate::LockedAllowedUIElement.push_back(sight.thing); }
};

// --- The farm

struct FarmThing : Target::Kind {
    std::optional<Sight> Look() const override {
        return WhereThePlayerIs() == State::BaseSimulationUpdate ? SightOf(Thing()) : std::nullopt;
    }
    std::optional<Target> Way() const override {
        const auto state = WhereThePlayerIs();
        const bool isOnMap = state == State::OverWorldMapUpdate || state == State::AreaMapUpdate;
        return isOnMap ? std::optional<Target>("MapButton") : std::nullopt;
    }
    Ref<Object> OnFarm() const override { return Thing(); }

protected:
    virtual Ref<Object> Thing() const = 0;
    /// For what has no body of its own. It goes with the lesson.
    Ref<Object> Mark(const Box& place) const {
        if (!m_mark && TutorialManager::Instance && TutorialManager::Instance->currentSequence) {
            m_mark = &Object::Make("Mark", &TutorialManager::Instance->currentSequence->object());
            m_mark->Add<BoxCollider>();
        }
        if (!m_mark) return nullptr;
        m_mark->SetWorldPosition(Vec3(place.center(), 0));
        m_mark->Get<BoxCollider>()->Size = Vec3(place.size, 0);
        return m_mark;
    }

private:
    mutable Ref<Object> m_mark;
};

struct ARoom : FarmThing {
    std::string type;
    explicit ARoom(std::string type) : type(std::move(type)) {}

    Ref<BaseRoom> Body() const {
        const auto room = FindRoom(type);
        return room && room->SpawnedMesh ? room->SpawnedMesh->Get<BaseRoom>() : nullptr;
    }
    Ref<Object> Thing() const override {
        const auto room = Body();
        if (!room) return nullptr;
        return room->selectionBehaviour ? Mark(room->selectionBehaviour->Border(*room)) : &room->object();
    }
    void Allow(const Sight&) const override { Gate::AllowedUniqueInterAction.push_back(uint(Told())); }
    int Told() const override {
        const auto room = FindRoom(type);
        return room ? int(room->UniqueID) : 0;
    }
};

/// For what is ready in a room or over a head.
struct ABubble : FarmThing {
    std::function<bool(const Shared<Item>& where)> isMeant;
    PressableType kind;
    ABubble(std::function<bool(const Shared<Item>&)> isMeant, PressableType kind)
        : isMeant(std::move(isMeant)), kind(kind) {}

    Ref<PressButtonUI> Bubble() const {
        const auto bubbles = PressableButtonSubmitManager::Instance;
        if (!bubbles) return nullptr;
        const auto& all = bubbles->PressButtonUIs();
        const auto found = std::ranges::find_if(all, [this](auto& bubble) { return isMeant(bubble->spawnable); });
        return found == all.end() ? nullptr : *found;
    }
    Ref<Object> Thing() const override {
        const auto bubble = Bubble();
        return bubble ? &bubble->object() : nullptr;
    }
    Ref<Object> Figure() const override {
        const auto bubble = Bubble();
        const auto somebody = bubble ? Cast<Character>(bubble->spawnable) : nullptr;
        return somebody ? somebody->SpawnedMesh : nullptr;
    }
    void Allow(const Sight&) const override {
        Gate::PressableType = kind;
        const auto bubble = kind == PressableType::UseBuilding ? Bubble() : nullptr;
        const auto room = bubble ? Cast<Building>(bubble->spawnable) : nullptr;  // answers wherever it is tapped
        if (room) Gate::AllowedUniqueInterAction.push_back(uint(room->UniqueID));
    }
};

struct Somebody : FarmThing {
    std::function<Shared<Character>()> who;
    explicit Somebody(std::function<Shared<Character>()> who) : who(std::move(who)) {}

    Ref<Object> Thing() const override {
        const auto somebody = who();
        return somebody ? somebody->SpawnedMesh : nullptr;
    }
    Ref<Object> Figure() const override { return Thing(); }
    void Allow(const Sight&) const override { Gate::AllowedUniqueInterAction.push_back(uint(Told())); }
    int Told() const override {
        const auto somebody = who();
        return somebody ? int(somebody->UniqueID) : 0;
    }
};

/// The stall in the yard; it is known by its own id, or by that of what it looks like.
struct AStall : ARoom {
    AStall() : ARoom("BoothShowcase") {}
    Ref<Object> Thing() const override {
        const auto room = Body();
        const auto box = room ? room->object().Find("ClickCollider") : nullptr;
        return box ? box : ARoom::Thing();
    }
    int Told() const override {
        const auto room = Body();
        return room ? int(room->object().Get<BoothShowcaseRoom>()->GetUniqueBoothID()) : 0;
    }
};

struct AnApplicant : FarmThing {
    Ref<Object> Thing() const override {
        const auto somebody = world::Find<HireHumanObject>();
        return somebody ? somebody->object().Find("Body") : nullptr;  // with the suitcase over his head
    }
    void Allow(const Sight&) const override { Gate::DisableSpecialEvent = false; }
};

struct ACell : FarmThing {
    GridId grid;
    GridPos cell;
    ACell(int grid, Vec2 cell) : grid(grid), cell{int(cell.x), int(cell.y)} {}

    Ref<Object> Thing() const override {
        const auto& grids = *BaseGridSystem::Instance;
        const int width = std::max(1, Inventory::Instance().GetTypeSlotSize(grids.RoomType));
        const Vec2 size(grids.cellSize.x * float(width), grids.cellSize.y);
        return Mark({Vec2(grids.GetRealPosByGridcoords(cell, grid, width)), size});
    }
    void Allow(const Sight&) const override { Gate::AllowedGridCellsTarget.push_back({int(grid), cell}); }
};

// --- The maps

struct OnMap : Target::Kind {
    /// The signs are there as long as the farm; a player sees them while his map is open and the clouds are gone.
    std::optional<Sight> Look() const override {
        const auto maps = Maps();
        const auto map = world::Find<MapCamera>();
        if (!maps || !map || maps->IsBlending() || WhereThePlayerIs() != State()) return std::nullopt;
        Object& sign = Sign(*maps);
        if (!sign.IsActive()) return std::nullopt;
        const auto sight = SightOf(&sign);
        if (sight && sight->isInReach) return sight;
        const bool isFree = !PanelNavigator::Instance || !PanelNavigator::Instance->HasOpenPanels();
        if (isFree) map->SetX(map->object().Position().x + sign.WorldPosition().x - map->object().WorldPosition().x);
        return SightOf(&sign);
    }
    void Allow(const Sight& sight) const override { Gate::LockedAllowed3DUIElement.push_back(sight.thing); }
    std::optional<Target> Way() const override {
        if (WhereThePlayerIs() == State::BaseSimulationUpdate) return "MapButton";
        return WhereThePlayerIs() == State::AreaMapUpdate ? std::optional<Target>("CloseButton") : std::nullopt;
    }

protected:
    virtual Object& Sign(const OverWorldManager& maps) const = 0;
    virtual tundrel::State State() const { return tundrel::State::OverWorldMapUpdate; }
};

/// Lands count from 0, the places on the map from -1 downwards.
struct ALand : OnMap {
    int land;
    explicit ALand(int land) : land(land) {}
    std::optional<Sight> Look() const override {
        auto sight = OnMap::Look();
        if (sight) sight->isInReach &= IsOpen();
        return sight;
    }
    /// It would only say why it isn't.
    bool IsOpen() const {
        const auto state = Maps()->GetWorldMapButton(land).LockedState();
        return (state == MapButtonState::Current || state == MapButtonState::Completed) && (land < 0 || HasTeam());
    }
    Object& Sign(const OverWorldManager& maps) const override { return maps.GetWorldMapButton(land).object(); }
};

struct AMarket : OnMap {
    int land, mission;
    AMarket(int land, int mission) : land(land), mission(mission) {}
    Object& Sign(const OverWorldManager& maps) const override { return maps.GetAreaMapButton(land, mission).object(); }
    tundrel::State State() const override { return tundrel::State::AreaMapUpdate; }
    std::optional<Target> Way() const override {
        if (WhereThePlayerIs() == tundrel::State::OverWorldMapUpdate) return Land(land);
        const auto maps = Maps();
        return maps && !Sign(*maps).IsActive() ? OnMap::Way() : std::nullopt;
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

/// Asked for in every frame, so the search is done once in each scene.
Ref<OverWorldManager> Maps() {
    static Ref<OverWorldManager> maps;
    if (!maps) maps = world::Find<OverWorldManager>();
    return maps;
}

Target Room(std::string type) { return Make<ARoom>(std::move(type)); }
Target BubbleOf(std::string type, PressableType kind) {
    return Make<ABubble>(
        [type = std::move(type)](const Shared<Item>& where) {
            const auto room = FindRoom(type);
            const auto somebody = Cast<Character>(where);
            return room && (somebody ? somebody->GetPlacedBuilding() == room : where == room);
        },
        kind);
}
Target BubbleOver(std::function<Shared<Character>()> somebody, PressableType kind) {
    return Make<ABubble>(
        [somebody = std::move(somebody)](const Shared<Item>& where) { return where && where == somebody(); }, kind);
}
Target TheBooth() { return Make<AStall>(); }
Target TheApplicant() { return Make<AnApplicant>(); }
Target FreeCell(int grid, Vec2 cell) { return Make<ACell>(grid, cell); }
Target Land(int land) { return Make<ALand>(land); }
Target Market(int land, int mission) { return Make<AMarket>(land, mission); }
Target Place(MapPlace place) { return Make<ALand>(-1 - int(place)); }

}  // namespace tundrel
