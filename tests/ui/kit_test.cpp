#include <gtest/gtest.h>

#include "../engine/ui/stage.h"
#include "engine/assets/bundles.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

std::vector<std::string> TemplatesIn(const std::string& folder) {
    auto names = bundles::Names(archive::Kind::Template);
    std::erase_if(names, [&](const std::string& name) { return !name.starts_with(folder); });
    EXPECT_FALSE(names.empty()) << folder;
    return names;
}

/// The control that a finger at this place means.
const Control* MeantControl(Vec2 at) {
    const auto meant = ui::MeantAt(at);
    return meant ? meant->GetInParents<Control>().Get() : nullptr;
}

}  // namespace

/// However small it is drawn: 7 mm on a phone of 6 inches. Beside another control the nearer one is meant.
TEST(Kit, EveryControlIsAsLargeAsAFinger) {
    int measured = 0;
    for (const auto& name : TemplatesIn("kit/")) {
        Stage stage("<object name='Table'><Rect size='1100,560'/><use template='" + name + "'/></object>");
        stage.Frame();
        for (const auto& control : stage.canvas.GetAllInChildren<Control>()) {
            const auto rect = control->object().Get<Rect>();
            const Vec2 middle = rect->ScreenCenter();
            if (MeantControl(middle) != control.Get()) continue;  // only shows something, such as the dots for pages
            ++measured;
            const Vec2 reach = glm::max(rect->Size(), Vec2(81)) * 0.5f - 1.0f;
            for (const Vec2 way : {Vec2(-1, 0), Vec2(1, 0), Vec2(0, -1), Vec2(0, 1)}) {
                const Control* meant = MeantControl(middle + way * reach);
                EXPECT_TRUE(meant) << name << ".xml: " << control->object().Name() << " is " << rect->Width() << " x "
                                   << rect->Height() << ", and a finger beside it meets nothing";
            }
        }
    }
    EXPECT_GT(measured, 20);
}

TEST(Kit, NoTextIsTooSmallToRead) {
    for (const char* folder : {"kit/", "panels/"})
        for (const auto& name : TemplatesIn(folder))
            for (const auto& text : Template(name).GetAllInChildren<Text>(true))
                EXPECT_GE(text->FontSize(), 18) << name << ".xml: " << text->object().Name();
}
