#include <gmock/gmock.h>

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
    std::string m_inside;             // the call in which `m_act` runs
    std::function<void(Witness&)> m_act;

    void Do(std::string call, std::function<void(Witness&)> act) {
        m_inside = std::move(call);
        m_act = std::move(act);
    }

private:
    void Note(const std::string& call) {
        s_calls.push_back(object().Name() + " " + call);
        if (m_inside == call) m_act(*this);
    }
    void Created() override { Note("created"); }
    void Shown() override { Note("shown"); }
    void Started() override { Note("started"); }
    void FixedStep() override { Note("step"); }
    void Frame() override { Note("frame"); }
    void LateFrame() override { Note("late"); }
    void Hidden() override { Note("hidden"); }
    void Destroyed() override { Note("destroyed"); }
};

Witness& Make(const std::string& name, Object* parent = nullptr) {
    return Object::Make(name, parent).Add<Witness>();
}

struct Lifecycle : testing::Test {
    Lifecycle() { s_calls.clear(); }
};

}  // namespace

TEST_F(Lifecycle, CallsComeInOrder) {
    Object& shop = Make("Shop").object();
    EXPECT_THAT(TakeCalls(), ElementsAre("Shop created", "Shop shown"));
    PlayFrame(0.02);
    EXPECT_THAT(TakeCalls(), ElementsAre("Shop started", "Shop step", "Shop frame", "Shop late"));
    shop.Destroy();
    EXPECT_THAT(TakeCalls(), IsEmpty());
    PlayFrame(0.02);
    EXPECT_THAT(TakeCalls(), ElementsAre("Shop hidden", "Shop destroyed"));
}
