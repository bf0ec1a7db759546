#pragma once

#include <boost/describe/enum.hpp>
#include <functional>
#include <memory>
#include <type_traits>

#include "engine/base/curve.h"
#include "engine/base/math.h"
#include "engine/scene/object.h"

namespace engine {

class Graphic;
class Rect;

enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InBack,
    OutBack,
    InOutBack,  ///< Back goes a little too far
};
BOOST_DESCRIBE_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
                    InQuart, OutQuart, InOutQuart, InBack, OutBack, InOutBack)
float Eased(Ease ease, float share);

namespace detail {
struct TweenState;

/// What a tween moves.
struct Track {
    virtual ~Track() = default;
    virtual const Referable* Target() const = 0;  ///< none when it is destroyed
    virtual void Begin(bool relative) = 0;
    virtual void Apply(float share, float eased) = 0;
};
}  // namespace detail

/// How a shake goes: `perSecond` swings, up to so many degrees off the last way, smaller towards the end or not.
struct Shaking {
    int perSecond = 10;
    float randomness = 90;
    bool fades = true;
};

/// A change over time. It plays by itself from the moment it is written down, or in its place in a sequence:
///
///     Tween::Move(coin, to, 0.3f).Ease(Ease::OutBack).OnEnd([this] { Count(); });
///     Tween::Sequence().Append(Tween::Scale(icon, 1.2f, 0.2f)).Append(Tween::Scale(icon, 1, 0.1f)).Loop(3);
///
/// Start values are read when it starts. It goes on while its target is hidden and ends without a word when the target
/// is destroyed; a sequence does so when all that it moves are gone. The ease is OutQuad unless another is given.
/// Copies mean the same tween.
class Tween {
public:
    static Tween Move(Object& object, Vec3 to, float seconds);  ///< seen from the parent
    static Tween MoveWorld(Object& object, Vec3 to, float seconds);
    static Tween MoveX(Object& object, float to, float seconds);
    static Tween MoveY(Object& object, float to, float seconds);
    static Tween Scale(Object& object, Vec3 to, float seconds);
    static Tween Scale(Object& object, float to, float seconds) { return Scale(object, Vec3(to), seconds); }
    static Tween ScaleX(Object& object, float to, float seconds);
    static Tween ScaleY(Object& object, float to, float seconds);
    static Tween Rotate(Object& object, Quat to, float seconds);  ///< the short way round
    /// About z from its present angle, also full turns.
    static Tween Turn(Object& object, float degrees, float seconds);
    /// Hops there; a height below 0 dips. Linear unless told otherwise.
    static Tween Jump(Object& object, Vec3 to, float height, float seconds, int hops = 1);
    static Tween Shake(Object& object, Vec3 strength, float seconds, Shaking how = {});
    static Tween ShakeRotation(Object& object, Vec3 degrees, float seconds, Shaking how = {});

    // Elements of the interface
    static Tween Move(Rect& element, Vec2 to, float seconds);  ///< seen from its anchors
    static Tween Resize(Rect& element, Vec2 to, float seconds);
    static Tween Tint(Graphic& element, const Color& to, float seconds);
    static Tween Fade(Graphic& element, float alpha, float seconds);

    /// Any value of a component or an object: `Tween::Of(*image, &Image::FillAmount, &Image::SetFillAmount, 1, 0.5f)`.
    /// Getter and setter may be methods, fields or functions that take the target. Mix(from, to, share) blends.
    template <class Target, class Get, class Set, class Value>
    static Tween Of(Target& target, Get get, Set set, Value to, float seconds);

    /// Nothing but a call, for a place in a sequence.
    static Tween Call(std::function<void()> call);
    static Tween Sequence();

    // Parts of a sequence
    Tween& Append(Tween next);  ///< after all that is there
    Tween& Join(Tween beside);  ///< together with the one before
    Tween& Insert(double second, Tween tween);
    Tween& Interval(float seconds);

    // How it plays
    Tween& Ease(engine::Ease ease);
    Tween& Ease(Curve curve);  ///< from 0 to 1
    Tween& Relative();         ///< the target value is counted from the start value
    Tween& Delay(float seconds);
    Tween& RealTime();                          ///< whatever the time scale
    Tween& Loop(int times = -1);                ///< from the start again; -1 is without end
    Tween& LoopForthAndBack(int times = -1);    ///< every second time backwards
    Tween& With(const Referable& owner);        ///< ends with it, as it does with its target
    Tween& OnPass(std::function<void()> call);  ///< at the end of each loop
    Tween& OnEnd(std::function<void()> call);   ///< further ones are called after it

    bool IsPlaying() const;
    /// Stops where it is; no end call runs.
    void Kill();
    /// Jumps to where it would have ended; no end call runs. One without end goes back to its start.
    void Complete();
    static void KillAll(const Referable& target);
    static bool IsAnyOn(const Referable& target);  ///< so what it looks like now may not be how it will stay

    Tween() = default;
    explicit operator bool() const { return m_state != nullptr; }

private:
    static Tween Make(std::unique_ptr<detail::Track> track, float seconds);
    detail::TweenState& State() const;  // throws when there is none
    std::shared_ptr<detail::TweenState> m_state;
};

inline float Mix(float from, float to, float share) { return from + (to - from) * share; }
inline int Mix(int from, int to, float share) { return from + int(float(to - from) * share); }
inline Vec2 Mix(Vec2 from, Vec2 to, float share) { return from + (to - from) * share; }
inline Vec3 Mix(Vec3 from, Vec3 to, float share) { return from + (to - from) * share; }
inline Vec4 Mix(Vec4 from, Vec4 to, float share) { return from + (to - from) * share; }
inline Quat Mix(Quat from, Quat to, float share) { return glm::slerp(from, to, share); }
inline Color Mix(Color from, Color to, float share) {
    return {Mix(from.r, to.r, share), Mix(from.g, to.g, share), Mix(from.b, to.b, share), Mix(from.a, to.a, share)};
}

namespace detail {

template <class T, class Get, class Set, class Value>
struct ValueTrack : Track {
    ValueTrack(T& target, Get get, Set set, Value to) : target(&target), get(get), set(set), to(to) {}

    const Referable* Target() const override { return target.Get(); }
    void Begin(bool relative) override {
        from = std::invoke(get, *target);
        if (!relative) return;
        if constexpr (std::is_same_v<Value, Quat>)
            to = to * from;
        else if constexpr (requires { from + to; })
            to = from + to;
    }
    void Apply(float, float eased) override {
        Value now = eased == 1 ? to : Mix(from, to, eased);
        if constexpr (std::is_member_object_pointer_v<Set>)
            std::invoke(set, *target) = now;
        else
            std::invoke(set, *target, now);
    }

    Ref<T> target;
    Get get;
    Set set;
    Value from{}, to;
};

}  // namespace detail

template <class Target, class Get, class Set, class Value>
Tween Tween::Of(Target& target, Get get, Set set, Value to, float seconds) {
    // A whole number given for a fraction means the fraction.
    using Own = std::decay_t<std::invoke_result_t<Get, Target&>>;
    return Make(std::make_unique<detail::ValueTrack<Target, Get, Set, Own>>(target, get, set, Own(to)), seconds);
}

}  // namespace engine
