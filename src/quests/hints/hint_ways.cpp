#include "quests/hints/hint_ways.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "engine/scene/world.h"
#include "engine/ui/on_screen.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/input/base_handler.h"
#include "farm/rooms/selection_behaviour.h"
#include "framework/panel_navigator.h"
#include "game/game_data_manager.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "ui/characters/widgets/ui_inventory_container.h"
#include "ui/trading/booth/booth_showcase_entity.h"
#include "world/map/entry_checks.h"
#include "world/map/over_world_manager.h"

namespace tundrel::hints {

using namespace engine;
using Bus = KVREventManager;

void GoHome() {
    Bus::TriggerEvent(EventName::CloseAllPanels);
    if (!BaseHandler::Instance->IsOnFarm()) GoToFarm();
}

std::function<void()> Choose(const Shared<Building>& room) {
    return [room] {
        constexpr float HeightZoomOffset = -0.45f, MIN_ZOOM = -5.5f, ForEachCell = -1.5f;
        const auto leader = BaseGridSystem::Instance->getRoom(RoomId(room->controllerRoom()), room->GetGridID());
        const auto chosen = leader ? leader : room;
        GoHome();
        if (const auto body = BaseRoom::Of(chosen); body && body->selectionBehaviour) {
            Vec3 place = body->selectionBehaviour->CenterOfBorder(*body);
            place.y += HeightZoomOffset;
            place.z = std::min(MIN_ZOOM, ForEachCell * float(chosen->GetUsedCells()));
            tundrel::LookAt(place);
        }
        SelectNoRoom();
        SelectRoom(*chosen);
    };
}

std::function<void()> LookAt(const Shared<Character>& somebody) {
    return [somebody] {
        GoHome();
        if (const auto body = somebody->GetSpawnedMesh()) tundrel::LookAt(body->WorldPosition() + Vec3(0, 1, 0));
    };
}

HintTarget BodyOf(const Shared<Character>& somebody) {
    return [somebody] { return somebody->GetSpawnedMesh(); };
}

void PointAt(Vec3 placeOnFarm) {
    Bus::TriggerEventGeneric(EventName::SetTutorialArrow, {EventArgSpec(placeOnFarm, {.valueBool = true})});
}

// --- Maps

OverWorldManager& Maps() { return *world::Find<OverWorldManager>(); }

HintRow OpenMap(int land, std::optional<int> market) {
    return {.act =
                [=] {
                    GoHome();
                    GameDataManager::Instance->CurrentSelectedBiomAndMission = {~land, market ? ~*market : 0};
                },
            .press = "InGame/MapButton",
            .next = {HintStep::TRIGGERMAPBUTTON},
            .also = {HintStep::CLOSEACTIONBAR}};
}

HintRows WayTo(MapPlace place, HintStep tap, int nearLand) {
    return {OpenMap(nearLand),
            {.act = [place] { Maps().FlagBiomForHint(-1 - int(place)); },
             .next = {tap},
             .leave = [] { Maps().UnselectFlag(); }}};
}

// --- The team

/// Things of the farm may have the same name.
static Ref<Object> OpenPanel(const char* layout) {
    const auto made = PanelNavigator::Instance->Made(layout);
    return made && made->object().IsActive() ? &made->object() : nullptr;
}

HintRow OpenShowcase() {
    const auto booth = FindRoom("BoothShowcase");
    if (!booth) return {};
    return {.act = Choose(booth),
            .press = "RoomActionBar/Use0",
            .next = {HintStep::OPENBOOTHSHOWCASE},
            .also = {booth->UniqueID}};
}

HintTarget OnCard(const char* button, std::function<Shared<Item>()> member, bool isAlpaca) {
    return [=]() -> Ref<Object> {
        using enum BoothShowcaseEntity::EntityType;
        const auto panel = OpenPanel("BoothShowCase");
        if (!panel) return nullptr;
        for (const auto& card : panel->GetAllInChildren<BoothShowcaseEntity>())
            if (card->m_entityType == (isAlpaca ? Alpaca : Worker) && card->SelectedItem() == member())
                return card->object().Find(button);
        return nullptr;
    };
}

Ref<Object> TeamButtonOf(const Item& member) {
    const auto column = ui::FindShown("TradingMissionInfo/PlayerTeam");
    const auto team = BoothTable::OfPlayer();
    std::vector<const Item*> members;
    for (const auto& worker : team->Worker) members.push_back(worker.get());
    for (const auto& alpaca : team->Alpacas) members.push_back(alpaca.get());
    auto next = members.begin();
    if (column)
        for (Object* button : column->Children())
            if (button->Name() == "Member" && next != members.end() && *next++ == &member) return button;
    return nullptr;
}

// --- Things to put on

/// Told when the marked thing is tapped: its place is free, or taken by another one.
constexpr HintStep ToFreePlace{5}, ToTakenPlace{-5};

HintRow Take(const char* panel, std::function<Shared<Item>()> thing) {
    const auto mark = [panel, thing]() -> Ref<Object> {
        const auto shown = OpenPanel(panel);
        const auto shelf = shown ? shown->GetInChildren<UI_InventoryContainer>() : nullptr;
        const auto wanted = shelf ? thing() : nullptr;
        const auto* marked = wanted ? shelf->ButtonOf(*wanted) : nullptr;
        if (shelf)
            for (const auto& cell : shelf->itemButtons) cell->selectIndex = cell.Get() == marked ? int(ToFreePlace) : 0;
        return marked ? &marked->object() : nullptr;
    };
    return {.press = mark, .next = {ToFreePlace, ToTakenPlace}};
}

HintRow PutOn() { return {.press = "EquipItem/EquipButton", .next = {HintStep::TRIGGEREQUIPITEMBUTTON}}; }

}  // namespace tundrel::hints
