#include "screens.h"

#include <iostream>

#include "core/event_bus.h"
#include "core/texts.h"
#include "engine/app/headless.h"
#include "farm/scene/farm_scene.h"
#include "ui/framework/panel_example.h"
#include "ui/rooms/example_rooms.h"

namespace tundrel {

void DrawScreens(const engine::app::Options& options) {
    std::filesystem::create_directories(options.screens);
    engine::Headless game({options.width, options.height}, options.home);
    game.PrepareScreen();
    game.Open("scenes/MainMenu");
    game.RunUntil([] { return FarmScene::Instance && FarmScene::Instance->IsOpen(); }, 60);
    if (!options.language.empty()) texts::SetLanguage(options.language);
    if (options.home.empty()) ExampleFarm();
    game.Run(1);
    for (const std::string& panel : PanelExample::Names()) {
        if (!panel.starts_with(options.scene)) continue;
        const auto& example = *PanelExample::Find(panel);
        example.Open();
        game.Run(example.Seconds);
        game.Picture(options.screens / (panel + ".png"));
        KVREventManager::TriggerEvent(EventName::CloseAllPanels);
        KVREventManager::TriggerEvent(EventName::CloseAlpacaHikeUI_V2);  // leaves the forest, too
        KVREventManager::TriggerEventGeneric(EventName::SetupAdLocalVideo, {EventArg{}});
        game.Run(0.5);
        std::cout << panel << ".png\n";
    }
}

}  // namespace tundrel
