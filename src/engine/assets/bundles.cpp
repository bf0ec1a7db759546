#include "engine/assets/bundles.h"

#include <condition_variable>
#include <deque>
#include <filesystem>
#include <future>
#include <map>
#include <mutex>
#include <pugixml.hpp>
#include <set>
#include <thread>

#include "engine/app/system.h"
#include "engine/assets/manifest.h"
#include "engine/assets/sheet.h"
#include "engine/audio/sound.h"
#include "engine/base/log.h"
#include "engine/base/supply.h"
#include "engine/render/rig.h"
#include "engine/render/text.h"
#include "engine/scene/animator.h"
#include "engine/scene/template.h"

namespace fs = std::filesystem;

namespace engine {

using archive::Kind;
using std::operator""sv;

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
    for (const Asset& own : m_assets)
        if (own.name == asset || own.name.ends_with("/" + asset)) return own;
    return {};
}

Request<Asset> Bundle::Load(const std::string& asset) const {
    auto request = Request<Asset>::Make();
    world::Post([request, found = Find(asset)] { request.Deliver(found); });
    return request;
}

/// What a file holds, read and decoded, but not yet known to the game. Made on any thread.
struct Contents {
    std::string error;
    archive::Contents packed;
    std::map<std::string_view, Sheet> sheets;
};

/// All bundles that are open or about to be.
struct BundleStore {
    struct Entry {
        std::string key;
        fs::path file;
        int opens = 0;
        bool stays = false;  // something in it was asked for by its own name
        BundleRef bundle;    // none while it is being read
        std::vector<Request<BundleRef>> waiting;
    };
    using EntryRef = std::shared_ptr<Entry>;
    std::map<std::string, EntryRef> entries;
    std::map<std::string, std::future<Contents>> ahead;  // being read for whoever will ask

    static BundleStore& Get() {
        static auto* store = new BundleStore;  // sprites held by statics may be the last to go
        return *store;
    }

    static Contents Read(const fs::path& file) {
        Contents contents;
        try {
            auto bytes = app::ReadPackageFile(file);
            if (!bytes) throw archive::Damaged("can't be read");
            contents.packed = archive::Read(*bytes);
            for (auto& part : contents.packed.parts)
                if (part.kind == Kind::Sprites) contents.sheets[part.name] = Sheet::FromBytes(part.bytes);
        } catch (const std::exception& error) {
            contents.error = file.filename().string() + ": " + error.what();
        }
        return contents;
    }

    /// Makes its assets known to the game. A damaged bundle stays none.
    static void Install(Entry& entry, Contents contents) {
        if (!contents.error.empty()) {
            log::Error(contents.error);
            return;
        }
        auto bundle = std::make_shared<Bundle>();
        bundle->m_name = entry.key;
        for (auto& part : contents.packed.parts) {
            const std::string name(part.name);
            Asset& asset = bundle->m_assets.emplace_back(Asset{name, part.kind});
            switch (part.kind) {
                case Kind::Sprites:
                    break;  // all at once below
                case Kind::Sound:
                    asset.sound = std::make_shared<Sound>(name, std::string(part.bytes));
                    break;
                case Kind::Font:
                    Guarded("a font", [&] { fonts::Add(ShortName(name), std::string(part.bytes)); });
                    break;
                case Kind::Animator:
                    Guarded("an animator", [&] { animators::Add(ShortName(name), part.bytes); });
                    break;
                case Kind::Rig:
                    Guarded("a figure", [&] { rigs::Add(ShortName(name), part.bytes); });
                    [[fallthrough]];
                default:
                    asset.text = std::make_shared<std::string>(part.bytes);
            }
        }
        entry.bundle = std::move(bundle);
        AddSprites(entry, std::move(contents));
    }

    static void AddSprites(const Entry& entry, Contents contents) {
        for (auto& [name, sheet] : contents.sheets) sprites::Add(entry.key, std::move(sheet.pages), sheet.sprites);
    }

    void Finish(const EntryRef& entry, Contents contents) {
        const bool isWanted = entry->opens > 0 || entry->stays;  // else it was closed in the meantime
        if (isWanted && !entry->bundle) Install(*entry, std::move(contents));
        if (!entry->bundle) Drop(entry);
        for (auto& request : std::exchange(entry->waiting, {}))
            request.Deliver(entry->opens > 0 ? entry->bundle : nullptr);
    }

    void Close(const EntryRef& entry) {
        entry->opens = 0;
        if (!entry->stays) Drop(entry);
    }

    void Drop(const EntryRef& entry) {
        auto current = entries.find(entry->key);
        if (current == entries.end() || current->second != entry) return;
        entries.erase(current);
        if (!entry->bundle) return;
        sprites::Remove(entry->key);
        for (const Asset& asset : entry->bundle->m_assets)
            if (asset.kind == Kind::Template) ForgetTemplate(asset.name);
    }

    /// Opens the bundle that has this asset; false if it was open before, or none has it.
    bool Fetch(Kind kind, const std::string& asset) {
        const std::string* key = Manifest::Get().BundleOf(kind, asset);
        if (!key) return false;
        auto entry = entries.find(*key);
        return (entry == entries.end() || !entry->second->bundle) && With(kind, asset);
    }

    /// The bundle of the package that has this asset, opened at once if need be.
    BundleRef With(Kind kind, const std::string& asset) {
        const std::string* key = Manifest::Get().BundleOf(kind, asset);
        if (!key) return nullptr;
        EntryRef& entry = entries[*key];
        if (!entry) entry = std::make_shared<Entry>(Entry{*key, FileOf(*key)});
        if (!entry->bundle && !entry->stays) {
            auto read = ahead.extract(*key);
            Install(*entry, read ? read.mapped().get() : Read(entry->file));
        }
        entry->stays = true;
        return entry->bundle;
    }

    void ReadAhead(const std::string& key) {
        auto entry = entries.find(key);
        if (ahead.contains(key) || (entry != entries.end() && entry->second->bundle)) return;
        ahead[key] = std::async(std::launch::async, Read, FileOf(key));
    }

    static fs::path FileOf(const std::string& key) { return fs::path(bundles::PackagePath()) / (key + ".kvr"); }
    static std::string ShortName(const std::string& name) { return name.substr(name.rfind('/') + 1); }
};

namespace {

/// Reads files while the game goes on, one after the other.
class Reader {
public:
    static Reader& Get() {
        static Reader reader;
        return reader;
    }
    ~Reader() { SetOn(false); }

    void SetOn(bool on) {
        if (on == m_thread.joinable()) return;
        if (on) {
            m_thread = std::jthread([this](const std::stop_token& stop) { Work(stop); });
            return;
        }
        m_thread.request_stop();
        m_thread.join();
    }

    void Read(BundleStore::EntryRef entry) {
        if (!m_thread.joinable() || entry->bundle) {
            world::Post([entry] {
                BundleStore::Get().Finish(entry, entry->bundle ? Contents{} : BundleStore::Read(entry->file));
            });
            return;
        }
        std::lock_guard lock(m_mutex);
        m_queue.push_back(std::move(entry));
        m_wake.notify_one();
    }

private:
    void Work(const std::stop_token& stop) {
        std::unique_lock lock(m_mutex);
        while (m_wake.wait(lock, stop, [this] { return !m_queue.empty(); })) {
            auto entry = std::move(m_queue.front());
            m_queue.pop_front();
            lock.unlock();
            auto contents = std::make_shared<Contents>(BundleStore::Read(entry->file));
            world::Post([entry, contents] { BundleStore::Get().Finish(entry, std::move(*contents)); });
            lock.lock();
        }
    }

    std::mutex m_mutex;
    std::condition_variable_any m_wake;
    std::deque<BundleStore::EntryRef> m_queue;
    std::jthread m_thread;
};

std::string TemplateText(const std::string& name) {
    // A downloaded bundle may hold a newer one than the package.
    for (auto& [key, entry] : BundleStore::Get().entries) {
        if (!entry->bundle) continue;
        Asset asset = entry->bundle->Find(name);
        if (asset.kind == Kind::Template && asset.name == name) return *asset.text;
    }
    BundleRef bundle = BundleStore::Get().With(Kind::Template, name);
    return bundle ? *bundle->Find(name).text : std::string();
}

bool Supply(supply::Kind kind, const std::string& name) {
    static const std::map<supply::Kind, Kind> kinds = {{supply::Kind::Sprite, Kind::Sprites},
                                                       {supply::Kind::Rig, Kind::Rig},
                                                       {supply::Kind::Sound, Kind::Sound},
                                                       {supply::Kind::Animator, Kind::Animator},
                                                       {supply::Kind::Font, Kind::Font}};
    if (kind != supply::Kind::Font) return BundleStore::Get().Fetch(kinds.at(kind), name);
    for (const std::string& font : Manifest::Get().Names(Kind::Font)) BundleStore::Get().With(Kind::Font, font);
    return true;
}

const struct Hooks {
    Hooks() {
        SetTemplateSource(TemplateText);
        supply::SetSource(Supply);
        world::OnReset([] {
            auto& store = BundleStore::Get();
            store.ahead.clear();
            for (auto& [key, entry] : std::map(store.entries)) {
                entry->waiting.clear();
                store.Close(entry);
            }
        });
    }
} s_hooks;

struct Place {
    std::string key;
    fs::path file;
};

/// Finds out what a template will show without laying it out.
class Preview {
public:
    explicit Preview(const std::string& templateName) { Use(templateName); }

private:
    void Use(const std::string& templateName) {
        if (!m_seen.insert(templateName).second) return;
        pugi::xml_document document;
        document.load_string(TemplateText(templateName).c_str());
        Look(document);
    }

    void Look(pugi::xml_node node) {
        if (node.attribute("active").as_string() == "false"sv) return;
        for (auto attribute : node.attributes()) Read(attribute.value());
        if (auto used = node.attribute("template")) Use(used.value());
        if (auto rig = node.attribute("rig")) LookAtRig(rig.value());
        for (auto child : node) Look(child);
    }

    /// One of its parts leads to all: they lie together.
    void LookAtRig(const std::string& name) {
        const BundleRef bundle = BundleStore::Get().With(Kind::Rig, name);
        if (!bundle) return;
        pugi::xml_document document;
        document.load_string(bundle->Find(name).text->c_str());
        const auto library = document.first_child().child("library");
        Read(library.attribute("sprites").value() + std::string(library.child("label").attribute("sprite").value()));
    }

    static void Read(const std::string& sprite) {
        if (const std::string* key = Manifest::Get().BundleOf(Kind::Sprites, sprite))
            BundleStore::Get().ReadAhead(*key);
    }

    std::set<std::string> m_seen;
};

/// Only names that are known already lead to a file.
std::optional<Place> Locate(const std::string& name) {
    const std::string last = name.substr(name.rfind('/') + 1);
    const std::string folder = name.substr(0, name.size() - last.size());
    const bool isPlain = folder.empty();
    if (isPlain || folder == bundles::PackagePath() + "/")
        if (auto known = Manifest::Get().FindBundle(last)) return Place{*known, BundleStore::FileOf(*known)};
    if (!isPlain && folder != bundles::DownloadsPath() + "/") return std::nullopt;
    std::error_code error;
    for (auto& file : fs::directory_iterator(bundles::DownloadsPath(), error))
        if (Manifest::Key(file.path().filename().string()) == Manifest::Key(last))
            return Place{Manifest::Key(last), file.path()};
    return std::nullopt;
}

BundleStore::EntryRef FindEntry(const std::string& name) {
    auto& entries = BundleStore::Get().entries;
    auto found = entries.find(Manifest::Key(name.substr(name.rfind('/') + 1)));
    return found == entries.end() ? nullptr : found->second;
}

}  // namespace

SoundRef FindSound(const std::string& name) {
    auto& store = BundleStore::Get();
    for (auto& [key, entry] : store.entries)
        if (entry->bundle)
            if (Asset asset = entry->bundle->Find(name); asset.sound) return asset.sound;
    BundleRef bundle = store.With(Kind::Sound, name);
    return bundle ? bundle->Find(name).sound : nullptr;
}

bool FromText(std::string_view text, SoundRef& value) {
    value = FindSound(std::string(text));
    return value || text.empty();
}

namespace bundles {

std::string PackagePath() { return (app::PackageFolder() / "AssetBundles" / "Android").string(); }
std::string DownloadsPath() { return (app::HomeFolder() / "Downloads").string(); }

bool Exists(const std::string& name) { return Locate(name).has_value(); }

bool IsOpen(const std::string& name) {
    auto entry = FindEntry(name);
    return entry && entry->bundle && entry->opens > 0;
}

Request<BundleRef> Open(const std::string& name) {
    auto request = Request<BundleRef>::Make();
    auto place = Locate(name);
    if (!place) {
        log::Error("There is no bundle " + name);
        world::Post([request] { request.Deliver(nullptr); });
        return request;
    }
    auto& entry = BundleStore::Get().entries[place->key];
    if (!entry) entry = std::make_shared<BundleStore::Entry>(BundleStore::Entry{place->key, place->file});
    ++entry->opens;
    entry->waiting.push_back(request);
    if (entry->waiting.size() == 1) Reader::Get().Read(entry);
    return request;
}

void Close(const std::string& name) {
    if (auto entry = FindEntry(name); entry && entry->opens > 0 && --entry->opens == 0) BundleStore::Get().Close(entry);
}

void CloseAll(const std::string& name) {
    if (auto entry = FindEntry(name)) BundleStore::Get().Close(entry);
}

std::optional<std::string> Text(const std::string& name) {
    BundleRef bundle = BundleStore::Get().With(Kind::Text, name);
    if (!bundle) return std::nullopt;
    return *bundle->Find(name).text;
}

std::vector<std::string> Names(Kind kind) { return Manifest::Get().Names(kind); }

void ReadAhead(const std::string& templateName) { Preview preview(templateName); }

void ReadPicturesAgain() {
    for (auto& [key, entry] : BundleStore::Get().entries) {
        if (!entry->bundle) continue;
        Contents contents = BundleStore::Read(entry->file);
        if (!contents.error.empty()) log::Error(contents.error);
        BundleStore::AddSprites(*entry, std::move(contents));
    }
}

void ReadInBackground(bool on) { Reader::Get().SetOn(on); }

}  // namespace bundles
}  // namespace engine
