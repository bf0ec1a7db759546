#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "scenes/sequence_animation_manager.h"
#include "tutorials/acts.h"
#include "tutorials/clear_view.h"
#include "visitors/first_company.h"

namespace tundrel {

using namespace engine;

namespace {

void ShowFarmButtons(bool on) { Bus::TriggerEventGeneric(EventName::HideInGameUI, {EventArg{.valueBool = on}}); }

/// Everybody who waits at the gate stands right of Sam.
Vec3 AtTheGate() {
    constexpr float First = 0.6f, Last = 11.2f, Sam = 0.36f, Nearest = 8;
    const Camera& camera = *Camera::Main();
    const float width = 2 * CameraBehavior::HalfTangent(camera.FieldOfView) * camera.Aspect();  // for each unit away
    const float away = std::max(Nearest, (Last - First) / (1 - Sam) / width);
    return {Last - away * width / 2, clear_view::EyeHeight(0, away, camera.FieldOfView), -away};
}

Routine GoToTheGate() {
    constexpr float Glide = 0.9f;
    LookAt(AtTheGate(), Glide);
    co_await Seconds(Glide);
}

/// Those of the book whom one meets again.
std::vector<StoryHero> Heroes() {
    std::vector<StoryHero> heroes;
    if (const auto company = world::Find<FirstCompany>()) heroes.push_back({"Sam", 100, company->Sam()});
    for (const auto& alpaca : Inventory::Instance().GetAllFarmAlpacas(false))
        if (alpaca->Name == "Daisy") heroes.push_back({"Daisy", 107.5f, alpaca->SpawnedMesh});
    return heroes;
}

/// The book of the two hats, which ends on the farm.
Routine TheStory() {
    const auto story = SequenceAnimationManager::Instance;
    co_await RealSeconds(0.5);  // the first picture leaves in the dark
    if (!story->IsSpawned()) {
        story->SetAnimation(-1);  // it may not come any more
        co_return;
    }
    story->SetHeroes(Heroes());
    story->StartAnimation();
    co_await engine::Until([story] { return story->isIntroAnimationDone(); });
    constexpr float Flight = 1.7f, Cheer = 0.8f, Breath = 0.2f;
    story->StartBlendAndFade(Flight, Cheer);
    co_await engine::Until([story] { return !story->IsSpawned(); });
    co_await Seconds(Cheer + Breath);
}

/// The first minute of a new player. Until now the farm has taken no taps.
const Tutorial intro({
    .lesson = Lesson::Intro,
    .name = "Intro",
    .number = 1,
    .afterKill = AfterKill::Restart,
    .preStart = [] { SequenceAnimationManager::Instance->SetAnimation(0); },
    .steps =
        {
            {Do([] { ShowFarmButtons(false); }), Play(TheStory)},
            {Play(GoToTheGate), Say("Dialogs/Intro/1##Dialogs/Intro/2")},
            {Do([] { ShowFarmButtons(true); })},
        },
    .repair =
        [] {
            SequenceAnimationManager::Instance->SetAnimation(-1);
            ShowFarmButtons(true);
            GoToFarm();
        },
    .next = Lesson::Crafting,
    .pausesSaving = true,
    .countsSentences = true,
    .countsEnd = false,
});

}  // namespace
}  // namespace tundrel
