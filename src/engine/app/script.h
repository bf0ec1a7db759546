#pragma once

#include <filesystem>
#include <functional>
#include <iosfwd>
#include <string>
#include <vector>

namespace engine {

class Headless;

/// A play written down, one step a line, for bug reports, pictures and long tests:
///
///     wait 3                     played seconds
///     tap 640 360                drag 200 300 900 300 0.5          pinch 1.5
///     carry 200 300 900 300 0.5  (a drag after the finger has rested)
///     down 200 300               move 900 300 0.5                  up
///     press UpgradeButton        expect CoinText "6000"            type "Red Barn"
///     key Return                 clock +3h                         picture farm.png
///     pause                      resume                            away +3h
///     resize 1024 768            quit
///
/// Points are pixels from the lower left corner. Empty lines and those that begin with # are skipped.
class Script {
public:
    /// Throws StepFailed, with the line, when a step makes no sense; nothing has been played then.
    static Script Parse(const std::string& text, const std::string& name = "script");
    /// The same with a file; throws std::system_error if it can't be read.
    static Script Load(const std::filesystem::path& file);

    /// Throws StepFailed, with the line, at the first step that fails.
    void Play(Headless& game) const;
    /// Plays each line as soon as it is typed, and answers it: "done", or why it failed. The play goes on after a
    /// failure.
    static void PlayTyped(std::istream& typed, std::ostream& answers, Headless& game);
    bool TakesPictures() const { return m_takesPictures; }

private:
    struct Step {
        int line;
        std::function<void(Headless&)> play;
    };
    std::string m_name;
    std::vector<Step> m_steps;
    bool m_takesPictures = false;
};

}  // namespace engine
