#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace tundrel {

/// Hops twice, and again after a while: somebody may look this way by then.
class CallSign : public engine::Component {
    void Created() override {
        using engine::Ease, engine::Tween;
        constexpr float Height = 0.3f, Half = 0.15f, Pause = 3.4f;
        const float ground = object().Position().y;
        auto hops = Tween::Sequence();
        for (int i = 0; i < 2; ++i)
            hops.Append(Tween::MoveY(object(), ground + Height, Half))
                .Append(Tween::MoveY(object(), ground, Half).Ease(Ease::InQuad));
        hops.Interval(Pause).Loop();
    }

    BOOST_DESCRIBE_CLASS(CallSign, (engine::Component), (), (), ())
};
static const engine::KnownType<CallSign> known;

}  // namespace tundrel
