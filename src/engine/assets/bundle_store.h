#pragma once

#include <deque>
#include <filesystem>
#include <future>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/bundles.h"
#include "engine/assets/sheet.h"
#include "engine/audio/sound.h"

namespace engine {

/// What a file holds, read and unpacked, but not yet known to the game. Made on any thread.
struct BundleFile {
    std::string error;
    archive::Contents packed;
    std::vector<Sheet> sheets;
    std::deque<SoundRef> sounds;  // in their order

    static BundleFile Read(const std::filesystem::path& place);
};

/// All bundles that are open or about to be, by their own names. The game asks for them in bundles.h.
class BundleStore {
public:
    static BundleStore& Get();
    static std::filesystem::path FileOf(const std::string& name);  ///< of one that came with the game

    Request<BundleRef> Open(const std::string& name, const std::filesystem::path& file);
    void Close(const std::string& name);
    void CloseAll(const std::string& name);
    bool IsOpen(const std::string& name) const;
    void Reset();

    /// An asset of any bundle that is open now.
    Asset Find(archive::Kind kind, const std::string& asset) const;
    /// The one of the package, whose bundle is opened at once if need be, and then stays open.
    Asset Bring(archive::Kind kind, const std::string& asset);
    /// The same; true only if that opened the bundle.
    bool Fetch(archive::Kind kind, const std::string& asset);

    void ReadAhead(const std::string& name);  ///< for whoever will open it
    static void ReadInBackground(bool on);

private:
    struct Entry {
        std::string name;
        std::filesystem::path file;
        int opens = 0;
        bool stays = false;  // something in it was asked for by its own name
        BundleRef bundle;    // none while it is being read
        std::vector<Request<BundleRef>> waiting;
    };
    using EntryRef = std::shared_ptr<Entry>;
    friend class BackgroundReader;

    BundleFile Read(const Entry& entry);
    void Install(Entry& entry, BundleFile file);
    bool AddAnimator(const std::string& name);
    void Finish(const EntryRef& entry, BundleFile file);
    void Close(const EntryRef& entry);
    void Drop(const EntryRef& entry);
    EntryRef FindEntry(const std::string& name) const;

    std::map<std::string, EntryRef> m_entries;
    std::map<std::filesystem::path, std::future<BundleFile>> m_ahead;
    std::vector<std::pair<std::string, std::string_view>> m_animators;  // of what is being installed, not yet read
};

}  // namespace engine
