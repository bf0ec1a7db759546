#include <algorithm>
#include <iostream>

#include "core/language_codes.h"
#include "core/texts.h"
#include "engine/app/headless.h"
#include "engine/app/options.h"
#include "engine/app/scenes.h"
#include "engine/app/script.h"
#include "engine/app/system.h"
#include "engine/app/window.h"
#include "engine/assets/bundles.h"
#include "engine/services/services.h"
#include "flow/game_start.h"
#include "scenes/start_problem.h"
#include "screens.h"

using namespace engine;

namespace {

std::string FindScene(const std::string& name) {
    for (const std::string& scene : {name, "scenes/" + name, "panels/" + name})
        if (scenes::Exists(scene)) return scene;
    throw std::invalid_argument("There is no scene " + name + ", and no assets/scenes/" + name +
                                ".xml or assets/panels/" + name + ".xml");
}

void DrawContactSheet(const std::filesystem::path& file) {
    Headless game({2400, 2500});
    game.Open("contact-sheet");
    game.Run(0.5);
    game.Picture(file);
}

void Play(const app::Options& options) {
    if (!options.language.empty() && !std::ranges::count(tundrel::LanguageCodes, options.language))
        throw std::invalid_argument("There are no texts in the language " + options.language);
    if (!options.contactSheet.empty()) return DrawContactSheet(options.contactSheet);
    if (!options.screens.empty()) return tundrel::DrawScreens(options);
    std::string scene = FindScene(!options.scene.empty() ? options.scene : options.headless ? "MainMenu" : "Start");
    if (!options.home.empty()) app::SetHomeFolder(options.home);
    Services::UseServer(options.server);
    if (!options.headless) {
        if (const auto problem = tundrel::StartProblem::Find(); !problem.empty()) {
            tundrel::StartProblem::Message = problem;
            scene = "panels/StartProblem";
        }
        if (scene == "scenes/Start") tundrel::ReadAheadForFarm();
        bundles::ReadAhead(scene);  // while the window opens
        return app::RunInWindow("Tundrel", "item-Alpaca", options.width, options.height, [&] { scenes::Load(scene); });
    }
    if (!options.home.empty()) app::ClaimHomeFolder();
    const bool isTyped = options.script == "-";
    const Script script = isTyped ? Script() : Script::Load(options.script);
    Headless game({options.width, options.height}, options.home);
    if (isTyped || script.TakesPictures()) {
        bundles::ReadAhead(scene);  // while the drawing side starts
        game.PrepareScreen();
    }
    game.Open(scene);
    if (!options.language.empty()) tundrel::texts::SetLanguage(options.language);
    if (isTyped) return Script::PlayTyped(std::cin, std::cout, game);
    script.Play(game);
}

}  // namespace

int main(int count, char** values) {
    app::ReturnLargeMemory();
    try {
        const auto options = app::ReadOptions({values + 1, values + count});
        if (options.help)
            std::cout << app::Help();
        else
            Play(options);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
