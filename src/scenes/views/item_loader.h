/*
 * Declares the coroutines that load bundles, items, sprites and sounds for ItemFactory. They are
 * static and keep no state here: each gets the factory as its first argument, and most report
 * through callbacks.
 */
#pragma once

#include "engine/base/shared.h"
#include "scenes/item_factory.h"
#include "scenes/sound_type.h"

namespace tundrel {

/// The routines behind the calls of ItemFactory; each runs on them.
struct ItemLoader {
    // Text and callbacks are taken by value, since a coroutine keeps its own copy of them across
    // waits. The factory is only a reference and has to outlive the routine.
    static engine::Routine Bundle(ItemFactory& views, std::string typeName, std::function<void(engine::Object&)> loaded,
                                  ItemFactory::Failed failed);
    static engine::Routine Type(ItemFactory& views, std::string typeName,
                                std::function<void(const engine::Asset&, const std::string&)> loaded,
                                ItemFactory::Failed failed);
    // The type needs its namespace, because inside this struct plain Item means this method.
    static engine::Routine Item(ItemFactory& views, engine::Shared<tundrel::Item> item,
                                std::function<void(engine::Object&, const engine::Shared<tundrel::Item>&)> loaded,
                                ItemFactory::Failed failed);
    /// Completes a template that leaves its model out; done once for each.
    static engine::Routine Mesh(ItemFactory& views, engine::Ref<engine::Object> main, std::string typeName);
    static engine::Routine BundleTemplate(ItemFactory& views, std::string typeName,
                                          std::function<void(engine::Object&, const std::string&)> loaded);
    // The owner comes as a Ref, which can be tested again after a wait.
    static engine::Routine Sprite(ItemFactory& views, engine::Shared<tundrel::Item> item,
                                  engine::Ref<engine::Component> owner, std::function<void(ItemUIElement&)> icon,
                                  std::function<void()> afterLoad);
    static engine::Routine Sound(ItemFactory& views, AssetBundleRef reference, ItemFactory::SoundLoaded loaded,
                                 ItemFactory::Failed failed);
    static engine::Routine Raw(ItemFactory& views, std::string bundleName);
};

}  // namespace tundrel
