#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/bundles.h"
#include "engine/base/shared.h"
#include "engine/scene/object.h"
#include "engine/scene/routine.h"
#include "items/item_rolls.h"

namespace tundrel {

class Alpaca;
class Building;
class CombinedBundleSpawner;
class Item;
class ItemUIElement;
class Pet;
class Worker;
struct AssetBundleRef;

/// Rolls new things (ItemRolls), and brings what a player owns to the screen: every type of item has a bundle, and its
/// main asset is the icon, the figure or the room.
///
///     m_views->push_back(ItemFactory::Instance->SpawnAlpacaView(m_views, false, place, rotation, alpaca, true));
///
/// Views arrive in a later frame. Until then a placeholder stands for them, also in the caller's list.
class ItemFactory : public ItemRolls {
public:
    static engine::Ref<ItemFactory> Instance;

    /// The list of a caller, where the placeholder gives way to the view; none if there is no such list.
    using Views = std::shared_ptr<std::vector<engine::Ref<engine::Object>>>;
    using ObjectRef = engine::Ref<engine::Object>;
    using Owner = engine::Ref<engine::Component>;
    using SoundLoaded = std::function<void(const std::shared_ptr<const engine::Sound>&, const AssetBundleRef&)>;

    // Loading takes its time. Whoever is called afterwards names the owner of the call, usually himself: when he is
    // gone by then, perhaps with his scene, the call is not made.

    /// What is done when a view has arrived: `{this, {[this] { Greet(); }}}`.
    struct AfterLoad {
        ItemFactory::Owner Owner;
        std::vector<std::function<void()>> Actions;
    };

    // Views: farm/scene/view_spawner.cpp. Who destroys the placeholder doesn't want the view any more.

    /// An alpaca in its own look, in its room; with overridePos it stands at the position instead.
    ObjectRef SpawnAlpacaView(const Views& views, bool overridePos, engine::Vec3 position, engine::Quat rotation,
                              const engine::Shared<Alpaca>& alpaca, bool init, AfterLoad afterLoad = {});
    ObjectRef SpawnWorkerView(const Views& views, bool overridePos, engine::Vec3 position, engine::Quat rotation,
                              const engine::Shared<Worker>& worker, bool init, AfterLoad afterLoad = {});
    ObjectRef SpawnPetView(const Views& views, bool overridePos, engine::Vec3 position, engine::Quat rotation,
                           const engine::Shared<Pet>& pet, bool init, AfterLoad afterLoad = {});
    ObjectRef SpawnBuildingView(engine::Vec3 position, engine::Quat rotation, engine::Vec3 scale,
                                const engine::Shared<Building>& building, AfterLoad afterLoad = {});
    ObjectRef SpawnItemView(const Views& views, engine::Vec3 position, engine::Quat rotation, engine::Vec3 scale,
                            const engine::Shared<Item>& item, Owner owner = {},
                            std::function<void(const engine::Shared<Item>&)> afterLoad = {});

    // Main assets. One of both calls comes, once. A damaged download is fetched again.

    using Failed = std::function<void()>;
    void LoadBundle(const std::string& typeName, Owner owner = {}, std::function<void(engine::Object&)> loaded = {},
                    Failed failed = {});
    void LoadTypeBundle(const std::string& typeName, Owner owner,
                        std::function<void(const engine::Asset&, const std::string&)> loaded, Failed failed = {});
    void LoadItemBundle(const engine::Shared<Item>& item, Owner owner,
                        std::function<void(engine::Object&, const engine::Shared<Item>&)> loaded, Failed failed = {});
    void LoadSoundBundle(const AssetBundleRef& reference, Owner owner, SoundLoaded loaded, Failed failed = {});

    /// A match ends when this fails.
    void CallActionOnLoadedBundle(const engine::Shared<Item>& item, Owner owner,
                                  std::function<void(engine::Object&, const std::string&)> loaded);
    void SetSpriteFromIcon(const engine::Shared<Item>& item, Owner owner, std::function<void(ItemUIElement&)> icon,
                           std::function<void()> afterLoad = {});
    void LoadRawBundle(const std::string& bundleName);
    engine::Ref<engine::Object> GetBundleObject(const Item& item) const;  ///< none while it isn't loaded

    // Letting go
    void UnloadBundles(const std::vector<std::string>& bundleNames);
    void UnloadAllBundles();  ///< when a scene is left
    void UnloadAllBundlesTmp();
    void ReloadBundles();  ///< after UnloadAllBundlesTmp
    void LoadingAll();

    bool m_isInLoadingBurst = false;  // while the farm starts, one thing is loaded after the other
    engine::Ref<tundrel::CombinedBundleSpawner> CombinedBundleSpawner;

private:
    friend class BundleLoad;
    friend struct ItemLoader;
    friend struct ViewSpawner;

    void Created() override;

    /// A bundle that is open, or about to be: then there is nothing in it yet.
    struct BundleItem {
        engine::Asset MainObject;
        engine::BundleRef Bundle;
    };
    std::map<std::string, std::shared_ptr<BundleItem>> bundleItems;  // by name in small letters
    std::vector<std::string> unloadedBundles;
    int m_loadingLock = 0;  // the load whose turn it is; 0 is none
    int m_lastTurn = 0;
};

}  // namespace tundrel
