/*
 * Runs the frame and the change of scenes on top of Lifecycle, Scheduler and tweens. ReadInbox
 * opens the clock's frame and makes the posted calls; Update then spends clock::Delta on fixed
 * steps and runs the other stages in their order. BeginScene and Reset raise s_isTearingDown
 * around the destruction, so that code called from it can ask IsTearingDown. The mutex guards the
 * inbox alone, so Post is the one call here meant for other threads.
 */
#include "engine/scene/world.h"

#include <mutex>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/scheduler.h"
#include "engine/scene/tween_state.h"

namespace engine::world {

namespace {

std::string s_sceneName;
bool s_isTearingDown = false;
float s_untilFixedStep = 0;

std::mutex s_inboxMutex;
struct Letter {
    std::function<void()> call;
    std::source_location place;
};
std::vector<Letter> s_inbox;

/// Statics of other files register here while the process starts, in any order.
std::vector<std::function<void()>>& ResetCalls() {
    // Local to the function, so the list exists at the first registration, whichever file's
    // statics are built first.
    static std::vector<std::function<void()>> calls;
    return calls;
}

void FindByTag(Object& object, const std::string& tag, std::vector<Ref<Object>>& found) {
    // An inactive object hides its whole branch, children included.
    if (!object.IsActive()) return;
    if (object.Tag == tag) found.emplace_back(&object);
    for (int i = 0; i < object.ChildCount(); ++i) FindByTag(object.Child(i), tag, found);
}

}  // namespace

std::vector<Object*> Roots() { return Lifecycle::Roots(); }

std::vector<Ref<Object>> FindByTag(const std::string& tag) {
    std::vector<Ref<Object>> found;
    for (Object* root : Lifecycle::Roots()) FindByTag(*root, tag, found);
    return found;
}

Ref<Object> FindByName(const std::string& name) {
    for (Object* root : Lifecycle::Roots())
        if (root->Name() == name) return root;
    // All roots are compared before any branch is searched, so a root wins over a deeper object of
    // the same name.
    for (Object* root : Lifecycle::Roots())
        if (auto found = root->Find(name)) return found;
    return nullptr;
}

void BeginScene(const std::string& name) {
    s_isTearingDown = true;
    Lifecycle::DestroyScene(false);
    s_isTearingDown = false;
    s_sceneName = name;
}

const std::string& SceneName() { return s_sceneName; }
bool IsTearingDown() { return s_isTearingDown; }

void ReadInbox() {
    clock::OpenFrame();
    std::vector<Letter> letters;
    {
        std::lock_guard lock(s_inboxMutex);
        // Swapped out under the lock and called after it: a call may Post again, which would
        // otherwise lock the same mutex twice, and its letter waits for the next ReadInbox.
        letters.swap(s_inbox);
    }
    for (auto& [call, place] : letters) Guarded("an answer", call, place);
}

void Update() {
    Lifecycle::RunStarts();
    s_untilFixedStep += clock::Delta();
    // The remainder carries over: if a step were 0.02 s, a frame of 0.05 s would run two and keep
    // 0.01 s for the next.
    for (; s_untilFixedStep >= clock::FixedSeconds; s_untilFixedStep -= clock::FixedSeconds) {
        Lifecycle::fixedSteps.Run();
        Scheduler::RunRoutines(Wait::Step::Fixed);
    }
    Lifecycle::frames.Run();
    Scheduler::RunRoutines(Wait::Step::Frame);
    Scheduler::RunDelayedCalls();
    tweens::Run();
    Lifecycle::RunStarts();  // of those who came meanwhile
    Lifecycle::lateFrames.Run();
}

void DrawInterface() { Lifecycle::interfaces.Run(); }
void CleanUp() { Lifecycle::CleanUp(); }

void Pause() { Lifecycle::Pause(true); }
void Resume() { Lifecycle::Pause(false); }

void Reset() {
    s_isTearingDown = true;
    Lifecycle::DestroyScene(false);
    Lifecycle::DestroyScene(true);
    for (Object* aTemplate : Lifecycle::Shelf().Children()) aTemplate->DestroyNow();
    Lifecycle::CleanUp();
    s_isTearingDown = false;
    // Cleared only after the objects are gone, so what their last calls schedule or post goes too.
    Scheduler::Clear();
    tweens::Clear();
    {
        std::lock_guard lock(s_inboxMutex);
        s_inbox.clear();
    }
    for (auto& call : ResetCalls()) Guarded("a reset", call);
    s_sceneName.clear();
    s_untilFixedStep = 0;
    clock::Reset();
}

OnReset::OnReset(std::function<void()> call) { ResetCalls().push_back(std::move(call)); }

void Post(std::function<void()> call, std::source_location place) {
    std::lock_guard lock(s_inboxMutex);
    s_inbox.push_back({std::move(call), place});
}

}  // namespace engine::world
