#include "core/stored_settings.h"

#include <map>

#include "engine/app/system.h"
#include "engine/base/log.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/scene/world.h"

namespace tundrel {

namespace {

using Settings = std::map<std::string, std::string>;
std::optional<Settings> s_settings;
bool s_isLocked = false;  // what lies on the disk can't be opened now: it stays as it is

const engine::world::OnReset s_onReset([] {
    s_settings.reset();
    s_isLocked = false;
});

std::filesystem::path File() { return engine::app::HomeFolder() / StoredSettings::FileName; }

Settings& All() {
    if (s_settings) return *s_settings;
    std::string text;
    s_isLocked = !engine::Guarded("reading the settings", [&] {
        if (std::filesystem::exists(File())) text = engine::ReadFile(File());
    });
    return s_settings.emplace(engine::json::Read<Settings>(text).value_or(Settings()));
}

}  // namespace

std::optional<std::string> StoredSettings::GetString(std::string_view key) {
    const auto found = All().find(std::string(key));
    return found == All().end() ? std::nullopt : std::optional(found->second);
}

void StoredSettings::SetString(const std::string& key, std::string value) {
    All()[key] = std::move(value);
    if (!s_isLocked) engine::StoreFile(File(), engine::json::Write(All()));
}

}  // namespace tundrel
