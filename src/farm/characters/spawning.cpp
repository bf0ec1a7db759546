#include <algorithm>
#include <utility>

#include "core/event_bus.h"
#include "core/tutorial_save.h"
#include "data/item_lookups.h"
#include "economy/progress_lookups.h"
#include "economy/progress_manager.h"
#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/data/json.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/characters/pet_manager.h"
#include "farm/characters/stories/emerging_story_manager.h"
#include "farm/dynamic_manager.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"

// Who comes to the farm, and who leaves it.
namespace tundrel {

using engine::Shared;

// --- Names

namespace {

struct CharacterNameData {
    std::vector<std::string> maleHumanNames, femaleHumanNames, alpacaNames;
    BOOST_DESCRIBE_CLASS(CharacterNameData, (), (maleHumanNames, femaleHumanNames, alpacaNames), (), ())

    static const CharacterNameData& Get() {
        static const auto names = [] {
            const auto text = engine::bundles::Text("newgame/Names");
            const auto read = text ? engine::json::Read<CharacterNameData>(*text) : std::nullopt;
            if (!read) engine::log::Error("newgame/Names can't be read");
            return read.value_or(CharacterNameData{});
        }();
        return names;
    }
};

/// One that nobody has yet, as long as there are any.
template <class Everybody>
std::string OneOf(const std::vector<std::string>& names, const Everybody& everybody) {
    auto free = names;
    std::erase_if(free, [&](const std::string& name) {
        return std::ranges::any_of(everybody, [&](const auto& who) { return who->Name == name; });
    });
    const auto* name = engine::random::Pick(free.empty() ? names : free);
    return name ? *name : "";
}

}  // namespace

std::string DynamicManager::PickRandomNameForAlpaca() {
    return OneOf(CharacterNameData::Get().alpacaNames, Inventory::Instance().GetAlpacas(false, InventoryOwner::All));
}

std::string DynamicManager::PickRandomNameForWorker(int gender) {
    if (gender != 0 && gender != 1) return "No Gender Defined";
    const auto& names = CharacterNameData::Get();
    return OneOf(gender == 0 ? names.maleHumanNames : names.femaleHumanNames,
                 Inventory::Instance().GetWorker(InventoryOwner::All));
}

// --- Coming

/// Nobody whom the player owns has to leave the farm for it.
void DynamicManager::MakeRoomFor(const Character& newcomer) {
    const auto room = BaseRoom::Of(newcomer.GetPlacedBuilding());
    if (!room) return;
    if (dynamic_cast<const Alpaca*>(&newcomer))
        room->MakeSpaceInRoomForAlpaca(false);
    else
        room->MakeSpaceInRoomForWorker();
}

void DynamicManager::PutInEntrance(Character& newcomer) {
    newcomer.SetGridID(EnterenceGrid);
    newcomer.SetRoomIndex(EntranceCell);
    MakeRoomFor(newcomer);
}

void DynamicManager::Welcome(const Shared<Character>& newcomer) {
    SpawnDynamic(newcomer, true);
    Inventory::Instance().SaveInventory(false);
    Bus::TriggerEvent(EventName::UpdateUI);
}

static void RollCombatStats(Alpaca& alpaca) {
    alpaca.SetEffect(Alpaca::GetRandomEffect(alpaca.ItemRarity(), int(alpaca.Level())));
    alpaca.SetCombatStats(Alpaca::GetCombatValues(alpaca.GetEffect().has_value(), alpaca.ItemRarity(),
                                                  uint(alpaca.SkillLevel().CombatLevel),
                                                  ItemLookups::GetAlpacaStatTemplateData(int(alpaca.Level())), false));
}

/// The player knows her from the book of the two hats: milk, a curl, and the mark that she is named for.
static const LookStats DaisysLook{.RC = int(Rarity::common)};

void DynamicManager::SpawnRandomAlpacaInEntrance(uint level, Rarity rarity, InventoryOwner owner) {
    constexpr int Milk = 0, Honey = 1, Chestnut = 7;  // the first are never mixed up
    if (IsNewHere() && tutorialColors.empty()) tutorialColors = {Milk, Honey, Chestnut};
    int color = -1;
    if (const int* drawn = engine::random::Pick(tutorialColors)) std::erase(tutorialColors, color = *drawn);
    const bool isDaisy = color == Milk;
    const Customview look{isDaisy ? Inventory::Instance().AddLookStat(DaisysLook)
                                  : ItemFactory::Instance->createLook({}, {}, rarity, 0, usedAlpacaColors, color)};
    usedAlpacaColors.push_back(look.GetFullLook().Color0Index);

    const auto alpaca = SpawnAlpacaInEntrance(level, rarity, look, owner);
    if (isDaisy) alpaca->SetName("Daisy");
    if (level != 1) return;
    auto stats = alpaca->CombatStats();
    std::erase_if(stats, [](auto& stat) {
        return stat.Key == StatType::EntertainmentAttraction || stat.Key == StatType::PrestigeAttraction ||
               stat.Key == StatType::ConsciousAttraction;
    });
    alpaca->SetCombatStats(std::move(stats));
}

Shared<Alpaca> DynamicManager::SpawnAlpacaInEntrance(uint level, Rarity rarity, const Customview& look,
                                                     InventoryOwner owner) {
    const auto alpaca = Alpaca::Create(0, level, std::string(Alpaca::ADAULT_KEY), true, look, owner);
    alpaca->SetRarity(rarity);
    PutInEntrance(*alpaca);
    alpaca->SetName(PickRandomNameForAlpaca());
    RollCombatStats(*alpaca);
    Welcome(alpaca);
    return alpaca;
}

void DynamicManager::SpawnRandomWorkerInEntrance(uint level, InventoryOwner owner) {
    auto look = ItemFactory::GetRandomHumanLook(HumanType::Employee);
    std::string name;
    // The first one is always the same, so that the guided steps can speak of her
    if (ProgressManager::Instance->GetRawValue("Worker").AllTimeCollectedAmount() == 0) {
        look = ItemFactory::GetRandomHumanLook(HumanType::Employee, 1, 1);
        look.HairIndex = 2;
        name = "Mary";
    }
    const auto worker = Worker::Create(0, level, std::string(Worker::WORKER), true, look, owner, false);
    PutInEntrance(*worker);
    worker->SetName(name.empty() ? PickRandomNameForWorker(look.Gender) : name);
    Welcome(worker);
}

void DynamicManager::SpawnHeroAlpacaInEntrance() {
    const Customview look{Inventory::Instance().AddLookStat(DefaultLookstats)};
    const auto level = uint(ProgressLookups::GetPlayerLevel().Level);
    const auto hero = Alpaca::Create(0, level, std::string(Alpaca::ADAULT_KEY), true, look, InventoryOwner::Init);
    hero->HeroIndex = ItemFactory::UNIQUEHORN_HERO_INDEX;
    hero->SetRarity(Rarity::unique);
    PutInEntrance(*hero);
    hero->SetName(ItemFactory::Instance->GetHeroSet(hero->HeroIndex).HeroName);
    RollCombatStats(*hero);
    SpawnDynamic(hero, true);
}

void DynamicManager::SpawnRandomBabyAlpacaInStable() {
    const auto stable = engine::Cast<Building>(Inventory::Instance().GetFirstItem("Stable"));
    if (!stable) return engine::log::Error("There is no stable for a young alpaca");
    const Customview look{ItemFactory::Instance->createLook({}, {}, Rarity::uncommon, 0)};
    usedAlpacaColors.push_back(look.GetFullLook().Color0Index);
    const auto level = uint(ProgressLookups::GetPlayerLevel().Level);
    const auto child = Alpaca::Create(0, level, std::string(Alpaca::CHILD_KEY), true, look, InventoryOwner::Me);
    child->SetRarity(Rarity::uncommon);
    child->SetGridID(stable->GridID);
    child->SetRoomIndex(stable->GetRoomID());
    MakeRoomFor(*child);
    child->SetName(PickRandomNameForAlpaca());
    child->SkillLevel().CombatLevel = 5;
    RollCombatStats(*child);
    Welcome(child);
}

void DynamicManager::SpawnPetInFarm(const std::string& petType) {
    const auto pet = Pet::Create(0, 0, petType, true, InventoryOwner::Me);
    pet->SetName(PickRandomNameForPet());
    pet->SetGridID(EnterenceGrid);
    pet->SetRoomIndex(-1);
    Welcome(pet);
}

void DynamicManager::SpawnDynamic(const Shared<Character>& character, bool wasCurrentSpawn,
                                  std::optional<engine::Vec3> overrideSpawnPos) {
    delayedSpawned.push_back({character, wasCurrentSpawn, overrideSpawnPos});
}

/// Rooms first: everybody needs his place.
void DynamicManager::ShowQueued() {
    if (delayedSpawned.empty()) return;
    const auto grids = BaseGridSystem::Instance;
    if (!grids || !grids->RoomBaseInit || !grids->AllMeshedArePlaced()) return;
    auto& factory = *ItemFactory::Instance;
    const engine::Quat upright(1, 0, 0, 0);
    for (const auto& [character, wasSpawned, place] : std::exchange(delayedSpawned, {})) {
        if (character->IsDeleted) continue;
        const engine::Vec3 position = place.value_or(engine::Vec3(0));
        engine::Ref<engine::Object> view;
        if (const auto alpaca = engine::Cast<Alpaca>(character))
            view = factory.SpawnAlpacaView(dynamicViews, place.has_value(), position, upright, alpaca, wasSpawned);
        else if (const auto worker = engine::Cast<Worker>(character))
            view = factory.SpawnWorkerView(dynamicViews, place.has_value(), position, upright, worker, wasSpawned);
        else if (const auto pet = engine::Cast<Pet>(character))
            view = factory.SpawnPetView(dynamicViews, place.has_value(), position, upright, pet, wasSpawned);
        dynamicViews->push_back(view);
    }
}

// --- Going

void DynamicManager::DestroyDynamicView(engine::Object& view) {
    std::erase_if(*dynamicViews, [&](auto& shown) { return shown == &view; });
}

void DynamicManager::RemoveDynamic(UniqueId id) {
    auto& inventory = Inventory::Instance();
    const auto character = engine::Cast<Character>(inventory.GetItemByID(id));
    if (!character) return engine::log::Error("Cant destroy Unique DID " + std::to_string(uint(id)));
    EmergingStoryManager::Instance->RemoveEmeringID(id);
    const auto pet = engine::Cast<Pet>(character);
    if (pet && PetManager::Instance) PetManager::Instance->RemoveMoveableFromInvisableRoom(pet);
    if (character->Owner() == InventoryOwner::Me)
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, character->ItemTypeName(), -1);
    RemoveAlpacaFromFarm(id);
    std::erase_if(delayedSpawned, [&](auto& queued) { return queued.dynamicObj == character; });
    inventory.RemoveDynamicID(id);
    inventory.SaveInventory(false);
}

void DynamicManager::RemoveAlpacaFromFarm(UniqueId id) {
    const auto character = engine::Cast<Character>(Inventory::Instance().GetItemByID(id));
    if (!character) return engine::log::Error("Cant remove from farm Unique DID " + std::to_string(uint(id)));
    if (character->GetPlacedGridCellID() == -1 && BaseGridSystem::Instance)
        if (auto* grid = BaseGridSystem::Instance->GetGridSystem(character->GridID))
            grid->RemoveMoveableFromInvisableRoom(character);
    if (const auto room = BaseRoom::Of(character->GetPlacedBuilding())) {
        if (character->Owner() == InventoryOwner::Me) room->ExitRoom(character);
        room->RemoveFromRoom(*character);
    }
    if (character->SpawnedMesh) {
        DestroyDynamicView(*character->SpawnedMesh);
        character->DestroyItem();
    }
    if (ProcessManager::Instance) ProcessManager::Instance->RemoveAllEventsDynamicID(id);
    if (NavigationManager::Instance) NavigationManager::Instance->RemoveDynamicID(id);
    Inventory::Instance().SaveInventory(false);
}

void DynamicManager::ResetAllDynamics() {
    for (const auto& moveable : Inventory::Instance().GetDynamics(InventoryOwner::All))
        if (const auto character = engine::Cast<Character>(moveable)) RemoveDynamic(character->UniqueID);
}

}  // namespace tundrel
