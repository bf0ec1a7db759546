#pragma once

#include <string>
#include <vector>

#include "core/unbiased_time.h"
#include "farm/new_farm.h"
#include "game.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

namespace tundrel {

constexpr GridId Barn(1), House(2);

/// Both grids of a new farm, with just the rooms that a test puts up.
struct FarmWithRooms {
    Game game;
    BaseGridSystem& grids = game.grids();

    engine::Shared<Building> Build(const std::string& type, GridPos cell, GridId grid = House, uint level = 1) {
        auto room = Building::Create(0, level, type, true, InventoryOwner::Me);
        room->GridID = grid;
        for (int i = 0; i < game.inventory().GetTypeSlotSize(type); ++i)
            room->GridIndicies->push_back(grids.GetCellID(cell.x + i, cell.y, grid));
        room->IsBuilded = true;
        grids.addRoom(room);
        grids.SetCells(room, CellState::Occupied);
        grids.SetMeshToGridPos(room, {});
        return room;
    }
    engine::Shared<Alpaca> Settle(const engine::Shared<Building>& room) {
        auto alpaca = Alpaca::Create(0, 1, "Alpaca", true, std::nullopt, InventoryOwner::Me);
        alpaca->GridID = room->GridID;
        alpaca->GridCellIndex = room->GetRoomID();
        alpaca->SetSpawnedMesh(&engine::Object::Make("Alpaca"));
        return alpaca;
    }
    /// Jobs that begin now, one after the other.
    void Begin(const IDRef& key, const std::vector<std::pair<int, int>>& typesAndSeconds) {
        Jobs jobs;
        auto begin = UnbiasedTime::GetNetworkTime().Ticks;
        for (const auto& [type, seconds] : typesAndSeconds) {
            jobs.push_back({.ST = begin, .MS = seconds, .ET = type});
            begin = jobs.back().EndTicks();
        }
        game.jobs().timeCallProcess.timeCallProcess.Set(key, jobs);
    }
    static IDRef KeyOf(const engine::Shared<Building>& room) {
        return IDRef::Room(room->GetGridID(), room->GetRoomID());
    }
};

}  // namespace tundrel
