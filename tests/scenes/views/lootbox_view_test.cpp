#include <gmock/gmock.h>

#include "engine/scene/template.h"
#include "flow/game_start.h"
#include "scenes/audio_manager.h"
#include "scenes/views/lootbox_animated_object_behavior.h"
#include "support/frames.h"

using namespace tundrel;

namespace {

constexpr auto Boxes = R"(
<object name="Boxes">
  <LootboxAnimatedObjectBehavior LeagueBoxMaterials="#FFD700; #C0C0C0" LeagueBoxMeshes="Trims"/>
  <object name="MysteryBoxObj" active="false"><object name="Body"><Animator/></object></object>
  <object name="SupplyCrateObj"><object name="Body"/></object>
  <object name="LeagueBoxObj" active="false">
    <object name="Trims"><object name="Trim"><SpriteRenderer/></object></object>
  </object>
</object>)";

}  // namespace

TEST(LootboxView, ShowsAndSoundsLikeItsType) {
    auto& boxes = engine::ReadTemplate(Boxes, "boxes").Copy();
    const auto view = boxes.Get<LootboxAnimatedObjectBehavior>();
    const auto shown = [&] {
        std::string names;
        for (const auto* box : boxes.Children())
            if (box->IsActiveSelf()) names += box->Name();
        return names;
    };
    const auto& trim = boxes.Find("Trim")->Get<engine::SpriteRenderer>();
    for (const auto& [type, box] : {std::pair("Mystery Box", "MysteryBoxObj"),
                                    {"LeagueChest_2", "LeagueBoxObj"},
                                    {"LeagueChest", ""},
                                    {"Supply Crate", "SupplyCrateObj"},
                                    {"Sofa", ""}}) {
        view->switchLootboxAnimation(type);
        EXPECT_EQ(shown(), box) << type;
    }
    EXPECT_FLOAT_EQ(trim->Tint.r, 0xC0 / 255.f);
    view->switchLootboxAnimation("LeagueChest_4");  // without a colour of its own it is like the first
    EXPECT_FLOAT_EQ(trim->Tint.r, 1);

    StartServices();
    view->playLootboxSpecificSound_BuildUp("VIP Chest");
    view->playLootboxSpecificSound_Reveal("VIP Chest");
    view->playLootboxSpecificSound_Reveal("Sofa");
    EXPECT_THAT(engine::audio::Heard(), testing::UnorderedElementsAre("sounds/buildup_4", "sounds/reveal_4"));
}
