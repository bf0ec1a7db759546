#pragma once

#include <source_location>
#include <string>
#include <typeinfo>
#include <vector>

/// What the game has to tell its makers. Players never see it.
namespace engine::log {

enum class Level { Info, Warning, Error };

struct Line {
    Level level;
    std::string text;
};

void Info(const std::string& text);
void Warning(const std::string& text);
void Error(const std::string& text);

/// Off: nothing is printed. A capture hears the lines all the same.
void SetPrinting(bool on);
/// From now on each printed line begins with its time, for who reads what happened last night.
void PrintTimes();

/// Collects the lines written while it lives; for tests.
class Capture {
public:
    Capture();
    ~Capture();
    Capture(const Capture&) = delete;

    const std::vector<Line>& lines() const { return m_lines; }
    bool Has(const std::string& part) const;

private:
    friend void Write(Level level, const std::string& text);
    std::vector<Line> m_lines;
    Capture* m_outer;
};

}  // namespace engine::log

namespace engine {

/// The name of a class as written in the code.
std::string ReadableName(const std::type_info& type);

/// Logs the exception that is being handled, with what was running.
void LogThrown(const std::string& what, std::source_location place = std::source_location::current());

/// Runs one call whose failure must stay its own: what it throws is logged with the place and ends that call only.
/// Returns false if it threw.
template <class Call>
bool Guarded(const char* what, Call&& call, std::source_location place = std::source_location::current()) {
    try {
        call();
        return true;
    } catch (...) {
        LogThrown(what, place);
        return false;
    }
}

}  // namespace engine
