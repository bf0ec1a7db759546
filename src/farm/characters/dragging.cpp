#include <algorithm>
#include <cmath>
#include <utility>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/tell_player.h"
#include "engine/base/clock.h"
#include "engine/input/picking.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/on_screen.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/carrying.h"
#include "farm/characters/greeting.h"
#include "farm/characters/human_model.h"
#include "farm/characters/pet_model.h"
#include "farm/dynamic_manager.h"
#include "farm/edit/drag_preview.h"
#include "farm/rooms/types/booth_showcase_room.h"
#include "farm/scene/camera_behavior.h"
#include "farm/scene/farm_scene.h"
#include "framework/ui_input_controller.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"

// Taps on characters, and carrying them from room to room.
namespace tundrel {

using engine::Ref;
using engine::Shared;
using engine::Vec3;
using Buildings = std::vector<Shared<Building>>;

// --- Who is under the finger

namespace {

/// Who has just been carried is there where he is seen.
Ref<engine::BoxCollider> ColliderOf(const Character& character) {
    const auto& figure = *character.SpawnedMesh;
    if (const auto picture = DragPreview::PictureOf(figure)) return picture->GetInChildren<engine::BoxCollider>();
    if (const auto alpaca = figure.GetInChildren<AlpacaModel>()) return alpaca->ClickCollider();
    if (const auto human = figure.GetInChildren<HumanModel>()) return human->ClickCollider;
    const auto pet = figure.GetInChildren<PetModel>();
    return pet ? pet->ClickCollider : nullptr;
}

engine::Ray PointerRay() { return engine::Camera::Main()->ScreenRay(engine::input::GetPointer().position); }

bool IsAllowed(const std::vector<uint>& allowed, uint id) { return allowed.empty() || std::ranges::count(allowed, id); }

/// Who is seen from afar is smaller than a finger: one beside him will do.
bool IsUnderFinger(const engine::BoxCollider& collider) {
    const float finger = 0.05f * engine::ui::ScreenSize().y;
    const auto area = engine::ui::AreaOf(collider.object());
    return area &&
           engine::Box{area->min - finger, area->size + 2 * finger}.Contains(engine::input::GetPointer().position);
}

/// The one that is meant: a finger goes for somebody's middle, so who strolls past before him counts for less.
template <class Condition>
Shared<Character> Touched(Condition isMeant, bool isBesideEnough = false) {
    constexpr float Depth = 0.3f;  // against what lies beside
    const auto ray = PointerRay();
    Shared<Character> nearest;
    float distance = std::numeric_limits<float>::max();
    for (const auto& moveable : Inventory::Instance().GetDynamics(InventoryOwner::All)) {
        const auto character = engine::Cast<Character>(moveable);
        if (!character || !character->SpawnedMesh || !isMeant(*character)) continue;
        const auto collider = ColliderOf(*character);
        const auto hit = collider ? collider->Hit(ray) : std::nullopt;
        const float beside =
            hit ? std::abs(hit->point.x - collider->object().WorldPosition().x - collider->Center.x) : 0;
        const float far = hit ? beside + Depth * hit->distance : distance;
        if (far < distance) nearest = character, distance = far;
        if (!nearest && isBesideEnough && collider && IsUnderFinger(*collider)) nearest = character;
    }
    return nearest;
}

EventArg NameAndID(const Item& item) { return {.ID = int(item.UniqueID), .valueString = item.ItemTypeName()}; }

}  // namespace

/// The stall itself, where nobody stands in the way.
static bool ClickOnBooth() {
    const auto room = BaseRoom::Of(Booth::GetShowcase());
    const auto showcase = room ? room->object().Get<BoothShowcaseRoom>() : nullptr;
    if (!showcase || !showcase->ClickCollider || !showcase->ClickCollider->Hit(PointerRay())) return false;
    const uint id = showcase->GetUniqueBoothID();
    const auto table = BoothTable::OfPlayer();
    if (!table->Booth || !IsAllowed(UIInputControllerBehaviour::AllowedUniqueInterAction, id)) return false;
    Bus::TriggerEventGeneric(EventName::OpenBoothUI, {EventArgSpec(table)});
    TellLesson(id);
    TellHint(id);
    return true;
}

bool DynamicManager::ClickOnDynamic() {
    const auto touched = Touched([](const Character& character) {
        return IsAllowed(UIInputControllerBehaviour::AllowedUniqueInterAction, character.UniqueID);
    });
    if (!touched) return ClickOnBooth();
    Greeting::Of(*touched);
    if (const auto alpaca = engine::Cast<Alpaca>(touched)) {
        Bus::TriggerEventGeneric(EventName::OpenAlpacaUI, {EventArgSpec(alpaca, NameAndID(*alpaca))});
        TellLesson(alpaca->UniqueID);
    } else if (const auto worker = engine::Cast<Worker>(touched)) {
        Bus::TriggerEventGeneric(EventName::OpenHumanUI, {EventArgSpec(worker, NameAndID(*worker))});
    } else if (const auto pet = engine::Cast<Pet>(touched)) {
        Bus::TriggerEventGeneric(EventName::OpenPetUI, {EventArgSpec(pet, NameAndID(*pet))});
    }
    TellHint(touched->UniqueID);
    return true;
}

// --- In the hand

/// In lessons, too, the finger has to rest: what they teach must work on the farm.
void DynamicManager::SelectDynamicForDrag() {
    constexpr float TIME_TO_DRAGGING = 0.2f, TIME_TO_DRAGGING_TUTORIAL = 0.05f;
    const auto isMeant = [](const Character& character) {
        return character.IsDragable() && IsAllowed(UIInputControllerBehaviour::AllowedUniqueDrag, character.UniqueID);
    };
    const auto touched = Touched(isMeant, IsTaught());
    if (!touched) {
        selectingTime = 0;
        return;
    }
    if (touched == selectForDragMovable) selectingTime += engine::clock::Delta();
    selectForDragMovable = touched;
    if (selectingTime <= (IsTaught() ? TIME_TO_DRAGGING_TUTORIAL : TIME_TO_DRAGGING)) return;
    DraggingMoveable = touched;
    SpawnedDragObject = &engine::Template("farm/DragPreview").Copy();
    SpawnedDragObject->Get<DragPreview>()->InitPreview(touched);
    dragTime = 0;
    DragProxyForMovement(engine::input::GetPointer().position);
}

void DynamicManager::EndPress(bool hasMoved) {
    const bool isToBeCarried = !UIInputControllerBehaviour::AllowedUniqueDragRoomTarget.empty();  // a tap won't do
    if (selectForDragMovable && (hasMoved || isToBeCarried)) carrying::TellHow();
    selectForDragMovable = nullptr;
    selectingTime = 0;
}

/// First he hangs right under the finger; then he comes out from behind it, further when one looks from afar.
void DynamicManager::DragProxyForMovement(engine::Vec2 pointer) {
    constexpr float DragDelay = 0.05f, DragPosTime = 0.25f;
    constexpr Vec3 CursorProxyOffset(0, -1, -0.5f), CursorShadowOffsetOverTimeMin(0, -0.4f, -0.5f),
        CursorShadowOffsetOverTimeMax(0, 0.4f, -0.5f);
    if (!SpawnedDragObject) {
        dragTime = 0;
        return;
    }
    dragTime += engine::clock::Delta();
    const auto view = engine::world::Find<CameraBehavior>();
    const float zoom = view ? std::clamp(view->GetZoomPercentage(), 0.0f, 1.0f) : 0;
    const Vec3 settled = glm::mix(CursorShadowOffsetOverTimeMin, CursorShadowOffsetOverTimeMax, zoom);
    const float share = std::clamp((dragTime - DragDelay) / DragPosTime, 0.0f, 1.0f);
    const auto hit = engine::OnPlane(engine::Camera::Main()->ScreenRay(pointer), 0);
    if (!hit.ahead) return;
    DragOriginPos = hit.point;
    SpawnedDragObject->SetWorldPosition(DragOriginPos + glm::mix(CursorProxyOffset, settled, share));
}

void DynamicManager::StopDrag(std::optional<Vec3> place) {
    DraggingMoveable = selectForDragMovable = nullptr;
    selectingTime = dragTime = 0;
    if (const auto carried = std::exchange(SpawnedDragObject, nullptr)) carried->Get<DragPreview>()->LetGo(place);
}

// --- Into a room

/// There is no bed for one more.
static bool IsFull(const Character& character) {
    const auto& inventory = Inventory::Instance();
    return dynamic_cast<const Alpaca*>(&character)
               ? inventory.GetFarmAlpacaCount() >= inventory.GetAlpacaSize()
               : int(inventory.GetWorker(InventoryOwner::Me).size()) >= inventory.GetWorkerSize();
}

void DynamicManager::MoveDynamic(const Shared<Building>& newRoom, bool moveDraged) {
    if (!moveDraged) return;
    const auto character = std::exchange(DraggingMoveable, nullptr);
    const auto room = BaseRoom::Of(newRoom);
    if (room && character) {
        const auto alpaca = engine::Cast<Alpaca>(character);
        const bool isNew = character->Owner() != InventoryOwner::Me;
        if (isNew && IsFull(*character)) {
            SetFarmState(BaseState::BaseIdle);
            return TellInPanel(alpaca ? "AlpacaLimitReached" : "EmployeeLimitReached");
        }
        const auto before = character->GetPlacedBuilding();
        if (alpaca && !isNew && before && before->ItemTypeName() == "Entrance") {
            if (const auto entrance = BaseRoom::Of(before)) entrance->RemoveAlpacaFromRoom(*alpaca);
            alpaca->SetRoomIndex(-1);
        }
        room->SetDynamicToRoom(character, false, SpawnedDragObject ? DragOriginPos : Vec3(0), nullptr);
        if (alpaca && newRoom->ItemTypeName() == "BoothShowcase") room->SortAlpaca();
        if (isNew) character->ChangeOwner(InventoryOwner::Me, true);
        if (isNew && alpaca) Bus::TriggerEvent(EventName::UpdateAlpacaCount);
        if (before) Bus::TriggerEvent(EventName::UpdateUI);
        if (alpaca) Bus::TriggerEventGeneric(EventName::DropDynamic, EventArgs(EventArg{.ID = int(alpaca->UniqueID)}));
        TellLesson(character->UniqueID);
        StopDrag(room->PlaceOf(*character));
    }
    Inventory::Instance().SaveInventory(false);
    SetFarmState(BaseState::BaseIdle);
}

// --- Where there is room

Buildings DynamicManager::GetFreeSpacesForMoveable(const Character& character) const {
    const bool isAlpaca = dynamic_cast<const Alpaca*>(&character) != nullptr;
    auto buildings = Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All);
    std::erase_if(buildings, [&](auto& building) {
        const auto room = BaseRoom::Of(building);
        return !room || !FarmScene::IsInSight(*building) ||
               std::ranges::none_of(isAlpaca ? room->AlpacaSlots : room->workerSlots, [&](auto& slot) {
                   return !slot->assignedDynamic() && slot->IsEnterable && building->Level() >= slot->LevelDependency;
               });
    });
    return buildings;
}

/// The best ones first; equally good ones stay in their order.
template <class Grade>
static Buildings Sorted(Buildings buildings, Grade grade) {
    std::ranges::stable_sort(buildings, {}, [&](auto& building) { return grade(building->ItemTypeName()); });
    return buildings;
}

Buildings DynamicManager::GetPrioritySortedAlpacaBuilding(const Alpaca& alpaca) const {
    return Sorted(GetFreeSpacesForMoveable(alpaca), [](const std::string& type) {
        if (Building::IsField(type)) return 0;
        if (type == "Stable") return 1;
        return Inventory::Instance().GetBuildingType(type) == BuildingType::Field ? 2 : 3;
    });
}

Buildings DynamicManager::GetPrioritySortedWorkerBuilding(const Worker& worker) const {
    return Sorted(GetFreeSpacesForMoveable(worker), [](const std::string& type) {
        if (type == "Office") return 0;
        if (type == "LivingQuarter") return 1;
        if (Inventory::Instance().GetBuildingType(type) == BuildingType::Farmhouse) return 2;
        return Building::IsField(type) ? 4 : 3;
    });
}

}  // namespace tundrel
