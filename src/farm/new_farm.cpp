#include "farm/new_farm.h"

#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/data/json.h"

namespace tundrel {

namespace {

template <class Record>
Record ReadStart(const std::string& name) {
    const auto text = engine::bundles::Text(name);
    const auto record = text ? engine::json::Read<Record>(*text) : std::nullopt;
    if (!record) engine::log::Error(name + " can't be read");
    return record.value_or(Record{});
}

}  // namespace

InitBaseSpawn InitBaseSpawn::Load() { return ReadStart<InitBaseSpawn>("newgame/InitBaseSpawn"); }

std::vector<GridShape> LoadGrids() { return ReadStart<NewGrids>("newgame/Grids").Grids; }

}  // namespace tundrel
