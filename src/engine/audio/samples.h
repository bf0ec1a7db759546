#pragma once

#include <cstdint>
#include <memory>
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

/// Decodes an Ogg Vorbis file bit by bit: a long tune takes no more room than a moment of it.
class OggReader {
public:
    /// The bytes must outlive it. Throws std::runtime_error when they can't be played.
    explicit OggReader(std::string_view bytes);
    ~OggReader();

    int Channels() const;
    int Rate() const;
    double Seconds() const;
    void GoTo(double seconds);
    /// Appends at most so many values. 0 at the end; throws std::runtime_error when the file is damaged.
    std::size_t Read(std::vector<std::int16_t>& to, std::size_t most);

private:
    struct File;
    std::unique_ptr<File> m_file;
};

}  // namespace engine
