#pragma once

#include <string>

#include "engine/assets/bundles.h"
#include "engine/scene/component.h"

namespace tundrel {

/// Opens a bundle of the package with its object, in good time for whoever will need it: `bundleName="art_story"`.
class AsyncAssetLoader : public engine::Component {
public:
    engine::BundleRef bundle;  ///< none before it is open

private:
    void Created() override;
    void Destroyed() override;

    std::string bundleName;
    BOOST_DESCRIBE_CLASS(AsyncAssetLoader, (engine::Component), (), (), (bundleName))
};

}  // namespace tundrel
