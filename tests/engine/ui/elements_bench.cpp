/*
 * Times a panel of 150 buttons, each with a text inside, in a loop where every iteration makes one
 * change, runs one stage frame and draws it. Run holds the set-up and the loop, and the three
 * benchmarks hand it the change to make.
 */
#include <benchmark/benchmark.h>

#include "engine/render/device.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "stage.h"

using namespace engine;

// What 300 real elements cost in a frame: a full screen of buttons with their words, standing, counting and scrolling.

namespace {

std::string Buttons() {
    std::string panel = "<object name='Panel'><Rect margins='0'/><Image/><Grid cell='60,40' columns='20'/>";
    for (int i = 0; i < 150; ++i)
        panel += "<object name='B" + std::to_string(i) +
                 "'><Rect/><Image color='#17898B'/><Button/><object><Rect margins='2'/><Text "
                 "text='Build'/></object></object>";
    return panel + "</object>";
}

void Run(benchmark::State& state, const std::function<void(Stage&, int)>& change) {
    device::Open(1280, 720);
    {
        // The inner block destroys the stage before device::Close, so the elements don't outlive
        // the device they are drawn with.
        Stage stage(Buttons());
        input::MouseHover({640, 360});
        int frame = 0;
        for (auto _ : state) {
            change(stage, ++frame);
            stage.Frame();
            device::Draw();
        }
    }
    device::Close();
}

void Standing(benchmark::State& state) {
    Run(state, [](Stage&, int) {});
}

void OneTextCounts(benchmark::State& state) {
    Run(state, [](Stage& stage, int frame) { stage.Find("B70").Child(0).Get<Text>()->SetText(std::to_string(frame)); });
}

void TheWholePanelMoves(benchmark::State& state) {
    // Moves by one unit a frame and returns to 0 after 49, so the panel stays near its place
    // however many iterations run.
    Run(state, [](Stage& stage, int frame) { stage.Get<Rect>("Panel").SetPosition({float(frame % 50), 0}); });
}

BENCHMARK(Standing)->Unit(benchmark::kMillisecond);
BENCHMARK(OneTextCounts)->Unit(benchmark::kMillisecond);
BENCHMARK(TheWholePanelMoves)->Unit(benchmark::kMillisecond);

}  // namespace
