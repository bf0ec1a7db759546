#include <gmock/gmock.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/scene/world.h"

namespace {

/// Every test finds an empty world and an empty home, at noon of a day in spring, and the same luck.
class CleanWorld : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        engine::world::Reset();
        engine::random::Seed(1);
        std::filesystem::remove_all(m_home);
        engine::app::SetHomeFolder(m_home);
        engine::clock::Drive(638'501'616'000'000'000);  // 2024-05-01 12:00
    }
    void OnTestEnd(const testing::TestInfo&) override { engine::world::Reset(); }
    void OnTestProgramEnd(const testing::UnitTest&) override { std::filesystem::remove_all(m_home); }

    const std::filesystem::path m_home =
        std::filesystem::temp_directory_path() / ("tundrel-test-" + std::to_string(getpid()));
};

}  // namespace

// Tests see no screen and no speaker; both can be given by the caller.
int main(int count, char** values) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("ALSOFT_DRIVERS", "null", 0);
    testing::InitGoogleMock(&count, values);
    engine::log::SetPrinting(getenv("TELL") != nullptr);  // TELL=1 shows what the game says
    testing::UnitTest::GetInstance()->listeners().Append(new CleanWorld);
    return RUN_ALL_TESTS();
}
