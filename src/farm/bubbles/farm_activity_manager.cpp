#include "farm/bubbles/farm_activity_manager.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/unbiased_time.h"
#include "economy/base_ressources_manager.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/scene/values.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/scene/camera_behavior.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

namespace tundrel {

using namespace engine;

static const KnownType<FarmActivityManager> known;

namespace {

enum Category { Room, Creature };
enum Place { Kitchen, OnlineShop };

auto& Waiting() { return GameDataManager::Instance->activityQueueElements; }

auto IsOf(int type, int category, int subType) {
    return [=](const std::shared_ptr<ActivityQueueElement>& element) {
        return element->EventType == type && element->EventCategory == category && element->SubEventType == subType;
    };
}

int PlaceOf(const Item& room) { return room.ItemTypeName() == "OnlineShop" ? OnlineShop : Kitchen; }

/// Nobody cooks for a full larder.
bool CheckVisable(const ActivityQueueElement& element) {
    if (element.EventCategory != Room || element.EventType != FarmActivityManager::Producing) return true;
    auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    return element.SubEventType == OnlineShop ? purse.AlpacaCoins < purse.GetAlpacaCoinLimit()
                                              : purse.Food < purse.GetFoodLimit();
}

/// The activity itself stays.
void TakeSignAway(const ActivityQueueElement& element) {
    const auto signs = PressableButtonSubmitManager::Instance;
    if (!signs) return;
    if (element.EventCategory == Creature) return signs->RemoveDynamicAcitvityButton(UniqueId(element.UID), false);
    if (const auto room = Cast<Building>(Inventory::Instance().GetItemByID(element.UID)))
        signs->RemoveRoomAcitvityButton(room->GetGridID(), room->GetRoomID(), false);
}

bool IsBeingShorn(const Alpaca& alpaca) {
    const auto room = alpaca.GetPlacedBuilding();
    return room && room->ItemTypeName() == "ShearingRoom" && !alpaca.IsHeroAlpaca();
}

}  // namespace

bool FromText(std::string_view text, ActivitySetup& setup) {
    using engine::FromText;
    for (int* number : {&setup.EventType, &setup.SubType, &setup.EventCategory})
        if (!FromText(NextEntry(text, ':'), *number)) return false;
    setup.ClickableObject = NextEntry(text, ':');
    return FromText(NextEntry(text, ':'), setup.SecsToStart) && FromText(text, setup.SecsToReset);
}

void FarmActivityManager::Created() {
    Instance = this;
    m_globalLockCounter = GlobalLockSecs;  // the first one may come at once
}

/// Signs go with the farm; what waits for its time or its next turn goes on.
void FarmActivityManager::Destroyed() {
    if (GameDataManager::Instance)
        std::erase_if(Waiting(), [](auto& element) { return element->Started && !element->Completed; });
}

// --- Queued

const ActivitySetup* FarmActivityManager::SetupOf(int eventType, int eventCategory) const {
    const auto found = std::ranges::find_if(activityButtons, [&](const ActivitySetup& setup) {
        return setup.EventType == eventType && setup.EventCategory == eventCategory;
    });
    return found == activityButtons.end() ? nullptr : &*found;
}

bool FarmActivityManager::hasTypeInQueue(int eventType, int eventCategory, int subType) const {
    return std::ranges::any_of(Waiting(), IsOf(eventType, eventCategory, subType));
}

void FarmActivityManager::CheckEvent(const Shared<Item>& item, int eventType) {
    if (!item || !opens::FarmActivities.IsReached()) return;
    const auto& type = item->ItemTypeName();
    if (eventType == Producing && Cast<Building>(item) && type != "LumberMill" && type != "RecyclingYard")
        Queue(*item, eventType, Room, PlaceOf(*item));
    const auto alpaca = Cast<Alpaca>(item);
    if (eventType == Shearing && alpaca && !alpaca->IsHeroAlpaca()) Queue(*item, eventType, Creature, 0);
}

void FarmActivityManager::Queue(const Item& item, int eventType, int eventCategory, int subType) {
    if (hasTypeInQueue(eventType, eventCategory, subType)) return;
    const auto* setup = SetupOf(eventType, eventCategory);
    const auto now = UnbiasedTime::GetNetworkTime();
    Waiting().push_back(std::make_shared<ActivityQueueElement>(
        ActivityQueueElement{.UID = item.UniqueID,
                             .StartStamp = now.AddSeconds(setup ? setup->SecsToStart : 0).Ticks,
                             .ResetStamp = now.AddSeconds(setup ? setup->SecsToReset : 0).Ticks,
                             .EventCategory = eventCategory,
                             .EventType = eventType,
                             .SubEventType = subType}));
}

void FarmActivityManager::ResetActivity(const Item& item, int eventType) {
    const bool isRoom = dynamic_cast<const Building*>(&item) != nullptr;
    ResetActivity(eventType, isRoom ? Room : Creature, isRoom ? PlaceOf(item) : 0);
}

void FarmActivityManager::ResetActivity(int eventType, int eventCategory, int subType) {
    const auto found = std::ranges::find_if(Waiting(), IsOf(eventType, eventCategory, subType));
    if (found != Waiting().end()) Waiting().erase(found);
}

void FarmActivityManager::RemoveActivityByID(UniqueId id) {
    const auto found = std::ranges::find_if(Waiting(), [&](auto& element) { return element->UID == uint(id); });
    if (found == Waiting().end()) return;
    const auto element = *found;
    Waiting().erase(found);
    TakeSignAway(*element);
}

// --- Shown

void FarmActivityManager::Frame() {
    const auto grids = BaseGridSystem::Instance;
    if (!PressableButtonSubmitManager::Instance || !grids || grids->baseState != BaseState::BaseIdle) return;
    updateTick += float(clock::Delta());
    m_globalLockCounter += float(clock::Delta());
    if (m_globalLockCounter < GlobalLockSecs || updateTick <= 1) return;
    updateTick = 0;
    const auto now = UnbiasedTime::GetNetworkTime().Ticks;
    std::erase_if(Waiting(), [now](auto& element) { return element->ResetStamp < now; });
    for (const auto& element : std::vector(Waiting())) {
        if (!CheckVisable(*element)) {
            if (element->Started && !element->Completed) {
                element->Started = false;
                TakeSignAway(*element);
            }
            continue;
        }
        if (element->Started || element->StartStamp >= now) continue;
        const auto item = Inventory::Instance().GetItemByID(element->UID);
        const auto body = Cast<ISpawnable>(item);
        if (!item) std::erase(Waiting(), element);
        if (!body || !body->GetSpawnedMesh()) continue;
        element->Started = true;
        element->Completed = false;
        return StartEvent(item, element->EventType);
    }
}

/// The first sign that fits; a kitchen doesn't call with a parcel.
const Object* FarmActivityManager::GetClickableObjectbyType(int eventType, int eventCategory, const Item& item) const {
    const auto found = std::ranges::find_if(activityButtons, [&](const ActivitySetup& setup) {
        if (setup.EventType != eventType || setup.EventCategory != eventCategory) return false;
        if (eventType != Producing || eventCategory != Room) return true;
        return item.ItemTypeName() == (setup.SubType == OnlineShop ? "OnlineShop" : "Kitchen");
    });
    return found == activityButtons.end() ? nullptr : Template("farm/Calls").Find(found->ClickableObject).Get();
}

void FarmActivityManager::StartEvent(const Shared<Item>& item, int eventType) {
    m_globalLockCounter = 0;
    auto& signs = *PressableButtonSubmitManager::Instance;
    const auto alpaca = Cast<Alpaca>(item);
    const auto room = Cast<Building>(item);
    if (alpaca && !IsBeingShorn(*alpaca)) return;
    const auto* sign = GetClickableObjectbyType(eventType, alpaca ? Creature : Room, *item);
    if (!sign) return;
    // One that nobody tapped in time may still hang there
    if (alpaca) signs.RemoveDynamicAcitvityButton(UniqueId(item->UniqueID), false);
    if (room) signs.RemoveRoomAcitvityButton(room->GetGridID(), room->GetRoomID(), false);
    signs.AddActivityPressable(*sign, item, eventType);
}

// --- Tapped

void FarmActivityManager::Complete(int eventType, int eventCategory, int subType) {
    const auto found = std::ranges::find_if(Waiting(), IsOf(eventType, eventCategory, subType));
    if (found != Waiting().end()) (*found)->Completed = true;
}

/// The view goes there, and comes back when the game is over.
static void LookAt(const Item& where) {
    constexpr float Distance = 6;
    const auto* spawnable = dynamic_cast<const ISpawnable*>(&where);
    const auto body = spawnable ? spawnable->GetSpawnedMesh() : nullptr;
    const auto view = world::Find<CameraBehavior>();
    if (!body || !view) return;
    const auto* room = dynamic_cast<const Building*>(&where);
    const Vec2 middle = room ? room->GetRoomGridCenterPosition() : Vec2(0, 1);
    view->Visit(Vec3(Vec2(body->WorldPosition()) + middle, -Distance));
}

void FarmActivityManager::TriggerFarmActivity(const Shared<Item>& item, int eventType) {
    if (const auto room = Cast<Building>(item); room && eventType == Producing) {
        const bool isKitchen = room->ItemTypeName() == "Kitchen";
        if (!isKitchen && room->ItemTypeName() != "OnlineShop") return;
        LookAt(*item);
        Bus::TriggerEventGeneric(isKitchen ? EventName::OpenKitchenPanel : EventName::OpenOnlineShopPanel,
                                 {EventArgSpec(room)});
        Complete(eventType, Room, PlaceOf(*room));
    }
    if (const auto alpaca = Cast<Alpaca>(item); alpaca && eventType == Shearing && IsBeingShorn(*alpaca)) {
        LookAt(*item);
        Bus::TriggerEventGeneric(EventName::OpenAlpacaShearingPanel, {EventArgSpec(alpaca)});
        Complete(eventType, Creature, 0);
    }
}

}  // namespace tundrel
