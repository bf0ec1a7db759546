/*
 * Gives a sprite one of the two shared materials once ItemFactory exists. Created queues the work
 * with Inventory, and DelayedLoad starts a routine that waits for the factory.
 */
#include "scenes/views/default_materials.h"

#include "engine/render/sprite_renderer.h"
#include "engine/scene/type.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "scenes/item_factory.h"
#include "scenes/views/combined_bundle_spawner.h"

namespace tundrel {

namespace {

const engine::KnownType<SpriteDefaultMaterialReplace> known;

engine::Routine GiveMaterial(engine::Ref<engine::SpriteRenderer> sprite, bool takesLook) {
    while (!ItemFactory::Instance) co_await engine::NextFrame();
    if (!sprite) co_return;  // it went while it waited
    const auto& shared = *ItemFactory::Instance->CombinedBundleSpawner;
    sprite->Look = takesLook ? shared.SpriteBlueChanelMaterial : shared.SpriteDefaultMaterial;
}

}  // namespace

void SpriteDefaultMaterialReplace::Created() {
    Inventory::QueueAction(*this, [this] { DelayedLoad(); });
}

void SpriteDefaultMaterialReplace::DelayedLoad() {
    const auto sprite = object().Get<engine::SpriteRenderer>();
    // The routine runs on GameDataManager, not on this component. It therefore gets the sprite and
    // the flag as copies and touches nothing of this object.
    if (sprite) GameDataManager::Instance->Start(GiveMaterial(sprite, useBlueChannelMaterial));
}

}  // namespace tundrel
