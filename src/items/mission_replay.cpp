#include "items/mission_replay.h"

#include "engine/app/system.h"
#include "engine/base/log.h"
#include "engine/data/files.h"
#include "engine/data/nrbf.h"
#include "items/inventory.h"

namespace tundrel {

namespace {

std::filesystem::path ReplayFile() { return engine::app::HomeFolder() / "Replay.config"; }

}  // namespace

void Inventory::SaveReplay(const MissionReplaySave& save) {
    engine::StoreFile(ReplayFile(), engine::nrbf::Write(save));
}

MissionReplaySave Inventory::LoadReplay() {
    const std::string bytes = engine::LoadFile(ReplayFile());
    if (bytes.empty()) return {};
    std::string problem;
    if (auto save = engine::nrbf::Read<MissionReplaySave>(bytes, &problem)) return std::move(*save);
    engine::log::Warning("the mission replays can't be read: " + problem);
    return {};
}

}  // namespace tundrel
