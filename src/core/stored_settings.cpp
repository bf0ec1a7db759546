#include "core/stored_settings.h"

#include <map>

#include "engine/app/system.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/scene/world.h"

namespace tundrel {

namespace {

using Settings = std::map<std::string, std::string>;
std::optional<Settings> s_settings;

const engine::world::OnReset s_onReset([] { s_settings.reset(); });

std::filesystem::path File() { return engine::app::HomeFolder() / StoredSettings::FileName; }

Settings& All() {
    if (!s_settings) s_settings = engine::json::Read<Settings>(engine::LoadFile(File())).value_or(Settings());
    return *s_settings;
}

}  // namespace

std::optional<std::string> StoredSettings::GetString(std::string_view key) {
    const auto found = All().find(std::string(key));
    return found == All().end() ? std::nullopt : std::optional(found->second);
}

void StoredSettings::SetString(const std::string& key, std::string value) {
    All()[key] = std::move(value);
    engine::StoreFile(File(), engine::json::Write(All()));
}

}  // namespace tundrel
