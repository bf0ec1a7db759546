/*
 * Measures what scene work costs: whole frames over many objects, routines, animated figures or
 * tweens, and single operations such as copying, hiding and setting animator parameters. Each
 * benchmark empties the world, builds its objects, repeats the work in the state loop and empties
 * the world again, so that no objects are carried into the next one.
 */
#include <benchmark/benchmark.h>

#include "engine/base/clock.h"
#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

class Picture : public Component {
public:
    std::string m_name = "a sprite with a name";
    Color m_tint;
    int m_order = 0;
    BOOST_DESCRIBE_CLASS(Picture, (Component), (), (), (m_name, m_tint, m_order))
};

class Walker : public Component {
    // Moves the object in each frame, so the farm's frames include changed positions and not just
    // idle objects.
    void Frame() override { object().SetPosition(object().Position() + Vec3(clock::Delta(), 0, 0)); }
    std::vector<Ref<Picture>> m_parts;
    Ref<Object> m_head;
    BOOST_DESCRIBE_CLASS(Walker, (Component), (), (), (m_parts, m_head))
};

const KnownType<Picture> s_picture("BenchPicture");
const KnownType<Walker> s_walker("BenchWalker");

// One frame of a sixtieth of a second. CleanUp comes last, after the update and the interface.
void Frame() {
    clock::BeginFrame(1.0 / 60);
    world::Update();
    world::DrawInterface();
    world::CleanUp();
}

// The count includes the root: 20 parts are one Walker with 19 Picture children.
Object& MakeWalker(int parts) {
    Object& walker = Object::Make("Walker");
    walker.Add<Walker>();
    for (int i = 1; i < parts; ++i) Object::Make("Part" + std::to_string(i), &walker).Add<Picture>();
    return walker;
}

// Wakes about once in 60 frames, so in most frames a routine is merely waiting.
Routine Patrol() {
    for (;;) co_await Seconds(1);
}

// 100 walkers of 20 objects make 2000, and one manager holds 1000 waiting routines.
void FrameOfAFarm(benchmark::State& state) {
    world::Reset();
    for (int i = 0; i < 100; ++i) MakeWalker(20);
    auto& manager = Object::Make("Manager").Add<Picture>();
    for (int i = 0; i < 1000; ++i) manager.Start(Patrol());
    Frame();
    for (auto _ : state) Frame();
    world::Reset();
}

void CopyTwentyParts(benchmark::State& state) {
    world::Reset();
    Object& source = MakeWalker(20);
    // The argument picks the run: 0 copies a hidden source, 1 a visible one.
    source.SetActive(state.range(0) != 0);
    for (auto _ : state) {
        for (int i = 0; i < 100; ++i) source.Copy().Destroy();
        // Destroy counts towards the measured time, but the frame that clears the copies away
        // doesn't. Without that frame they would pile up from round to round.
        state.PauseTiming();
        Frame();
        state.ResumeTiming();
    }
    // Each round makes 100 copies, so the reported rate is in copies, not rounds.
    state.SetItemsProcessed(state.iterations() * 100);
    world::Reset();
}

/// As the game's characters do: all flags off, then the ones that hold.
void ParametersOfHundredWalkers(benchmark::State& state) {
    world::Reset();
    static const char* const flags[] = {
        "IsOnStage",    "IsLying",    "IsShearing",  "IsLove1",     "IsLove2",  "IsBarberShop1", "IsBarberShop2",
        "IsFitness1",   "IsFitness2", "IsFitness3",  "IsSleeping",  "IsEating", "IsKitchen1",    "IsKitchen2",
        "IsLumber1",    "IsLumber2",  "IsMetal1",    "IsMetal2",    "IsMetal3", "IsTailor1",     "IsTailor2",
        "IsSpindle1",   "IsSpindle2", "IsResearch1", "IsResearch2", "IsDeco1",  "IsDeco2",       "IsUniversal1",
        "IsUniversal2", "IsWaving",   "IsThinking",  "IsWorking"};
    std::vector<Animator*> animators;
    for (int i = 0; i < 100; ++i) {
        animators.push_back(&Object::Make("Walker").Add<Animator>());
        animators.back()->SetController("alpaca");
    }
    for (auto _ : state)
        for (Animator* animator : animators) {
            // 32 flags and one number for 100 animators make 3300 calls a round. No frame is
            // played, so the setting alone is measured.
            for (const char* flag : flags) animator->SetBool(flag, false);
            animator->SetFloat("Speed", 1);
        }
    world::Reset();
}

void FrameOfHundredAnimatedFigures(benchmark::State& state) {
    world::Reset();
    for (int i = 0; i < 100; ++i) {
        Object& walker = Object::Make("Walker");
        walker.Add<Rig>().SetModel("alpaca");
        auto& animator = walker.Add<Animator>();
        animator.SetController("alpaca");
        animator.SetFloat("Speed", 1);
    }
    // Ten frames run unmeasured, so that work done only in the first ones stays out of the result.
    for (int i = 0; i < 10; ++i) Frame();
    for (auto _ : state) Frame();
    world::Reset();
}

void HideAndShowAPanelOf300(benchmark::State& state) {
    world::Reset();
    Object& panel = MakeWalker(300);
    for (auto _ : state) {
        // Hiding and showing happen within one frame, so both passes over the 300 objects are paid
        // for in each round.
        panel.SetActive(false);
        panel.SetActive(true);
        Frame();
    }
    world::Reset();
}

void FrameOfThreeHundredTweens(benchmark::State& state) {
    world::Reset();
    // The tweens loop, so there is still work however many frames are asked for.
    for (int i = 0; i < 300; ++i) Tween::MoveX(Object::Make("Coin"), 5, 1).LoopForthAndBack();
    for (auto _ : state) Frame();
    world::Reset();
}

}  // namespace

BENCHMARK(FrameOfAFarm)->Unit(benchmark::kMicrosecond);
BENCHMARK(CopyTwentyParts)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);
BENCHMARK(ParametersOfHundredWalkers)->Unit(benchmark::kMicrosecond);
BENCHMARK(FrameOfHundredAnimatedFigures)->Unit(benchmark::kMicrosecond);
BENCHMARK(HideAndShowAPanelOf300)->Unit(benchmark::kMicrosecond);
BENCHMARK(FrameOfThreeHundredTweens)->Unit(benchmark::kMicrosecond);
