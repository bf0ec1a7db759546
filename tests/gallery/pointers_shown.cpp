#include "core/event_bus.h"
#include "engine/input/picking.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "engine/ui/on_screen.h"
#include "farm/base_room.h"
#include "farm/rooms/selection_behaviour.h"
#include "farm/scene/farm_scene.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "tutorials/ui_tutorial.h"
#include "ui/messages/ui_dialog_panel.h"

using namespace engine;
using namespace tundrel;

namespace {

Ref<Rect> Element(const char* path) {
    const auto found = ui::FindShown(path);
    return found ? found->Get<Rect>() : nullptr;
}

/// Somebody at the gate, and a room for him.
Ref<Object> Alpaca() { return Inventory::Instance().GetAlpacas(false, InventoryOwner::All).at(1)->SpawnedMesh; }
Ref<Object> Office() {
    const auto office = Cast<Building>(Inventory::Instance().GetFirstItem("Office"));
    const auto room = office->SpawnedMesh->Get<BaseRoom>();
    Object& mark = Object::Make("Office");
    mark.SetPosition(room->selectionBehaviour->CenterOfBorder(*room));
    mark.Add<BoxCollider>().Size = {5, 3, 0};
    return &mark;
}

void Light(CutoutHintOption hint) {
    Bus::TriggerEventGeneric(EventName::SetTutorialUIHint, {EventArgSpec(hint, {.valueBool = true})});
}

void HideAll() {
    Bus::TriggerEvent(EventName::CloseAllPanels);
    Bus::TriggerEventGeneric(EventName::SetTutorialUIHint, {EventArg{}});
    Bus::TriggerEventGeneric(EventName::SetTutorialArrow, {EventArgSpec(Vec3(0))});
    Bus::TriggerEventGeneric(EventName::SetTutorialHand, {EventArgSpec(std::vector<Vec3>())});
}

void FingerTaps() { Light({.RectTransform = Element("ShopButton"), .UseFinger = true}); }

void ArrowsAtThree() {
    Light({.RectTransform = Element("MapButton"),
           .Rect2Transform = Element("InventoryButton"),
           .Rect3Transform = Element("TundrelIndicator")});
}

void ButtonInALitRow() {
    Bus::TriggerEvent(EventName::OpenSettingsUI);
    Light({.RectTransform = Element("Settings/Music"),
           .Rect2Transform = Element("Settings/Music/Switch"),
           .PresettedSetting = PresettedSetting::QuestElement});
}

void HandCarries() {
    auto& overlay = *UI_Tutorial::Instance;
    const auto who = Alpaca(), room = Office();
    Light({.RectTransform = overlay.Over(*who), .Rect2Transform = overlay.Over(*room)});
    Bus::TriggerEventGeneric(EventName::SetTutorialHand, {EventArgSpec(std::vector<Vec3>(), {.valueBool = true}),
                                                          EventArgSpec(who), EventArgSpec(room)});
}

void ArrowOnTheFarm() {
    Bus::TriggerEventGeneric(EventName::SetTutorialArrow,
                             {EventArgSpec(Vec3(0), {.valueBool = true}), EventArgSpec(Office())});
}

void LightWhileSamTalks() {
    Light({.RectTransform = Element("ShopButton"), .DisableUIHintArrow = true});
    Bus::TriggerEventGeneric(EventName::OpenDialogUI,
                             {EventArgSpec(Dialog{.CharacterName = "Characters/Sam", .LocaKey = "Dialogs/Intro/1"})});
}

class ShownPointers : public Component {
    void Frame() override {
        if (!FarmScene::Instance || !FarmScene::Instance->IsOpen() || !input::WasPressed("Return")) return;
        constexpr void (*Shows[])() = {FingerTaps,     ArrowsAtThree,      HandCarries,
                                       ArrowOnTheFarm, LightWhileSamTalks, ButtonInALitRow};
        HideAll();
        Shows[m_next++ % std::size(Shows)]();
    }
    std::size_t m_next = 0;
    BOOST_DESCRIBE_CLASS(ShownPointers, (Component), (), (), ())
};

const KnownType<ShownPointers> known;

}  // namespace
