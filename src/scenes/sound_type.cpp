#include "scenes/sound_type.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace tundrel {

static constexpr std::array Names{
#define SOUND(name, number) std::string_view(#name),
#include "scenes/sounds.inc"
#undef SOUND
};

std::string NameOf(SoundType sound) {
    const auto number = std::size_t(sound);
    return number < Names.size() ? std::string(Names[number]) : std::to_string(int(sound));
}

bool FromText(std::string_view text, SoundType& sound) {
    int number = int(std::ranges::find(Names, text) - Names.begin());
    if (number == int(Names.size())) {
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error != std::errc() || end != text.data() + text.size()) return false;
    }
    if (number < 0 || number >= int(Names.size())) return false;
    sound = SoundType(number);
    return true;
}

}  // namespace tundrel
