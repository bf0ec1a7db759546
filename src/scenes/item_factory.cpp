/*
 * Fetches bundles in routines and hands their main assets to whoever asked. A public call starts
 * an ItemLoader routine, which for all but the raw load awaits a BundleLoad and then judges by the
 * main asset whether the wish is met. The routines run on the factory, which survives a change of
 * scene, so a load goes on when the owner of the call has left. What is open is kept in
 * bundleItems: Raw writes there, GetBundleObject looks there without waiting, and the unloading
 * calls go through it. UnloadAllBundlesTmp comes before ReloadBundles, which takes the names it
 * noted.
 */
#include "scenes/item_factory.h"

#include <algorithm>

#include "data/item_types.h"
#include "data/products.h"
#include "economy/gamedata_handler.h"
#include "engine/audio/sound.h"
#include "engine/scene/type.h"
#include "engine/scene/while.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/item.h"
#include "online/firebase_manager.h"
#include "scenes/sound_type.h"
#include "scenes/views/bundle_load.h"
#include "scenes/views/combined_bundle_spawner.h"
#include "scenes/views/item_loader.h"
#include "scenes/views/item_ui_element.h"
#include "scenes/views/mesh_asset_bundle_handler.h"
#include "trading/trading.h"

namespace tundrel {

namespace {

/// Everything made of wool shows the look of the alpaca that gave it.
bool IsOfWool(const std::string& typeName) { return typeName == "Wool" || !WorkshopOf(typeName).empty(); }

}  // namespace

using engine::Object;
using engine::Routine;

static const engine::KnownType<ItemFactory> known("ItemFactory");
engine::Ref<ItemFactory> ItemFactory::Instance;

// A second factory destroys itself before it touches anything, so Instance and the spawner of the
// first stay as they are. The part of the base class comes last, when Instance is already set.
void ItemFactory::Created() {
    if (Instance) return object().Destroy();  // one is enough for the whole run
    Instance = this;
    object().SurviveSceneChange();
    CombinedBundleSpawner = &object().Add<tundrel::CombinedBundleSpawner>();
    ItemRolls::Created();
}

// --- Main assets

Routine ItemLoader::Bundle(ItemFactory& views, std::string typeName, std::function<void(Object&)> loaded,
                           ItemFactory::Failed failed) {
    // A bundle may be asked for before the game data has come, so this waits for it; the other
    // loaders start at once.
    co_await engine::Until([] { return GameDataManager::Instance && GameDataManager::Instance->InitLoaded(); });
    BundleLoad load(views, typeName, BundleLoad::Check | BundleLoad::Turn);
    co_await load.Bring();
    // The callback gets the template itself, by reference. A main asset of another kind, such as a
    // sound, counts as failed here.
    load.IsTemplate() ? loaded(load.MainObject().Template()) : failed();
}

Routine ItemLoader::Type(ItemFactory& views, std::string typeName,
                         std::function<void(const engine::Asset&, const std::string&)> loaded,
                         ItemFactory::Failed failed) {
    BundleLoad load(views, typeName, BundleLoad::Check | BundleLoad::Retry);
    co_await load.Bring();
    // Here a main asset of whatever kind will do, so the callback has to look at its kind before
    // it uses it as a template.
    load.MainObject() ? loaded(load.MainObject(), typeName) : failed();
}

// Gives a template the mesh that lies in a bundle of its own. A template without a handler, or
// with its mesh already set, is left alone, so a second call for the same one loads nothing. The
// mesh name and the material index are entered even if the load then fails.
Routine ItemLoader::Mesh(ItemFactory& views, engine::Ref<Object> main, std::string typeName) {
    const auto handler = main->Get<MeshAssetBundleHandler>();
    if (!handler || handler->Mesh) co_return;
    const auto& row = GamedataHandler::GetItemStatTemplateData(typeName);
    handler->AssetBundleMesh = row.MeshToLoad;
    handler->MaterialIndex = row.MaterialIndex;
    // A type without a mesh bundle is done here; it still has its material index.
    if (row.MeshToLoad.empty()) co_return;
    BundleLoad load(views, row.MeshToLoad, BundleLoad::Check | BundleLoad::Retry);
    co_await load.Bring();
    // The handler is tested again, as it may have gone during the wait.
    if (load.MainObject() && handler) handler->Mesh = &load.MainObject().Template();
}

Routine ItemLoader::Item(ItemFactory& views, engine::Shared<tundrel::Item> item,
                         std::function<void(Object&, const engine::Shared<tundrel::Item>&)> loaded,
                         ItemFactory::Failed failed) {
    BundleLoad load(views, item->ItemTypeName(), BundleLoad::Check | BundleLoad::Retry);
    co_await load.Bring();
    if (!load.IsTemplate()) co_return failed();
    // The mesh is awaited before the callback, so the figure isn't handed over while its mesh is
    // still on the way. If the mesh can't be had, loaded is called all the same, not failed.
    co_await Mesh(views, &load.MainObject().Template(), item->ItemTypeName());
    loaded(load.MainObject().Template(), item);
}

/// A match needs its figures at once: without them it ends.
Routine ItemLoader::BundleTemplate(ItemFactory& views, std::string typeName,
                                   std::function<void(Object&, const std::string&)> loaded) {
    BundleLoad load(views, typeName, BundleLoad::Nothing);
    co_await load.Bring();
    if (load.MainObject()) {
        loaded(load.MainObject().Template(), typeName);
        co_return;
    }
    // On this path loaded is not called: the missing bundle is asked for by its type name, and a
    // trade that is going on is ended.
    FirebaseManager::CheckOnDemandBundles({typeName}, typeName);
    if (Trading::Instance) Trading::Instance->FinishInistantTrade();
}

Routine ItemLoader::Sprite(ItemFactory& views, engine::Shared<tundrel::Item> item, engine::Ref<engine::Component> owner,
                           std::function<void(ItemUIElement&)> icon, std::function<void()> afterLoad) {
    BundleLoad load(views, item->ItemTypeName(), BundleLoad::Check | BundleLoad::Retry);
    co_await load.Bring();
    // A load that was let go ends without a word: neither icon nor afterLoad is called.
    if (load.WasLetGo()) co_return;
    const auto element = load.IsTemplate() ? load.MainObject().Template().Get<ItemUIElement>() : nullptr;
    if (element) {
        // Wool and the goods of a workshop take the shared material and a sprite named after the
        // type, so "Wool" becomes "wool-Wool". The material is made at the first such item and
        // used for all later ones.
        if (IsOfWool(item->ItemTypeName())) {
            static const auto ProductItemMat = engine::Material::Make("Coat");
            element->LoadedMemberMaterial = ProductItemMat;
            element->LoadedMemberSprite = "wool-" + item->ItemTypeName();
        }
        // The element belongs to the template, so the next call for the same type sets another
        // item here. The icon callback runs right after this line and should take what it needs
        // before it returns.
        element->m_item = item;
        if (owner && icon) icon(*element);
    }
    // This comes also when there was no element, so a caller can end his waiting here. Without an
    // owner neither callback is made.
    if (owner && afterLoad) afterLoad();
}

Routine ItemLoader::Sound(ItemFactory& views, AssetBundleRef reference, ItemFactory::SoundLoaded loaded,
                          ItemFactory::Failed failed) {
    BundleLoad load(views, reference.AssetBundle, BundleLoad::Check | BundleLoad::Retry);
    co_await load.Bring();
    // Success is judged by the sound alone; a bundle whose main asset is something else ends in
    // failed.
    load.MainObject().sound ? loaded(load.MainObject().sound, reference) : failed();
}

// Opens a bundle by its path, without a BundleLoad and without telling anyone. An entry is written
// once the main asset is there, and replaces an older one of that name; after a failure the map is
// as it was. GameDataManager must exist by now.
Routine ItemLoader::Raw(ItemFactory& views, std::string bundleName) {
    const auto bundle = co_await engine::bundles::Open(GameDataManager::Instance->GetAssetBundleItemPath(bundleName));
    const auto main = bundle ? co_await bundle->Load() : engine::Asset{};
    if (main) views.bundleItems[bundleName] = std::make_shared<ItemFactory::BundleItem>(main, bundle);
}

// --- What others call

void ItemFactory::LoadBundle(const std::string& typeName, Owner owner, std::function<void(Object&)> loaded,
                             Failed failed) {
    Start(ItemLoader::Bundle(*this, typeName, While(owner, std::move(loaded)), While(owner, std::move(failed))));
}
void ItemFactory::LoadTypeBundle(const std::string& typeName, Owner owner,
                                 std::function<void(const engine::Asset&, const std::string&)> loaded, Failed failed) {
    Start(ItemLoader::Type(*this, typeName, While(owner, std::move(loaded)), While(owner, std::move(failed))));
}
void ItemFactory::LoadItemBundle(const engine::Shared<Item>& item, Owner owner,
                                 std::function<void(Object&, const engine::Shared<Item>&)> loaded, Failed failed) {
    Start(ItemLoader::Item(*this, item, While(owner, std::move(loaded)), While(owner, std::move(failed))));
}
void ItemFactory::CallActionOnLoadedBundle(const engine::Shared<Item>& item, Owner owner,
                                           std::function<void(Object&, const std::string&)> loaded) {
    Start(ItemLoader::BundleTemplate(*this, item->ItemTypeName(), While(owner, std::move(loaded))));
}
void ItemFactory::SetSpriteFromIcon(const engine::Shared<Item>& item, Owner owner,
                                    std::function<void(ItemUIElement&)> icon, std::function<void()> afterLoad) {
    // Without an item nothing starts, and afterLoad isn't called either.
    if (item) Start(ItemLoader::Sprite(*this, item, owner, std::move(icon), std::move(afterLoad)));
}
void ItemFactory::LoadSoundBundle(const AssetBundleRef& reference, Owner owner, SoundLoaded loaded, Failed failed) {
    Start(ItemLoader::Sound(*this, reference, While(owner, std::move(loaded)), While(owner, std::move(failed))));
}
void ItemFactory::LoadRawBundle(const std::string& bundleName) { Start(ItemLoader::Raw(*this, bundleName)); }

// Looks up what is there now and starts no load. The key is the bundle name that the inventory
// gives for the type, not the type name itself. An entry without a bundle is still being opened
// and counts as not there, as does a main asset that is no template.
engine::Ref<Object> ItemFactory::GetBundleObject(const Item& item) const {
    const auto found = bundleItems.find(Inventory::Instance().GetAssetBundle(item.ItemTypeName()));
    if (found == bundleItems.end() || !found->second->Bundle) return nullptr;
    const auto& main = found->second->MainObject;
    return main.kind == engine::archive::Kind::Template ? &main.Template() : nullptr;
}

// --- Letting go

void ItemFactory::UnloadBundles(const std::vector<std::string>& bundleNames) {
    for (const auto& name : bundleNames) {
        const auto found = bundleItems.find(name);
        // Names without an entry are passed over, so a list may name bundles that were never
        // loaded, or one of them twice.
        if (found == bundleItems.end()) continue;
        GameDataManager::UnloadFactoryBundle({found->second->Bundle}, true);
        bundleItems.erase(found);
    }
}

void ItemFactory::UnloadAllBundles() {
    for (const auto& [name, item] : bundleItems) GameDataManager::UnloadFactoryBundle({item->Bundle}, true);
    // The map is cleared after the loop, since taking entries out on the way would break the
    // iteration.
    bundleItems.clear();
}

void ItemFactory::UnloadAllBundlesTmp() {
    for (const auto& [name, item] : bundleItems) {
        // An entry that is still being opened has nothing to close, and its name isn't noted for
        // the reload.
        if (!item->Bundle) continue;
        GameDataManager::UnloadFactoryBundle({item->Bundle}, true);
        unloadedBundles.push_back(name);
    }
}

void ItemFactory::ReloadBundles() {
    // The list is emptied before the first load starts, so a second call finds no names and loads
    // nothing again.
    for (const auto& name : std::exchange(unloadedBundles, {})) LoadRawBundle(name);
}

void ItemFactory::LoadingAll() {
    Inventory::QueueAction(*this, [this] {
        // No callbacks are given: the bundles are merely fetched, one request for each type known
        // by then.
        for (const auto& [name, type] : ItemTypes::itemTypeInfosByName) LoadBundle(name);
    });
}

}  // namespace tundrel
