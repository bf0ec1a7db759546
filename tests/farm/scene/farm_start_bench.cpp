#include <benchmark/benchmark.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "core/file_based_prefs.h"
#include "engine/app/headless.h"
#include "engine/app/system.h"
#include "engine/assets/bundles.h"
#include "engine/render/device.h"
#include "farm/scene/farm_scene.h"
#include "farm/scene/full_farm.h"
#include "flow/game_start.h"
#include "tutorials/tutorial_manager.h"

// From the start of the process to a farm that answers a tap, at the pace of a phone: 60 pictures a second. At most 1 s
// with 700 ms of work for the main thread, 50 ms for the longest picture, 250 MB on the way and 200 MB at rest. Each
// start has a process of its own, so that it pays for everything.

using namespace engine;
using namespace tundrel;

namespace {

using Clock = std::chrono::steady_clock;
/// Of this thread, so that a busy machine changes little.
double Worked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}
constexpr const char* HomeOfThisStart = "TUNDREL_START_HOME";
double Seconds(Clock::duration time) { return std::chrono::duration<double>(time).count(); }

struct Start {
    std::int64_t began = 0;                      // on the steady clock
    double opened = 0, longest = 0, worked = 0;  // seconds; the last two of the main thread
    long peak = 0, resting = 0;                  // MB
};

long RestingMegabytes() {
    long all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident * sysconf(_SC_PAGESIZE) / (1 << 20);
}

/// In the process of its own.
void OpenAlone(benchmark::State& state) {
    const std::filesystem::path home = std::getenv(HomeOfThisStart);
    Start start;
    std::ifstream(home / "began") >> start.began;
    app::ReturnLargeMemory();
    for (auto _ : state) {
        Headless game({1280, 720}, home);
        ReadAheadForFarm();
        if (!device::Open(1280, 720)) return state.SkipWithError("no OpenGL");
        bundles::ReadInBackground(true);
        const bool isFilling = std::filesystem::exists(home / "fill");
        game.Open(isFilling ? "scenes/MainMenu" : "scenes/Start");
        auto last = Clock::now();
        const auto play = [&] {
            const auto now = Clock::now();
            const double before = Worked();
            game.Frame(std::max(Seconds(now - last), 1.0 / 60));
            last = now;
            start.longest = std::max(start.longest, Worked() - before);
            std::this_thread::sleep_until(now + std::chrono::milliseconds(16));
        };
        while (!FarmScene::Instance || !FarmScene::Instance->IsOpen()) play();
        start.worked = Worked();
        start.opened = Seconds(Clock::now().time_since_epoch() - Clock::duration(start.began));
        for (int i = 0; i < 120; ++i) play();
        start.resting = RestingMegabytes();
        if (isFilling) {
            FillTheFarm();
            TutorialManager::Instance->tutorialSave = {.TutorialIndex = 0,
                                                       .completedTutorials = {0, 1, 2, 3, 4, 5},  // no story
                                                       .TutorialSaveState = TutorialManager::CURRENT_SAVE_STATE};
            TutorialManager::Instance->SetSaveGame();
            Inventory::Instance().SaveInventory(true);
            FileBasedPrefs::ManualySave();
            FileBasedPrefs::WaitForWriter();
        }
        bundles::ReadInBackground(false);
    }
    rusage used{};
    getrusage(RUSAGE_SELF, &used);
    std::ofstream(home / "result") << start.opened << ' ' << start.longest << ' ' << start.worked << ' '
                                   << used.ru_maxrss / 1024 << ' ' << start.resting;
}
const auto* s_alone =
    std::getenv(HomeOfThisStart) ? benchmark::RegisterBenchmark("OpenAlone", OpenAlone)->Iterations(1) : nullptr;

Start OpenIn(const std::filesystem::path& home) {
    setenv(HomeOfThisStart, home.c_str(), 1);
    std::ofstream(home / "began") << Clock::now().time_since_epoch().count();
    char program[] = "/proc/self/exe", filter[] = "--benchmark_filter=^OpenAlone";
    char* words[] = {program, filter, nullptr};
    posix_spawn_file_actions_t quiet;
    posix_spawn_file_actions_init(&quiet);
    posix_spawn_file_actions_addopen(&quiet, 1, "/dev/null", 1, 0);
    pid_t child = 0;
    if (posix_spawn(&child, program, &quiet, nullptr, words, environ) == 0) waitpid(child, nullptr, 0);
    posix_spawn_file_actions_destroy(&quiet);
    unsetenv(HomeOfThisStart);
    Start start;
    std::ifstream(home / "result") >> start.opened >> start.longest >> start.worked >> start.peak >> start.resting;
    return start;
}

void FarmStart(benchmark::State& state, bool isFull) {
    const auto home = std::filesystem::temp_directory_path() / ("tundrel-start-" + std::to_string(getpid()));
    Start worst;
    for (auto _ : state) {
        std::filesystem::remove_all(home);
        std::filesystem::create_directories(home);
        if (isFull) {
            std::ofstream(home / "fill") << "first";
            OpenIn(home);
            std::filesystem::remove(home / "fill");
        }
        const Start start = OpenIn(home);
        if (start.opened == 0) state.SkipWithError("the game did not start");
        state.SetIterationTime(start.opened);
        worst.worked = std::max(worst.worked, start.worked);
        worst.longest = std::max(worst.longest, start.longest);
        worst.peak = std::max(worst.peak, start.peak);
        worst.resting = std::max(worst.resting, start.resting);
    }
    state.counters["work ms"] = worst.worked * 1000;
    state.counters["longest picture ms"] = worst.longest * 1000;
    state.counters["peak MB"] = double(worst.peak);
    state.counters["resting MB"] = double(worst.resting);
    std::filesystem::remove_all(home);
}
BENCHMARK_CAPTURE(FarmStart, new, false)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);
BENCHMARK_CAPTURE(FarmStart, full, true)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);

}  // namespace
