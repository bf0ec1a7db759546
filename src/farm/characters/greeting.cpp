#include "farm/characters/greeting.h"

#include <vector>

#include "engine/base/random.h"
#include "engine/scene/animator.h"
#include "engine/scene/feel.h"
#include "engine/scene/object.h"
#include "engine/ui/button.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/character_model.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"

namespace tundrel {

std::string Greeting::VoiceOf(const Character& character) {
    if (const auto* worker = dynamic_cast<const Worker*>(&character))
        return worker->GetSkinning().Gender == 1 ? "woman" : "man";
    static const std::vector<std::string> hums{"hum_happy", "hum_curious", "hum_cheeky"};
    const engine::random::Aside luck;
    if (dynamic_cast<const Alpaca*>(&character)) return *engine::random::Pick(hums);
    return character.ItemTypeName() == Pet::Pet_Dog ? "dog" : "cat";
}

void Greeting::Of(const Character& character) {
    auto& figure = *character.SpawnedMesh;
    auto greeting = figure.Get<Greeting>();
    if (!greeting) greeting = &figure.Add<Greeting>();
    engine::TouchSounds::Play(VoiceOf(character));
    if (const auto model = figure.GetInChildren<CharacterModel>()) model->Trigger("Happy");

    engine::feel::Squash(figure);
    greeting->Stop(greeting->m_wave);
    greeting->m_wave = greeting->Start(greeting->Wave());
}

engine::Routine Greeting::Wave() {
    const auto wave = [this](bool on) {
        if (const auto animator = object().GetInChildren<engine::Animator>()) animator->SetBool("IsWaving", on);
    };
    wave(true);
    co_await engine::Seconds(1.8);
    wave(false);
}

}  // namespace tundrel
