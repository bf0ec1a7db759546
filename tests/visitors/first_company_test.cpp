#include "visitors/first_company.h"

#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "engine/render/rig.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/on_screen.h"
#include "farm/base_room.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/human_model.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "support/new_farm.h"
#include "ui/messages/ui_dialog_panel.h"

namespace tundrel {

using namespace engine;

namespace {

template <class Model>
std::vector<Ref<Model>> Shown() {
    std::vector<Ref<Model>> all;
    for (Object* root : world::Roots())
        for (const auto& model : root->GetAllInChildren<Model>()) all.push_back(model);
    return all;
}

}  // namespace

/// The first picture of the farm, on a tablet, a usual phone and a long one.
TEST(FirstCompany, NobodyStandsBehindAButton) {
    for (const Vec2 screen : {Vec2(1024, 768), Vec2(1280, 720), Vec2(1600, 720)}) {
        Headless game(screen);
        OpenFarm(game);
        std::vector<Box> people;
        for (const auto& alpaca : Shown<AlpacaModel>()) people.push_back(*ui::AreaOf(alpaca->object()));
        for (const auto& human : Shown<HumanModel>()) people.push_back(*ui::AreaOf(human->object()));
        EXPECT_GE(people.size(), 5u) << "two alpacas and a helper at the gate, Otto and Sam";
        for (const char* name : {"MapButton", "InventoryButton", "BuildingButton", "ShopButton"}) {
            const auto button = ui::FindShown(name);
            ASSERT_TRUE(button) << name;
            const Box area = *ui::AreaOf(*button);
            for (const Box& body : people) {
                const bool meets = body.min.x < area.max().x && body.max().x > area.min.x &&
                                   body.min.y < area.max().y && body.max().y > area.min.y;
                EXPECT_FALSE(meets) << name << " on " << screen.x << " x " << screen.y;
            }
        }
    }
}

struct FirstDay : NewFarm {};

TEST_F(FirstDay, SamStandsBeforeWhateverIsBuilt) {
    game.Run(0.5);
    const auto sam = world::Find<Friend>();
    ASSERT_TRUE(sam);
    const auto scaffold = Template("farm/BuildingSite").GetInChildren<SpriteRenderer>(true);
    EXPECT_GT(sam->object().GetInChildren<Rig>()->Order, scaffold->Order);
}

/// He runs over to a room that is ready. A talk hides him wherever he is then.
TEST_F(FirstDay, SamIsHomeAfterATalkThatEndsHisFeast) {
    game.Run(0.5);
    const auto sam = world::Find<Friend>();
    const Vec3 home = sam->object().WorldPosition(), feast = home + Vec3(4, 0, 0);
    sam->RunToCheer({feast}, 1);
    game.Run(1.5);
    EXPECT_LT(glm::distance(sam->object().WorldPosition(), feast), 0.1f);
    Bus::TriggerEventGeneric(EventName::OpenDialogUI,
                             {EventArgSpec(Dialog{.CharacterName = "Characters/Sam", .LocaKey = "Look!"})});
    game.Run(0.5);
    EXPECT_LT(glm::distance(sam->object().WorldPosition(), home), 0.1f);
    EXPECT_TRUE(sam->Guest()) << "he comes to the next one, too";
}

/// Lessons count who is there: the two are no more than a picture.
TEST_F(FirstDay, OttoLeavesTheOfficeToWhoeverWorksThere) {
    auto& inventory = Inventory::Instance();
    const std::size_t alpacas = Shown<AlpacaModel>().size(), people = Shown<HumanModel>().size();
    EXPECT_EQ(alpacas, inventory.GetAlpacas(false, InventoryOwner::All).size() + 1);
    EXPECT_EQ(people, inventory.GetWorker(InventoryOwner::All).size() + 1);

    const auto office = Cast<Building>(inventory.GetFirstItem("Office"));
    const auto helper = inventory.GetWorker(InventoryOwner::All).at(0);
    BaseRoom::Of(office)->SetDynamicToRoom(helper, true, Vec3(0), {});
    game.Run(0.5);
    EXPECT_EQ(Shown<AlpacaModel>().size(), alpacas - 1);
    EXPECT_EQ(Shown<HumanModel>().size(), people - 1);
}

/// The first words are about those at the gate.
TEST_F(FirstDay, WhoeverIsTalkedAboutStandsAboveThePaper) {
    Bus::TriggerEventGeneric(EventName::OpenDialogUI,
                             {EventArgSpec(Dialog{.CharacterName = "Characters/Sam", .LocaKey = "Look!"})});
    game.Run(0.5);
    const float paper = ui::AreaOf(*ui::FindShown("Dialog/Ground"))->max().y;
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, InventoryOwner::All))
        EXPECT_GT(ui::AreaOf(*alpaca->SpawnedMesh)->min.y, paper) << alpaca->Name;
    for (const auto& human : Shown<HumanModel>())
        if (const auto area = ui::AreaOf(human->object()))  // the view may not have reached her yet
            EXPECT_GT(area->min.y, paper) << "only Mary: nobody stands twice";
}

}  // namespace tundrel
