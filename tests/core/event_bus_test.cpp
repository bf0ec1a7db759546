#include "core/event_bus.h"

#include <gmock/gmock.h>

#include "core/event_forms.h"
#include "engine/base/log.h"
#include "support/frames.h"

using namespace tundrel;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> s_heard;
std::vector<std::string> TakeHeard() { return std::exchange(s_heard, {}); }

constexpr EventName Anything{1000};  // no event of the game, so it may come with whatever a test sends

struct Pebble {
    int age = 2;
};

/// Notes what it hears, then does what the test wants.
class Ear : public engine::Component {
public:
    std::function<void()> act = [] {};

    void Hear() { Note(""); }
    void HearId(int id) { Note(" " + std::to_string(id)); }
    void HearValue(int id, int value) { Note(" " + std::to_string(id) + ":" + std::to_string(value)); }
    void HearArgs(const EventArgs& args) { Note(" " + std::to_string(args.Value<engine::Shared<Pebble>>(1)->age)); }

    void Start(EventName name = EventName::UpdateUI) { Bus::StartListening(name, this, &Ear::Hear); }
    void Stop(EventName name = EventName::UpdateUI) { Bus::StopListening(name, this, &Ear::Hear); }

private:
    void Note(const std::string& what) {
        s_heard.push_back(object().Name() + what);
        act();
    }
};

Ear& Make(const std::string& name) { return engine::Object::Make(name).Add<Ear>(); }

void Raise() { Bus::TriggerEvent(EventName::UpdateUI); }

struct EventBus : testing::Test {
    EventBus() { s_heard.clear(); }
    Ear& a = Make("a");
    Ear& b = Make("b");
    Ear& c = Make("c");
};

}  // namespace

TEST_F(EventBus, TheFourKindsNeverMix) {
    Bus::StartListening(Anything, &a, &Ear::Hear);
    Bus::StartIDListening(Anything, &a, &Ear::HearId);
    Bus::StartIdValueListening(Anything, &a, &Ear::HearValue);
    Bus::StartListeningGeneric(Anything, &a, &Ear::HearArgs);

    Bus::TriggerEvent(Anything);
    EXPECT_THAT(TakeHeard(), ElementsAre("a"));
    Bus::TriggerEventWithID(Anything, 7);
    EXPECT_THAT(TakeHeard(), ElementsAre("a 7"));
    Bus::TriggerIdValueEvent(Anything, 7, -1);
    EXPECT_THAT(TakeHeard(), ElementsAre("a 7:-1"));
    Bus::TriggerEventGeneric(Anything, {EventArg{.valueInt = 3}, EventArgSpec(std::make_shared<Pebble>())});
    EXPECT_THAT(TakeHeard(), ElementsAre("a 2"));
    Bus::TriggerEvent(EventName::UpdateStyle);
    EXPECT_THAT(TakeHeard(), IsEmpty());
}

TEST_F(EventBus, ListenersAreHeardInOrderAndOnce) {
    b.Start();
    a.Start();
    b.Start();
    Raise();
    EXPECT_THAT(TakeHeard(), ElementsAre("b", "a"));
    b.Stop();
    b.Stop();
    Raise();
    EXPECT_THAT(TakeHeard(), ElementsAre("a"));
}

/// Panels share what listens, and some of them stop it.
TEST_F(EventBus, ADerivedClassStopsWhatItsBaseStarted) {
    struct KeenEar : Ear {
        void StopIt() { Bus::StopListening(EventName::UpdateUI, this, &KeenEar::Hear); }
    };
    auto& keen = engine::Object::Make("keen").Add<KeenEar>();
    keen.Start();
    keen.StopIt();
    Raise();
    EXPECT_THAT(TakeHeard(), IsEmpty());
}

TEST_F(EventBus, AThrowEndsThatRaiseOnly) {
    for (Ear* ear : {&a, &b, &c}) ear->Start();
    b.act = [] { throw std::runtime_error("out of wool"); };
    engine::log::Capture log;
    Raise();
    EXPECT_THAT(TakeHeard(), ElementsAre("a", "b"));
    EXPECT_TRUE(log.Has("event UpdateUI at "));
    EXPECT_TRUE(log.Has("Ear of b failed with "));
    EXPECT_TRUE(log.Has("out of wool"));
    Raise();
    EXPECT_THAT(TakeHeard(), ElementsAre("a", "b"));
}

TEST_F(EventBus, WrongOrMissingArgumentsThrowInsideTheListener) {
    Bus::StartListeningGeneric(Anything, &a, &Ear::HearArgs);
    engine::log::Capture log;
    Bus::TriggerEventGeneric(Anything);
    Bus::TriggerEventGeneric(Anything, {EventArg{}, EventArgSpec(Pebble{})});
    EXPECT_EQ(log.lines().size(), 2u);
    EXPECT_THAT(TakeHeard(), IsEmpty());
}

TEST_F(EventBus, ValuesArriveAsTheTypeThatListenersAskFor) {
    engine::Object& object = engine::Object::Make("Card");
    int steps = 0;
    const EventArgs args{EventArgSpec(std::make_shared<Pebble>(), {.valueBool = true}), EventArgSpec(&object),
                         EventArgSpec([&steps] { ++steps; }), EventArgSpec([&steps](int left) { steps += left; })};
    EXPECT_TRUE(args.Holds<engine::Shared<Pebble>>(0));
    EXPECT_EQ(args.Value<engine::Ref<engine::Object>>(1), &object);
    args.Value<std::function<void()>>(2)();
    args.Value<std::function<void(int)>>(3)(3);
    EXPECT_EQ(steps, 4);
    EXPECT_TRUE(EventArgs{EventArgSpec(std::function<void()>())}.Holds<std::function<void()>>(0));
}

TEST_F(EventBus, ChangesDuringARaise) {
    for (Ear* ear : {&a, &b}) ear->Start();
    a.act = [this] {
        c.Start();  // hears the next one
        b.Stop();   // hears nothing more
        a.act = [] {};
        Raise();  // a whole raise inside the first
    };
    Raise();
    EXPECT_THAT(TakeHeard(), ElementsAre("a", "a", "c"));
    Raise();
    EXPECT_THAT(TakeHeard(), ElementsAre("a", "c"));
}

TEST_F(EventBus, RegistrationsEndWithTheirOwner) {
    for (Ear* ear : {&a, &b, &c}) ear->Start();
    a.act = [this] { b.object().Destroy(); };
    Raise();
    EXPECT_THAT(TakeHeard(), ElementsAre("a", "c"));
    a.act = [] {};
    PlayFrame();
    c.object().SetActive(false);  // who is only hidden still hears
    Raise();
    EXPECT_THAT(TakeHeard(), ElementsAre("a", "c"));
}

/// What goes tells the others. Were it to hear that itself and fail, nobody after it would hear it.
TEST_F(EventBus, WhoeverGoesHearsNothingInItsLastCalls) {
    struct Leaving : Ear {
        void Destroyed() override { Raise(); }
    };
    auto& leaving = engine::Object::Make("leaving").Add<Leaving>();
    leaving.Start();
    a.Start();
    leaving.object().Destroy();
    PlayFrame();
    EXPECT_THAT(TakeHeard(), ElementsAre("a"));
}

TEST_F(EventBus, AllRegistrationsEndWithTheScene) {
    a.object().SurviveSceneChange();
    a.Start();
    engine::world::BeginScene("Trading");
    Raise();
    EXPECT_THAT(TakeHeard(), IsEmpty());
    a.Start();
    Raise();
    EXPECT_THAT(TakeHeard(), ElementsAre("a"));
    a.act = [] { engine::world::BeginScene("Base"); };  // the bus goes while it calls
    Raise();
    EXPECT_THAT(TakeHeard(), ElementsAre("a"));
}

TEST_F(EventBus, StoppingMakesNoBus) {
    a.Stop();
    EXPECT_FALSE(engine::world::FindByName("KVREventManager"));
    Raise();
    EXPECT_TRUE(engine::world::FindByName("KVREventManager"));
}

/// A wrong wire between two people is found by the first test that uses it.
TEST(EventForms, TellWhatComesWithAnEvent) {
    using event_forms::WhyNotHeard, event_forms::WhyNotRaised;
    using enum EventKind;
    EXPECT_EQ(WhyNotHeard(EventName::UpdateUI, Plain), "");
    EXPECT_EQ(WhyNotHeard(EventName::SetState, Plain), "SetState comes with id (core/events.inc), not with nothing");
    EXPECT_EQ(WhyNotHeard(EventName::OpenPetUI, Generic), "");

    const EventArg plain;
    const EventArgSpec places(std::vector<engine::Vec3>{});
    const EventArgSpec then([] {});
    const EventArgSpec card(&engine::Object::Make("Card"));
    const std::tuple<EventName, EventKind, EventArgs, bool> raises[] = {
        {EventName::LoadLevel, IdValue, {}, true},
        {EventName::LoadLevel, Id, {}, false},
        {EventName::UpdateUI, Generic, {}, false},
        {EventName::BlendToPosition, Generic, {places}, true},
        {EventName::BlendToPosition, Generic, {places, then}, true},
        {EventName::BlendToPosition, Generic, {then}, false},
        {EventName::BlendToPosition, Generic, {places, then, plain}, false},
        {EventName::SetTutorialArrow, Generic, {EventArgSpec(engine::Vec3(0)), card}, true},
        {EventName::OpenRewardPanel, Generic, {EventArgSpec(std::vector<engine::Shared<Pebble>>())}, false},
        {EventName::CompleteCraftItem, Generic, {EventArgSpec(std::vector<unsigned>())}, true},
        {EventName::OpenAuctionHouseUI, Generic, {plain}, true}};
    for (const auto& [event, kind, args, fits] : raises)
        EXPECT_EQ(WhyNotRaised(event, kind, args).empty(), fits) << WhyNotRaised(event, kind, args);
}
