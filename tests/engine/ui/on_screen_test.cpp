#include "engine/ui/on_screen.h"

#include <gtest/gtest.h>

#include "engine/app/headless.h"
#include "engine/input/picking.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"

namespace engine {

/// A list keeps its row template hidden; a panel may have a button that another one has, too.
TEST(OnScreen, APathNamesWhatIsShown) {
    const Headless game;
    const auto add = [](const char* name, Object* parent) -> Object& {
        Object& element = Object::Make(name, parent);
        element.Add<Rect>();
        return element;
    };
    Object& sheet = add("Sheet", nullptr);
    sheet.Add<Canvas>();
    Object& old = add("Shop", &sheet);
    Object& hidden = add("Wood", &old);
    hidden.SetActive(false);
    add("Buy", &hidden);
    Object& wood = add("Wood", &old);
    Object& shelf = add("Shelf", &wood);
    Object& buy = add("Buy", &shelf);
    Object& other = add("Buy", &old);

    EXPECT_EQ(ui::FindShown("Shop/Wood/Buy").Get(), &buy);
    EXPECT_EQ(ui::FindShown("Wood/Buy").Get(), &buy);
    EXPECT_EQ(ui::FindShown("Buy").Get(), &other) << "the last one lies on top";
    EXPECT_FALSE(ui::FindShown("Shop/Metal"));
    wood.SetActive(false);
    EXPECT_FALSE(ui::FindShown("Wood/Buy"));
}

/// "Is the album open?" must not be answered by who teaches how to use it.
TEST(OnScreen, WhoIsOnlyCalledLikeAPanelIsNotShown) {
    const Headless game;
    Object& sheet = Object::Make("Sheet");
    sheet.Add<Canvas>();
    Object& album = Object::Make("Album", &sheet);
    album.Add<Rect>();
    album.SetActive(false);
    Object::Make("Album", &Object::Make("Lessons"));
    EXPECT_FALSE(ui::FindShown("Album"));
    album.SetActive(true);
    EXPECT_EQ(ui::FindShown("Album").Get(), &album);
}

TEST(OnScreen, ThingsOfTheWorldTakeTheAreaOfTheirBox) {
    const Headless game({1280, 720});
    auto& camera = Object::Make("Eye").Add<Camera>();
    camera.Orthographic = true;
    camera.Size = 3.6f;  // 100 pixels for each unit
    camera.object().SetPosition({0, 0, -10});
    Object& sign = Object::Make("Sign");
    sign.SetPosition({1, 1, 0});
    const auto point = ui::AreaOf(sign);
    ASSERT_TRUE(point);
    EXPECT_EQ(point->size, Vec2(0));
    EXPECT_NEAR(point->min.x, 740, 0.1);
    sign.Add<BoxCollider>().Size = {2, 1, 0};
    const auto area = ui::AreaOf(sign);
    EXPECT_NEAR(area->size.x, 200, 0.1);
    EXPECT_NEAR(area->min.y, 410, 0.1);
    sign.SetPosition({30, 0, 0});
    EXPECT_FALSE(ui::AreaOf(sign)) << "nobody sees it there";
}

}  // namespace engine
