/*
 * Turns the words of the command line into Options and holds the help text. ReadOptions walks
 * through them once, taking a second word where an option needs a value, and ReadSize splits and
 * checks the size. Wrong input ends in std::invalid_argument, so a caller gets either complete
 * options or none.
 */
#include "engine/app/options.h"

#include <charconv>
#include <stdexcept>

namespace engine::app {
namespace {

constexpr int LargestSide = 8192;

void ReadSize(const std::string& text, Options& options) {
    const char* end = text.data() + text.size();
    // For "1280x720" this stops at the x, and the second call reads on behind it.
    auto [x, widthError] = std::from_chars(text.data(), end, options.width);
    bool fits = widthError == std::errc() && x != end && *x == 'x';
    if (fits) {
        auto [rest, heightError] = std::from_chars(x + 1, end, options.height);
        // Nothing may follow the height: "1280x720p" is refused.
        fits = heightError == std::errc() && rest == end;
    }
    // from_chars also reads a minus sign, so sizes below 1 have to be caught here.
    if (!fits || options.width < 1 || options.height < 1 || options.width > LargestSide || options.height > LargestSide)
        throw std::invalid_argument("--size wants WIDTHxHEIGHT, such as 1280x720, not \"" + text + "\"");
}

}  // namespace

Options ReadOptions(const std::vector<std::string>& arguments) {
    Options options;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        // Moves i on to the value, so the loop goes on behind it. The next word is taken whatever
        // it looks like: after --scene even "--help" is a name.
        auto value = [&]() -> const std::string& {
            if (i + 1 >= arguments.size()) throw std::invalid_argument(name + " wants a value");
            return arguments[++i];
        };
        if (name == "--headless")
            options.headless = true;
        else if (name == "--script")
            options.script = value();
        else if (name == "--scene")
            options.scene = value();
        else if (name == "--home")
            options.home = value();
        else if (name == "--server")
            options.server = value();
        else if (name == "--contact-sheet")
            options.contactSheet = value();
        else if (name == "--screens")
            options.screens = value();
        else if (name == "--language")
            options.language = value();
        else if (name == "--size")
            ReadSize(value(), options);
        else if (name == "--help" || name == "-h")
            options.help = true;
        else
            throw std::invalid_argument("unknown option " + name + "; --help lists all");
    }
    // Unequal means that just one of the two was given; both or neither are fine.
    if (options.headless != !options.script.empty()) throw std::invalid_argument("--headless and --script go together");
    return options;
}

const char* Help() {
    // Written by hand beside ReadOptions, so a new option has to be added in both places.
    return "./play [--scene NAME] [--size 1280x720] [--home DIR] [--script FILE] [--headless]\n"
           "  --scene NAME   opens this scene, such as gallery, or this panel alone\n"
           "  --size WxH     size of the window or picture in pixels\n"
           "  --home DIR     keeps everything that is stored in this folder\n"
           "  --server URL   meets the players of this server, such as http://localhost:8520 of ./serve\n"
           "  --contact-sheet FILE.png\n"
           "                 writes one picture with every icon, frame and room, and a sample of who lives\n"
           "                 on the farm\n"
           "  --screens DIR\n"
           "                 writes a picture of every panel, filled with an example, into this folder;\n"
           "                 with --scene Info only of those whose names begin like this\n"
           "  --headless --script FILE\n"
           "                 plays the steps of a file without a window, at full speed, on the game's own clock;\n"
           "                 src/engine/app/script.h lists the steps. The first one that fails ends the game.\n"
           "                 With - for FILE the steps are typed, and each is played and answered at once.\n"
           "  --language de  language of these pictures and steps\n";
}

}  // namespace engine::app
