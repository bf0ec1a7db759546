#include <gmock/gmock.h>

#include "data/game_data.h"
#include "economy/gamedata_handler.h"
#include "game.h"
#include "items/kinds/building.h"

namespace tundrel {

/// Every slot has four steps beyond the first; step n needs a room of level n.
class RoomSlots : public testing::Test {
protected:
    Game game;
    std::shared_ptr<GameData> data = std::make_shared<GameData>();

    void SetUp() override {
        for (int step = 0; step <= 4; ++step) {
            const auto slots = [&](std::size_t count, ResourceType price) {
                const std::string exchange = "8W:" + std::to_string(step) + "Y";
                return std::vector<SubUpgradeModul>(count, {price, step, exchange, step * 10, float(step) * 0.5f});
            };
            SubUpgradeInfoData row;
            row.StorageData.InfoData = slots(8, ResourceType::Wood);
            row.KnitteryData.InfoData = slots(7, ResourceType::Food);
            row.SpindleData.InfoData = slots(4, ResourceType::Metal);
            data->SubUpgradeInfo.SubUpgradeInfoData.Add(uint(step), row);
        }
        for (const char* type : {"Storage", "Knittery"})
            data->SubgradeCostRoomInfo.SubgradeCostRoomInfoData.Add(
                type, {{{1, {100, 10, 0, 0}}, {2, {200, 20, 0, 0}}, {3, {300, 30, 0, 0}}}});
        GamedataHandler::SetGameData(data);
    }
    static engine::Shared<Building> Room(const char* type, uint level, int step) {
        auto room = Building::Create(0, level, type, true, InventoryOwner::Me);
        room->roomInformation->SubUpgrades.assign(std::size_t(SlotLookups::GetArraySize(*room)), step);
        return room;
    }
};

TEST_F(RoomSlots, StorageHoldsOnlyWhatItsLevelAllows) {
    EXPECT_EQ(GamedataHandler::GetStorageValueInfo(*Room("Storage", 2, 2)).GoldCapacity, 2 * 20);
    EXPECT_EQ(GamedataHandler::GetStorageValueInfo(*Room("Storage", 2, 3)).MetalCapacity, 2 * 20);
    const auto ahead = GamedataHandler::GetProductValueInfo(*Room("Knittery", 2, 3));  // others may be ahead
    EXPECT_EQ(ahead.Product1MaxItemLevel, 30);
    EXPECT_EQ(ahead.HumanMultiplier, 1.5f);
    EXPECT_ANY_THROW(GamedataHandler::GetProductValueInfo(*Room("Storage", 1, 1)));
    EXPECT_ANY_THROW(GamedataHandler::GetStorageValueInfo(*Room("Kitchen", 1, 1)));
}

TEST_F(RoomSlots, ARoomWithSlotsOfAnotherTypeGetsTheBestOfItsLevel) {
    const auto storage = Room("Storage", 3, 0);
    storage->roomInformation->SubUpgrades = {1, 1};
    EXPECT_EQ(GamedataHandler::GetStorageValueInfo(*storage).FoodCapacity, 2 * 30);
    EXPECT_EQ(storage->roomInformation->SubUpgrades, std::vector(8, 3));
    EXPECT_THAT(FileBasedPrefs::GetString(Inventory::SaveKey).value(), testing::HasSubstr("[3,3,3,3,3,3,3,3]"));
}

TEST_F(RoomSlots, TheStepIntoTheNextLevelCostsWhatThatLevelCosts) {
    const auto price = [](const Building& room) { return GamedataHandler::GetSubgradeCost(room, 0); };
    EXPECT_EQ(price(*Room("Storage", 2, 1)), std::pair(ResourceType::Wood, 20));
    EXPECT_EQ(price(*Room("Storage", 2, 2)), std::pair(ResourceType::Wood, 30));
    EXPECT_EQ(price(*Room("Storage", 3, 3)), std::pair(ResourceType::Wood, 30)) << "there is no further level";
    EXPECT_EQ(price(*Room("Knittery", 2, 1)), std::pair(ResourceType::AlpacaCoin, 0)) << "food stands for nothing";
    EXPECT_EQ(GamedataHandler::GetSlotUpgradeSteps(0, 2, *Room("Storage", 2, 2)), std::pair(1, 1));
    EXPECT_EQ(GamedataHandler::GetSubgradeCostRoomInfoData(*Room("Storage", 2, 4), 0, 1), nullptr);
}

TEST_F(RoomSlots, TheSpindleSaysHowMuchWoolMakesHowMuchYarn) {
    const auto spindle = Room("Spindle", 4, 2);
    const auto now = GamedataHandler::GetSpindleValueInfo(*spindle);
    EXPECT_EQ(now.WoolCost, 8);
    EXPECT_EQ(now.YarnResult, 2);
    EXPECT_EQ(now.TimeReduce, 2.0f);
    EXPECT_EQ(GamedataHandler::GetSpindleValueInfo(*spindle, 1).YarnResult, 3);
}

}  // namespace tundrel
