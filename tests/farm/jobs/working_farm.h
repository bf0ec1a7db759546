#pragma once

#include <string>
#include <vector>

#include "core/unbiased_time.h"
#include "farm/base_room.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "game.h"
#include "game/game_data_manager.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

namespace tundrel {

constexpr GridId Grid(1);
constexpr RoomId Room(3);

/// A floor of rooms that work and creatures that live there.
struct WorkingFarm {
    WorkingFarm() { game.grids().SetGrids({{.GridID = Grid, .gridDimension = {20, 1}}}); }

    engine::Shared<Building> Build(const std::string& type, RoomId cell = Room, uint level = 1) {
        auto room = Building::Create(0, level, type, true, InventoryOwner::Me);
        room->GridID = Grid;
        *room->GridIndicies = {cell};
        room->IsBuilded = true;
        return game.grids().addRoom(room);
    }
    engine::Shared<Alpaca> Settle(RoomId cell = Room) {
        auto alpaca = Alpaca::Create(0, 1, "Alpaca", true, std::nullopt, InventoryOwner::Me);
        alpaca->GridID = Grid;
        alpaca->GridCellIndex = cell;
        alpaca->SetSpawnedMesh(&engine::Object::Make("Alpaca"));
        return alpaca;
    }
    /// It stands there for all to see, and its bubbles show.
    template <class Kind = BaseRoom>
    Kind& Show(const engine::Shared<Building>& building) {
        GameDataManager::IsFarmLoadedAndStyled = [] { return true; };
        auto& body = engine::Object::Make(building->ItemTypeName());
        building->SetSpawnedMesh(&body);
        auto& room = body.Add<Kind>();
        room.m_buildingData = building;
        room.GridID = building->GetGridID();
        room.RoomID = building->GetRoomID();
        return room;
    }
    ~WorkingFarm() { GameDataManager::IsFarmLoadedAndStyled = {}; }

    /// Time is the same for a whole frame.
    static void Wait(double seconds) {
        engine::clock::Sleep(seconds);
        PlayFrame();
    }

    /// Jobs that are there, as they were saved or are known from elsewhere. Times count from now.
    struct Job {
        int begin, seconds, type;
        uint data = 0, data2 = 0;
    };
    void Put(const IDRef& key, const std::vector<Job>& list) {
        Jobs added;
        for (const auto& [begin, seconds, type, data, data2] : list)
            added.push_back(
                {.ST = Now() + begin * DateTime::PerSecond, .MS = seconds, .ET = type, .ED = data, .ED2 = data2});
        jobs.timeCallProcess.timeCallProcess.Set(key, added);
    }
    const Jobs& Of(const IDRef& key) { return jobs.timeCallProcess.timeCallProcess[key]; }
    static int FromNow(std::int64_t ticks) { return int(ToSeconds(ticks - Now())); }

    Game game;
    ProcessManager& jobs = game.jobs();
    const IDRef room = IDRef::Room(Grid, Room);
};

}  // namespace tundrel
