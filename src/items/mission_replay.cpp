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
    engine::ReplaceFile(ReplayFile(), engine::nrbf::Write(save));
}

MissionReplaySave Inventory::LoadReplay() {
    std::error_code none;
    if (!std::filesystem::exists(ReplayFile(), none)) return {};
    std::string problem;
    try {
        const std::string bytes = engine::ReadFile(ReplayFile());
        if (bytes.empty()) return {};
        if (auto save = engine::nrbf::Read<MissionReplaySave>(bytes, &problem)) return std::move(*save);
    } catch (const std::exception& error) {
        problem = error.what();
    }
    engine::log::Warning("the mission replays can't be read: " + problem);
    return {};
}

}  // namespace tundrel
