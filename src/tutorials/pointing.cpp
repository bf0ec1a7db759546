#include "tutorials/pointing.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>
#include <utility>

#include "core/calls.h"
#include "core/event_bus.h"
#include "engine/base/clock.h"
#include "engine/input/picking.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/on_screen.h"
#include "farm/base_room.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/dynamic_manager.h"
#include "framework/panel_navigator.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"
#include "tutorials/clear_view.h"
#include "tutorials/ui_tutorial.h"

namespace tundrel {

using namespace engine;
using Gate = UIInputControllerBehaviour;

namespace {

constexpr uint Nobody = std::numeric_limits<uint>::max();

/// Talk, what the game has to say or ask, and the way to diamonds.
constexpr const char* AlwaysAllowed[] = {
    "Dialog",      "Message",         "ValidationPopup", "RedeemPopup",
    "PremiumShop", "PremiumSpecific", "ReviewApp",       "VersionInformationPopup"};

/// An empty list would allow everything: each holds something that nobody can touch.
void LockAll() {
    Gate::AllowAll();
    const Ref<Object> nothing = &PanelNavigator::Instance->object();
    Gate::LockedAllowedUIElement = Gate::LockedAllowed3DUIElement = {nothing};
    Gate::AllowedUniqueInterAction = Gate::AllowedUniqueDrag = Gate::AllowedUniqueDragRoomTarget = {Nobody};
    Gate::PressableType = PressableType::AllLocked;
    Gate::DisableCameraMovement = Gate::DisableClickZoom = Gate::DisableBaseEditing = Gate::DisableSpecialEvent =
        Gate::DisableSalvage = true;
    Gate::AllwaysAllowedUIElement.clear();
    for (const auto* panel : AlwaysAllowed)
        if (const auto made = PanelNavigator::Instance->Made(panel))
            Gate::AllwaysAllowedUIElement.push_back(&made->object());
}

bool IsAlwaysAllowed(const UIPanel& panel) {
    return std::ranges::count(Gate::AllwaysAllowedUIElement, Ref<Object>(&panel.object())) > 0;
}

/// Somebody new, or a present: there is one button, and the arrow is enough.
bool IsParty(const Ref<Object>& thing) {
    static const std::set<std::string> parties{"OpenReward", "BreedingResult", "AlpacaAuctionAnimation"};
    const auto panel = thing ? thing->GetInParents<UIPanel>() : nullptr;
    return panel && parties.contains(panel->object().Name());
}

Ref<Rect> ElementOf(Object& thing) {
    if (const auto own = thing.Get<Rect>()) return own;
    return UI_Tutorial::Instance ? UI_Tutorial::Instance->Over(thing) : nullptr;
}

/// Who waits where he does, near him or the room: the edge of the picture cuts nobody but those who pass.
std::vector<Ref<Object>> Beside(const Character& carried, const Ref<Object>& room) {
    constexpr float Near = 3;
    const auto box = room ? room->GetInChildren<BoxCollider>() : nullptr;
    const auto [low, high] = box ? box->Bounds() : std::pair(Vec3(0), Vec3(0));
    std::vector<Ref<Object>> beside;
    for (const auto& moveable : Inventory::Instance().GetDynamics(InventoryOwner::All)) {
        const auto other = Cast<Character>(moveable);
        if (!other || !other->SpawnedMesh || other.get() == &carried) continue;
        if (NavigationManager::Instance && NavigationManager::Instance->IsWalking(other->UniqueID)) continue;
        const float x = other->SpawnedMesh->WorldPosition().x;
        const bool isNear = std::abs(x - carried.SpawnedMesh->WorldPosition().x) < Near ||
                            (box && x > low.x - Near && x < high.x + Near);
        if (isNear && other->GetPlacedBuilding() == carried.GetPlacedBuilding()) beside.push_back(other->SpawnedMesh);
    }
    return beside;
}

/// Where the room seats him: the first of its places.
std::vector<Vec3> FreePlace(const Character& newcomer, int building) {
    const auto room = BaseRoom::Of(Cast<Building>(Inventory::Instance().GetItemByID(uint(building))));
    if (!room) return {};
    for (const auto& place : dynamic_cast<const Alpaca*>(&newcomer) ? room->AlpacaSlots : room->workerSlots)
        if (!place->assignedDynamic() && place->IsEnterable && room->m_buildingData->Level() >= place->LevelDependency)
            return {place->object().WorldPosition()};
    return {};
}

void ShowLights(const CutoutHintOption& hint) {
    Bus::TriggerEventGeneric(EventName::SetTutorialUIHint, {EventArgSpec(hint, {.valueBool = true})});
}
void HideLights() { Bus::TriggerEventGeneric(EventName::SetTutorialUIHint, EventArgs(EventArg{})); }
void PutArrow(const Ref<Object>& over) {
    Bus::TriggerEventGeneric(EventName::SetTutorialArrow,
                             {EventArgSpec(Vec3(0), {.valueBool = bool(over)}), EventArgSpec(over)});
}
void PutHand(const Ref<Object>& from, const Ref<Object>& to, std::vector<Vec3> place = {}) {
    Bus::TriggerEventGeneric(EventName::SetTutorialHand, {EventArgSpec(std::move(place), {.valueBool = from && to}),
                                                          EventArgSpec(from), EventArgSpec(to)});
}

}  // namespace

void Pointing::Clear() {
    Gate::AllowAll();
    HideLights();
    PutArrow(nullptr);
    PutHand(nullptr, nullptr);
}

bool Pointing::Update(const Step& step, bool isTalking, int sentence) {
    const auto panels = PanelNavigator::Instance;
    if (!panels) return true;
    LockAll();
    m_now = {};
    m_isCarrying = DynamicManager::Instance && DynamicManager::Instance->IsDragging();
    m_isOnTheWay = step.ways > 0;
    for (const auto& pointer : step.pointers) {
        const bool isToPress = pointer.sentence == 0;
        if (isToPress != isTalking && sentence >= pointer.sentence) PointAt(pointer, isToPress);
    }
    if (!isTalking) {
        for (const auto& target : step.allowed)
            if (const auto sight = target->Look()) target->Allow(*sight);
        if (step.carrying) ShowCarrying(*step.carrying);
    }
    const bool hasToDo = step.carrying || std::ranges::count(step.pointers, 0, &Step::Pointer::sentence) > 0;
    const bool isAsked = panels->currentActivePanel && IsAlwaysAllowed(*panels->currentActivePanel);
    const bool isShown = isTalking || !hasToDo || isAsked || !(m_now == Shown{});
    if (m_now == m_shown) return isShown;
    m_shown = m_now;
    Tell();
    return isShown;
}

std::string Pointing::Touched() const {
    const auto& pointer = input::GetPointer();
    const auto isBelow = [&](const Ref<Object>& thing) {
        const auto area = thing ? ui::AreaOf(*thing) : std::nullopt;
        return area && area->Contains(pointer.position);
    };
    if (m_isCarrying) return pointer.isUp && isBelow(m_shown.room) ? m_shown.room->Name() : "";
    if (!pointer.isDown) return "";
    for (const Light& light : m_shown.lights)
        if (light.isToPress && isBelow(light.thing)) return light.thing->Name();
    return isBelow(m_shown.onFarm) ? m_shown.onFarm->Name() : "";
}

/// For a bubble it is who stands below it: the view keeps to his floor.
Pointing::Things Pointing::OnFarm(const Target& target) {
    const auto thing = target->OnFarm(), figure = target->Figure();
    if (!thing) return {};
    return {figure ? figure : thing};
}

void Pointing::PointAt(const Step::Pointer& pointer, bool isToPress) {
    const Target* best = nullptr;
    for (const auto& target : pointer.targets) {
        const auto sight = target->Look();
        if (!sight) continue;
        if (isToPress) target->Allow(*sight);
        if (sight->isInReach || !isToPress) best = &target;
    }
    if (best)
        Show(*best, pointer.form, isToPress);
    else
        ShowTheWay(pointer.targets.back());
}

bool Pointing::Show(const Target& target, PresettedSetting form, bool isToPress) {
    const auto sight = target->Look();
    if (!sight || (isToPress && !sight->isInReach)) return false;
    if (isToPress) target->Allow(*sight);
    if (const auto thing = isToPress ? target->OnFarm() : nullptr) {
        if (const auto things = OnFarm(target); MayMoveView(things)) LeadTo(things);
        m_now.onFarm = thing;
    } else {
        m_now.lights.push_back({sight->thing, form, isToPress});
    }
    return true;
}

/// Over the maps, out of a panel that lies above, or across the farm.
void Pointing::ShowTheWay(const Target& target) {
    const auto& panels = *PanelNavigator::Instance;
    const auto& top = panels.currentActivePanel;
    if (top && IsAlwaysAllowed(*top)) return;
    for (auto way = target->Way(); way; way = (*way)->Way())
        if (Show(*way, {}, true)) return;
    if (top && panels.HasOpenPanels()) {
        const auto cross = top->object().GetInChildren<UICloseButton>();
        Gate::LockedAllowedUIElement.push_back(cross ? &cross->object() : &top->object());
        m_now.lights.push_back({cross ? &cross->object() : &top->object(), {}, true});
        return;
    }
    if (const auto things = OnFarm(target); !things.empty() && !LeadTo(things))
        if (const auto figure = target->Figure()) Beckon(*figure);
}

/// The room as it is on the farm, and him who has the shortest way there: both in view. He stays the one that is meant.
void Pointing::ShowCarrying(const Step::Carrying& carrying) {
    if (carrying.room->Way() || PanelNavigator::Instance->HasOpenPanels()) return ShowTheWay(carrying.room);
    const auto room = carrying.room->OnFarm();
    float shortest = std::numeric_limits<float>::max();
    for (const auto& somebody : carrying.who) {
        const auto figure = somebody->SpawnedMesh;
        if (!figure) continue;
        Gate::AllowedUniqueDrag.push_back(somebody->UniqueID);
        const bool isMeant = figure == m_meant;
        const float way = !room || isMeant ? 0 : std::abs(figure->WorldPosition().x - room->WorldPosition().x);
        if (!m_now.carried || way < shortest) m_now.carried = figure, shortest = way;
    }
    m_meant = m_now.carried;
    if (const int id = carrying.room->Told()) Gate::AllowedUniqueDragRoomTarget.push_back(uint(id));
    const Things ends{m_now.carried, room};
    const auto sight = carrying.room->Look();
    const auto from = m_now.carried ? ui::AreaOf(*m_now.carried) : std::nullopt;
    const Box screen{Vec2(0), ui::ScreenSize()};  // a drop is heard where buttons lie, too
    const bool isFromSeen = from && (screen.Contains(from->center()) || DynamicManager::Instance->IsDragging());
    if (sight && screen.Contains(sight->area.center()) && isFromSeen) {
        if (MayMoveView(ends)) {
            const auto meant = std::ranges::find(carrying.who, m_now.carried, &Character::SpawnedMesh);
            Things all = Beside(**meant, room);
            all.insert(all.begin(), ends.begin(), ends.end());
            LeadTo(all);
        }
        m_now.room = sight->thing;
        m_now.place =
            FreePlace(**std::ranges::find(carrying.who, m_now.carried, &Character::SpawnedMesh), carrying.room->Told());
        for (const auto& lit : {m_now.carried, m_now.room}) m_now.lights.push_back({lit});
        const bool isCutOff = from->min.x < 0 || from->max().x > screen.size.x;
        if (isCutOff && !DynamicManager::Instance->IsDragging()) Beckon(*m_now.carried);
        return;
    }
    const auto figure = std::exchange(m_now.carried, nullptr);
    if (!LeadTo(ends) && figure) Beckon(*figure);
}

bool Pointing::LeadTo(const Things& things) {
    constexpr double OnTheWay = 0.8;
    if (m_isOnTheWay || clock::UnscaledNow() < m_mayLeadAt || DynamicManager::Instance->IsDragging()) return true;
    const auto place = clear_view::Of(things);
    if (!place) return false;
    m_mayLeadAt = clock::UnscaledNow() + OnTheWay;
    LookAt(*place);
    return true;
}

/// Step by step towards the middle of the view, until all of him is seen.
void Pointing::Beckon(Object& figure) {
    constexpr float Speed = 4;
    const Vec3 place = figure.WorldPosition();
    const float way = Camera::Main()->object().WorldPosition().x - place.x, step = Speed * clock::UnscaledDelta();
    figure.SetWorldPosition(place + Vec3(std::clamp(way, -step, step), 0, 0));
}

/// Buttons may still be on their way in. Later on the view stands still, wherever somebody walks.
bool Pointing::MayMoveView(const Things& things) {
    constexpr double Settles = 1.5;
    if (things != m_clear) {
        m_clear = things;
        m_standsAt = clock::UnscaledNow() + Settles;
    }
    return clock::UnscaledNow() < m_standsAt;
}

void Pointing::Tell() const {
    CutoutHintOption hint;
    hint.DisableUIHintArrow = std::ranges::none_of(m_shown.lights, &Light::isToPress);
    const bool areAllToPress = std::ranges::all_of(m_shown.lights, &Light::isToPress);
    Ref<Rect>* const places[] = {&hint.RectTransform, &hint.Rect2Transform, &hint.Rect3Transform};
    for (std::size_t i = 0; i < std::min(m_shown.lights.size(), std::size(places)); ++i) {
        const Light& light = m_shown.lights[i];
        *places[i] = light.thing ? ElementOf(*light.thing) : nullptr;
        if (light.form != PresettedSetting{}) hint.PresettedSetting = light.form;
        if (light.isToPress && !areAllToPress) hint.SpecificArrowID = int(i);
        hint.DisableUIHintCutout |= light.isToPress && IsParty(light.thing);
    }
    hint.RectTransform ? ShowLights(hint) : HideLights();
    PutArrow(m_shown.onFarm);
    PutHand(m_shown.carried, m_shown.room, m_shown.place);
}

}  // namespace tundrel
