#pragma once

#include "engine/render/material.h"
#include "engine/scene/object.h"

namespace tundrel {

/// What the figures and rooms of many bundles share.
class CombinedBundleSpawner : public engine::Component {
public:
    engine::MaterialRef SpriteDefaultMaterial = engine::Material::Make("Sprite");
    engine::MaterialRef SpriteBlueChanelMaterial = engine::Material::Make("Coat");  // for what takes a look's colours
    engine::Ref<engine::Object> ConstructionSite;                                   // a template
};

}  // namespace tundrel
