#include "engine/assets/bundle_store.h"

#include <algorithm>
#include <cmath>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/app/system.h"
#include "engine/assets/manifest.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/rig.h"
#include "engine/render/sprite_source.h"
#include "engine/render/text.h"
#include "engine/scene/animator.h"
#include "engine/scene/template.h"

namespace engine {

using archive::Kind;

namespace {

std::string ShortName(const std::string& name) { return name.substr(name.rfind('/') + 1); }

/// The packed pictures of a bundle. Most are drawn soon after it was opened, if ever: then their memory goes, and the
/// file is read again for the next one.
class PackedPictures : public std::enable_shared_from_this<PackedPictures> {
public:
    PackedPictures(std::filesystem::path place, archive::Contents contents)
        : m_place(std::move(place)), m_contents(std::move(contents)), m_size(Size()) {}

    void Add(const std::string& bundle, const std::vector<Sheet>& sheets) {
        std::vector<sprites::Packed> list;
        for (const Sheet& sheet : sheets)
            for (const auto& [info, packed] : sheet.entries)
                list.push_back({info, [file = shared_from_this(), info, first = packed.data() - m_contents.memory.get(),
                                       size = packed.size()] { return file->Read(info, first, size); }});
        sprites::Add(bundle, list);
    }

    void LetGoLater() {
        world::Post([weak = weak_from_this()] {
            constexpr double Stays = 3;
            const auto file = weak.lock();
            if (!file) return;
            if (std::abs(clock::UnscaledNow() - file->m_lastUse) < Stays) return file->LetGoLater();
            file->m_contents = {};
        });
    }

private:
    std::size_t Size() const {
        const std::string_view last = m_contents.parts.back().bytes;
        return std::size_t(last.data() + last.size() - m_contents.memory.get());
    }

    Picture Read(const SpriteInfo& info, std::ptrdiff_t first, std::size_t size) {
        std::unique_lock lock(m_mutex);
        m_lastUse = clock::UnscaledNow();
        if (!m_contents.memory) {
            const auto bytes = app::ReadPackageFile(m_place);
            if (!bytes) throw archive::Damaged(m_place.filename().string() + " has gone");
            m_contents = archive::Read(*bytes);
            LetGoLater();
        }
        if (Size() != m_size) throw archive::Damaged(m_place.filename().string() + " is another one now");
        lock.unlock();
        return Unpack({info, {m_contents.memory.get() + first, size}});
    }

    std::filesystem::path m_place;
    archive::Contents m_contents;
    std::size_t m_size;
    double m_lastUse = clock::UnscaledNow();
    std::mutex m_mutex;
};

}  // namespace

BundleFile BundleFile::Read(const std::filesystem::path& place) {
    BundleFile file;
    try {
        const auto bytes = app::ReadPackageFile(place);
        if (!bytes) throw archive::Damaged("can't be read");
        file.packed = archive::Read(*bytes);
        for (auto& part : file.packed.parts) {
            if (part.kind == Kind::Sprites) file.sheets.push_back(Sheet::FromBytes(part.bytes));
            if (part.kind == Kind::Sound)
                file.sounds.push_back(std::make_shared<Sound>(std::string(part.name), std::string(part.bytes)));
        }
    } catch (const std::exception& error) {
        file.error = place.filename().string() + ": " + error.what();
    }
    return file;
}

/// Reads files while the game goes on, one after the other.
class BackgroundReader {
public:
    static BackgroundReader& Get() {
        static BackgroundReader reader;
        return reader;
    }
    ~BackgroundReader() { SetOn(false); }

    bool IsOn() const { return m_thread.joinable(); }
    void SetOn(bool on) {
        if (on == IsOn()) return;
        if (on) {
            m_thread = std::jthread([this](const std::stop_token& stop) { Work(stop); });
            return;
        }
        m_thread.request_stop();
        m_thread.join();
    }

    void Read(BundleStore::EntryRef entry) {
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
            auto file = std::make_shared<BundleFile>(BundleFile::Read(entry->file));
            // Handed over whole: what hangs on it must end on the main thread.
            world::Post([entry = std::move(entry), file = std::move(file)] {
                BundleStore::Get().Finish(entry, std::move(*file));
            });
            lock.lock();
        }
    }

    std::mutex m_mutex;
    std::condition_variable_any m_wake;
    std::deque<BundleStore::EntryRef> m_queue;
    std::jthread m_thread;
};

BundleStore& BundleStore::Get() {
    static auto* store = new BundleStore;  // sprites held by statics may be the last to go
    return *store;
}

std::filesystem::path BundleStore::FileOf(const std::string& name) {
    return std::filesystem::path(bundles::PackagePath()) / (name + ".kvr");
}

Request<BundleRef> BundleStore::Open(const std::string& name, const std::filesystem::path& file) {
    auto request = Request<BundleRef>::Make();
    EntryRef& known = m_entries[name];
    if (!known) known = std::make_shared<Entry>(Entry{name, file});
    ++known->opens;
    known->waiting.push_back(request);
    if (known->waiting.size() > 1) return request;  // it is on its way

    if (!known->bundle && !m_ahead.contains(known->file) && BackgroundReader::Get().IsOn())
        BackgroundReader::Get().Read(known);
    else
        world::Post([this, entry = known] { Finish(entry, entry->bundle ? BundleFile() : Read(*entry)); });
    return request;
}

void BundleStore::Close(const std::string& name) {
    if (auto entry = FindEntry(name); entry && entry->opens > 0 && --entry->opens == 0) Close(entry);
}

void BundleStore::CloseAll(const std::string& name) {
    if (auto entry = FindEntry(name)) Close(entry);
}

bool BundleStore::IsOpen(const std::string& name) const {
    const auto entry = FindEntry(name);
    return entry && entry->bundle && entry->opens > 0;
}

void BundleStore::Reset() {
    m_ahead.clear();
    for (auto& [name, entry] : std::map(m_entries)) {
        entry->waiting.clear();
        Close(entry);
    }
}

Asset BundleStore::Find(Kind kind, const std::string& asset) const {
    for (auto& [name, entry] : m_entries) {
        if (!entry->bundle) continue;
        Asset found = entry->bundle->Find(kind, asset);
        const bool isMeant = kind != Kind::Template || found.name == asset;  // these have no short names
        if (found && isMeant) return found;
    }
    return {};
}

Asset BundleStore::Bring(Kind kind, const std::string& asset) {
    const std::string* name = Manifest::Get().BundleOf(kind, asset);
    if (!name) return {};
    EntryRef& entry = m_entries[*name];
    if (!entry) entry = std::make_shared<Entry>(Entry{*name, FileOf(*name)});
    const bool wasTried = std::exchange(entry->stays, true);  // a damaged one is read only once
    if (!entry->bundle && !wasTried) Install(*entry, Read(*entry));
    return entry->bundle ? entry->bundle->Find(kind, asset) : Asset();
}

bool BundleStore::Fetch(Kind kind, const std::string& asset) {
    if (kind == Kind::Animator && AddAnimator(asset)) return true;
    const std::string* name = Manifest::Get().BundleOf(kind, asset);
    const auto before = name ? FindEntry(*name) : nullptr;
    if (!name || (before && before->bundle)) return false;
    Bring(kind, asset);
    return FindEntry(*name)->bundle != nullptr;
}

void BundleStore::ReadAhead(const std::string& name) {
    const auto file = FileOf(name);
    if (m_ahead.contains(file) || m_entries.contains(name)) return;
    m_ahead[file] = std::async(std::launch::async, BundleFile::Read, file);
}

void BundleStore::ReadInBackground(bool on) { BackgroundReader::Get().SetOn(on); }

BundleFile BundleStore::Read(const Entry& entry) {
    if (auto read = m_ahead.extract(entry.file)) return read.mapped().get();
    return BundleFile::Read(entry.file);
}

/// Makes its assets known to the game. A damaged bundle stays none.
void BundleStore::Install(Entry& entry, BundleFile file) {
    if (!file.error.empty()) return log::Error(file.error);
    auto bundle = std::make_shared<Bundle>();
    bundle->m_name = entry.name;
    const bool isDownload = entry.file != FileOf(entry.name);
    for (auto& part : file.packed.parts) {
        const std::string name(part.name);
        Asset& asset = bundle->m_assets.emplace_back();
        asset.name = name;
        asset.kind = part.kind;
        if (isDownload && part.kind == Kind::Template) ForgetTemplate(name);  // this one is newer
        switch (part.kind) {
            case Kind::Sprites:
                break;  // all at once below
            case Kind::Sound:
                asset.sound = std::move(file.sounds.front());
                file.sounds.pop_front();
                break;
            case Kind::Font:
                Guarded("a font", [&] { fonts::Add(ShortName(name), std::string(part.bytes)); });
                break;
            case Kind::Animator:
                m_animators.push_back({ShortName(name), part.bytes});
                break;
            case Kind::Rig:
                Guarded("a figure", [&] { rigs::Add(ShortName(name), part.bytes); });
                [[fallthrough]];
            default:
                asset.m_text = std::make_shared<std::string>(part.bytes);
        }
    }
    for (auto& part : file.packed.parts)
        if (part.kind == Kind::Animator) AddAnimator(ShortName(std::string(part.name)));
    entry.bundle = std::move(bundle);
    if (file.sheets.empty()) return;
    const auto pictures = std::make_shared<PackedPictures>(entry.file, std::move(file.packed));
    pictures->Add(entry.name, file.sheets);
    if (!isDownload) pictures->LetGoLater();  // a newer one may take the file's place
}

/// One may be like another that stands further down in the bundle: then that one is read first.
bool BundleStore::AddAnimator(const std::string& name) {
    const auto found = std::ranges::find(m_animators, name, &std::pair<std::string, std::string_view>::first);
    if (found == m_animators.end()) return false;
    const std::string_view xml = found->second;
    m_animators.erase(found);
    Guarded("an animator", [&] { animators::Add(name, xml); });
    return true;
}

void BundleStore::Finish(const EntryRef& entry, BundleFile file) {
    const bool isWanted = entry->opens > 0 || entry->stays;  // else it was closed in the meantime
    if (isWanted && !entry->bundle) Install(*entry, std::move(file));
    if (!entry->bundle) Drop(entry);
    for (auto& request : std::exchange(entry->waiting, {})) request.Deliver(entry->opens > 0 ? entry->bundle : nullptr);
}

void BundleStore::Close(const EntryRef& entry) {
    entry->opens = 0;
    if (!entry->stays) Drop(entry);
}

void BundleStore::Drop(const EntryRef& entry) {
    auto current = m_entries.find(entry->name);
    if (current == m_entries.end() || current->second != entry) return;
    m_entries.erase(current);
    if (!entry->bundle) return;
    sprites::Remove(entry->name);
    for (const Asset& asset : entry->bundle->m_assets)
        if (asset.kind == Kind::Template) ForgetTemplate(asset.name);
}

BundleStore::EntryRef BundleStore::FindEntry(const std::string& name) const {
    const auto found = m_entries.find(name);
    return found == m_entries.end() ? nullptr : found->second;
}

}  // namespace engine
