/*
 * Puts item views into the scene while their bundles are still loading. The caller gets an empty
 * placeholder at once; a routine then brings the bundle, copies its main object, ties the copy to
 * the item and hands it to Arrive, which swaps it for the placeholder in the caller's list. The
 * ViewSpawner travels by value into that routine and carries everything it needs across the waits.
 * Since the placeholder or the item may be gone after a wait, IsWanted is asked before a copy is
 * made.
 */
#include "core/game_data_manager.h"
#include "economy/process_manager.h"
#include "engine/base/log.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/human_model.h"
#include "farm/characters/pet_manager.h"
#include "farm/characters/pet_model.h"
#include "items/inventory.h"
#include "items/item_factory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"
#include "items/views/bundle_load.h"
#include "items/views/item_loader.h"

namespace tundrel {

using engine::Object;
using engine::Quat;
using engine::Routine;
using engine::Vec3;

/// A view on its way to its placeholder.
struct ViewSpawner {
    // Set by Start, so the calls below leave it empty. Once somebody destroys the placeholder, the
    // view is no longer wanted.
    engine::Ref<Object> placeholder;
    // May be null, as it is for buildings; Arrive then has no list to change.
    ItemViews::Views views;
    // Seat heeds this only for a character that has a grid cell.
    bool overridePos = false;
    Vec3 position{0};
    Quat rotation{1, 0, 0, 0};
    Vec3 scale{1};
    std::shared_ptr<Item> item;
    bool init = false;
    ItemViews::AfterLoad afterLoad;

    engine::Ref<Object> Start(ItemViews& views, const char* name, Routine (*show)(ItemViews&, ViewSpawner));

    static Routine ShowAlpaca(ItemViews& views, ViewSpawner spawn);
    static Routine ShowWorker(ItemViews& views, ViewSpawner spawn);
    static Routine ShowPet(ItemViews& views, ViewSpawner spawn);
    static Routine ShowBuilding(ItemViews& views, ViewSpawner spawn);
    static Routine ShowItem(ItemViews& views, ViewSpawner spawn);

private:
    // Null when the item is of another kind. The Show routines use the result unchecked where the
    // Spawn call has already fixed the kind by its parameter type.
    template <class Kind>
    std::shared_ptr<Kind> As() const {
        return std::dynamic_pointer_cast<Kind>(item);
    }
    bool IsWanted() const { return placeholder && item && !item->IsDeleted; }
    engine::Ref<Object> Embody(const Object& prototype) const;
    void Seat() const;
    void Arrive(engine::Ref<Object> view) const;
};

// Hands out the placeholder and starts the routine that will replace it. The rotation is brought
// to length one first: (0, 0, 2, 0) becomes (0, 0, 1, 0), and four zeros become no turn at all,
// since they cannot be normalized.
engine::Ref<Object> ViewSpawner::Start(ItemViews& views, const char* name, Routine (*show)(ItemViews&, ViewSpawner)) {
    // Callers without a direction give four zeros.
    rotation = glm::dot(rotation, rotation) > 0 ? glm::normalize(rotation) : Quat(1, 0, 0, 0);
    // Made before the routine starts, because IsWanted and Arrive both go by it.
    placeholder = &Object::Make(name);
    placeholder->SetPosition(position);
    // The next line moves this spawner away, so the reference to return is taken beforehand.
    const auto made = placeholder;
    views.Start(show(views, std::move(*this)));
    return made;
}

/// The new body of a character stands where the old one stood.
engine::Ref<Object> ViewSpawner::Embody(const Object& prototype) const {
    const auto character = As<Character>();
    const auto old = character->SpawnedMesh;
    Object& view =
        prototype.Copy(nullptr, old ? old->WorldPosition() : position, old ? old->WorldRotation() : rotation);
    // The old body's place has been read by now, and SpawnedMesh still points to that old body.
    // Setting the new mesh before this call would make DestroyItem meet the new one.
    character->DestroyItem();
    character->SetSpawnedMesh(&view);
    return &view;
}

namespace {

/// Only stories show babies: on the farm an alpaca grows up from its first day on.
void BeginGrowingUp(Alpaca& alpaca, Vec3 position) {
    using enum ProcessManager::DynamicProcess;
    // The type changes first, so that a former baby passes the test for a child below and gets its
    // growing-up event in the same call.
    if (alpaca.ItemTypeName() == Alpaca::BABY_KEY) alpaca.changeItemType(std::string(Alpaca::CHILD_KEY), position);
    // A child can be spawned again and again; asking HasDynamicEvent keeps it to one growing-up
    // event for its UniqueID.
    const auto jobs = ProcessManager::Instance;
    if (jobs && alpaca.ItemTypeName() == Alpaca::CHILD_KEY && !jobs->HasDynamicEvent(GrowingUp, alpaca.UniqueID))
        jobs->AddDynamicEvent({.DID = alpaca.UniqueID}, GrowingUp);
}

}  // namespace

// Needs a mesh on the character, so Embody must have run. With a grid cell and overridePos the
// given position wins and nothing else happens. With a cell alone the character goes to the room
// of its building, and with GridCellIndex -1 to the invisible room of its grid. An alpaca without
// a cell, or with a building, is checked for growing up on the way.
void ViewSpawner::Seat() const {
    const auto character = As<Character>();
    const bool hasNoRoom = character->GridCellIndex == -1;
    if (!hasNoRoom && overridePos) return character->SpawnedMesh->SetWorldPosition(position);

    const auto building = hasNoRoom ? nullptr : character->GetPlacedBuilding();
    // BeginGrowingUp takes the position by value, so it stays good even when the change of type
    // removes the mesh it was read from.
    if (const auto alpaca = As<Alpaca>(); alpaca && (hasNoRoom || building)) {
        BeginGrowingUp(*alpaca, alpaca->SpawnedMesh->WorldPosition());
        if (!alpaca->SpawnedMesh) return;  // a child's body is on its way
    }
    if (hasNoRoom) {
        // Without a grid system for this GridID the body stays where Embody put it.
        const auto* grid =
            BaseGridSystem::Instance ? BaseGridSystem::Instance->GetGridSystem(character->GridID) : nullptr;
        if (!grid) return engine::log::Error("Warning!!");
        return grid->ApplyMoveableToInvisableRoom(*character, init, Vec3(0));
    }
    // The building, its mesh or the BaseRoom on it may each be missing; the body then stays where
    // it stands.
    const auto room = building && building->SpawnedMesh ? building->SpawnedMesh->Get<BaseRoom>() : nullptr;
    if (room) room->SetDynamicToRoom(character, init, Vec3(0), nullptr);
}

/// The view takes the place of its placeholder. Without a view only those who waited hear of it.
void ViewSpawner::Arrive(engine::Ref<Object> view) const {
    // The actions run before the swap: the list still holds the placeholder while they do, though
    // the set-up of the view is already done.
    for (const auto& action : afterLoad)
        engine::Guarded("a view has arrived", [&] {
            // Calling an empty std::function would throw.
            if (action) action();
        });
    // A view without a placeholder means that the placeholder went after IsWanted was asked,
    // during the set-up or in one of the actions above. Nobody is left to hold the view, so it
    // goes too.
    if (!placeholder) {
        if (view) view->Destroy();
        return;
    }
    // The search does not stop at the first match, so a placeholder listed twice is replaced
    // twice. Without a view the entry becomes empty instead of pointing to an object about to be
    // destroyed.
    if (views)
        for (auto& entry : *views)
            if (entry == placeholder) entry = view;
    placeholder->Destroy();
}

// The spawner is a value parameter because a coroutine keeps those in its own frame; a reference
// to the caller's would dangle after the first wait. The ItemViews come by reference and must
// outlive the routine.
Routine ViewSpawner::ShowAlpaca(ItemViews& views, ViewSpawner spawn) {
    co_await engine::Until([] { return GameDataManager::Instance && GameDataManager::Instance->InitLoaded(); });
    BundleLoad load(views, spawn.item->ItemTypeName(), BundleLoad::Shipped);
    co_await load.Bring();
    if (!load.MainObject()) co_return;
    engine::Ref<Object> view;
    if (spawn.IsWanted()) {
        view = spawn.Embody(load.MainObject().Template());
        const auto alpaca = spawn.As<Alpaca>();
        // An alpaca without a look of its own is drawn with a default FullLook.
        const auto look = alpaca->GetCustomView();
        if (const auto model = view->GetInChildren<AlpacaModel>(true))
            model->SetStatsToMaterial(look ? look->GetFullLook() : FullLook{}, alpaca, false);
        // Comes after the look is applied, since Seat may turn a baby into a child and leave this
        // body without an owner.
        spawn.Seat();
        alpaca->SetLoadedAction({});
    }
    spawn.Arrive(view);
}

Routine ViewSpawner::ShowWorker(ItemViews& views, ViewSpawner spawn) {
    // By the next frame a caller that lists the returned placeholder at once has done so, and
    // Arrive can find it there even if the bundle was ready.
    co_await engine::NextFrame();
    BundleLoad load(views, spawn.item->ItemTypeName(), BundleLoad::Shipped | BundleLoad::Turn);
    co_await load.Bring();
    if (!load.MainObject()) co_return;
    engine::Ref<Object> view;
    if (spawn.IsWanted()) {
        view = spawn.Embody(load.MainObject().Template());
        const auto worker = spawn.As<Worker>();
        if (const auto model = view->GetInChildren<HumanModel>(true)) model->SkinHuman(worker, HumanType::Employee);
        spawn.Seat();
        worker->SetLoadedAction({});
    }
    spawn.Arrive(view);
}

// Pets do not pass through Seat: the PetManager places them, so overridePos and init have no part
// here.
Routine ViewSpawner::ShowPet(ItemViews& views, ViewSpawner spawn) {
    co_await engine::NextFrame();
    BundleLoad load(views, spawn.item->ItemTypeName(), BundleLoad::Shipped);
    co_await load.Bring();
    if (!load.MainObject()) co_return;
    engine::Ref<Object> view;
    if (spawn.IsWanted()) {
        view = spawn.Embody(load.MainObject().Template());
        const auto pet = spawn.As<Pet>();
        if (const auto model = view->GetInChildren<PetModel>(true)) model->Init(pet);
        if (PetManager::Instance) PetManager::Instance->ApplyMoveableToInvisableRoom(pet);
        pet->SetLoadedAction({});
    }
    spawn.Arrive(view);
}

Routine ViewSpawner::ShowBuilding(ItemViews& views, ViewSpawner spawn) {
    co_await engine::NextFrame();
    BundleLoad load(views, spawn.item->ItemTypeName(), BundleLoad::Shipped | BundleLoad::Turn);
    co_await load.Bring();
    if (!load.MainObject()) co_return;
    engine::Ref<Object> view;
    if (spawn.IsWanted()) {
        const Object& prototype = load.MainObject().Template();
        // The prototype's own rotation is applied first and the wanted one on top, so with no turn
        // asked for the view stands just as the prototype does.
        view = &prototype.Copy(nullptr, spawn.position, spawn.rotation * prototype.Rotation());
        view->SetScale(spawn.scale);
        const auto building = spawn.As<Building>();
        building->SetSpawnedMesh(view);
        if (const auto room = view->Get<BaseRoom>())
            room->SetGridAndID(building->GridID, building->GetRoomID(), building);
        building->SetLoadedAction({});
    }
    spawn.Arrive(view);
}

Routine ViewSpawner::ShowItem(ItemViews& views, ViewSpawner spawn) {
    co_await engine::NextFrame();
    BundleLoad load(views, spawn.item->ItemTypeName(), BundleLoad::Check | BundleLoad::Retry);
    co_await load.Bring();
    if (!load.MainObject()) co_return;
    // A second wait, on the template itself. The copy is made only afterwards, and IsWanted is
    // asked after both waits.
    co_await ItemLoader::Mesh(views, &load.MainObject().Template(), spawn.item->ItemTypeName());
    engine::Ref<Object> view;
    if (spawn.IsWanted()) {
        const Object& prototype = load.MainObject().Template();
        view = &prototype.Copy(nullptr, spawn.position, spawn.rotation * prototype.Rotation());
        view->SetScale(spawn.scale);
        // An item that is not ISpawnable still gets its view, but holds no reference to it.
        if (const auto spawnable = spawn.As<ISpawnable>()) spawnable->SetSpawnedMesh(view);
    }
    spawn.Arrive(view);
}

// --- What others call

ItemViews::ObjectRef ItemViews::SpawnAlpacaView(const Views& views, bool overridePos, Vec3 position, Quat rotation,
                                                const std::shared_ptr<Alpaca>& alpaca, bool init, AfterLoad afterLoad) {
    // The braces fill the members in the order of their declaration, the empty first pair being
    // the placeholder. A field added in the middle of ViewSpawner shifts the values in all five of
    // these calls.
    return ViewSpawner{{}, views, overridePos, position, rotation, Vec3(1), alpaca, init, std::move(afterLoad)}.Start(
        *this, "Proxy", ViewSpawner::ShowAlpaca);
}

ItemViews::ObjectRef ItemViews::SpawnWorkerView(const Views& views, bool overridePos, Vec3 position, Quat rotation,
                                                const std::shared_ptr<Worker>& worker, bool init, AfterLoad afterLoad) {
    return ViewSpawner{{}, views, overridePos, position, rotation, Vec3(1), worker, init, std::move(afterLoad)}.Start(
        *this, "Proxy", ViewSpawner::ShowWorker);
}

ItemViews::ObjectRef ItemViews::SpawnPetView(const Views& views, bool, Vec3 position, Quat rotation,
                                             const std::shared_ptr<Pet>& pet, bool, AfterLoad afterLoad) {
    return ViewSpawner{{}, views, false, position, rotation, Vec3(1), pet, false, std::move(afterLoad)}.Start(
        *this, "Proxy", ViewSpawner::ShowPet);
}

ItemViews::ObjectRef ItemViews::SpawnBuildingView(Vec3 position, Quat rotation, Vec3 scale,
                                                  const std::shared_ptr<Building>& building, AfterLoad afterLoad) {
    // With no list to update, the returned placeholder is simply destroyed on arrival; from then
    // on the building's SpawnedMesh leads to the view.
    return ViewSpawner{{}, nullptr, false, position, rotation, scale, building, false, std::move(afterLoad)}.Start(
        *this, "", ViewSpawner::ShowBuilding);
}

ItemViews::ObjectRef ItemViews::SpawnItemView(const Views& views, Vec3 position, Quat rotation, Vec3 scale,
                                              const std::shared_ptr<Item>& item,
                                              std::function<void(const std::shared_ptr<Item>&)> afterLoad) {
    AfterLoad actions;
    // Binds the item, so that the action fits the list of actions without parameters, and keeps
    // the item alive as long as the action. An empty function must not be wrapped: the wrapper
    // would pass the test in Arrive and throw when called.
    if (afterLoad) actions.push_back([item, afterLoad = std::move(afterLoad)] { afterLoad(item); });
    return ViewSpawner{{}, views, false, position, rotation, scale, item, false, std::move(actions)}.Start(
        *this, "", ViewSpawner::ShowItem);
}

}  // namespace tundrel
