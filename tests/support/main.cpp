#include <gmock/gmock.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <system_error>

#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/scene/world.h"

namespace {

/// All that the tests write lies in a folder of their own, even where a run that was killed has left one behind. It
/// goes when the last of them has ended, the server with its database, too.
class OwnFolder {
public:
    OwnFolder() {
        if (!mkdtemp(m_path.data())) throw std::system_error(errno, std::generic_category(), m_path);
        std::filesystem::permissions(m_path, std::filesystem::perms(0711));  // the database is another user's
        setenv("TMPDIR", m_path.c_str(), 1);
    }
    ~OwnFolder() {
        std::error_code ignored;
        if (getpid() == m_maker) std::filesystem::remove_all(m_path, ignored);
    }
    OwnFolder(const OwnFolder&) = delete;

private:
    /// A database's socket lies deep in there, and its whole name must be short.
    static std::string Name() {
        constexpr std::size_t LongestSocket = sizeof(sockaddr_un::sun_path) - 1;
        constexpr std::string_view Own = "/tundrel-test-XXXXXX",
                                   Socket = "/tundrel-server-XXXXXX/database/.s.PGSQL.5432";
        const std::string wanted = std::filesystem::temp_directory_path();
        const bool fits = wanted.size() + Own.size() + Socket.size() <= LongestSocket;
        return (fits ? wanted : P_tmpdir) + std::string(Own);
    }

    std::string m_path = Name();
    const int m_maker = getpid();  // not a test's child that ends in a hurry
};

/// Every test finds an empty world and an empty home, at noon of a day in spring, and the same luck.
class CleanWorld : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        engine::world::Reset();
        engine::random::Seed(1);
        std::filesystem::remove_all(m_home);
        engine::app::SetHomeFolder(m_home);
        engine::app::Pretend().online = true;           // whatever network this machine has
        engine::clock::Drive(638'501'616'000'000'000);  // 2024-05-01 12:00
        m_log.emplace();
    }
    void OnTestEnd(const testing::TestInfo& test) override {
        for (const auto& line : m_log->lines())
            if (line.text.starts_with("wrong event: ")) ADD_FAILURE() << line.text;
        if (test.result()->Failed()) TellWhy();
        m_log.reset();
        engine::world::Reset();
    }

    /// What the game complained about, each thing once: it goes on after most mistakes.
    void TellWhy() const {
        std::set<std::string> told;
        for (const auto& line : m_log->lines())
            if (line.level != engine::log::Level::Info && told.insert(line.text).second)
                std::fprintf(stderr, "the game's log: %s\n", line.text.c_str());
    }

    std::optional<engine::log::Capture> m_log;
    const std::filesystem::path m_home = std::filesystem::temp_directory_path() / "home";
};

}  // namespace

// The software driver of OpenGL forgets a little of each picture that had smaller ones.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so"; }

// Tests see no screen and no speaker; both can be given by the caller.
int main(int count, char** values) {
    static const OwnFolder folder;
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("ALSOFT_DRIVERS", "null", 0);
    setenv("SDL_NO_SIGNAL_HANDLERS", "1", 0);  // else neither Ctrl+C nor a time limit ends them
    testing::InitGoogleMock(&count, values);
    engine::log::SetPrinting(getenv("TELL") != nullptr);  // TELL=1 shows what the game says
    testing::UnitTest::GetInstance()->listeners().Append(new CleanWorld);
    return RUN_ALL_TESTS();
}
