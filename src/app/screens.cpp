#include "screens.h"

#include <iostream>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/texts.h"
#include "economy/base_ressources_manager.h"
#include "engine/app/headless.h"
#include "engine/services/services.h"
#include "farm/scene/camera_behavior.h"
#include "farm/scene/farm_scene.h"
#include "framework/panel_example.h"
#include "ui/rooms/example_rooms.h"

namespace tundrel {

/// Pictures show what a store that takes money would ask for.
struct PricedStore : engine::LocalPublisher {
    using LocalPublisher::LocalPublisher;
    std::string PriceOf(const std::string& pack) const override {
        constexpr std::pair<const char*, const char*> prices[] = {{"package01", "1.99"},
                                                                  {"package2", "4.99"},
                                                                  {"package3", "9.99"},
                                                                  {"package4", "19.99"},
                                                                  {"package5", "49.99"}};
        for (const auto& [end, price] : prices)
            if (pack.ends_with(end)) return std::string("€") + price;
        return "€4.99";
    }
};

void DrawScreens(const engine::app::Options& options) {
    auto panels = PanelExample::Names();
    std::erase_if(panels, [&](const std::string& panel) { return !panel.starts_with(options.scene); });
    if (panels.empty()) throw std::invalid_argument("No panel's name begins with " + options.scene);
    std::filesystem::create_directories(options.screens);
    engine::Headless game({options.width, options.height}, options.home);
    game.PrepareScreen();
    engine::Services::Get().publisher = std::make_unique<PricedStore>(options.screens / "payments.json");
    game.Open("scenes/MainMenu");
    game.RunUntil([] { return FarmScene::Instance && FarmScene::Instance->IsOpen(); }, 60);
    if (!options.language.empty()) texts::SetLanguage(options.language);
    FileBasedPrefs::BeExample();
    if (options.home.empty()) ExampleFarm();
    game.Run(1);
    for (const std::string& panel : panels) {
        const auto& example = *PanelExample::Find(panel);
        const auto purse = BaseRessourcesManager::Instance->PlayerPurse();
        example.Open();
        game.Run(example.Seconds);
        game.Picture(options.screens / (panel + ".png"));
        Bus::TriggerEvent(EventName::CloseAllPanels);
        Bus::TriggerEvent(EventName::CloseAlpacaHikeUI_V2);  // leaves the forest, too
        Bus::TriggerEventGeneric(EventName::SetupAdLocalVideo, {EventArg{}});
        game.Run(0.5);
        engine::world::Find<CameraBehavior>()->setToInitialPosition();  // some lead it to the gate
        BaseRessourcesManager::Instance->PlayerPurse() = purse;
        std::cout << panel << ".png\n";
    }
}

}  // namespace tundrel
