/*
 * Puts a copy of a shared model under its own object when created, tints that copy by index, and
 * destroys it again when the handler goes.
 */
#include "scenes/views/mesh_asset_bundle_handler.h"

#include <algorithm>

#include "engine/scene/type.h"

namespace tundrel {

namespace {

const engine::KnownType<BundleMesh> knownMesh;
const engine::KnownType<MeshAssetBundleHandler> knownHandler;

}  // namespace

void BundleMesh::SetMaterialsIndex(int index) {
    if (Materials.empty()) return;
    // With three colours, -1 gives the first and 5 the third.
    const auto& color = Materials[std::size_t(std::clamp(index, 0, int(Materials.size()) - 1))];
    for (const auto& part : MeshRenderers)
        if (part) part->Tint = color;
}

void MeshAssetBundleHandler::Created() {
    if (!Mesh) return;
    Spawned = &Mesh->Copy(&object());
    // The colour is set through the BundleMesh found in the copy, not the template's.
    if (const auto mesh = Spawned->GetInChildren<BundleMesh>(true)) mesh->SetMaterialsIndex(MaterialIndex);
}

void MeshAssetBundleHandler::Destroyed() {
    if (Spawned) Spawned->Destroy();
}

}  // namespace tundrel
