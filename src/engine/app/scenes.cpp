/*
 * Keeps the list of scenes that code lays out and replaces the present scene over several frames.
 * Load makes a Loading and posts SceneLoader::Step to the world's inbox; Step checks the scene,
 * waits for leave and hands over to Begin, which lays it out and tells the listeners. s_loading
 * holds the one that counts, and a newer one takes its place.
 */
#include "engine/app/scenes.h"

#include <map>

#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/scene/calls.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

namespace engine::scenes {
namespace {

using Call = std::function<void()>;

/// Filled while the process starts, by files in any order.
std::map<std::string, Call>& Laid() {
    // Made on first use, so it exists for whichever static Known comes first while the process
    // starts.
    static std::map<std::string, Call> laid;
    return laid;
}

std::map<std::string, std::function<void(const std::string&)>>& Folders() {
    static std::map<std::string, std::function<void(const std::string&)>> folders;
    return folders;
}
std::vector<Call>& FirstCalls() {
    static std::vector<Call> calls;
    return calls;
}

void LayOut(const std::string& name) {
    // An exact name wins, then its folder, then the plain template. "scenes/base" looks for the
    // folder "scenes/", so folders are registered with their slash.
    if (const auto laid = Laid().find(name); laid != Laid().end()) return laid->second();
    const auto folder = Folders().find(name.substr(0, name.find('/') + 1));
    if (folder != Folders().end()) return folder->second(name);
    Template(name).Copy();
}

std::shared_ptr<Loading> s_loading;
Calls<const std::string&> s_listeners;

// A Step that is still posted then finds another s_loading and ends.
const world::OnReset s_onReset([] {
    s_loading = nullptr;
    s_listeners = {};
});

bool IsTemplate(const std::string& name) {
    try {
        Template(name);
        return true;
    } catch (const TemplateError& error) {
        log::Error(error.what());
        return false;
    }
}

}  // namespace

struct SceneLoader {
    /// One stage a frame: reading, waiting for leave, laying out.
    static void Step(const std::shared_ptr<Loading>& loading) {
        if (s_loading != loading) return;
        if (loading->m_progress == 0) {
            // A scene of a known folder must be a template as well, since folders are not asked
            // here.
            loading->m_failed = !Laid().contains(loading->m_scene) && !IsTemplate(loading->m_scene);
            if (loading->m_failed) {
                s_loading = nullptr;
                return;
            }
            loading->m_progress = 0.9f;
        } else if (loading->m_mayBegin) {
            return Begin(*loading);
        }
        // Posts itself again both after reading and while the scene may not begin yet.
        world::Post([loading] { Step(loading); });
    }

    static void Begin(Loading& loading) {
        const std::string name = loading.m_scene.substr(loading.m_scene.rfind('/') + 1);
        // Cleared before the layout, so that a Load called during it is not wiped out.
        s_loading = nullptr;
        // Has to be asked before BeginScene gives the world a name.
        const bool isFirst = world::SceneName().empty();
        world::BeginScene(name);
        if (isFirst)
            for (const Call& call : FirstCalls()) Guarded("starting the game", call);
        Guarded("laying out a scene", [&] { LayOut(loading.m_scene); });
        // Set before the listeners are called, so they find the loading done.
        loading.m_progress = 1;
        s_listeners.Raise(name);
    }

    static std::shared_ptr<Loading> Start(const std::string& name, bool mayBegin) {
        auto loading = std::make_shared<Loading>();
        loading->m_scene = name;
        loading->m_mayBegin = mayBegin;
        s_loading = loading;
        world::Post([loading] { Step(loading); });
        return loading;
    }
};

Known::Known(const std::string& name, Call layOut) { Laid()[name] = std::move(layOut); }
KnownFolder::KnownFolder(const std::string& folder, std::function<void(const std::string&)> layOut) {
    Folders()[folder] = std::move(layOut);
}
BeforeFirst::BeforeFirst(Call call) { FirstCalls().push_back(std::move(call)); }

bool Exists(const std::string& name) {
    if (Laid().contains(name)) return true;
    for (const std::string& known : bundles::Names(archive::Kind::Template))
        if (known == name) return true;
    return false;
}

std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (auto& [name, layOut] : Laid()) names.push_back(name);
    return names;
}

std::shared_ptr<Loading> Load(const std::string& name, bool mayBegin) { return SceneLoader::Start(name, mayBegin); }
bool IsSettled() { return !s_loading; }

int OnLoaded(std::function<void(const std::string&)> call) { return s_listeners.Add(std::move(call)); }
void Forget(int listener) { s_listeners.Remove(listener); }

}  // namespace engine::scenes
