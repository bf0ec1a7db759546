/*
 * Reads the scenes with their links, and the categories of asset bundles, out of one XML text.
 * Both readers hand their walk to Read; helpers throw Unreadable at the first missing or malformed
 * value, and Read ends the walk there. Callers therefore get whatever was complete by then,
 * perhaps an empty list, and no error. Deserialize also sets the static UseAssetBundle and
 * LastBuildedVersion, which outlast the call.
 */
#include "scenes/scene_graph.h"

#include <charconv>
#include <optional>
#include <pugixml.hpp>
#include <stdexcept>

#include "engine/assets/bundles.h"
#include "engine/scene/world.h"

namespace tundrel {

namespace {

// The two settings are static, so a reset has to put them back by hand.
const engine::world::OnReset s_onReset([] {
    SceneSerializer::UseAssetBundle = true;
    SceneSerializer::LastBuildedVersion.clear();
});

// A type of its own, so that Read swallows only these and lets other exceptions through.
struct Unreadable : std::runtime_error {
    using std::runtime_error::runtime_error;
};

std::string Required(const pugi::xml_node& node, const char* attribute) {
    const auto found = node.attribute(attribute);
    // Only a missing attribute throws; an empty one is returned as it is.
    if (!found) throw Unreadable(attribute);
    return found.value();
}

/// "120X40X200X90": x, y, width, height.
SceneWindow::Rectangle ToRectangle(std::string_view text) {
    float numbers[4];
    for (float& number : numbers) {
        // The last number has no X behind it and reaches to the end of the text.
        const std::size_t end = std::min(text.find('X'), text.size());
        const auto read = std::from_chars(text.data(), text.data() + end, number);
        // With "120X40" the third round finds no text and throws; "12a" throws because reading
        // stopped before the end. What follows a fourth number is not looked at.
        if (end == 0 || read.ec != std::errc() || read.ptr != text.data() + end) throw Unreadable("WindowRect");
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

/// Walks the graph; the first thing that does not fit ends the walk without a word.
void Read(std::string_view xml, const std::function<void(const pugi::xml_document&)>& walk) {
    pugi::xml_document document;
    // Text that doesn't parse, the empty one of GraphText included, never reaches the walk.
    if (!document.load_buffer(xml.data(), xml.size())) return;
    try {
        walk(document);
    } catch (const Unreadable&) {
    }
}

std::optional<int> Find(const std::vector<SceneWindow>& scenes, std::string_view name) {
    // If a name occurs twice, the first scene is found.
    for (std::size_t i = 0; i < scenes.size(); ++i)
        if (scenes[i].m_windowName == name) return int(i);
    return std::nullopt;
}

std::string GraphText() { return engine::bundles::Text("Management/SceneManagement").value_or(""); }

}  // namespace

std::vector<SceneWindow> SceneSerializer::Deserialize() { return Deserialize(GraphText()); }

std::vector<SceneWindow> SceneSerializer::Deserialize(std::string_view xml) {
    std::vector<SceneWindow> scenes;
    Read(xml, [&](const pugi::xml_document& document) {
        const auto settings = document.select_node("//SceneWindows/ProjectSetting").node();
        // Without settings no scene is read, and both static values stay as they were.
        if (!settings) throw Unreadable("ProjectSetting");
        UseAssetBundle = Required(settings, "UseAssetBundle") == "True";
        // The version is read only if there are exactly two attributes, and the second must then
        // be this one; otherwise the old value stays.
        if (std::distance(settings.attributes_begin(), settings.attributes_end()) == 2)
            LastBuildedVersion = Required(settings, "LastBuildedVersion");

        const auto nodes = document.select_nodes("//SceneWindows/SceneWindow");
        for (const auto& found : nodes) {
            SceneWindow scene;
            scene.m_windowName = Required(found.node(), "WindowID");
            scene.GUID = Required(found.node(), "GUID");
            scene.assetBundlePath = Required(found.node(), "assetBundlePath");
            scene.IncludeInBuild = Required(found.node(), "includeInBuild") == "True";
            scene.m_rectangle = ToRectangle(Required(found.node(), "WindowRect"));
            // Added only when all its values were read, so a broken scene is left out whole,
            // together with those behind it and all links.
            scenes.push_back(std::move(scene));
        }
        // Links are kept as positions in the list: with Farm and Shop read in this order, a link
        // to Shop is 1. A name that no scene has is skipped, but a missing WindowID ends the walk.
        const auto link = [&](const pugi::xml_node& node, const char* path, std::vector<int> SceneWindow::* list) {
            const auto from = Find(scenes, Required(node, "WindowID"));
            for (const auto& other : node.select_nodes(path))
                if (const auto to = Find(scenes, Required(other.node(), "WindowID")); from && to)
                    (scenes[std::size_t(*from)].*list).push_back(*to);
        };
        // A second round, because a scene may link to one that stands further down.
        for (const auto& found : nodes) {
            link(found.node(), "Inputs/InputWindow", &SceneWindow::m_inputs);
            link(found.node(), "Outputs/OutputWindow", &SceneWindow::m_outputs);
        }
    });
    return scenes;
}

std::vector<BundleCategory> SceneSerializer::DeserilzeBundles() { return DeserilzeBundles(GraphText()); }

std::vector<BundleCategory> SceneSerializer::DeserilzeBundles(std::string_view xml) {
    std::vector<BundleCategory> categories;
    Read(xml, [&](const pugi::xml_document& document) {
        for (const auto& found : document.select_nodes("//AssetCategories/AssetCategory")) {
            BundleCategory category{Required(found.node(), "CategoryName"), {}};
            for (const auto& asset : found.node().select_nodes("AssetBundles/AssetBundle")) {
                BundleAsset bundle;
                bundle.refName = Required(asset.node(), "RefName");
                bundle.GUID = Required(asset.node(), "GUID");
                bundle.assetBundleName = Required(asset.node(), "AssetBundleName");
                // These last attributes may be missing: the state then keeps its default and the
                // versions are empty.
                const std::string_view state = asset.node().attribute("VersionState").value();
                if (state == "Origin") bundle.VersionState = VersionState::Origin;
                if (state == "New") bundle.VersionState = VersionState::New;
                bundle.Version = asset.node().attribute("Version").value();
                bundle.OriginVersion = asset.node().attribute("OriginVersion").value();
                category.m_bundleAssets.push_back(std::move(bundle));
            }
            // Comes after all its bundles, so one unreadable bundle drops the whole category,
            // while earlier categories remain.
            categories.push_back(std::move(category));
        }
    });
    return categories;
}

}  // namespace tundrel
