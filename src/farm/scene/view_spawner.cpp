#include "engine/base/log.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/human_model.h"
#include "farm/characters/pet_manager.h"
#include "farm/characters/pet_model.h"
#include "farm/jobs/process_manager.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "scenes/views/bundle_load.h"
#include "scenes/views/item_loader.h"

namespace tundrel {

using engine::Object;
using engine::Quat;
using engine::Routine;
using engine::Vec3;

/// A view on its way to its placeholder.
struct ViewSpawner {
    engine::Ref<Object> placeholder;
    ItemFactory::Views views;
    bool overridePos = false;
    Vec3 position{0};
    Quat rotation{1, 0, 0, 0};
    Vec3 scale{1};
    engine::Shared<Item> item;
    bool init = false;
    ItemFactory::AfterLoad afterLoad;

    /// Makes the view of its kind from the main object of the bundle.
    using Body = engine::Ref<Object> (ViewSpawner::*)(const Object& prototype) const;
    engine::Ref<Object> Start(ItemFactory& views, const char* name, int needs, Body body);

    engine::Ref<Object> AlpacaBody(const Object& prototype) const;
    engine::Ref<Object> WorkerBody(const Object& prototype) const;
    engine::Ref<Object> PetBody(const Object& prototype) const;
    engine::Ref<Object> BuildingBody(const Object& prototype) const;
    engine::Ref<Object> ItemBody(const Object& prototype) const;

private:
    static Routine Show(ItemFactory& views, ViewSpawner spawn, int needs, Body body);
    template <class Kind>
    engine::Shared<Kind> As() const {
        return engine::Cast<Kind>(item);
    }
    bool IsWanted() const { return placeholder && item && !item->IsDeleted; }
    engine::Ref<Object> Embody(const Object& prototype) const;
    engine::Ref<Object> PutDown(const Object& prototype) const;
    void Seat() const;
    void Arrive(engine::Ref<Object> view) const;
};

engine::Ref<Object> ViewSpawner::Start(ItemFactory& views, const char* name, int needs, Body body) {
    // Callers without a direction give four zeros.
    rotation = glm::dot(rotation, rotation) > 0 ? glm::normalize(rotation) : Quat(1, 0, 0, 0);
    placeholder = &Object::Make(name);
    placeholder->SetPosition(position);
    const auto made = placeholder;
    views.Start(Show(views, std::move(*this), needs, body));
    return made;
}

/// The new body of a character stands where the old one stood.
engine::Ref<Object> ViewSpawner::Embody(const Object& prototype) const {
    const auto character = As<Character>();
    const auto old = character->SpawnedMesh;
    Object& view =
        prototype.Copy(nullptr, old ? old->WorldPosition() : position, old ? old->WorldRotation() : rotation);
    character->DestroyItem();
    character->SetSpawnedMesh(&view);
    return &view;
}

namespace {

/// Only stories show babies: on the farm an alpaca grows up from its first day on.
void BeginGrowingUp(Alpaca& alpaca, Vec3 position) {
    using enum ProcessManager::DynamicProcess;
    if (alpaca.ItemTypeName() == Alpaca::BABY_KEY) alpaca.changeItemType(std::string(Alpaca::CHILD_KEY), position);
    const auto jobs = ProcessManager::Instance;
    if (jobs && alpaca.ItemTypeName() == Alpaca::CHILD_KEY && !jobs->HasDynamicEvent(GrowingUp, alpaca.UniqueID))
        jobs->AddDynamicEvent({.DID = alpaca.UniqueID}, GrowingUp);
}

}  // namespace

void ViewSpawner::Seat() const {
    const auto character = As<Character>();
    const bool hasNoRoom = character->GridCellIndex == -1;
    if (!hasNoRoom && overridePos) return character->SpawnedMesh->SetWorldPosition(position);

    const auto building = hasNoRoom ? nullptr : character->GetPlacedBuilding();
    const auto room = BaseRoom::Of(building);
    if (const auto alpaca = As<Alpaca>(); alpaca && (hasNoRoom || building)) {
        const bool isNewborn = alpaca->ItemTypeName() == Alpaca::BABY_KEY;
        if (isNewborn && room) room->SetDynamicToRoom(character, true, Vec3(0), nullptr);  // the child stays there
        BeginGrowingUp(*alpaca, alpaca->SpawnedMesh->WorldPosition());
        if (!alpaca->SpawnedMesh) return;  // a child's body is on its way
    }
    if (hasNoRoom) {
        auto* grid = BaseGridSystem::Instance ? BaseGridSystem::Instance->GetGridSystem(character->GridID) : nullptr;
        if (!grid) return engine::log::Error("Warning!!");
        return grid->ApplyMoveableToInvisableRoom(character, init);
    }
    if (room) room->SetDynamicToRoom(character, init, Vec3(0), nullptr);
}

/// The view takes the place of its placeholder. Without a view only those who waited hear of it.
void ViewSpawner::Arrive(engine::Ref<Object> view) const {
    for (const auto& action : afterLoad.Actions)
        engine::Guarded("a view has arrived", [&] {
            if (afterLoad.Owner && action) action();
        });
    if (!placeholder) {
        if (view) view->Destroy();
        return;
    }
    if (views)
        for (auto& entry : *views)
            if (entry == placeholder) entry = view;
    placeholder->Destroy();
}

Routine ViewSpawner::Show(ItemFactory& views, ViewSpawner spawn, int needs, Body body) {
    const bool isAlpaca = spawn.As<Alpaca>() != nullptr;  // their looks are read at the start
    co_await engine::Until([isAlpaca] { return !isAlpaca || GameDataManager::Instance->InitLoaded(); });
    BundleLoad load(views, spawn.item->ItemTypeName(), needs);
    co_await load.Bring();
    if (!load.IsTemplate()) {  // a damaged bundle must not keep the farm from opening
        spawn.Arrive(nullptr);
        co_return;
    }
    if (body == &ViewSpawner::ItemBody)
        co_await ItemLoader::Mesh(views, &load.MainObject().Template(), spawn.item->ItemTypeName());
    engine::Ref<Object> view;
    if (spawn.IsWanted())
        engine::Guarded("putting up a view", [&] { view = (spawn.*body)(load.MainObject().Template()); });
    spawn.Arrive(view);
}

engine::Ref<Object> ViewSpawner::AlpacaBody(const Object& prototype) const {
    const auto view = Embody(prototype);
    const auto alpaca = As<Alpaca>();
    const auto look = alpaca->GetCustomView();
    if (const auto model = view->GetInChildren<AlpacaModel>(true))
        model->SetStatsToMaterial(look ? look->GetFullLook() : FullLook{}, alpaca, false);
    Seat();
    alpaca->SetLoadedAction({});
    return view;
}

engine::Ref<Object> ViewSpawner::WorkerBody(const Object& prototype) const {
    const auto view = Embody(prototype);
    const auto worker = As<Worker>();
    if (const auto model = view->GetInChildren<HumanModel>(true)) model->SkinHuman(worker, HumanType::Employee);
    Seat();
    worker->SetLoadedAction({});
    return view;
}

engine::Ref<Object> ViewSpawner::PetBody(const Object& prototype) const {
    const auto view = Embody(prototype);
    const auto pet = As<Pet>();
    if (const auto model = view->GetInChildren<PetModel>(true)) model->Init(pet);
    if (PetManager::Instance) PetManager::Instance->ApplyMoveableToInvisableRoom(pet);
    pet->SetLoadedAction({});
    return view;
}

engine::Ref<Object> ViewSpawner::PutDown(const Object& prototype) const {
    Object& view = prototype.Copy(nullptr, position, rotation * prototype.Rotation());
    view.SetScale(scale);
    return &view;
}

engine::Ref<Object> ViewSpawner::BuildingBody(const Object& prototype) const {
    const auto view = PutDown(prototype);
    const auto building = As<Building>();
    building->SetSpawnedMesh(view);
    if (const auto room = view->Get<BaseRoom>())
        room->SetGridAndID(building->GetGridID(), building->GetRoomID(), building);
    building->SetLoadedAction({});
    return view;
}

engine::Ref<Object> ViewSpawner::ItemBody(const Object& prototype) const {
    const auto view = PutDown(prototype);
    if (const auto spawnable = As<ISpawnable>()) spawnable->SetSpawnedMesh(view);
    return view;
}

// --- What others call

ItemFactory::ObjectRef ItemFactory::SpawnAlpacaView(const Views& views, bool overridePos, Vec3 position, Quat rotation,
                                                    const engine::Shared<Alpaca>& alpaca, bool init,
                                                    AfterLoad afterLoad) {
    return ViewSpawner{{}, views, overridePos, position, rotation, Vec3(1), alpaca, init, std::move(afterLoad)}.Start(
        *this, "Proxy", BundleLoad::Shipped, &ViewSpawner::AlpacaBody);
}

ItemFactory::ObjectRef ItemFactory::SpawnWorkerView(const Views& views, bool overridePos, Vec3 position, Quat rotation,
                                                    const engine::Shared<Worker>& worker, bool init,
                                                    AfterLoad afterLoad) {
    return ViewSpawner{{}, views, overridePos, position, rotation, Vec3(1), worker, init, std::move(afterLoad)}.Start(
        *this, "Proxy", BundleLoad::Shipped | BundleLoad::Turn, &ViewSpawner::WorkerBody);
}

ItemFactory::ObjectRef ItemFactory::SpawnPetView(const Views& views, bool, Vec3 position, Quat rotation,
                                                 const engine::Shared<Pet>& pet, bool, AfterLoad afterLoad) {
    return ViewSpawner{{}, views, false, position, rotation, Vec3(1), pet, false, std::move(afterLoad)}.Start(
        *this, "Proxy", BundleLoad::Shipped, &ViewSpawner::PetBody);
}

ItemFactory::ObjectRef ItemFactory::SpawnBuildingView(Vec3 position, Quat rotation, Vec3 scale,
                                                      const engine::Shared<Building>& building, AfterLoad afterLoad) {
    return ViewSpawner{{}, nullptr, false, position, rotation, scale, building, false, std::move(afterLoad)}.Start(
        *this, "", BundleLoad::Shipped | BundleLoad::Turn, &ViewSpawner::BuildingBody);
}

ItemFactory::ObjectRef ItemFactory::SpawnItemView(const Views& views, Vec3 position, Quat rotation, Vec3 scale,
                                                  const engine::Shared<Item>& item, Owner owner,
                                                  std::function<void(const engine::Shared<Item>&)> afterLoad) {
    AfterLoad actions{owner, {}};
    if (afterLoad) actions.Actions.push_back([item, afterLoad = std::move(afterLoad)] { afterLoad(item); });
    return ViewSpawner{{}, views, false, position, rotation, scale, item, false, std::move(actions)}.Start(
        *this, "", BundleLoad::Check | BundleLoad::Retry, &ViewSpawner::ItemBody);
}

}  // namespace tundrel
