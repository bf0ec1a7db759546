#include "ui/characters/others/ui_pet.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "engine/scene/type.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/kinds/pet.h"
#include "scenes/play_sound.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<UI_Pet> known;

const PanelEvent<UI_Director> opens(EventName::OpenPetUI, [](UI_Director& ui, const EventArgs& args) {
    ui.PetPanel->init(args.Value<Shared<Pet>>(0));
    ui.Open(ui.PetPanel);
});

const PanelExample example("Pet", [] {
    const auto cat = std::make_shared<Pet>(1, std::string(Pet::Pet_OrangeCat), InventoryOwner::Me);
    cat->SetName("Biscuit");
    Bus::TriggerEventGeneric(EventName::OpenPetUI, {EventArgSpec(cat)});
});

}  // namespace

void UI_Pet::init(const Shared<Pet>& pet) {
    constexpr int Happier = 2;
    m_pet = pet;
    m_NameText->Show(pet, pet->Owner() == InventoryOwner::Me);
    m_DescriptionText->SetText(LocaHelper::GetPhrase("IncreasesYourFarmHappinessByX", Happier));
    const std::string& type = pet->ItemTypeName();
    m_dog->SetActive(type == Pet::Pet_Dog);
    m_cat->SetActive(type != Pet::Pet_Dog);
    if (type == Pet::Pet_Dog) PlaySound(SoundType::Dog_Sound);
    if (type == Pet::Pet_Cat || type == Pet::Pet_OrangeCat) PlaySound(SoundType::Cat_Sound);
}

void UI_Pet::Shown() {
    if (m_pet) Bus::TriggerEventGeneric(EventName::RenderPetToUI, {EventArgSpec(m_pet)});
}

}  // namespace tundrel
