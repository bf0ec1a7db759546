#include <SDL.h>
#include <benchmark/benchmark.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <limits>

#include "engine/app/system.h"
#include "engine/render/device.h"

// From the start of the process to the first picture, beside a process that only opens a window and clears it.

namespace {

/// Without anything that the system may put in between.
pid_t Start(const std::vector<std::string>& words) {
    std::vector<char*> arguments;
    for (const std::string& word : words) arguments.push_back(const_cast<char*>(word.c_str()));
    arguments.push_back(nullptr);
    pid_t child = 0;
    return posix_spawn(&child, arguments[0], nullptr, nullptr, arguments.data(), environ) == 0 ? child : -1;
}

void BareStart(benchmark::State& state) {
    for (auto _ : state) {
        const pid_t child = fork();
        if (child == 0) {
            SDL_Init(SDL_INIT_VIDEO);
            engine::device::PrepareWindow();
            SDL_Window* window = SDL_CreateWindow("bare", 0, 0, 1280, 720, SDL_WINDOW_OPENGL);
            SDL_GL_CreateContext(window);
            SDL_GL_SwapWindow(window);
            _exit(0);
        }
        waitpid(child, nullptr, 0);
    }
}
BENCHMARK(BareStart)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

/// The game writes a picture into a pipe. Opening that waits for the writer: until the frame has been drawn. Played
/// seconds pass as fast as they can be worked out, so that the time is that of the work.
void GameStart(benchmark::State& state, const std::string& scene, const std::string& playedSeconds) {
    const auto folder = std::filesystem::temp_directory_path() / ("tundrel-start-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    const std::string picture = folder / "first.png";
    mkfifo(picture.c_str(), 0600);
    std::ofstream(folder / "steps.txt") << "wait " << playedSeconds << "\npicture " << picture << "\n";
    long peak = 0;
    const std::string program = engine::app::PackageFolder().parent_path() / "tundrel";
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        std::filesystem::remove_all(folder / "home");  // a new farm each time
        const pid_t game = Start(
            {program, "--headless", "--script", folder / "steps.txt", "--home", folder / "home", "--scene", scene});
        std::ifstream pipe(picture, std::ios::binary);
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        pipe.ignore(std::numeric_limits<std::streamsize>::max());
        int status = -1;
        rusage used{};
        wait4(game, &status, 0, &used);
        peak = std::max(peak, used.ru_maxrss / 1024);
        if (status != 0) state.SkipWithError("the game did not start");
    }
    state.counters["peak MB"] = double(peak);
    std::filesystem::remove_all(folder);
}
BENCHMARK_CAPTURE(GameStart, gallery, "gallery", "0")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);
BENCHMARK_CAPTURE(GameStart, openFarm, "MainMenu", "1.5")
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(5);

}  // namespace
