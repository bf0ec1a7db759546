#include "engine/base/error_file.h"

#include <ctime>
#include <fstream>
#include <iomanip>
#include <set>
#include <sstream>

namespace engine::log {

namespace {

constexpr std::size_t MostLines = 200, Kept = 32 * 1024;  // of one run; of those before

struct State {
    std::filesystem::path file;
    std::set<std::string> told;
};
/// Never taken down: things go wrong also while the process ends.
State& Get() {
    static State& state = *new State;
    return state;
}

/// The file is opened for each line: there are few, and the game may end after any of them.
void Add(const std::string& line) {
    auto& [file, told] = Get();
    if (file.empty() || told.size() >= MostLines || !told.insert(line).second) return;
    const std::time_t now = std::time(nullptr);
    std::ofstream(file, std::ios::app) << std::put_time(std::gmtime(&now), "%F %T ") << line << std::endl;
}

}  // namespace

void KeepErrors(const std::filesystem::path& file) {
    std::ostringstream old;
    old << std::ifstream(file).rdbuf();
    if (const std::string text = old.str(); text.size() > 2 * Kept)
        std::ofstream(file) << text.substr(text.find('\n', text.size() - Kept) + 1);
    Get() = {file, {}};
    AddToFile = &Add;
}

}  // namespace engine::log
