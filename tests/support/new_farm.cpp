#include "support/new_farm.h"

#include <cstdlib>
#include <filesystem>

#include "core/lessons.h"
#include "farm/scene/farm_scene.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

using namespace engine;

Vec2 WantedScreen() {
    Vec2 size(1280, 720);
    if (const char* wanted = std::getenv("SIZE")) std::sscanf(wanted, "%fx%f", &size.x, &size.y);
    return size;
}

bool IsOnFarm() { return FarmScene::Instance && FarmScene::Instance->IsOpen(); }

void WaitForFarm(Headless& game) {
    game.RunUntil(IsOnFarm, 30);
    game.Run(0.5);
}

void OpenFarm(Headless& game) {
    game.Open("scenes/MainMenu");
    WaitForFarm(game);
}

void LearnEverything() {
    auto& learnt = TutorialManager::Instance->tutorialSave.completedTutorials;
    for (int lesson = 0; lesson <= int(Lesson::FarmersLeague); ++lesson)
        if (!HasLearned(Lesson(lesson))) learnt.push_back(lesson);
}

NewFarm::NewFarm() : game(WantedScreen()), pictures(std::getenv("PICTURES")) {
    if (pictures) game.PrepareScreen();
    OpenFarm(game);
}

void NewFarm::Picture(const std::string& name) {
    if (pictures) game.Picture(std::filesystem::path(pictures) / (name + ".png"));
}

void NewFarm::SendTeamToBooth() {
    auto& inventory = Inventory::Instance();
    const auto showcase = Cast<Building>(inventory.GetFirstItem("BoothShowcase"));
    const auto stand = [&](Character& who) {
        who.ChangeOwner(InventoryOwner::Me, true);
        who.GridID = showcase->GridID;
        who.GridCellIndex = showcase->GetRoomID();
    };
    stand(*inventory.GetAlpacas(false, InventoryOwner::All).at(0));
    stand(*inventory.GetWorker(InventoryOwner::All).at(0));
}

}  // namespace tundrel
