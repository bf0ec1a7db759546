#include <gtest/gtest.h>

#include "engine/scene/world.h"
#include "engine/ui/events.h"
#include "framework/ui_input_controller.h"

namespace tundrel {

using engine::Object;
using Gate = UIInputControllerBehaviour;

static Object& Button(const char* name, Object* parent = nullptr) {
    Object& button = Object::Make(name, parent);
    button.Add<engine::PointerEvents>().On(engine::PointerEvent::Kind::Click, [](auto&) {});
    Object::Make("Label", &button);
    return button;
}

TEST(GuidedSteps, LeaveOnlyTheirButtonToThePlayer) {
    engine::world::Reset();
    Object &panel = Object::Make("Menu"), &a = Button("A"), &b = Button("B"), &inMenu = Button("C", &panel);
    EXPECT_TRUE(Gate::MayPress(b));
    Gate::LockedAllowedUIElement = {&a};
    Gate::AllwaysAllowedUIElement = {&panel};
    EXPECT_TRUE(Gate::MayPress(a));
    EXPECT_TRUE(Gate::MayPress(a.Child(0))) << "its label means the button";
    EXPECT_FALSE(Gate::MayPress(b));
    EXPECT_TRUE(Gate::MayPress(inMenu.Child(0)));
    Gate::BlockedUIElement = {&inMenu};
    EXPECT_FALSE(Gate::MayPress(inMenu));
    a.DestroyNow();
    EXPECT_TRUE(Gate::MayPress(b)) << "a button that has gone locks nobody out";
    Gate::AllowAll();
    EXPECT_TRUE(Gate::MayPress(inMenu));
    Gate::AllwaysAllowedUIElement.clear();
}

}  // namespace tundrel
