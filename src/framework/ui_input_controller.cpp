/*
 * Decides whether a press or drag may go through, using static lists that guided steps fill.
 * GuardPresses installs both gates; the press gate first refuses the surplus tap after a talk,
 * then asks MayPress. AllowAll lifts the locks and also runs on a world reset.
 */
#include "framework/ui_input_controller.h"

#include <algorithm>

#include "engine/scene/world.h"
#include "engine/ui/events.h"
#include "framework/talk_taps.h"

namespace tundrel {

/// Steps that end with their game leave nothing locked in the next one.
static const engine::world::OnReset s_onReset(UIInputControllerBehaviour::AllowAll);

// AllwaysAllowedUIElement is not touched here and keeps its entries.
void UIInputControllerBehaviour::AllowAll() {
    LockedAllowedUIElement = BlockedUIElement = LockedAllowed3DUIElement = {};
    AllowedUniqueInterAction = AllowedUniqueDrag = AllowedUniqueDragRoomTarget = {};
    AllowedGridCellsTarget = {};
    AllowedBuildingRoomTarget = {};
    PressableType = tundrel::PressableType::NoneLocked;
    DisableCameraMovement = DisableClickZoom = DisableBaseEditing = DisableSpecialEvent = DisableSalvage = false;
}

void UIInputControllerBehaviour::GuardPresses() {
    engine::ui::SetPressGate([](engine::Object& topmost) { return !IsTapTooMany() && MayPress(topmost); });
    // One entry is enough to stop drags, even on the allowed element itself.
    engine::ui::SetDragGate([](const engine::Object&) { return LockedAllowedUIElement.empty(); });
}

/// A button is meant by whatever is drawn on it.
static const engine::Object& Pressed(const engine::Object& topmost) {
    const auto takesClicks = [](const engine::Object& element) {
        return std::ranges::any_of(element.GetAll<engine::PointerTarget>(),
                                   [](auto& target) { return target->Takes(engine::PointerEvent::Kind::Click); });
    };
    for (const auto* element = &topmost; element; element = element->Parent())
        if (takesClicks(*element)) return *element;
    return topmost;
}

bool UIInputControllerBehaviour::MayPress(const engine::Object& topmost) {
    // Dead elements go first: a list whose elements are all gone would otherwise still count as a
    // lock and refuse nearly every press.
    std::erase_if(LockedAllowedUIElement, [](auto& element) { return !element; });
    const auto& pressed = Pressed(topmost);
    const auto holds = [&](const Elements& list) {
        return std::ranges::any_of(list, [&](auto& own) { return own == &pressed || own == &topmost; });
    };
    const auto isInside = [&](auto& panel) { return panel && topmost.IsInside(*panel); };
    // If only a button is allowed, a tap on its label passes, because Pressed climbs from the
    // label to the button. BlockedUIElement is asked last and wins over both allowing lists.
    if (!LockedAllowedUIElement.empty() && !holds(LockedAllowedUIElement) &&
        std::ranges::none_of(AllwaysAllowedUIElement, isInside))
        return false;
    return !holds(BlockedUIElement);
}

}  // namespace tundrel
