#include "items/grid_setup.h"

#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/data/json.h"

namespace tundrel {

std::vector<GridShape> LoadGrids() {
    const auto text = engine::bundles::Text("newgame/Grids");
    const auto record = text ? engine::json::Read<NewGrids>(*text) : std::nullopt;
    if (!record) engine::log::Error("newgame/Grids can't be read");
    return record.value_or(NewGrids{}).Grids;
}

}  // namespace tundrel
