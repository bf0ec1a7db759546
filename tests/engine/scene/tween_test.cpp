#include "engine/scene/tween.h"

#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "support/frames.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Panel : public Component {
public:
    float Alpha() const { return m_alpha; }
    void SetAlpha(float alpha) { m_alpha = alpha; }
    const Color& GetColor() const { return m_color; }
    void SetColor(const Color& color) { m_color = color; }
    int coins = 0;

private:
    float m_alpha = 1;
    Color m_color;
};

struct TweenTest : testing::Test {
    Object& coin = Object::Make("Coin");
    std::vector<std::string> calls;

    std::function<void()> Note(const std::string& what) {
        return [this, what] { calls.push_back(what); };
    }
    std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }
};

MATCHER_P2(Near, x, y, "") { return glm::distance(arg, Vec3(x, y, 0)) < 1e-4f; }

}  // namespace

TEST_F(TweenTest, MovesFromWhereTheTargetIsWhenItStarts) {
    Tween tween = Tween::Move(coin, {10, 0, 0}, 1).Ease(Ease::Linear).Delay(0.5f).OnEnd(Note("end"));
    PlayFrame(0.1);
    coin.SetPosition({2, 0, 0});
    PlayFrame(0.4);
    EXPECT_THAT(coin.Position(), Near(2, 0));
    PlayFrame(0.5);
    EXPECT_THAT(coin.Position(), Near(6, 0));
    EXPECT_TRUE(tween.IsPlaying());
    PlayFrame(0.5);
    EXPECT_EQ(coin.Position(), Vec3(10, 0, 0));
    EXPECT_FALSE(tween.IsPlaying());
    PlayFrames(3);
    EXPECT_THAT(TakeCalls(), ElementsAre("end"));
}

TEST_F(TweenTest, EveryKindEndsExactlyThere) {
    Object& parent = Object::Make("Parent");
    parent.SetPosition({1, 1, 0});
    coin.SetParent(&parent);
    auto& panel = coin.Add<Panel>();
    auto turned = [](float degrees) { return glm::angleAxis(glm::radians(degrees), Vec3(0, 0, 1)); };
    struct Case {
        const char* name;
        std::function<Tween()> make;
        std::function<bool()> half, end;
    };
    auto near = [](float a, float b) { return std::abs(a - b) < 1e-4f; };
    const Case cases[] = {
        {"world", [&] { return Tween::MoveWorld(coin, {5, 5, 0}, 1); }, [&] { return near(coin.Position().x, 2); },
         [&] { return coin.WorldPosition() == Vec3(5, 5, 0); }},
        {"relative", [&] { return Tween::Move(coin, {1, 2, 3}, 1).Relative(); },
         [&] { return near(coin.Position().y, 1); }, [&] { return coin.Position() == Vec3(1, 2, 3); }},
        {"one axis", [&] { return Tween::MoveY(coin, 8, 1); }, [&] { return near(coin.Position().y, 4); },
         [&] { return coin.Position() == Vec3(0, 8, 0); }},
        {"scale", [&] { return Tween::Scale(coin, 3, 1); }, [&] { return near(coin.Scale().z, 2); },
         [&] { return coin.Scale() == Vec3(3); }},
        {"short way round", [&] { return Tween::Rotate(coin, turned(270), 1); },
         [&] { return near(std::abs(glm::dot(coin.Rotation(), turned(-45))), 1); },
         [&] { return near(std::abs(glm::dot(coin.Rotation(), turned(-90))), 1); }},
        {"the long way", [&] { return Tween::Turn(coin, 270, 1); },
         [&] { return near(std::abs(glm::dot(coin.Rotation(), turned(135))), 1); },
         [&] { return near(std::abs(glm::dot(coin.Rotation(), turned(270))), 1); }},
        {"jump", [&] { return Tween::Jump(coin, {4, 0, 0}, 2, 1); },
         [&] { return near(coin.Position().x, 2) && near(coin.Position().y, 2); },
         [&] { return coin.Position() == Vec3(4, 0, 0); }},
        {"dip", [&] { return Tween::Jump(coin, {4, 0, 0}, -2, 1); }, [&] { return near(coin.Position().y, -2); },
         [&] { return coin.Position() == Vec3(4, 0, 0); }},
        {"a method's value", [&] { return Tween::Of(panel, &Panel::Alpha, &Panel::SetAlpha, 0, 1); },
         [&] { return near(panel.Alpha(), 0.5f); }, [&] { return panel.Alpha() == 0; }},
        {"a colour", [&] { return Tween::Of(panel, &Panel::GetColor, &Panel::SetColor, Color{0, 0, 0, 1}, 1); },
         [&] { return near(panel.GetColor().g, 0.5f); }, [&] { return panel.GetColor() == Color{0, 0, 0, 1}; }},
        {"a field", [&] { return Tween::Of(panel, &Panel::coins, &Panel::coins, 101, 1); },
         [&] { return panel.coins == 50; }, [&] { return panel.coins == 101; }},
        {"a shake comes back", [&] { return Tween::Shake(coin, {1, 1, 0}, 1, {.perSecond = 3}); },
         [&] { return coin.Position() != Vec3(0) && glm::length(coin.Position()) <= 1; },
         [&] { return coin.Position() == Vec3(0); }},
        {"and so does a shaken angle", [&] { return Tween::ShakeRotation(coin, {0, 0, 10}, 1, {.perSecond = 3}); },
         [&] { return coin.Rotation() != Quat(1, 0, 0, 0) && coin.Rotation().x == 0; },
         [&] { return coin.Rotation() == Quat(1, 0, 0, 0); }},
    };
    for (auto& one : cases) {
        SCOPED_TRACE(one.name);
        coin.SetPosition(Vec3(0));
        coin.SetScale(Vec3(1));
        coin.SetRotation(Quat(1, 0, 0, 0));
        one.make().Ease(Ease::Linear);
        PlayFrame(0);
        PlayFrame(0.5);
        EXPECT_TRUE(one.half());
        PlayFrame(0.5);
        EXPECT_TRUE(one.end());
    }
}

TEST_F(TweenTest, EasesBeginAtNothingAndEndAtAll) {
    for (int i = 0; i <= int(Ease::InOutBack); ++i) {
        EXPECT_NEAR(Eased(Ease(i), 0), 0, 1e-6);
        EXPECT_NEAR(Eased(Ease(i), 1), 1, 1e-6);
    }
    EXPECT_GT(Eased(Ease::OutBack, 0.8f), 1);
    EXPECT_LT(Eased(Ease::InBack, 0.2f), 0);
    Tween::MoveX(coin, 1, 1);
    PlayFrame(0);
    PlayFrame(0.5);
    EXPECT_FLOAT_EQ(coin.Position().x, 0.75f);

    Tween::MoveX(coin, 0, 1).Ease(Curve::Through({{0, 0}, {0.5f, 2}, {1, 1}}));
    PlayFrame(0);
    PlayFrame(0.5);
    EXPECT_FLOAT_EQ(coin.Position().x, -0.75f);
}

TEST_F(TweenTest, SequencesKeepTheirOrderHoweverLongAFrameIs) {
    for (double frame : {0.01, 0.25, 5.0}) {
        SCOPED_TRACE(frame);
        coin.SetPosition(Vec3(0));
        Tween::Sequence()
            .Interval(0.5f)
            .Append(Tween::MoveX(coin, 1, 1).Relative().OnEnd(Note("first")))
            .Join(Tween::MoveY(coin, 5, 0.3f).OnEnd(Note("beside")))
            .Append(Tween::MoveX(coin, 1, 1).Relative().OnEnd(Note("second")))
            .Insert(0.1f, Tween::Call(Note("early")))
            .Append(Tween::Call(Note("last part")))
            .OnEnd(Note("end"));
        PlayFrames(int(4 / frame) + 2, frame);
        EXPECT_THAT(TakeCalls(), ElementsAre("early", "beside", "first", "second", "last part", "end"));
        EXPECT_THAT(coin.Position(), Near(2, 5));
    }
}

TEST_F(TweenTest, LoopsRestartOrGoForthAndBack) {
    struct Case {
        const char* name;
        std::function<Tween()> make;
        std::vector<float> x;  // after each half second
    };
    auto there = [&] { return Tween::MoveX(coin, 2, 1).Ease(Ease::Linear); };
    auto thereAndOn = [&] {
        return Tween::Sequence().Append(there()).Append(Tween::MoveX(coin, 3, 1).Ease(Ease::Linear));
    };
    const Case cases[] = {
        {"again", [&] { return there().Loop(2); }, {1, 2, 1, 2, 2}},
        {"forth and back", [&] { return there().LoopForthAndBack(3); }, {1, 2, 1, 0, 1, 2, 2}},
        {"without end", [&] { return there().LoopForthAndBack(); }, {1, 2, 1, 0, 1, 2, 1, 0}},
        {"a sequence again", [&] { return thereAndOn().Loop(2); }, {1, 2, 2.5f, 3, 1, 2, 2.5f, 3, 3}},
        {"a sequence forth and back",
         [&] { return thereAndOn().LoopForthAndBack(3); },
         {1, 2, 2.5f, 3, 2.5f, 2, 1, 0, 1, 2, 2.5f, 3, 3}},
        {"loops inside a sequence",
         [&] { return Tween::Sequence().Append(there().LoopForthAndBack(2)).Append(there().Loop(2)).Loop(2); },
         {1, 2, 1, 0, 1, 2, 1, 2, 1, 2, 1, 0, 1, 2, 1, 2, 2}},
    };
    for (auto& one : cases) {
        SCOPED_TRACE(one.name);
        coin.SetPosition(Vec3(0));
        Tween tween = one.make();
        PlayFrame(0);
        std::vector<float> seen;
        for (std::size_t i = 0; i < one.x.size(); ++i) {
            PlayFrame(0.5);
            // at the very turn both ends of a restart are right
            seen.push_back(std::round(coin.Position().x * 1000) / 1000);
        }
        EXPECT_EQ(seen, one.x);
        tween.Kill();
    }
}

TEST_F(TweenTest, EndedFromOutsideItSaysNothing) {
    struct Case {
        const char* name;
        std::function<void(Tween&)> act;
        float x;
    };
    const Case cases[] = {
        {"kill", [](Tween& tween) { tween.Kill(); }, 5},
        {"kill by target", [&](Tween&) { Tween::KillAll(coin); }, 5},
        {"complete", [](Tween& tween) { tween.Complete(); }, 10},
    };
    for (auto& one : cases) {
        SCOPED_TRACE(one.name);
        for (bool inSequence : {false, true}) {
            coin.SetPosition(Vec3(0));
            Tween tween = Tween::MoveX(coin, 10, 1).Ease(Ease::Linear).OnEnd(Note("part"));
            if (inSequence) tween = Tween::Sequence().Append(tween).OnEnd(Note("end"));
            PlayFrame(0);
            PlayFrame(0.5);
            one.act(tween);
            PlayFrames(3, 1);
            EXPECT_FLOAT_EQ(coin.Position().x, one.x);
            EXPECT_FALSE(tween.IsPlaying());
            EXPECT_THAT(TakeCalls(), IsEmpty());
        }
    }
    Tween endless = Tween::MoveX(coin, 3, 1).LoopForthAndBack();
    coin.SetPosition({7, 0, 0});
    PlayFrames(5, 0.3);
    endless.Complete();
    EXPECT_FLOAT_EQ(coin.Position().x, 7);
}

TEST_F(TweenTest, GoesOnWhileHiddenAndEndsWithItsTarget) {
    coin.SetActive(false);
    Tween::MoveX(coin, 1, 1);
    PlayFrame();
    PlayFrame(1);
    EXPECT_EQ(coin.Position().x, 1);

    auto& owner = Object::Make("Owner").Add<Panel>();
    Tween::MoveX(coin, 2, 1).OnEnd(Note("target gone"));
    Tween::Sequence().Append(Tween::MoveX(coin, 2, 1)).Append(Tween::Call(Note("all gone"))).OnEnd(Note("all gone"));
    Tween::Sequence().Interval(1).With(owner).OnEnd(Note("owner gone"));
    PlayFrame();
    coin.Destroy();
    owner.Destroy();
    PlayFrames(3, 1);
    EXPECT_THAT(TakeCalls(), IsEmpty());
}

TEST_F(TweenTest, FollowsGameTimeUnlessToldOtherwise) {
    clock::SetScale(0);
    PlayFrame();
    Object& other = Object::Make("Other");
    Tween::MoveX(coin, 1, 1);
    Tween::MoveX(other, 1, 1).RealTime();
    PlayFrames(3, 1);
    EXPECT_EQ(coin.Position().x, 0);
    EXPECT_EQ(other.Position().x, 1);
}

TEST_F(TweenTest, CallsMayThrowAndEndTheirTween) {
    log::Capture log;
    Tween tween = Tween::MoveX(coin, 1, 0.5f).Loop();
    tween.OnPass([&] {
        calls.push_back("pass");
        if (calls.size() == 2) tween.Kill();
        throw std::runtime_error("no purse");
    });
    Tween::Call([&] {
        coin.Destroy(1);
        Tween::Call(Note("made inside"));
    });
    PlayFrames(5, 0.5);
    EXPECT_THAT(TakeCalls(), testing::UnorderedElementsAre("pass", "pass", "made inside"));
    EXPECT_TRUE(log.Has("no purse"));
}

TEST_F(TweenTest, WhoEndsTheTargetStillHearsTheEnd) {
    for (double frame : {0.1, 5.0}) {
        SCOPED_TRACE(frame);
        Ref<Object> emote = &Object::Make("Emote");
        Tween::Sequence()
            .Append(Tween::Jump(*emote, {1, 0, 0}, 1, 0.5f).OnEnd([=] { emote->Destroy(); }))
            .Append(Tween::Call(Note("at the same moment")))
            .OnEnd(Note("end"));
        Ref<Object> other = &Object::Make("Other");
        Tween::Sequence()
            .Append(Tween::MoveX(*other, 1, 0.5f).OnEnd([=] { other->Destroy(); }))
            .Append(Tween::Call(Note("same")))
            .Interval(0.1f)
            .Append(Tween::Call(Note("too late")))
            .OnEnd(Note("too late"));
        PlayFrames(20, frame);
        EXPECT_THAT(TakeCalls(), ElementsAre("at the same moment", "end", "same"));
    }
}

TEST_F(TweenTest, NestedCallsComeInTheOrderOfTimeUntilTheyAreKilled) {
    Tween all = Tween::Sequence();
    auto calls = [&](const char* first, float after, const char* second, float later) {
        return Tween::Sequence()
            .Interval(after)
            .Append(Tween::Call(Note(first)))
            .Interval(later)
            .Append(Tween::Call(Note(second)));
    };
    all.Append(calls("2", 0.2f, "5", 0.3f).Loop(2))
        .Join(calls("1", 0.1f, "3", 0.2f).OnEnd(Note("3 end")))
        .Insert(0.6f, Tween::Call([&] {
                    Note("6")();
                    all.Kill();
                }));
    Tween part = Tween::MoveX(coin, 1, 2);
    all.Append(part);
    PlayFrames(3, 5);
    EXPECT_THAT(TakeCalls(), ElementsAre("1", "2", "3", "3 end", "5", "6"));
    EXPECT_FALSE(part.IsPlaying());
    EXPECT_THROW(Tween().OnEnd(nullptr), std::logic_error);
}
