#include "farm/new_farm.h"

#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/data/json.h"

namespace tundrel {

InitBaseSpawn InitBaseSpawn::Load() {
    const auto text = engine::bundles::Text("newgame/InitBaseSpawn");
    const auto record = text ? engine::json::Read<InitBaseSpawn>(*text) : std::nullopt;
    if (!record) engine::log::Error("newgame/InitBaseSpawn can't be read");
    return record.value_or(InitBaseSpawn{});
}

}  // namespace tundrel
