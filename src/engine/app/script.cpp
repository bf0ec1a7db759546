/*
 * Reads scripts of one step a line and plays them on a Headless game. Parse splits each line into
 * words, and Read finds its verb, whose make turns the words into a function with its values
 * already inside; Play later calls these in order. Numbers, spans and key names are therefore
 * checked before the first step is played, while elements are looked for only during play.
 * WithLine puts the script's name and line before each error. PlayTyped does all this for one line
 * at a time.
 */
#include "engine/app/script.h"

#include <SDL_keyboard.h>

#include <charconv>
#include <sstream>

#include "engine/app/headless.h"
#include "engine/app/loop.h"
#include "engine/data/files.h"
#include "engine/input/pointer.h"
#include "engine/ui/layout.h"

namespace engine {
namespace {

using Words = std::vector<std::string>;
using Play = std::function<void(Headless&)>;

/// Words are parted by blanks; quotes keep blanks together, and \" stands for a quote among them.
Words Split(const std::string& line) {
    Words words;
    for (std::size_t i = 0; i < line.size();) {
        if (line[i] == ' ' || line[i] == '\t' || line[i] == '\r') {
            ++i;
            continue;
        }
        // Added before its letters are read, so "" gives an empty word.
        std::string& word = words.emplace_back();
        // A quote counts only at the start of a word; further in it is a letter like others.
        const bool isQuoted = line[i] == '"';
        for (i += isQuoted; i < line.size(); ++i) {
            if (isQuoted ? line[i] == '"' : line[i] == ' ' || line[i] == '\t' || line[i] == '\r') break;
            // Skips the backslash and takes the next letter as it is, so an escaped quote doesn't
            // end the word.
            if (isQuoted && line[i] == '\\' && i + 1 < line.size()) ++i;
            word += line[i];
        }
        // The loop ran to the end of the line without meeting the closing quote.
        if (isQuoted && i == line.size()) throw StepFailed("a quote is missing");
        i += isQuoted;
    }
    return words;
}

float Number(std::string_view word) {
    float value = 0;
    auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    // The whole word must be used up, so "3x" fails. from_chars also reads "inf" and "nan", which
    // no step could work with.
    if (error != std::errc() || end != word.data() + word.size() || !std::isfinite(value))
        throw StepFailed("\"" + std::string(word) + "\" is no number");
    return value;
}

float Positive(std::string_view word) {
    float value = Number(word);
    if (value <= 0) throw StepFailed("\"" + std::string(word) + "\" should be above 0");
    return value;
}

/// "+3h", "-2d", "+1.5m", "+10s"
double Span(const std::string& word) {
    const std::string_view text = word;
    // "+1.5m" is cut into sign, "1.5" and unit, and gives 90; "-2d" gives -172800. The shortest
    // has three letters. Positive refuses a second minus sign and a zero, such as "+0h".
    if (text.size() >= 3 && (text[0] == '+' || text[0] == '-'))
        for (auto [unit, seconds] : {std::pair{'s', 1.0}, {'m', 60.0}, {'h', 3600.0}, {'d', 86400.0}})
            if (text.back() == unit)
                return (text[0] == '-' ? -1 : 1) * seconds * double(Positive(text.substr(1, text.size() - 2)));
    throw StepFailed("\"" + word + "\" should be a time such as +3h, -2d, +10m or +5s");
}

/// By its English name, whatever its capitals.
std::string Key(const std::string& word) {
    // Going to the key code and back gives SDL's own spelling: "return" becomes "Return".
    const SDL_Keycode key = SDL_GetKeyFromName(word.c_str());
    if (key == SDLK_UNKNOWN) throw StepFailed("there is no key called " + word);
    return SDL_GetKeyName(key);
}

struct Verb {
    const char* name;
    // Read compares this with the line before it calls make, so make may use words[1] to
    // words[count] unchecked.
    std::size_t count;  // of words that follow
    const char* usage;
    Play (*make)(const Words& words);
};

/// The steps of Headless by the name that scripts give them. words[0] is that name.
const Verb Verbs[] = {
    {"wait", 1, "wait SECONDS",
     [](const Words& w) -> Play { return [s = Positive(w[1])](auto& game) { game.Run(s); }; }},
    {"tap", 2, "tap X Y",
     [](const Words& w) -> Play { return [x = Number(w[1]), y = Number(w[2])](auto& game) { game.Tap(x, y); }; }},
    {"drag", 5, "drag X Y TO_X TO_Y SECONDS",
     [](const Words& w) -> Play {
         return [from = Vec2(Number(w[1]), Number(w[2])), to = Vec2(Number(w[3]), Number(w[4])),
                 s = Positive(w[5])](auto& game) { game.Drag(from, to, s); };
     }},
    {"carry", 5, "carry X Y TO_X TO_Y SECONDS",
     [](const Words& w) -> Play {
         // Unlike drag, the finger rests for 0.4 s before it moves.
         return [from = Vec2(Number(w[1]), Number(w[2])), to = Vec2(Number(w[3]), Number(w[4])),
                 s = Positive(w[5])](auto& game) { game.Drag(from, to, s, 0.4); };
     }},
    {"down", 2, "down X Y",
     [](const Words& w) -> Play {
         return [at = Vec2(Number(w[1]), Number(w[2]))](auto& game) {
             ui::LayoutChanged();
             // The finger stays down after this step, so that move and up can go on with it and
             // other steps can come between.
             input::TouchDown(0, at);
             game.Frame();
         };
     }},
    {"move", 3, "move TO_X TO_Y SECONDS",
     [](const Words& w) -> Play {
         return [to = Vec2(Number(w[1]), Number(w[2])), seconds = Positive(w[3])](auto& game) {
             // Asked while playing, not while parsing, as it depends on the steps before.
             const Vec2 from = input::GetPointer().position;
             // Half a second makes 30 steps, one a frame; very short times still make one.
             const int steps = std::max(1, int(seconds * 60));
             for (int i = 1; i <= steps; ++i) {
                 input::TouchMove(0, glm::mix(from, to, float(i) / float(steps)));
                 game.Frame();
             }
         };
     }},
    {"up", 0, "up",
     [](const Words&) -> Play {
         return [](auto& game) {
             // Lifts the finger where it last was, so the release adds no movement.
             input::TouchUp(0, input::GetPointer().position);
             game.Frame();
         };
     }},
    {"pinch", 1, "pinch FACTOR",
     [](const Words& w) -> Play { return [f = Positive(w[1])](auto& game) { game.Pinch(f); }; }},
    {"press", 1, "press ELEMENT",
     [](const Words& w) -> Play { return [name = w[1]](auto& game) { game.Press(name); }; }},
    {"expect", 2, "expect ELEMENT \"TEXT\"",
     [](const Words& w) -> Play { return [name = w[1], text = w[2]](auto& game) { game.Expect(name, text); }; }},
    {"type", 1, "type \"TEXT\"", [](const Words& w) -> Play { return [text = w[1]](auto& game) { game.Type(text); }; }},
    {"key", 1, "key NAME", [](const Words& w) -> Play { return [key = Key(w[1])](auto& game) { game.Key(key); }; }},
    {"clock", 1, "clock +3h",
     [](const Words& w) -> Play { return [seconds = Span(w[1])](auto& game) { game.MoveClock(seconds); }; }},
    {"resize", 2, "resize WIDTH HEIGHT",
     [](const Words& w) -> Play {
         return [size = Vec2(Positive(w[1]), Positive(w[2]))](auto& game) {
             // The safe part is the whole screen, as in the constructor of Headless.
             app::SetScreen(size, {Vec2(0), size});
             game.Frame();
         };
     }},
    {"pause", 0, "pause", [](const Words&) -> Play { return [](auto& game) { game.Pause(); }; }},
    {"resume", 0, "resume", [](const Words&) -> Play { return [](auto& game) { game.Resume(); }; }},
    {"away", 1, "away +3h",
     [](const Words& w) -> Play {
         return [seconds = Span(w[1])](auto& game) {
             // Resume needs this first: app::Return does nothing unless the game was left.
             game.Pause();
             game.Resume(seconds);
         };
     }},
    {"picture", 1, "picture FILE.png",
     [](const Words& w) -> Play { return [file = w[1]](auto& game) { game.Picture(file); }; }},
    {"quit", 0, "quit", [](const Words&) -> Play { return nullptr; }},
};

Play Read(const Words& words) {
    for (const Verb& verb : Verbs) {
        if (words[0] != verb.name) continue;
        // The verb itself is a word too: "tap 10 20" has three, with a count of 2.
        if (words.size() != verb.count + 1) throw StepFailed(std::string("should be: ") + verb.usage);
        return verb.make(words);
    }
    throw StepFailed("there is no step called " + words[0]);
}

template <class Call>
void WithLine(const std::string& name, int line, Call call) {
    const std::string place = name + ":" + std::to_string(line) + ": ";
    try {
        call();
    } catch (const StepFailed& failed) {
        // Takes the bare reason, because the place in what() would be a line of this code rather
        // than of the script.
        throw StepFailed(place + failed.reason);
    } catch (const std::exception& error) {
        // Other errors become StepFailed too, so callers such as PlayTyped need to catch only one
        // type.
        throw StepFailed(place + error.what());
    }
}

}  // namespace

Script Script::Parse(const std::string& text, const std::string& name) {
    Script script;
    script.m_name = name;
    std::istringstream lines(text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        WithLine(name, number, [&] {
            Words words = Split(line);
            // Leaves only the lambda: blank lines and remarks make no step but are counted, so
            // later numbers stay right.
            if (words.empty() || words[0].starts_with('#')) return;
            // A mistake in the last line throws here, before anything has been played.
            script.m_steps.push_back({number, Read(words)});
            script.m_takesPictures |= words[0] == "picture";
        });
    }
    return script;
}

Script Script::Load(const std::filesystem::path& file) { return Parse(ReadFile(file), file.string()); }

void Script::Play(Headless& game) const {
    for (const Step& step : m_steps) {
        // The verb quit has no function; the steps behind it are parsed but not played.
        if (!step.play) return;
        WithLine(m_name, step.line, [&] { step.play(game); });
    }
}

void Script::PlayTyped(std::istream& typed, std::ostream& answers, Headless& game) {
    for (std::string line; std::getline(typed, line) && line != "quit";) {
        try {
            // Each line is a script of its own, so its errors begin with "typed:1: ".
            Parse(line, "typed").Play(game);
            // std::endl also flushes, so whoever types gets the answer before sending the next
            // step.
            answers << "done" << std::endl;
        } catch (const StepFailed& failed) {
            // A failed step is only answered, and the game goes on with the next line, whereas
            // Play lets the error end the script.
            answers << failed.reason << std::endl;
        }
    }
}

}  // namespace engine
