#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

/// A sound in memory, ready to be played.
struct Samples {
    int channels = 1;
    int rate = 44100;
    std::vector<std::int16_t> values;  ///< of both channels in turn

    /// Reads an Ogg Vorbis file. Throws std::runtime_error when it is none or longer than ten minutes.
    static Samples FromOgg(std::string_view bytes);
    /// In seconds; 0 when it can't be read.
    static double LengthOfOgg(std::string_view bytes);
};

}  // namespace engine
