#pragma once

#include <functional>
#include <source_location>
#include <string>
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

/// Collects the lines written while it lives; for tests.
class Capture {
public:
    Capture();
    ~Capture();
    Capture(const Capture&) = delete;

    const std::vector<Line>& lines() const { return m_lines; }
    bool Has(const std::string& part) const;

private:
    friend void Write(Level, const std::string&);
    std::vector<Line> m_lines;
    Capture* m_outer;
};

}  // namespace engine::log

namespace engine {

/// Runs one call whose failure must stay its own: what it throws is logged with the place and ends that call only.
/// Returns false if it threw.
bool Guarded(const char* what, const std::function<void()>& call,
             std::source_location place = std::source_location::current());

}  // namespace engine
