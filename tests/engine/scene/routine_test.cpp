/*
 * Drives coroutines that components start and checks when they go on, when they end and what is
 * left behind. The routines write short notes into a Worker's list, frames are played with a
 * chosen length, and the list is then compared in order. A Lock standing in a routine's frame adds
 * "unlocked" when that frame is torn down, so the list also shows that an ended routine let go of
 * its locals. The last two tests do the same for the delayed calls After and Every.
 */
#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "engine/scene/request.h"
#include "support/frames.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class Worker : public Component {
public:
    std::vector<std::string> done;
    // Handle of the routine a test has started here, kept on the component so that code running
    // inside the routine can stop the very routine it runs in.
    RoutineHandle own;

    void Note(const std::string& what) { done.push_back(what); }
};

/// Notes when a routine's frame goes, as a lock or a loading marker would.
struct Lock {
    Worker& worker;
    // Runs on a normal end as well as on a cancel or an exception. "went on" followed by
    // "unlocked" is therefore a full run, and "unlocked" alone is one that was cut off while
    // waiting.
    ~Lock() { worker.Note("unlocked"); }
};

struct RoutineTest : testing::Test {
    Worker& worker = Object::Make("Worker").Add<Worker>();

    // Leaves the list empty, so that the next expectation sees only what was noted since this
    // call.
    std::vector<std::string> TakeDone() { return std::exchange(worker.done, {}); }
};

Routine Twice(Worker& worker) {
    worker.Note("first");
    co_await NextFrame();
    worker.Note("second");
}

Routine Locked(Worker& worker, Wait wait) {
    Lock lock{worker};
    co_await std::move(wait);
    worker.Note("went on");
}

Routine Throws(Worker& worker) {
    Lock lock{worker};
    co_await NextFrame();
    // An empty Ref throws NoneError on the arrow, so Note isn't reached. Unwinding then destroys
    // the lock, which is why "unlocked" still appears.
    Ref<Worker>()->Note("never");
}

}  // namespace

// Start runs the body up to its first co_await before it returns, so "first" is there without a
// frame having been played.
TEST_F(RoutineTest, FirstStretchRunsInsideTheStart) {
    RoutineHandle handle = worker.Start(Twice(worker));
    EXPECT_THAT(TakeDone(), ElementsAre("first"));
    EXPECT_TRUE(handle.IsRunning());
    PlayFrame();
    EXPECT_THAT(TakeDone(), ElementsAre("second"));
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_FALSE(handle.WasCancelled());
}

TEST_F(RoutineTest, WaitsEndAtTheFirstFrameAtOrPastTheirTime) {
    struct Case {
        const char* name;
        std::function<Wait()> wait;
        float timeScale;
        int frames;  // of a tenth of a second
    };
    // The condition holds at its third call. That this takes three frames shows that it is asked
    // once in each, and not already at the start.
    int asked = 0;
    // Each frame lasts 0.1 s. A wait of 1.01 s isn't over after ten frames (1.0 s) and ends at the
    // eleventh (1.1 s). At double speed a frame counts for 0.2 s, so 1 s takes five. Real seconds
    // pass even at scale 0.
    const Case cases[] = {
        {"next frame", NextFrame, 1, 1},
        {"0 s", [] { return Seconds(0); }, 1, 1},
        {"0 real s", [] { return RealSeconds(0); }, 1, 1},
        {"1 s", [] { return Seconds(1); }, 1, 10},
        {"1.01 s", [] { return Seconds(1.01); }, 1, 11},
        {"1 s at double speed", [] { return Seconds(1); }, 2, 5},
        {"1 real s while time stands still", [] { return RealSeconds(1); }, 0, 10},
        {"a condition, asked once a frame", [&] { return Until([&] { return ++asked == 3; }); }, 1, 3},
    };
    for (auto& one : cases) {
        SCOPED_TRACE(one.name);
        clock::SetScale(one.timeScale);
        // One frame passes under the new scale before the start, so the counted frames all belong
        // to this case.
        PlayFrame(0.1);
        RoutineHandle handle = worker.Start(Locked(worker, one.wait()));
        int frames = 0;
        // The bound of 100 turns a wait that doesn't end into a failed expectation instead of a
        // hanging test.
        while (handle.IsRunning() && frames < 100) {
            PlayFrame(0.1);
            ++frames;
        }
        EXPECT_EQ(frames, one.frames);
        EXPECT_THAT(TakeDone(), ElementsAre("went on", "unlocked"));
    }
}

TEST_F(RoutineTest, EndsForGoodWithItsOwner) {
    struct Case {
        const char* name;
        std::function<void(Worker&)> end;
    };
    const Case cases[] = {
        {"hidden", [](Worker& worker) { worker.object().SetActive(false); }},
        {"parent hidden", [](Worker& worker) { worker.object().Parent()->SetActive(false); }},
        {"destroyed", [](Worker& worker) { worker.object().Destroy(); }},
        {"component removed", [](Worker& worker) { worker.Destroy(); }},
        {"stopped", [](Worker& worker) { worker.Stop(worker.own); }},
        {"all stopped", [](Worker& worker) { worker.StopAll(); }},
        {"scene left", [](Worker&) { world::BeginScene("Next"); }},
    };
    for (auto& one : cases) {
        SCOPED_TRACE(one.name);
        Object& parent = Object::Make("Room");
        auto& owner = Object::Make("Owner", &parent).Add<Worker>();
        // The last case leaves the scene. The fixture's worker has to outlive that, since it
        // collects the notes.
        worker.object().SurviveSceneChange();
        // The routine belongs to the owner but writes to the fixture's worker, so its notes can
        // still be read when the owner is gone.
        RoutineHandle handle = owner.own = owner.Start(Locked(worker, Seconds(1)));
        Ref<Component> alive(&owner);
        one.end(owner);
        EXPECT_FALSE(handle.IsRunning());
        EXPECT_TRUE(handle.WasCancelled());
        // Showing everything again and letting 3 s pass, more than the 1 s waited for, proves that
        // a cancelled routine doesn't resume. The owner is touched only if its Ref still holds,
        // because some cases have destroyed it.
        parent.SetActive(true);
        if (alive) owner.object().SetActive(true);
        PlayFrames(3, 1);
        EXPECT_THAT(TakeDone(), ElementsAre("unlocked"));
    }
}

TEST_F(RoutineTest, StopFromInsideLetsTheStretchFinish) {
    // The coroutine lambdas here capture nothing and take what they need as parameters: parameters
    // are kept in the coroutine's frame, while captures would stay in the lambda object.
    auto body = [](Worker& worker, std::function<void(Worker&)> stop) -> Routine {
        co_await NextFrame();
        stop(worker);
        worker.Note("finished the stretch");
        // The routine is already cancelled here, so awaiting a part doesn't even begin it: the
        // "first" of Twice is missing from the expected notes.
        co_await Twice(worker);
        worker.Note("never");
    };
    const std::function<void(Worker&)> stops[] = {
        [](Worker& worker) { worker.Stop(worker.own); },
        [](Worker& worker) { worker.StopAll(); },
        [](Worker& worker) { worker.object().SetActive(false); },
        [](Worker& worker) {
            worker.object().SetActive(false);
            worker.object().SetActive(true);
        },
    };
    for (auto& stop : stops) {
        // An earlier case may have left the worker hidden, and a hidden owner starts nothing.
        worker.object().SetActive(true);
        worker.own = worker.Start(body(worker, stop));
        PlayFrames(4);
        EXPECT_THAT(TakeDone(), ElementsAre("finished the stretch"));
        EXPECT_TRUE(worker.own.WasCancelled());
    }
}

TEST_F(RoutineTest, NothingGoesOnBehindAPartThatEndedTheWhole) {
    // First ends the owner's routine and then fails with NoneError. With waits false this happens
    // while Start is still running, with waits true in the frame after.
    auto part = [](Worker& worker, std::function<void(Worker&)> end, bool waits) -> Routine {
        if (waits) co_await NextFrame();
        end(worker);
        Ref<Worker>()->Note("never");
    };
    auto whole = [](Worker& worker, Routine part) -> Routine {
        Lock lock{worker};
        // The catch would swallow the part's error and go on to "went on". As the whole has been
        // ended by then, it must not be resumed at all, neither normally nor through the
        // exception.
        try {
            co_await std::move(part);
        } catch (const NoneError&) {
        }
        worker.Note("went on");
    };
    const std::function<void(Worker&)> ends[] = {
        [](Worker& worker) { worker.Stop(worker.own); },
        [](Worker& worker) { worker.object().SetActive(false); },
        [](Worker& worker) { worker.object().Destroy(); },
    };
    for (auto& end : ends) {
        for (bool waits : {false, true}) {
            log::Capture log;
            auto& owner = Object::Make("Owner").Add<Worker>();
            Routine routine = whole(owner, part(owner, end, waits));
            // The handle is taken before the start, because with waits false the part already
            // stops owner.own inside Start.
            owner.own = routine.Handle();
            owner.Start(std::move(routine));
            engine::clock::BeginFrame(0);
            world::Update();
            world::BeginScene("Next");
            // The notes lie in the owner, which may be destroyed by now, so they are read before
            // CleanUp.
            EXPECT_THAT(owner.done, ElementsAre("unlocked"));
            EXPECT_TRUE(log.Has("there is no")) << "a failure is told all the same";
            world::CleanUp();
        }
    }
}

TEST_F(RoutineTest, AConditionMayEndItsOwnRoutine) {
    auto body = [](Worker& worker) -> Routine {
        std::string local = "long enough to lie somewhere else than in the routine itself";
        co_await Until([&] {
            worker.object().SetActive(false);
            // Reads the string after the hiding has cancelled the routine. The frame must
            // therefore stay until the condition has returned, and even its true doesn't let the
            // routine go on.
            return local.ends_with("itself");
        });
        worker.Note("never");
    };
    worker.own = worker.Start(body(worker));
    PlayFrame();
    EXPECT_TRUE(worker.own.WasCancelled());
    EXPECT_THAT(worker.done, testing::IsEmpty());
}

TEST_F(RoutineTest, WhatEndsMayBeginAnew) {
    struct Restart {
        Worker& worker;
        int& count;
        static Routine Run(Worker& worker, int& count) {
            Restart again{worker, count};
            co_await Seconds(100);
        }
        // Tearing down one routine starts the next. The bound of 100 keeps a faulty owner from
        // restarting without end.
        ~Restart() {
            if (++count < 100) worker.Start(Run(worker, count));
        }
    };
    int count = 0;
    worker.Start(Restart::Run(worker, count));
    worker.StopAll();
    // StopAll ends the first routine, whose destructor starts a second. The second isn't stopped
    // along with it, or the count would be higher than 1.
    EXPECT_EQ(count, 1);
    worker.Destroy();
    // Frames of 200 s outlast the wait of 100 s, so a routine that survived its component would
    // end, restart and raise the count.
    PlayFrames(2, 200);
    EXPECT_LT(count, 10) << "but not without its component";
}

TEST_F(RoutineTest, WhoIsShownAgainWhileHiddenKeepsWhatItStartsThen) {
    class Stubborn : public Worker {
        void Shown() override { own = Start(Twice(*this)); }
        void Hidden() override {
            // With one note in the list this is the first hiding, so the object shows itself again
            // just once. Shown then starts a second routine while the outer hiding is still under
            // way.
            if (done.size() == 1) object().SetActive(true);
        }
    };
    auto& stubborn = Object::Make("Stubborn").Add<Stubborn>();
    stubborn.object().SetActive(false);
    PlayFrame();
    // Both starts note "first", but just one "second" follows: the hiding ends the routine from
    // before it and spares the one started during it.
    EXPECT_THAT(stubborn.done, ElementsAre("first", "first", "second"));
}

TEST_F(RoutineTest, EndsAlsoWhenTheOwnerHidesItselfWhileItIsCreated) {
    class Shy : public Worker {
        void Created() override {
            own = Start(Locked(*this, Seconds(1)));
            // Hides the object while Add is still at work. The routine started a line earlier has
            // to end just as it would later on.
            object().SetActive(false);
        }
    };
    auto& shy = Object::Make("Shy").Add<Shy>();
    EXPECT_FALSE(shy.own.IsRunning());
    EXPECT_THAT(shy.done, ElementsAre("unlocked"));
}

// Disabling a component differs from hiding its object: the routine starts and goes on.
TEST_F(RoutineTest, GoesOnWhileItsComponentIsDisabled) {
    worker.SetEnabled(false);
    worker.Start(Twice(worker));
    PlayFrame();
    EXPECT_THAT(TakeDone(), ElementsAre("first", "second"));
}

TEST_F(RoutineTest, HiddenOwnerStartsNothing) {
    log::Capture log;
    worker.object().SetActive(false);
    RoutineHandle handle = worker.Start(Twice(worker));
    // Showing the object later doesn't make up for the refused start. Not even the first stretch
    // has run.
    worker.object().SetActive(true);
    PlayFrames(2);
    EXPECT_TRUE(worker.done.empty());
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_TRUE(log.Has("can't start a routine while hidden"));
}

/// At the end of a scene walks end where they lead to, and rooms want to go on with their work.
TEST_F(RoutineTest, AnOwnerThatGoesWithItsSceneStartsNothingInSilence) {
    struct Walk : Component {
        Ref<Worker> room;
        // Runs while the scene ends. Unlike the start on a hidden object above, this refused one
        // must leave no line in the log.
        void Destroyed() override { room->Start(Twice(*room)); }
    };
    Object::Make("Walk").Add<Walk>().room = &worker;
    log::Capture log;
    world::BeginScene("next");
    EXPECT_TRUE(log.lines().empty());
}

TEST_F(RoutineTest, ThrowingEndsItselfOnly) {
    log::Capture log;
    RoutineHandle throws = worker.Start(Throws(worker));
    worker.Start(Twice(worker));
    PlayFrame();
    // The thrower was started first and fails first in the frame, yet the second routine still
    // gets its turn.
    EXPECT_THAT(TakeDone(), ElementsAre("first", "unlocked", "second"));
    EXPECT_TRUE(throws.WasCancelled());
    EXPECT_TRUE(log.Has("Worker"));
    // An exception from a condition ends the routine that waits on it: the lock goes and "went on"
    // is missing.
    worker.Start(Locked(worker, Until([]() -> bool { throw std::runtime_error("no answer"); })));
    PlayFrame();
    EXPECT_THAT(TakeDone(), ElementsAre("unlocked"));
    EXPECT_TRUE(log.Has("no answer"));
}

TEST_F(RoutineTest, NestedEndResumesTheOuterInTheSameFrame) {
    auto outer = [](Worker& worker) -> Routine {
        // When Twice ends, the outer one goes on in the same frame and begins Throws at once,
        // which then waits for the next. Its lock is gone before the outer one catches the error.
        co_await Twice(worker);
        worker.Note("outer");
        try {
            co_await Throws(worker);
        } catch (const NoneError&) {
            worker.Note("caught");
        }
    };
    worker.Start(outer(worker));
    PlayFrame();
    EXPECT_THAT(TakeDone(), ElementsAre("first", "second", "outer"));
    PlayFrame();
    EXPECT_THAT(TakeDone(), ElementsAre("unlocked", "caught"));
}

TEST_F(RoutineTest, WhoeverWaitsForAStoppedRoutineWakesUp) {
    auto follower = [](Worker& worker, RoutineHandle other) -> Routine {
        co_await Ended(other);
        worker.Note(other.WasCancelled() ? "was cancelled" : "ended");
    };
    auto& other = Object::Make("Other").Add<Worker>();
    struct Case {
        std::function<void(RoutineHandle)> end;
        const char* result;
    };
    const Case cases[] = {
        {[&](RoutineHandle handle) { other.Stop(handle); }, "was cancelled"},
        {[&](RoutineHandle) { other.object().SetActive(false); }, "was cancelled"},
        {[](RoutineHandle) {}, "ended"},
    };
    for (auto& one : cases) {
        other.object().SetActive(true);
        // The follower stands before the other one in the list and still goes on in the same frame.
        RoutineHandle awaited;
        Routine routine = Twice(other);
        // The handle is taken before the start, so the follower can already wait for a routine
        // that begins after it.
        awaited = routine.Handle();
        // Puts the follower one level deeper, so that waking works for an awaited part, too, and
        // not just for a started routine.
        auto late = [](Worker& worker, RoutineHandle awaited, auto follower) -> Routine {
            co_await follower(worker, awaited);
        };
        worker.Start(late(worker, awaited, follower));
        other.Start(std::move(routine));
        one.end(awaited);
        PlayFrame();
        EXPECT_THAT(TakeDone(), ElementsAre(one.result));
    }
}

TEST_F(RoutineTest, WaitingForAnEndBeginsBeforeTheStartAndNeverRepeatsInAFrame) {
    auto nothing = []() -> Routine { co_return; };
    auto body = [](Worker& worker, RoutineHandle later, auto nothing) -> Routine {
        co_await Ended(later);
        for (;;) {
            worker.Note("next");
            // The started routine is over before Start returns. Waiting for its end still takes
            // until the next frame; otherwise this loop would never give control back. Hence three
            // frames give three times "next".
            co_await Ended(worker.Start(nothing()));
        }
    };
    Routine later = nothing();
    worker.Start(body(worker, later.Handle(), nothing));
    PlayFrames(2);
    EXPECT_THAT(TakeDone(), testing::IsEmpty());
    worker.Start(std::move(later));
    PlayFrames(3);
    EXPECT_THAT(TakeDone(), ElementsAre("next", "next", "next"));
}

TEST_F(RoutineTest, WhatTheInboxStartsWaitsForTheNextFrame) {
    // The posted call runs within the frame. The NextFrame of the routine it starts must not count
    // that same frame, so "second" comes one later.
    world::Post([&] { worker.Start(Twice(worker)); });
    PlayFrame();
    EXPECT_THAT(TakeDone(), ElementsAre("first"));
    PlayFrame();
    EXPECT_THAT(TakeDone(), ElementsAre("second"));
}

TEST_F(RoutineTest, AnAnswerGoesWithTheRoutineThatAwaitedIt) {
    using Answer = Request<std::shared_ptr<int>>;
    // The exchange empties the parameter in the frame, so that the wait alone holds on to the
    // answer.
    auto body = [](Answer answer) -> Routine { co_await std::exchange(answer, {}); };
    std::weak_ptr<int> bundle;
    {
        auto answer = Answer::Make();
        worker.own = worker.Start(body(answer));
        auto open = std::make_shared<int>(1);
        bundle = open;
        answer.Deliver(open);
    }
    PlayFrame();
    EXPECT_FALSE(worker.own.IsRunning());
    // The test's own pointers went with the block above. The handle kept in own must not keep the
    // delivered value alive.
    EXPECT_TRUE(bundle.expired()) << "the handle is still there";
}

TEST_F(RoutineTest, StoppedPartWakesTheOneThatAwaitsIt) {
    RoutineHandle part;
    auto outer = [](Worker& worker, RoutineHandle& part) -> Routine {
        Routine inner = Locked(worker, Seconds(100));
        // The handle is taken before the part is moved into the co_await, so that the test can
        // stop the part alone. The outer one then goes on as after a normal end, without an
        // exception.
        part = inner.Handle();
        co_await std::move(inner);
        worker.Note("outer");
    };
    worker.Start(outer(worker, part));
    PlayFrame();
    EXPECT_TRUE(part.IsRunning());
    worker.Stop(part);
    EXPECT_FALSE(part.IsRunning());
    PlayFrame();
    EXPECT_THAT(TakeDone(), ElementsAre("unlocked", "outer"));
    EXPECT_TRUE(part.WasCancelled());
}

TEST_F(RoutineTest, StoppingNothingDoesNothing) {
    worker.Stop({});
    Routine notStarted = Twice(worker);
    RoutineHandle handle = notStarted.Handle();
    // A stop before the start has no effect: the routine can still be started and runs.
    worker.Stop(handle);
    worker.Start(std::move(notStarted));
    EXPECT_TRUE(handle.IsRunning());
    PlayFrame();
    // Twice has ended in the frame before. Stopping it now doesn't turn a normal end into a
    // cancelled one.
    worker.Stop(handle);
    EXPECT_FALSE(handle.WasCancelled());
}

TEST_F(RoutineTest, DelayedCallsRunOnGameTimeAlsoWhileHidden) {
    worker.After(1, [&] { worker.Note("once"); });
    // The 0 is the delay before the first call. Three ticks, near 0, 0.4 and 0.8 s, thus come
    // before the call at 1 s. Hiding the object doesn't hold them up, unlike a routine.
    worker.Every(0.4f, [&] { worker.Note("tick"); }, 0, "ticks");
    worker.object().SetActive(false);
    PlayFrames(10, 0.1);
    EXPECT_THAT(TakeDone(), ElementsAre("tick", "tick", "tick", "once"));
    clock::SetScale(0);
    PlayFrames(2);
    // Drops what was noted around the change of scale. From here on, ten frames of 1 s must bring
    // nothing, as game time stands still.
    worker.done.clear();
    PlayFrames(10, 1);
    EXPECT_TRUE(worker.done.empty());
    clock::SetScale(1);
    EXPECT_TRUE(worker.IsWaiting("ticks"));
    worker.Cancel("ticks");
    EXPECT_FALSE(worker.IsWaiting("ticks"));
    PlayFrames(10, 1);
    EXPECT_TRUE(worker.done.empty());
}

TEST_F(RoutineTest, DelayedCallsMayCancelAndAddAndEndWithTheComponent) {
    worker.Every(
        1,
        [&] {
            worker.Note("last");
            worker.Cancel("self");
            // Added while the calls are being run, so even a delay of 0 waits for the next frame.
            // Cancelling the running call by its name lets it finish but not repeat.
            worker.After(0, [&] { worker.Note("added"); });
        },
        1, "self");
    PlayFrame(1);
    EXPECT_THAT(TakeDone(), ElementsAre("last"));
    PlayFrame(1);
    EXPECT_THAT(TakeDone(), ElementsAre("added"));

    auto& other = Object::Make("Other").Add<Worker>();
    other.After(1, [&] { worker.Note("never"); });
    other.Destroy();
    PlayFrames(3, 1);
    EXPECT_TRUE(worker.done.empty());

    auto& last = Object::Make("Last").Add<Worker>();
    last.object().DestroyNow();
    last.After(1, [&] { worker.Note("never"); });
    PlayFrames(3, 1);
    EXPECT_TRUE(worker.done.empty());

    struct Neighbour : Component {
        Worker* first = nullptr;
        // Adds a call to a component whose object is just being destroyed. Nothing is compared
        // afterwards; the frames only have to run through.
        void Destroyed() override {
            first->After(1, [] {});
        }
    };
    auto& first = Object::Make("First").Add<Worker>();
    first.object().Add<Neighbour>().first = &first;
    first.object().Destroy();
    PlayFrames(3, 1);
}
