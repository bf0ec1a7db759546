#pragma once

#include "engine/base/shared.h"
#include "items/views/item_views.h"
#include "scenes/sound_type.h"

namespace tundrel {

/// The routines behind the calls of ItemViews; each runs on them.
struct ItemLoader {
    static engine::Routine Bundle(ItemViews& views, std::string typeName, std::function<void(engine::Object&)> loaded,
                                  ItemViews::Failed failed);
    static engine::Routine Type(ItemViews& views, std::string typeName,
                                std::function<void(const engine::Asset&, const std::string&)> loaded,
                                ItemViews::Failed failed);
    static engine::Routine Item(ItemViews& views, engine::Shared<tundrel::Item> item,
                                std::function<void(engine::Object&, const engine::Shared<tundrel::Item>&)> loaded,
                                ItemViews::Failed failed);
    /// Completes a template that leaves its model out; done once for each.
    static engine::Routine Mesh(ItemViews& views, engine::Ref<engine::Object> main, std::string typeName);
    static engine::Routine BundleTemplate(ItemViews& views, std::string typeName,
                                          std::function<void(engine::Object&, const std::string&)> loaded);
    static engine::Routine Sprite(ItemViews& views, engine::Shared<tundrel::Item> item,
                                  engine::Ref<engine::Component> owner, std::function<void(ItemUIElement&)> icon,
                                  std::function<void()> afterLoad);
    static engine::Routine Sound(ItemViews& views, AssetBundleRef reference, ItemViews::SoundLoaded loaded,
                                 ItemViews::Failed failed);
    static engine::Routine Raw(ItemViews& views, std::string bundleName);
};

}  // namespace tundrel
