#include <gtest/gtest.h>
#include <sanitizer/allocator_interface.h>

#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "support/frames.h"

using namespace engine;

#if __has_feature(address_sanitizer)

namespace {

int s_allocations = 0;
bool s_isCounting = false;

class Walker : public Component {
public:
    void StartNewStep() {}  // the pet's clips call it

private:
    void Frame() override {
        object().SetPosition(object().Position() + Vec3(0.01f, 0, 0));
        object().Get<Animator>()->SetBool("IsLying", clock::Frame() % 50 > 25);
    }
};

const auto s_walker = KnownType<Walker>("TestWalker").Call<&Walker::StartNewStep>();

Routine Patrol(double seconds) {
    for (;;) {
        co_await Seconds(seconds);
        co_await NextFrame();
        co_await Until([] { return clock::Frame() % 3 == 0; });
    }
}

}  // namespace

/// Phones stutter when memory is asked for and given back all the time.
TEST(Speed, ARunningSceneAsksForNoMemory) {
    for (int i = 0; i < 20; ++i) {
        Object& object = Object::Make("Walker");
        object.Add<Rig>().SetModel(i % 2 ? "alpaca" : "pet");
        object.Add<Animator>().SetController(i % 2 ? "alpaca" : "pet");
        object.Get<Animator>()->SetInt("Routine", 1);
        auto& walker = object.Add<Walker>();
        for (int j = 0; j < 10; ++j) walker.Start(Patrol(0.1 * j));
        walker.Every(0.2f, [] {}, 0);
        Tween::Sequence()
            .Append(Tween::MoveY(object, 1, 0.3f))
            .Append(Tween::Scale(object, 2, 0.2f))
            .LoopForthAndBack();
    }
    PlayFrames(200);
    __sanitizer_install_malloc_and_free_hooks([](const volatile void*, std::size_t) { s_allocations += s_isCounting; },
                                              [](const volatile void*) {});
    s_isCounting = true;
    PlayFrames(200);
    const int inFrames = s_allocations;
    auto proof = std::make_unique<int>(1);
    s_isCounting = false;
    EXPECT_EQ(inFrames, 0);
    EXPECT_EQ(s_allocations, 1) << "the counter is deaf";
}

#endif
