/*
 * Answers the game's questions about bundles and assets and passes most of the work on to the one
 * BundleStore. A path is cut down to a key and, where a file is needed, matched against the
 * manifest or the downloads. Templates and sounds are sought in the open bundles before the
 * package's own is brought in. A static object hooks the store into templates, supply and world
 * reset before main runs.
 */
#include "engine/assets/bundles.h"

#include <filesystem>
#include <map>

#include "engine/app/system.h"
#include "engine/assets/bundle_store.h"
#include "engine/assets/manifest.h"
#include "engine/audio/sound.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/supply.h"
#include "engine/scene/template.h"

namespace fs = std::filesystem;

namespace engine {

using archive::Kind;

const std::string& Asset::Text() const {
    // A shared empty text keeps the reference valid for assets without one. Otherwise it lives
    // only as long as something holds the text, so TemplateText returns a copy.
    static const std::string none;
    return m_text ? *m_text : none;
}

Object& Asset::Template() const {
    if (kind != Kind::Template) throw TemplateError(name + " is no template");
    return engine::Template(name);
}

std::vector<std::string> Bundle::AssetNames() const {
    std::vector<std::string> names;
    for (const Asset& asset : m_assets) names.push_back(asset.name);
    return names;
}

Asset Bundle::Find(const std::string& asset) const {
    if (asset.empty()) return m_assets.empty() ? Asset{} : m_assets.front();
    // The first match in the bundle's order wins, by whole name or last part: with "kit/button"
    // ahead of "button", a search for "button" gives "kit/button".
    for (const Asset& own : m_assets)
        if (own.name == asset || own.name.ends_with("/" + asset)) return own;
    return {};
}

/// A drawing and the template that shows it may share a name.
Asset Bundle::Find(Kind kind, const std::string& asset) const {
    // Keeps the first match by last part while the search goes on for the whole name, which wins
    // wherever it stands.
    const Asset* found = nullptr;
    for (const Asset& own : m_assets) {
        if (own.kind != kind) continue;
        if (own.name == asset) return own;
        if (!found && own.name.ends_with("/" + asset)) found = &own;
    }
    return found ? *found : Asset{};
}

Request<Asset> Bundle::Load(const std::string& asset) const {
    auto request = Request<Asset>::Make();
    // The asset is looked up and copied now, so the posted answer doesn't need this bundle to live
    // until then.
    world::Post([request, found = Find(asset)] { request.Deliver(found); });
    return request;
}

namespace {

std::string TemplateText(const std::string& name) {
    auto& store = BundleStore::Get();
    Asset asset = store.Find(Kind::Template, name);  // a downloaded bundle may hold a newer one than the package
    if (!asset) asset = store.Bring(Kind::Template, name);
    return asset.Text();
}

bool Supply(supply::Kind kind, const std::string& name) {
    static const std::map<supply::Kind, Kind> kinds = {{supply::Kind::Sprite, Kind::Sprites},
                                                       {supply::Kind::Rig, Kind::Rig},
                                                       {supply::Kind::Sound, Kind::Sound},
                                                       {supply::Kind::Animator, Kind::Animator},
                                                       {supply::Kind::Font, Kind::Font}};
    if (kind != supply::Kind::Font) return BundleStore::Get().Fetch(kinds.at(kind), name);
    // Fonts are brought in all together, whatever the name, and the answer is true even if they
    // were there before.
    for (const std::string& font : Manifest::Get().Names(Kind::Font)) BundleStore::Get().Bring(Kind::Font, font);
    return true;
}

const struct Hooks {
    Hooks() {
        SetTemplateSource(TemplateText);
        supply::SetSource(Supply);
        world::OnReset([] { BundleStore::Get().Reset(); });
    }
} s_hooks;

struct Place {
    std::string name;
    fs::path file;
};

/// The last part of a path, as the store knows it.
std::string NameIn(const std::string& path) { return Manifest::Key(path.substr(path.rfind('/') + 1)); }

/// Only names that are known already lead to a file.
std::optional<Place> Locate(const std::string& path) {
    const std::string name = NameIn(path);
    // Without a slash rfind gives npos, and npos + 1 is 0: "Kit.kvr" has an empty folder,
    // "a/b/Kit.kvr" has "a/b/", and both have the key "kit".
    const std::string folder = path.substr(0, path.rfind('/') + 1);
    // A bare name prefers the package to a download of the same name. Both ways yield the key that
    // NameIn makes, so Close and IsOpen ask for the name that was opened.
    if (folder.empty() || folder == bundles::PackagePath() + "/")
        if (auto known = Manifest::Get().FindBundle(name)) return Place{*known, BundleStore::FileOf(*known)};
    // A package path that the manifest doesn't know ends here instead of turning to the downloads.
    if (!folder.empty() && folder != bundles::DownloadsPath() + "/") return std::nullopt;
    // With an error code, a missing downloads folder gives an empty loop instead of an exception.
    std::error_code error;
    for (auto& file : fs::directory_iterator(bundles::DownloadsPath(), error))
        if (Manifest::Key(file.path().filename().string()) == name) return Place{name, file.path()};
    return std::nullopt;
}

}  // namespace

SoundRef FindSound(const std::string& name) {
    auto& store = BundleStore::Get();
    const Asset open = store.Find(Kind::Sound, name);
    return open ? open.sound : store.Bring(Kind::Sound, name).sound;
}

SoundRef FindTake(const std::string& name) {
    // The plain name is in the list even when not found, so Pick never gets an empty one. The next
    // is name_2, and the first gap ends the search: with step, step_2 and step_4 there are two
    // takes.
    std::vector<SoundRef> takes{FindSound(name)};
    while (auto next = FindSound(name + "_" + std::to_string(takes.size() + 1))) takes.push_back(next);
    return *random::Pick(takes);
}

bool FromText(std::string_view text, SoundRef& value) {
    value = FindSound(std::string(text));
    // An empty text is valid and means no sound; an unknown name fails.
    return value || text.empty();
}

namespace bundles {

std::string PackagePath() { return (app::PackageFolder() / "AssetBundles" / "Android").string(); }
std::string DownloadsPath() { return (app::HomeFolder() / "Downloads").string(); }

bool Exists(const std::string& name) { return Locate(name).has_value(); }
bool IsOpen(const std::string& name) { return BundleStore::Get().IsOpen(NameIn(name)); }

Request<BundleRef> Open(const std::string& name) {
    if (auto place = Locate(name)) return BundleStore::Get().Open(place->name, place->file);
    log::Error("There is no bundle " + name);
    auto request = Request<BundleRef>::Make();
    world::Post([request] { request.Deliver(nullptr); });
    return request;
}

void Close(const std::string& name) { BundleStore::Get().Close(NameIn(name)); }
void CloseAll(const std::string& name) { BundleStore::Get().CloseAll(NameIn(name)); }

std::optional<std::string> Text(const std::string& name) {
    const Asset asset = BundleStore::Get().Bring(Kind::Text, name);
    return asset ? std::optional(asset.Text()) : std::nullopt;
}

std::vector<std::string> Names(Kind kind) { return Manifest::Get().Names(kind); }

void ReadInBackground(bool on) { BundleStore::ReadInBackground(on); }

}  // namespace bundles
}  // namespace engine
