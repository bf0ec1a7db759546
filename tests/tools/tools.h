#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <string>

#include "engine/app/headless.h"
#include "engine/app/system.h"
#include "tools/mission_sources.h"
#include "tools/tool_booth_setting_creator.h"
#include "tools/tool_scene.h"

namespace tundrel {

/// The tools on a farm of the developer's own. What they save lands in a copy of the markets.
struct Tools : testing::Test {
    engine::Headless game;
    const std::filesystem::path sources = MissionSources::Folder();
    const std::filesystem::path markets = engine::app::HomeFolder() / "markets";

    Tools() {
        std::filesystem::copy(sources, markets);
        MissionSources::Folder() = markets;
    }
    ~Tools() override { MissionSources::Folder() = sources; }

    void Open() {
        game.Open("Tools");
        game.RunUntil([] { return Tool_BoothSettingCreator::Instance && ToolScene::Instance; });
        game.Run(0.2);
    }
    Tool_BoothSettingCreator& Editor() { return *Tool_BoothSettingCreator::Instance; }
    void Write(const std::string& field, const std::string& text) {
        game.Press(field);
        auto& input = *game.Find(field).Get<engine::TextInput>();
        input.SetText("");
        game.Type(text);
        game.Key("Return");
        game.Frame();
    }
};

}  // namespace tundrel
