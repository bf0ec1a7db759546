#include "scenes/async_asset_loader.h"

#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<AsyncAssetLoader> known;

void AsyncAssetLoader::Created() {
    engine::bundles::Open(engine::Lower(bundleName)).Then(*this, [this](const engine::BundleRef& opened) {
        bundle = opened;
        if (!bundle) engine::log::Error("Failed to load AssetBundle!");
    });
}

void AsyncAssetLoader::Destroyed() {
    if (bundle) engine::bundles::Close(bundle->Name());
}

}  // namespace tundrel
