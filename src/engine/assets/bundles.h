#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/archive.h"
#include "engine/scene/request.h"

namespace engine {

class Object;
class Sound;

/// One asset of an open bundle. Whoever holds it can use its text or sound after the bundle was closed, too.
class Asset {
public:
    std::string name;
    archive::Kind kind = archive::Kind::Text;
    std::shared_ptr<const Sound> sound;

    explicit operator bool() const { return !name.empty(); }
    /// Of texts, templates and rigs; all else has an empty one.
    const std::string& Text() const;
    /// The tree to copy from. Throws TemplateError, also when this is no template.
    Object& Template() const;

private:
    friend class BundleStore;
    std::shared_ptr<const std::string> m_text;
};

/// A packed file of the game's data. Its first asset is the main one.
class Bundle {
public:
    const std::string& Name() const { return m_name; }
    std::vector<std::string> AssetNames() const;
    /// The main asset, or the one called so: "kit/button", or just "button". None if there is no such asset.
    Request<Asset> Load(const std::string& asset = {}) const;
    /// The same, at once.
    Asset Find(const std::string& asset = {}) const;
    Asset Find(archive::Kind kind, const std::string& asset) const;

private:
    friend class BundleStore;
    std::string m_name;
    std::vector<Asset> m_assets;
};
using BundleRef = std::shared_ptr<const Bundle>;

/// What came with the game and what it downloaded. Sprites, templates, sounds and rigs of the package are also found by
/// their name alone: the bundle that has them opens by itself then. Opening it before, in good time, keeps frames even.
namespace bundles {

/// Names may come from anywhere: they are only looked up, in any case of letters and with or without ".kvr". A path as
/// the game composes it, below the package or the downloads, means the file of that name there.
bool Exists(const std::string& name);

/// None when there is no such bundle or it is damaged; one without assets is opened all the same. The bundle stays open
/// until it was closed as often as it was opened. Whatever still uses a resource keeps it alive.
Request<BundleRef> Open(const std::string& name);
void Close(const std::string& name);
void CloseAll(const std::string& name);  ///< however often it was opened
bool IsOpen(const std::string& name);

/// A text that is there from the start, such as "AssetBundleKeys". None if the package has no such text.
std::optional<std::string> Text(const std::string& name);
/// All assets of a kind in the package, in order: to check them, or to offer them in a list.
std::vector<std::string> Names(archive::Kind kind);

std::string PackagePath();  ///< the folder of the built-in bundles, as the game writes it
std::string DownloadsPath();

/// Begins to read a bundle, the one with a sound, or the pictures that a template shows as soon as it is laid out: all
/// at once and beside the caller. Whoever needs one of them before it is there waits for the rest only.
void ReadAhead(const std::string& name);

/// Reads files beside the running game. Off by default, so that tests and replays see each answer in the same frame.
void ReadInBackground(bool on);

}  // namespace bundles
}  // namespace engine
