#include <gmock/gmock.h>

#include "engine/scene/template.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/draworder_manager.h"
#include "game.h"
#include "items/kinds/alpaca.h"

using namespace tundrel;
using engine::Object;
using testing::ElementsAre;

namespace {

/// Three alpacas, one behind the other.
struct Queue : Game {
    std::vector<engine::Shared<Alpaca>> alpacas;
    std::vector<engine::Ref<engine::Rig>> figures;

    explicit Queue(std::vector<float> places, bool isOnFarm = true) {
        if (!isOnFarm) DraworderManager::Instance->object().Destroy();
        for (const float z : places) {
            Object& view = engine::Template("items/Alpaca").Copy(nullptr, {0, 0, z}, {1, 0, 0, 0});
            const auto alpaca = Alpaca::Create(0, 1, "Alpaca", true, std::nullopt, InventoryOwner::Me);
            alpaca->SetSpawnedMesh(&view);
            view.Get<AlpacaModel>()->SetStatsToMaterial({}, alpaca, false);
            alpacas.push_back(alpaca);
            figures.push_back(view.Get<AlpacaModel>()->GetModelSet().Figure);
        }
    }
    std::vector<int> Orders() {
        std::vector<int> orders;
        for (const auto& figure : figures) orders.push_back(figure ? figure->Order : 0);
        return orders;
    }
};

}  // namespace

TEST(Draworder, TheNearestOfTheFarmLiesOnTop) {
    Queue queue({2.0f, 1.5f, 3.25f});
    PlayFrames(2);
    // each figure takes a step itself, and 50 lie between two of them
    EXPECT_THAT(queue.Orders(), ElementsAre(-251, -200, -302));
    EXPECT_EQ(queue.figures[0]->object().Parent()->Find("GroundShadow")->Get<engine::Visual>()->Order,
              DraworderManager::BehindCharacters);

    queue.alpacas[2]->SpawnedMesh->SetWorldPosition({0, 0, -1});
    queue.alpacas[1]->DestroyItem();
    PlayFrame();
    EXPECT_THAT(queue.Orders(), ElementsAre(-251, 0, -200));
    EXPECT_EQ(DraworderManager::Instance->moveables.size(), 2u);
}

TEST(Draworder, EqualDepthsDontFlicker) {
    Queue queue({1.0001f, 1.0002f, 1.0f});
    PlayFrames(2);
    const auto orders = queue.Orders();
    std::swap(queue.alpacas[0], queue.alpacas[1]);
    PlayFrames(3);
    EXPECT_EQ(queue.Orders(), orders);
    using Element = DraworderManager::SortedElement;
    const Element near{.depth = 1000}, far{.depth = 1001};
    EXPECT_THAT(
        (std::array{near.CompareTo(&far), far.CompareTo(&near), near.CompareTo(&near), near.CompareTo(nullptr)}),
        ElementsAre(-1, 1, 0, 1));
}

TEST(Draworder, ElsewhereTheyOrderThemselves) {
    Queue queue({2.0f, 1.5f, -0.25f}, false);
    PlayFrame();
    EXPECT_THAT(queue.Orders(), ElementsAre(-2200, -1700, 50));
}
