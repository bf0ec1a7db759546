#include "farm/characters/newcomers.h"

#include "core/calls.h"
#include "core/event_bus.h"
#include "farm/characters/pet_manager.h"
#include "farm/dynamic_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/character_model.h"
#include "items/kinds/pet.h"
#include "scenes/play_sound.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

void WelcomeNewAlpaca(const Shared<Alpaca>& alpaca) {
    constexpr float AllOfTheYard = 5;
    alpaca->SetLoadedAction(*DynamicManager::Instance, [alpaca = alpaca.get()] {  // who keeps it himself
        if (alpaca->SpawnedMesh) HopInView(*alpaca->SpawnedMesh, AllOfTheYard);
    });
    Bus::TriggerEvent(EventName::UpdateUI);
}

void HopInView(Object& body, float distance) {
    const std::function<void()> hop = [body = Ref(&body)] {
        if (const auto model = body ? body->GetInChildren<CharacterModel>(true) : nullptr) model->Trigger("Salto");
    };
    LookAt(body.WorldPosition() + Vec3(0, 1, -distance), hop);
}

void WelcomeNewPet(const std::string& type) {
    Bus::TriggerEvent(EventName::CloseAllPanels);
    auto& farm = *DynamicManager::Instance;
    if (PetManager::Instance) PetManager::Instance->lastAddedPet = type;
    farm.SpawnPetInFarm(type);
    const auto pet = Cast<Pet>(Inventory::Instance().GetFirstItem(type));
    pet->SetLoadedAction(farm, [pet = pet.get()] {
        if (pet->SpawnedMesh) LookAt(pet->SpawnedMesh->WorldPosition() + Vec3(0, 1, -5));
    });
}

void ShowPet(const std::string& type) {
    const auto pet = Cast<Pet>(Inventory::Instance().GetFirstItem(type));
    if (!pet) return;
    Bus::TriggerEvent(EventName::CloseAllPanels);
    PlaySound(type == Pet::Pet_Dog ? SoundType::Dog_Sound : SoundType::Cat_Sound);
    if (pet->SpawnedMesh) LookAt(pet->SpawnedMesh->WorldPosition() + Vec3(0, 1, 0));
}

}  // namespace tundrel
