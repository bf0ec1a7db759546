#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <random>
#include <thread>

#include "core/file_based_prefs.h"
#include "core/unbiased_time.h"
#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/data/files.h"
#include "engine/data/nrbf.h"
#include "engine/services/services.h"
#include "game.h"
#include "game/game_data_manager.h"
#include "items/kinds/goods.h"
#include "support/battery.h"
#include "support/frames.h"

using namespace tundrel;
using Model = FileBasedPrefsSaveFileModel;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::filesystem::path Home() { return engine::app::HomeFolder(); }
std::filesystem::path Main() { return Home() / FileBasedPrefs::SaveFileName; }
std::filesystem::path Backup() { return Home() / FileBasedPrefs::SaveFileNameBackup; }
std::filesystem::path Older() { return Home() / FileBasedPrefs::SaveFileNameOlder; }

/// The farm's name in a file; "-" if there is none.
std::string FarmIn(const std::filesystem::path& file) {
    if (!std::filesystem::exists(file)) return "-";
    const auto model = engine::nrbf::Read<Model>(engine::ReadFile(file));
    if (model)
        for (const auto& item : model->StringData)
            if (item.Key == "FNS") return item.Value;
    return "?";
}

std::string SaveOf(const std::string& farm, const std::string& inventory = "{}") {
    Model model;
    model.StringData = {{"FNS", farm}, {"inventorySave", inventory}};
    return engine::nrbf::Write(model);
}

/// As at the next start of the game: nothing is left in memory.
void Restart() {
    const auto home = Home();
    engine::world::Reset();
    engine::app::SetHomeFolder(home);
}

std::vector<std::string> Errors(const engine::log::Capture& log) {
    std::vector<std::string> errors;
    for (const auto& line : log.lines())
        if (line.level == engine::log::Level::Error) errors.push_back(line.text.substr(0, 54));
    return errors;
}

constexpr const char* ThreeAlpacas = R"({"items":[{"Data":["three alpacas"]}]})";
constexpr const char* WrongFormat = "SAVE FILE IN WRONG FORMAT, CREATING NEW SAVE FILE : ";

/// The game in its farm: files are written in the background.
void PlayOnTheFarm() {
    engine::Object::Make("Game").Add<GameDataManager>();
    engine::Object::Make("Clock").Add<UnbiasedTime>();
    engine::Object::Make("Saving").Add<SavingIndicator>();
    PlayFrame();
}

struct Meal {
    std::string soup;
    std::vector<int> guests;
};
BOOST_DESCRIBE_STRUCT(Meal, (), (soup, guests))

}  // namespace

TEST(SaveStore, ValuesOfFourTypesLieSideBySide) {
    EXPECT_EQ(FileBasedPrefs::GetString("options"), std::nullopt);
    FileBasedPrefs::SetString("options", "", false);
    EXPECT_EQ(FileBasedPrefs::GetString("options"), "");
    FileBasedPrefs::SetInt("options", 7);
    FileBasedPrefs::DeleteString("options");
    EXPECT_TRUE(FileBasedPrefs::HasKey("options"));
    EXPECT_EQ(FileBasedPrefs::GetInt("options", 0), 7);
    EXPECT_FALSE(FileBasedPrefs::HasKey("Options"));
}

TEST(SaveStore, TheCloudTextKeepsTheOrder) {
    for (const char* key : {"inventorySave", "b", "a", "b"}) FileBasedPrefs::SetString(key, "{}", false);
    FileBasedPrefs::SetInt("GameVersion", 1);
    const auto text = FileBasedPrefs::GetFileToString();
    EXPECT_EQ(
        text,
        R"({"StringData":[{"Key":"inventorySave","Value":"{}"},{"Key":"b","Value":"{}"},{"Key":"a","Value":"{}"}],)"
        R"("IntData":[{"Key":"GameVersion","Value":1}],"FloatData":[],"BoolData":[]})");
    const auto read = FileBasedPrefs::GetFileFromString(text).value();
    EXPECT_EQ(FileBasedPrefs::GetFileToString(&read), text);
    for (const char* foreign : {"", "{}", "[]", "{\"StringData\":", R"({"StringData":[{"Key":"a","Value":"1"}]})",
                                R"({"StringData":[{"Key":"inventorySave","Value":"{\"items\":["}]})"})
        EXPECT_FALSE(FileBasedPrefs::GetFileFromString(foreign)) << foreign;
}

TEST(SaveStore, ABurstOfChangesIsWrittenOnce) {
    PlayOnTheFarm();
    engine::clock::SetScale(0);  // a stopped game saves all the same
    FileBasedPrefs::HasKey("FNS");
    FileBasedPrefs::WaitForWriter();
    std::filesystem::remove(Main());
    for (int i = 0; i < 10; ++i) {
        FileBasedPrefs::SetString("FNS", std::to_string(i), true);
        PlayFrames(5, 0.1);
        FileBasedPrefs::WaitForWriter();
        EXPECT_FALSE(std::filesystem::exists(Main()));
    }
    PlayFrames(6, 0.1);
    FileBasedPrefs::WaitForWriter();
    EXPECT_EQ(FarmIn(Main()), "9");
}

TEST(SaveStore, WhoNeverRestsIsSavedEveryTenSeconds) {
    PlayOnTheFarm();
    for (int purchase = 0; purchase < 60; ++purchase) {
        FileBasedPrefs::SetString("FNS", std::to_string(purchase), true);
        PlayFrames(9, 0.1);
    }
    FileBasedPrefs::WaitForWriter();
    const auto saved = FarmIn(Main());
    ASSERT_NE(saved, "?");
    EXPECT_GE(std::stoi(saved), 46);
}

TEST(SaveStore, WhatIsHalfLoadedIsNotSaved) {
    bool isStyled = false;
    GameDataManager::IsFarmLoadedAndStyled = [&] { return std::optional(isStyled); };
    PlayOnTheFarm();
    FileBasedPrefs::SetString("FNS", "farm", true);
    PlayFrames(30, 0.1);
    FileBasedPrefs::WaitForWriter();
    EXPECT_EQ(FarmIn(Main()), "?");
    isStyled = true;
    PlayFrames(12, 0.1);
    FileBasedPrefs::WaitForWriter();
    EXPECT_EQ(FarmIn(Main()), "farm");
    GameDataManager::IsFarmLoadedAndStyled = nullptr;
}

TEST(SaveStore, LeavingTheAppWaitsForTheFile) {
    PlayOnTheFarm();
    FileBasedPrefs::SetString("FNS", "left", false);
    engine::world::Pause();
    EXPECT_EQ(FarmIn(Main()), "left");
}

TEST(SaveStore, TheBackupFollowsEveryThirtySeconds) {
    PlayOnTheFarm();
    Model last;
    last.StringData = {{"FNS", "last"}, {"inventorySave", "{}"}};
    FileBasedPrefs::WaitForWriter();
    engine::ReplaceFile(Backup(), engine::nrbf::Write(last));
    const std::tuple<int, const char*, const char*> steps[] = {
        {0, "0", "last"}, {10, "10", "last"}, {31, "31", "31"}, {40, "40", "31"}, {62, "62", "62"}};
    int now = 0;
    for (const auto& [second, main, backup] : steps) {
        for (; now < second; ++now) PlayFrame(1);
        FileBasedPrefs::SetString("FNS", std::to_string(second), false);
        FileBasedPrefs::ManualySave();
        FileBasedPrefs::WaitForWriter();
        EXPECT_EQ(FarmIn(Main()), main);
        EXPECT_EQ(FarmIn(Backup()), backup) << second;
    }
}

TEST(SaveStore, AShortFirstSessionLeavesABackupOfItsFarm) {
    PlayOnTheFarm();
    FileBasedPrefs::WaitForWriter();
    std::filesystem::remove(Backup());
    for (const char* farm : {"first", "second"}) {
        FileBasedPrefs::SetString("FNS", farm, false);
        FileBasedPrefs::SetString("inventorySave", ThreeAlpacas, false);
        FileBasedPrefs::ManualySave();
        FileBasedPrefs::WaitForWriter();
        EXPECT_EQ(FarmIn(Backup()), "first");
    }
    engine::ReplaceFile(Main(), "torn");
    Restart();
    EXPECT_EQ(FileBasedPrefs::GetString("inventorySave"), ThreeAlpacas);
}

TEST(SaveStore, TheEveningBeforeOutlivesBothFiles) {
    for (const char* farm : {"monday", "tuesday", "wednesday"}) {
        const auto now = engine::clock::UtcTicks();
        Restart();
        engine::clock::Drive(now);
        PlayOnTheFarm();
        for (int i = 0; i < 3; ++i) {
            FileBasedPrefs::SetString("FNS", farm, false);
            FileBasedPrefs::SetString("inventorySave", ThreeAlpacas, false);
            FileBasedPrefs::ManualySave();
            PlayFrames(40, 1);
        }
        FileBasedPrefs::WaitForWriter();
    }
    s_emptyBattery.emplace();
    for (const auto& file : {Main(), Backup()}) {
        EXPECT_EQ(FarmIn(file), "wednesday");
        engine::ReplaceFile(file, "torn");
    }
    Restart();
    EXPECT_EQ(FileBasedPrefs::GetString("FNS"), "tuesday");
}

TEST(SaveStore, AFarmThatANewGameReplacesIsKeptAside) {
    FileBasedPrefs::SetString("FNS", "old", false);
    FileBasedPrefs::SetString("inventorySave", ThreeAlpacas, true);
    FileBasedPrefs::CreateNewFile();
    EXPECT_EQ(FileBasedPrefs::GetString("FNS"), std::nullopt);
    EXPECT_EQ(FarmIn(Home() / "saveData.save.damaged"), "old");
}

/// Played on an older phone for an evening, a farm keeps what the newer game has noted there.
TEST(SaveStore, WhatANewerGameHasWrittenStaysInItsRecords) {
    const struct {
        const char *stored, *written;
    } cases[] = {
        {R"({"soup":"pea","guests":[1,2,3],"spoons":[{"of":"wood, \"}\""}],"salt":1.50})",
         R"({"soup":"leek","guests":[2],"spoons":[{"of":"wood, \"}\""}],"salt":1.50})"},
        {R"({"soup":"pea","guests":[1]})", R"({"soup":"leek","guests":[2]})"},
        {R"({"salt":1, "soup":"pea", "gue)", R"({"soup":"leek","guests":[2]})"},
        {R"([1,2])", R"({"soup":"leek","guests":[2]})"},
        {"", R"({"soup":"leek","guests":[2]})"},
    };
    for (const auto& [stored, written] : cases) {
        FileBasedPrefs::SetString("Supper", stored, false);
        for (int i = 0; i < 2; ++i) FileBasedPrefs::Store("Supper", Meal{"leek", {2}}, false);
        EXPECT_EQ(FileBasedPrefs::GetString("Supper"), written);
    }
}

TEST(SaveStore, EveryStartFindsTheBestFileThatIsLeft) {
    const auto good = SaveOf("main"), older = SaveOf("backup"), cut = good.substr(0, good.size() / 2);
    auto flipped = good;
    flipped[60] ^= 0x40;
    const auto broken = SaveOf("broken", R"({"items":[{"Data":["three al)");
    struct Case {
        const char* name;
        std::optional<std::string> main, backup;
        const char* farm;  // what the game starts with
        std::vector<std::string> errors;
        bool keepsDamaged;
        std::optional<std::string> evening = {};  // the one before
    };
    const std::string wrong = WrongFormat, news = "Create new File";
    const Case cases[] = {
        {"whole", good, older, "main", {}, false},
        {"first start", {}, {}, nullptr, {}, false},
        {"no main file", {}, older, "backup", {}, false},
        {"empty main file", "", older, "backup", {}, false},
        {"cut", cut, older, "backup", {wrong}, true},
        {"flipped", flipped, older, "backup", {wrong}, true},
        {"foreign", "PNG or so", older, "backup", {wrong}, true},
        {"inventory breaks off", broken, older, "backup", {wrong}, true},
        {"no inventory yet", SaveOf("new", ""), older, "new", {}, false},
        {"both inventories break off", broken, broken, nullptr, {wrong, news}, true},
        {"both cut", cut, cut, nullptr, {wrong, news}, true},
        {"no backup", cut, {}, nullptr, {wrong, news}, true},
        {"both cut after some evenings", cut, cut, "evening", {wrong}, true, SaveOf("evening")},
        {"all gone but one", {}, {}, "evening", {}, false, SaveOf("evening")},
        {"all three cut", cut, cut, nullptr, {wrong, news}, true, cut},
    };
    for (const auto& [name, main, backup, farm, errors, keepsDamaged, evening] : cases) {
        SCOPED_TRACE(name);
        std::filesystem::remove_all(Home());
        std::filesystem::create_directories(Home());
        if (main) engine::ReplaceFile(Main(), *main);
        if (backup) engine::ReplaceFile(Backup(), *backup);
        if (evening) engine::ReplaceFile(Older(), *evening);
        Restart();

        engine::log::Capture log;
        EXPECT_EQ(FileBasedPrefs::GetString("FNS"), farm ? std::optional<std::string>(farm) : std::nullopt);
        std::vector<std::string> starts;
        for (const auto& error : Errors(log))
            starts.push_back(error.substr(0, error.starts_with(wrong) ? wrong.size() : error.size()));
        EXPECT_EQ(starts, errors);
        auto aside = Main();
        aside += ".damaged";
        EXPECT_EQ(std::filesystem::exists(aside), keepsDamaged);
        if (keepsDamaged) EXPECT_EQ(engine::ReadFile(aside), main);

        FileBasedPrefs::SetString("FNS", "next", true);
        Restart();
        EXPECT_EQ(FileBasedPrefs::GetString("FNS"), "next");
    }
}

TEST(SaveStore, AFileThatCantBeOpenedNowIsKept) {
    std::filesystem::create_directory(Main());  // reading it fails, whatever the rights
    engine::ReplaceFile(Main() / "inside", "x");
    engine::ReplaceFile(Backup(), SaveOf("backup"));
    FileBasedPrefs::SetString("FNS", "next", true);
    EXPECT_TRUE(std::filesystem::exists(Home() / "saveData.save.damaged" / "inside"));
    EXPECT_EQ(FarmIn(Main()), "next");
}

TEST(SaveStore, AFarmThatCantBeOpenedNowIsNeverGivenUp) {
    using Bytes = std::optional<std::string>;
    const Bytes locked, cut = SaveOf("main").substr(0, 60);  // a locked one can't be opened, whatever the rights
    const std::string evening = SaveOf("evening");
    const struct {
        const char* name;
        Bytes main, backup;
        std::string evening;  // the one before
    } cases[] = {
        {"main locked", locked, "", ""},
        {"main locked, backup cut", locked, cut, ""},
        {"main locked, backup cut, after some evenings", locked, cut, evening},
        {"main cut, backup locked", cut, locked, evening},
        {"backup locked", "", locked, evening},
        {"both locked", locked, locked, evening},
    };
    const auto lay = [](const std::filesystem::path& file, const Bytes& bytes) {
        bytes ? engine::ReplaceFile(file, *bytes) : void(std::filesystem::create_directories(file / "locked"));
    };
    const auto lies = [](const std::filesystem::path& file, const Bytes& bytes) {
        return bytes ? engine::ReadFile(file) == *bytes : std::filesystem::exists(file / "locked");
    };
    for (const auto& [name, main, backup, evening] : cases) {
        SCOPED_TRACE(name);
        std::filesystem::remove_all(Home());
        lay(Main(), main);
        lay(Backup(), backup);
        lay(Older(), evening);
        Restart();
        EXPECT_TRUE(FileBasedPrefs::IsUnreadable());
        FileBasedPrefs::SetString("FNS", "a new farm", true);
        FileBasedPrefs::CreateNewFile();
        EXPECT_TRUE(lies(Main(), main) && lies(Backup(), backup) && lies(Older(), evening));
    }
    for (const auto& file : {Main(), Backup()}) std::filesystem::remove_all(file);  // tomorrow
    engine::ReplaceFile(Main(), SaveOf("main"));
    Restart();
    EXPECT_FALSE(FileBasedPrefs::IsUnreadable());
    EXPECT_EQ(FileBasedPrefs::GetString("FNS"), "main");
}

TEST(SaveStore, WithSavingBarredTheFilesStayUntouched) {
    engine::ReplaceFile(Main(), SaveOf("main"));
    std::optional<SavingPause> pause(std::in_place);
    EXPECT_EQ(FileBasedPrefs::GetString("FNS"), std::nullopt);
    FileBasedPrefs::SetString("FNS", "tutorial", true);
    EXPECT_EQ(FileBasedPrefs::GetString("FNS"), "tutorial");
    EXPECT_EQ(FarmIn(Main()), "main");

    pause.reset();  // the save that was never looked at is not lost to the new one
    FileBasedPrefs::ManualySave();
    EXPECT_EQ(FarmIn(Main()), "tutorial");
    EXPECT_EQ(FarmIn(Home() / "saveData.save.damaged"), "main");
}

TEST(SaveStore, AVisitedFarmIsNeverSaved) {
    FileBasedPrefs::SetString("FNS", "mine", true);
    FileBasedPrefs::ShowsOtherFarm = [] { return true; };
    FileBasedPrefs::SetString("FNS", "theirs", true);
    EXPECT_FALSE(FileBasedPrefs::SaveSafely());
    FileBasedPrefs::ShowsOtherFarm = nullptr;
    EXPECT_EQ(FarmIn(Main()), "mine");
}

TEST(SaveStore, ASaveFromElsewhereLeavesTheOwnOneInTheBackup) {
    PlayOnTheFarm();
    FileBasedPrefs::SetString("FNS", "mine", false);
    FileBasedPrefs::Install(*engine::nrbf::Read<Model>(SaveOf("gift")));
    EXPECT_EQ(FileBasedPrefs::GetString("FNS"), "gift");
    EXPECT_EQ(FarmIn(Backup()), "mine");
    for (int i = 0; i < 3; ++i) {
        PlayFrames(40, 1);
        FileBasedPrefs::ManualySave();
        FileBasedPrefs::WaitForWriter();
    }
    EXPECT_EQ(FarmIn(Main()), "gift");
    EXPECT_EQ(FarmIn(Backup()), "mine");
}

TEST(SaveStore, AFullDiskLosesNothingAndIsTriedAgain) {
    PlayOnTheFarm();
    FileBasedPrefs::SetString("FNS", "before", false);
    FileBasedPrefs::ManualySave();
    FileBasedPrefs::WaitForWriter();
    engine::log::Capture log;

    rlimit old{};
    getrlimit(RLIMIT_FSIZE, &old);
    const rlimit full{500, old.rlim_max};
    const auto handler = signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    FileBasedPrefs::SetString("FNS", "after", false);
    FileBasedPrefs::SetString("inventorySave", '"' + std::string(100'000, 'x') + '"', true);
    EXPECT_FALSE(FileBasedPrefs::SaveSafely());
    PlayFrames(50, 0.1);
    FileBasedPrefs::WaitForWriter();
    PlayFrame();
    setrlimit(RLIMIT_FSIZE, &old);
    signal(SIGXFSZ, handler);

    EXPECT_EQ(FarmIn(Main()), "before");
    EXPECT_TRUE(log.Has("the save could not be written"));
    EXPECT_TRUE(FileBasedPrefs::HasFailed());
    PlayFrames(12, 0.1);
    FileBasedPrefs::WaitForWriter();
    PlayFrame();
    EXPECT_EQ(FarmIn(Main()), "after");
    EXPECT_FALSE(FileBasedPrefs::HasFailed());
}

TEST(SaveStore, AFarmSurvivesADamagedFile) {
    Game game;
    RawMaterial::GiveToPlayer("Wool", 40, std::nullopt);
    game.Restart();
    EXPECT_EQ(game.inventory().AllElementSize("Wool"), 40);

    s_emptyBattery.emplace();
    auto bytes = engine::ReadFile(Main());
    bytes[bytes.find("inventorySave") + 20] ^= 4;
    engine::ReplaceFile(Main(), bytes);
    Restart();
    Game next;
    EXPECT_EQ(next.inventory().AllElementSize("Wool"), 40);
}

/// A player's phone: it saves as fast as it can, tells which saves were done, and dies at some moment.
struct Phone {
    std::filesystem::path home;
    int known = 0;  // the last save that was done for sure
    pid_t process = 0;
    int reports = 0;

    static std::string Inventory(int number) {
        return R"({"text":")" + std::string(std::size_t(number % 50) * 1000, char('a' + number % 26)) + "\"}";
    }

    void SwitchOn() {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        process = fork();
        if (process == 0) {
            engine::app::SetHomeFolder(home);
            for (int number = known + 1;; ++number) {
                FileBasedPrefs::SetInt("number", number);
                FileBasedPrefs::SetString("inventorySave", Inventory(number), true);
                if (write(ends[1], &number, sizeof number) < 0) _exit(1);
            }
        }
        close(ends[1]);
        reports = ends[0];
    }

    /// Waits until this life has brought a save.
    void Save() { ASSERT_EQ(read(reports, &known, sizeof known), ssize_t(sizeof known)); }

    /// True if the next start finds a whole save that is no older than the last one known.
    bool DieAndStartAgain() {
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
        while (read(reports, &known, sizeof known) == sizeof known) {
        }
        close(reports);
        engine::world::Reset();
        engine::app::SetHomeFolder(home);
        const int found = FileBasedPrefs::GetInt("number", 0);
        const bool isWhole = found == 0 || FileBasedPrefs::GetString("inventorySave") == Inventory(found);
        return isWhole && found >= std::exchange(known, found);
    }
};

TEST(KilledPhones, LoseNoSave) {
    std::vector<Phone> phones(5);
    for (std::size_t i = 0; i < phones.size(); ++i) phones[i].home = Home() / ("phone" + std::to_string(i));
    std::mt19937 chance(5);
    int kills = 0;
    for (; kills < 220; kills += int(phones.size())) {
        for (auto& phone : phones) phone.SwitchOn();
        for (auto& phone : phones) {
            if (kills % 2 == 0) phone.Save();  // every other life may die before its first one
            std::this_thread::sleep_for(std::chrono::microseconds(chance() % 25'000));
            ASSERT_TRUE(phone.DieAndStartAgain()) << "after " << kills << " kills";
        }
    }
    for (auto& phone : phones) EXPECT_GT(phone.known, 10);
}

/// A pack that is paid for counts one; its id lies in the same save.
void HandOutWhatIsPaid() {
    auto& store = *engine::Services::Get().publisher;
    for (const auto& [id, pack] : store.Payments()) {
        if (!FileBasedPrefs::HasKey("paid" + id)) {
            FileBasedPrefs::SetInt(pack, FileBasedPrefs::GetInt(pack, 0) + 1);
            FileBasedPrefs::SetString("paid" + id, "", false);
        }
        if (FileBasedPrefs::SaveSafely()) store.Settle(id);
    }
}

TEST(KilledPhones, HandOutEveryPaidPackOnce) {
    std::mt19937 chance(7);
    constexpr int Lives = 20;
    for (int life = 0; life < Lives; ++life) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t phone = fork();
        if (phone == 0) {
            Restart();
            for (;;) {
                HandOutWhatIsPaid();
                engine::Services::Get().publisher->Buy("diamonds");
                PlayFrames(2);
                if (write(ends[1], "", 1) < 0) _exit(1);
            }
        }
        char paid = 0;
        ASSERT_EQ(read(ends[0], &paid, 1), 1);
        std::this_thread::sleep_for(std::chrono::microseconds(chance() % 80'000));
        kill(phone, SIGKILL);
        waitpid(phone, nullptr, 0);
        for (const int end : ends) close(end);
    }
    Restart();
    auto& store = *engine::Services::Get().publisher;
    store.Buy("diamonds");
    PlayFrames(2);
    const int paid = std::stoi(store.Payments().back().id);
    EXPECT_GT(paid, Lives);
    HandOutWhatIsPaid();
    EXPECT_EQ(FileBasedPrefs::GetInt("diamonds", 0), paid);
    EXPECT_TRUE(store.Payments().empty());
}
