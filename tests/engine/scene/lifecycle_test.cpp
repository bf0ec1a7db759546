#include <gmock/gmock.h>

#include <thread>

#include "engine/base/log.h"
#include "engine/scene/type.h"
#include "support/frames.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> s_calls;

std::vector<std::string> TakeCalls() { return std::exchange(s_calls, {}); }

/// Writes down every call it gets and can be told to do something inside one.
class Witness : public Component {
public:
    using Act = std::function<void(Witness&)>;

    void Do(std::string call, Act act) {
        m_inside = std::move(call);
        m_act = std::move(act);
    }

    Ref<Component> m_friend;

protected:
    void Note(const std::string& call) {
        s_calls.push_back(object().Name() + " " + call);
        if (m_inside == call) std::exchange(m_act, [](Witness&) {})(*this);
    }

private:
    void Created() override { Note("created"); }
    void Shown() override { Note("shown"); }
    void Started() override { Note("started"); }
    void FixedStep() override { Note("step"); }
    void Frame() override { Note("frame"); }
    void LateFrame() override { Note("late"); }
    void Hidden() override { Note("hidden"); }
    void Destroyed() override { Note("destroyed"); }
    void Paused() override { Note("paused"); }
    void Resumed() override { Note("resumed"); }

    std::string m_inside;
    Act m_act = [](Witness&) {};
    BOOST_DESCRIBE_CLASS(Witness, (Component), (m_friend), (), (m_inside, m_act))
};

class Early : public Witness {
    BOOST_DESCRIBE_CLASS(Early, (Witness), (), (), ())
};
class Late : public Witness {
    BOOST_DESCRIBE_CLASS(Late, (Witness), (), (), ())
};

const KnownType<Witness> s_witness("TestWitness");
const KnownType<Early> s_early("TestEarly", {.order = -10});
const KnownType<Late> s_late("TestLate", {.order = 10});

template <class T = Witness>
T& Make(const std::string& name, Object* parent = nullptr) {
    return Object::Make(name, parent).Add<T>();
}

/// Builds below a hidden object, so that all comes to life in one call.
Object& Hidden(const std::string& name) {
    Object& object = Object::Make(name);
    object.SetActive(false);
    return object;
}

struct LifecycleTest : testing::Test {
    LifecycleTest() { s_calls.clear(); }
};

constexpr double Step = 0.02;  // a frame with exactly one fixed step

}  // namespace

TEST_F(LifecycleTest, CallsComeInOrder) {
    Object& shop = Make("Shop").object();
    EXPECT_THAT(TakeCalls(), ElementsAre("Shop created", "Shop shown"));
    PlayFrame(Step);
    EXPECT_THAT(TakeCalls(), ElementsAre("Shop started", "Shop resumed", "Shop step", "Shop frame", "Shop late"));
    world::Pause();
    world::Resume();
    EXPECT_THAT(TakeCalls(), ElementsAre("Shop paused", "Shop resumed"));
    shop.Destroy();
    EXPECT_THAT(TakeCalls(), IsEmpty());
    PlayFrame(Step);
    EXPECT_THAT(TakeCalls(), ElementsAre("Shop hidden", "Shop destroyed"));
}

TEST_F(LifecycleTest, AllAreCreatedBeforeAnyIsShownAndShownBeforeAnyStarts) {
    Object& farm = Hidden("Farm");
    Make<Late>("Tail", &farm);
    Make("Barn", &farm);
    Make("Stall", &farm.Child(1));
    Make<Early>("Clock", &farm);
    EXPECT_THAT(TakeCalls(), IsEmpty());
    farm.SetActive(true);
    EXPECT_THAT(TakeCalls(), ElementsAre("Clock created", "Barn created", "Stall created", "Tail created",
                                         "Clock shown", "Barn shown", "Stall shown", "Tail shown"));
    PlayFrame(0);
    EXPECT_THAT(TakeCalls(),
                ElementsAre("Clock started", "Barn started", "Stall started", "Tail started", "Clock resumed",
                            "Barn resumed", "Stall resumed", "Tail resumed", "Clock frame", "Barn frame", "Stall frame",
                            "Tail frame", "Clock late", "Barn late", "Stall late", "Tail late"));
    world::BeginScene("Next");
    EXPECT_THAT(TakeCalls(), ElementsAre("Tail hidden", "Barn hidden", "Stall hidden", "Clock hidden", "Tail destroyed",
                                         "Barn destroyed", "Stall destroyed", "Clock destroyed"));
}

TEST_F(LifecycleTest, ShownAndHiddenComeOncePerRealChange) {
    Object& panel = Object::Make("Panel");
    Object& tab = Make("Tab", &panel).object();
    Make("Sleeper", &panel).object().SetActive(false);
    TakeCalls();
    struct Case {
        const char* name;
        std::function<void()> act;
        std::vector<std::string> calls;
    };
    Object& cellar = Hidden("Cellar");
    const Case cases[] = {
        {"shown again", [&] { tab.SetActive(true); }, {}},
        {"parent hidden", [&] { panel.SetActive(false); }, {"Tab hidden"}},
        {"own switch under a hidden parent",
         [&] {
             tab.SetActive(false);
             tab.SetActive(true);
         },
         {}},
        {"parent shown", [&] { panel.SetActive(true); }, {"Tab shown"}},
        {"off and on in one go",
         [&] {
             panel.SetActive(false);
             panel.SetActive(true);
         },
         {"Tab hidden", "Tab shown"}},
        {"moved below a hidden one", [&] { tab.SetParent(&cellar); }, {"Tab hidden"}},
        {"and back", [&] { tab.SetParent(&panel); }, {"Tab shown"}},
        {"from one shown parent to none", [&] { tab.SetParent(nullptr); }, {}},
    };
    for (auto& one : cases) {
        SCOPED_TRACE(one.name);
        one.act();
        EXPECT_EQ(TakeCalls(), one.calls);
    }
}

/// Whatever a component does to itself inside a call: the call ends, the others get theirs, and the books are right.
TEST_F(LifecycleTest, ComponentsMayEndThemselvesInEveryCall) {
    struct Way {
        const char* name;
        Witness::Act act;
        bool destroys, hides;
    };
    const Way ways[] = {
        {"destroy", [](Witness& self) { self.object().Destroy(); }, true, true},
        {"destroy now", [](Witness& self) { self.object().DestroyNow(); }, true, true},
        {"remove the component", [](Witness& self) { self.Destroy(); }, true, true},
        {"hide", [](Witness& self) { self.object().SetActive(false); }, false, true},
        {"hide the parent and show it",
         [](Witness& self) {
             self.object().Parent()->SetActive(false);
             self.object().Parent()->SetActive(true);
         },
         false, false},
        {"throw", [](Witness&) { throw std::runtime_error("oops"); }, false, false},
    };
    for (auto& way : ways) {
        for (std::string call : {"created", "shown", "started", "step", "frame", "late", "hidden", "destroyed"}) {
            SCOPED_TRACE(std::string(way.name) + " in " + call);
            log::Capture log;
            Object& yard = Hidden("Yard");
            auto& first = Make("First", &yard);
            auto& second = Make("Second", &yard);
            Ref<Component> alive(&first);
            first.Do(call, way.act);
            yard.SetActive(true);
            PlayFrames(2, Step);
            if (call == "hidden") yard.SetActive(false);
            if (call == "destroyed") first.object().Destroy();
            PlayFrames(2, Step);

            auto calls = TakeCalls();
            auto count = [&](const std::string& line) { return std::ranges::count(calls, line); };
            EXPECT_EQ(bool(alive), !way.destroys && call != "destroyed");
            EXPECT_EQ(count("First created"), 1);
            EXPECT_LE(count("First destroyed"), 1);
            bool isShown = alive && alive->object().IsActive();
            EXPECT_EQ(count("First shown") - count("First hidden"), isShown ? 1 : 0);
            EXPECT_EQ(count("Second started"), 1);
            if (call != "hidden") EXPECT_EQ(count("Second late"), 4);
            EXPECT_EQ(log.Has("of Yard/First failed with std::runtime_error: oops"), std::string(way.name) == "throw");
            EXPECT_TRUE(second.IsAlive());
            yard.Destroy();
            PlayFrame(Step);
            EXPECT_EQ(std::ranges::count(TakeCalls(), "Second destroyed"), 1);
        }
    }
}

TEST_F(LifecycleTest, DestroyedThingsAreGoneFromTheCallOn) {
    Object& list = Object::Make("List");
    list.Tag = "list";
    Ref<Object> row = &Make("Row", &list).object();
    Ref<Witness> part = row->Get<Witness>();
    Object& kept = Object::Make("Kept", &list);
    row->Destroy();
    EXPECT_FALSE(row);
    EXPECT_FALSE(part);
    EXPECT_THROW(part->IsEnabled(), NoneError);
    EXPECT_EQ(list.ChildCount(), 1);
    EXPECT_EQ(&list.Child(0), &kept);
    EXPECT_THROW(list.Child(1), std::out_of_range);
    EXPECT_FALSE(list.Find("Row"));
    EXPECT_FALSE(world::Find<Witness>(true));
    list.Destroy();
    EXPECT_TRUE(world::FindByTag("list").empty());
    EXPECT_FALSE(world::FindByName("Kept"));
}

TEST_F(LifecycleTest, LastCallsCanUseAllThatBelongsToTheObject) {
    auto& room = Make("Room");
    auto& sign = Make("Sign", &room.object());
    room.m_friend = &sign;
    Ref<Witness> instance = &room;
    std::string seen;
    room.Do("destroyed", [&](Witness& self) {
        seen = self.m_friend->object().Name() + std::to_string(self.object().ChildCount());
        EXPECT_EQ(instance, &self);
        EXPECT_FALSE(world::FindByName("Room"));
    });
    room.object().Destroy();
    EXPECT_FALSE(instance);
    PlayFrame();
    EXPECT_EQ(seen, "Sign1");
    EXPECT_FALSE(instance);
}

TEST_F(LifecycleTest, DestroyingComesNowLaterOrWithTheFrame) {
    Ref<Object> now = &Make("Now").object();
    Ref<Object> later = &Make("Later").object();
    TakeCalls();
    now->DestroyNow();
    EXPECT_THAT(TakeCalls(), ElementsAre("Now hidden", "Now destroyed"));
    later->Destroy(1.5f);
    later->SetActive(false);
    PlayFrames(14, 0.1);
    EXPECT_TRUE(later);
    PlayFrame(0.1);
    EXPECT_FALSE(later);
}

TEST_F(LifecycleTest, HiddenThingsAreCreatedAtTheirFirstShowing) {
    Object& panel = Hidden("Panel");
    auto& part = Make("Part", &panel);
    part.m_friend = &part;
    Object& copy = panel.Copy();
    EXPECT_FALSE(copy.IsActive());
    EXPECT_THAT(TakeCalls(), IsEmpty());
    EXPECT_EQ(copy.Find("Part")->Get<Witness>()->m_friend, copy.Find("Part")->Get<Witness>());
    copy.SetActive(true);
    EXPECT_THAT(TakeCalls(), ElementsAre("Part created", "Part shown"));
    panel.Destroy();
    PlayFrame(Step);
    EXPECT_THAT(TakeCalls(), ElementsAre("Part started", "Part resumed", "Part step", "Part frame", "Part late"));
}

TEST_F(LifecycleTest, WhatIsMadeDuringStartStartsInTheSameFrame) {
    Make("Maker").Do("started", [](Witness&) { Make("Made"); });
    PlayFrame(0);
    EXPECT_THAT(TakeCalls(), ElementsAre("Maker created", "Maker shown", "Maker started", "Made created", "Made shown",
                                         "Maker resumed", "Made started", "Made resumed", "Maker frame", "Made frame",
                                         "Maker late", "Made late"));
}

/// A sign that follows somebody would else hang in the wrong place in its first picture.
TEST_F(LifecycleTest, WhatIsMadeDuringAFrameIsInPlaceInItsPicture) {
    Make("Maker").Do("frame", [](Witness&) { Make("Made"); });
    PlayFrame(0);
    EXPECT_THAT(TakeCalls(),
                ElementsAre("Maker created", "Maker shown", "Maker started", "Maker resumed", "Maker frame",
                            "Made created", "Made shown", "Made started", "Made resumed", "Maker late", "Made late"));
}

TEST_F(LifecycleTest, DisabledComponentsMissOnlyTheirFrameCalls) {
    auto& part = Make("Part");
    part.SetEnabled(false);
    PlayFrame(Step);
    part.object().SetActive(false);
    part.object().SetActive(true);
    EXPECT_THAT(TakeCalls(), ElementsAre("Part created", "Part shown", "Part hidden", "Part shown"));
    part.SetEnabled(true);
    part.SetEnabled(false);
    part.SetEnabled(true);
    PlayFrame(Step);
    EXPECT_THAT(TakeCalls(), ElementsAre("Part started", "Part resumed", "Part step", "Part frame", "Part late"));
}

TEST_F(LifecycleTest, SwitchesInsideHiddenLeaveAllInLine) {
    Object& panel = Hidden("Panel");
    auto& first = Make("First", &panel);
    auto& second = Make("Second", &panel);
    panel.SetActive(true);
    TakeCalls();
    first.Do("hidden", [&](Witness&) { second.object().SetActive(false); });
    panel.SetActive(false);
    EXPECT_THAT(TakeCalls(), ElementsAre("First hidden", "Second hidden"));
    panel.SetActive(true);
    EXPECT_THAT(TakeCalls(), ElementsAre("First shown"));
    second.object().SetActive(true);
    first.Do("hidden", [&](Witness&) { panel.SetActive(true); });
    TakeCalls();
    panel.SetActive(false);
    PlayFrame(0);
    EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({"First hidden", "First shown", "First frame", "Second frame"}));
}

TEST_F(LifecycleTest, MarkedObjectsSurviveTheirScene) {
    auto& old = Make("Old");
    Object& group = Object::Make("Group");
    auto& manager = Make("Manager", &group);
    manager.object().SurviveSceneChange();
    bool wasTearingDown = false;
    old.Do("destroyed", [&](Witness&) {
        wasTearingDown = world::IsTearingDown();
        Make("Ghost");
    });
    world::BeginScene("Trading");
    EXPECT_TRUE(wasTearingDown);
    EXPECT_FALSE(world::IsTearingDown());
    EXPECT_EQ(world::SceneName(), "Trading");
    EXPECT_THAT(world::Roots(), ElementsAre(&manager.object()));
    Make("New");
    TakeCalls();
    world::Reset();
    EXPECT_THAT(TakeCalls(), ElementsAre("New hidden", "New destroyed", "Manager hidden", "Manager destroyed"));
}

TEST_F(LifecycleTest, PosesKeepTheirPlaceInTheWorld) {
    Object& mirrored = Object::Make("Mirrored");
    mirrored.SetPosition({10, 0, 0});
    mirrored.SetScale({-2, 2, 1});
    Object& turned = Object::Make("Turned");
    turned.SetRotationZ(90);
    Object& thing = Object::Make("Thing", &mirrored);
    thing.SetPosition({1, 1, 0});
    EXPECT_EQ(thing.WorldPosition(), Vec3(8, 2, 0));
    unsigned version = thing.PoseVersion();
    mirrored.SetPosition({11, 0, 0});
    EXPECT_NE(thing.PoseVersion(), version);

    for (Object* parent : {&turned, static_cast<Object*>(nullptr), &mirrored}) {
        thing.SetParent(parent);
        EXPECT_LT(glm::distance(thing.WorldPosition(), Vec3(9, 2, 0)), 1e-5f);
        EXPECT_NEAR(glm::determinant(thing.WorldMatrix()), -4, 1e-4);
    }
    thing.SetParent(&turned, false);
    EXPECT_LT(glm::distance(thing.WorldPosition(), Vec3(-1, 1, 0)), 1e-5f);
    thing.SetWorldPosition({3, 4, 5});
    EXPECT_LT(glm::distance(thing.WorldPosition(), Vec3(3, 4, 5)), 1e-5f);
    thing.SetRotation(Quat(0, 0, 0, 0));
    EXPECT_EQ(thing.Rotation(), Quat(1, 0, 0, 0));
    thing.SetWorldRotation(Quat(0, 0, 0, 0));
    EXPECT_NEAR(thing.Up().y, 1, 1e-6) << "not turned in the world, whatever its parent does";
    EXPECT_THROW(turned.SetParent(&thing), std::logic_error);
}

TEST_F(LifecycleTest, TurnedThingsLookTheSameInAndOutOfMirroredOnes) {
    Object& mirrored = Object::Make("Mirrored");
    mirrored.SetScale({-2, 2, 2});
    Object& thing = Object::Make("Thing", &mirrored);
    thing.SetRotationZ(30);
    thing.SetScale({1, -1, 1});
    const Mat4 before = thing.WorldMatrix();
    for (Object* parent : {static_cast<Object*>(nullptr), &mirrored}) {
        thing.SetParent(parent);
        for (int axis = 0; axis < 4; ++axis) EXPECT_LT(glm::distance(thing.WorldMatrix()[axis], before[axis]), 1e-5f);
    }
    EXPECT_LT(glm::distance(thing.Scale(), Vec3(1, -1, 1)), 1e-5f);
}

/// Panels pop up from nothing, and are filled before.
TEST_F(LifecycleTest, NothingGetsLostInWhatIsScaledToNothing) {
    Object& panel = Object::Make("Panel");
    panel.SetScale(Vec3(0));
    Object& row = Object::Make("Row");
    row.SetPosition({1, 2, 3});
    row.SetParent(&panel);
    row.SetWorldPosition({7, 7, 7});
    panel.SetScale(Vec3(2));
    EXPECT_EQ(row.WorldPosition(), Vec3(2, 4, 6));
    EXPECT_EQ(row.Scale(), Vec3(1));
}

TEST_F(LifecycleTest, CallsFromOtherThreadsComeInTheNextFrame) {
    log::Capture log;
    std::thread([] {
        world::Post([] { throw std::runtime_error("bad answer"); });
        world::Post([] { s_calls.push_back("answer"); });
    }).join();
    EXPECT_THAT(TakeCalls(), IsEmpty());
    PlayFrame();
    EXPECT_THAT(TakeCalls(), ElementsAre("answer"));
    EXPECT_TRUE(log.Has("bad answer (lifecycle_test.cpp:"));
}

TEST_F(LifecycleTest, WhatWasDestroyedBeforeTheSceneEndsGoesWithIt) {
    auto& shop = Make("Shop");
    bool wasTearingDown = false;
    shop.Do("destroyed", [&](Witness&) {
        wasTearingDown = world::IsTearingDown();
        Make("Ghost");
    });
    shop.object().Destroy();
    world::BeginScene("Next");
    EXPECT_TRUE(wasTearingDown);
    PlayFrame();
    EXPECT_THAT(world::Roots(), IsEmpty());
}

TEST_F(LifecycleTest, WhoeverIsTakenOutOfADyingObjectLivesOn) {
    Object& yard = Object::Make("Yard");
    auto& room = Make("Room");
    auto& guest = Make("Guest", &room.object());
    PlayFrame();
    room.Do("destroyed", [&](Witness&) { guest.object().SetParent(&yard); });
    room.object().Destroy();
    TakeCalls();
    PlayFrame(0);
    EXPECT_THAT(TakeCalls(), ElementsAre("Room hidden", "Guest hidden", "Room destroyed", "Guest shown"));
    PlayFrame(0);
    EXPECT_THAT(TakeCalls(), ElementsAre("Guest frame", "Guest late"));
}

TEST_F(LifecycleTest, AComponentIsTakenOffOnce) {
    for (std::string call : {"hidden", "destroyed"}) {
        auto& part = Make("Part");
        part.Do(call, [](Witness& self) { self.Destroy(); });
        TakeCalls();
        part.Destroy();
        PlayFrames(2, 0);
        EXPECT_THAT(TakeCalls(), ElementsAre("Part hidden", "Part destroyed"));
    }
}

TEST_F(LifecycleTest, WhoeverIsDestroyedHearsOfItsHidingWhenHandlesLeadSomewhere) {
    log::Capture log;
    auto& panel = Make("Panel");
    panel.m_friend = &Make("Row", &panel.object());
    panel.Do("hidden", [](Witness& self) { self.m_friend->SetEnabled(false); });
    panel.object().Destroy();
    panel.object().SetActive(false);
    TakeCalls();
    PlayFrame(0);
    EXPECT_THAT(TakeCalls(), ElementsAre("Panel hidden", "Row hidden", "Panel destroyed", "Row destroyed"));
    EXPECT_THAT(log.lines(), IsEmpty());
}

TEST_F(LifecycleTest, TheFirstOfAllScenesIsTheLastToGo) {
    Make<Early>("Game").object().SurviveSceneChange();
    Make("Sound").object().SurviveSceneChange();
    Make<Early>("Grid");
    Make("Room");
    TakeCalls();
    world::Reset();
    EXPECT_THAT(TakeCalls(), ElementsAre("Room hidden", "Grid hidden", "Room destroyed", "Grid destroyed",  //
                                         "Sound hidden", "Game hidden", "Sound destroyed", "Game destroyed"));
}

/// The last row tells its panel, which puts off the work but has had its own last call.
TEST_F(LifecycleTest, NothingIsPutOffBeyondTheEnd) {
    auto& panel = Make("Panel");
    auto& row = Make("Row", &panel.object());
    row.Do("destroyed", [&](Witness&) { panel.After(0, [] { s_calls.push_back("too late"); }); });
    panel.object().Destroy();
    PlayFrames(3);
    EXPECT_THAT(TakeCalls(), testing::Not(testing::Contains("too late")));
}

TEST_F(LifecycleTest, DestroyedObjectsTakeNothingNew) {
    Object& gone = Object::Make("Gone");
    Object& child = Object::Make("Child");
    gone.Destroy();
    EXPECT_THROW(Object::Make("Late", &gone), NoneError);
    EXPECT_THROW(child.Copy(&gone), NoneError);
    EXPECT_THROW(child.SetParent(&gone), NoneError);
    EXPECT_THROW(gone.Add<Witness>(), NoneError);
    EXPECT_THROW(gone.Copy(), NoneError);
    EXPECT_THAT(world::Roots(), ElementsAre(&child));
}
