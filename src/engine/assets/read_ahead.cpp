/*
 * Starts reading the bundles that a name will soon need. The name is tried as a bundle, then as a
 * sound, then as a template, whose XML Preview walks through nested templates and rigs. Their
 * texts are brought in at once, since the walk needs them; only the bundles of the sprites they
 * name are read ahead.
 */
#include <pugixml.hpp>
#include <set>

#include "engine/assets/bundle_store.h"
#include "engine/assets/manifest.h"

namespace engine {

using std::operator""sv;

namespace {

/// Finds out what a template will show without laying it out.
class Preview {
public:
    void Use(const std::string& templateName) {
        // Ends the walk when templates use each other in a circle, and looks at shared ones once.
        if (!m_seen.insert(templateName).second) return;
        const Asset asset = BundleStore::Get().Bring(archive::Kind::Template, templateName);
        if (asset) Look(Parse(asset));
    }

private:
    static pugi::xml_document Parse(const Asset& asset) {
        pugi::xml_document document;
        document.load_string(asset.Text().c_str());
        return document;
    }

    void Look(pugi::xml_node node) {
        if (node.attribute("active").as_string() == "false"sv) return;
        // Each value is tried as a sprite's name; where the manifest has no bundle for it, Read
        // does nothing.
        for (auto attribute : node.attributes()) Read(attribute.value());
        if (auto used = node.attribute("template")) Use(used.value());
        if (auto rig = node.attribute("rig")) LookAtRig(rig.value());
        for (auto child : node) Look(child);
    }

    /// One of its parts leads to all: they lie together.
    static void LookAtRig(const std::string& name) {
        const Asset asset = BundleStore::Get().Bring(archive::Kind::Rig, name);
        if (!asset) return;
        const pugi::xml_document document = Parse(asset);
        const auto library = document.first_child().child("library");
        // The name is put together from two attributes: "hero/" and "arm" give "hero/arm". Missing
        // ones count as empty in pugixml.
        Read(library.attribute("sprites").value() + std::string(library.child("label").attribute("sprite").value()));
    }

    static void Read(const std::string& sprite) {
        if (const std::string* bundle = Manifest::Get().BundleOf(archive::Kind::Sprites, sprite))
            BundleStore::Get().ReadAhead(*bundle);
    }

    std::set<std::string> m_seen;
};

}  // namespace

void bundles::ReadAhead(const std::string& name) {
    const auto& manifest = Manifest::Get();
    if (const auto bundle = manifest.FindBundle(name)) return BundleStore::Get().ReadAhead(*bundle);
    if (const auto* bundle = manifest.BundleOf(archive::Kind::Sound, name))
        return BundleStore::Get().ReadAhead(*bundle);
    Preview().Use(name);
}

}  // namespace engine
