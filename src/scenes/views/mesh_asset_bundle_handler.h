#pragma once

#include <boost/describe.hpp>
#include <string>
#include <vector>

#include "engine/render/sprite_renderer.h"
#include "engine/scene/object.h"

namespace tundrel {

/// A model that comes in several colourings.
class BundleMesh : public engine::Component {
public:
    std::vector<engine::Color> Materials;
    std::vector<engine::Ref<engine::SpriteRenderer>> MeshRenderers;

    void SetMaterialsIndex(int index);  ///< past the end it is the last one

    BOOST_DESCRIBE_CLASS(BundleMesh, (engine::Component), (Materials, MeshRenderers), (), ())
};

/// Several items may share a model that lies in a bundle of its own: the factory brings it before they are shown.
class MeshAssetBundleHandler : public engine::Component {
public:
    engine::Ref<engine::Object> Mesh;  // a template; none until its bundle was loaded
    std::string AssetBundleMesh;       // the type of that bundle
    int MaterialIndex = 0;
    engine::Ref<engine::Object> Spawned;  // the copy that is seen

private:
    void Created() override;
    void Destroyed() override;

    BOOST_DESCRIBE_CLASS(MeshAssetBundleHandler, (engine::Component), (Mesh, AssetBundleMesh, MaterialIndex), (), ())
};

}  // namespace tundrel
