/*
 * Decodes Ogg Vorbis data held in memory into 16-bit values through libvorbisfile. The library
 * pulls its bytes through the callbacks of Source, so a reader works on the caller's bytes without
 * copying the file. FromOgg drains one reader into a single vector, while a caller who streams
 * uses OggReader itself and takes the values in parts. Failures travel as std::runtime_error;
 * LengthOfOgg turns them into 0.
 */
#include "engine/audio/samples.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace engine {
namespace {

constexpr int LongestMinutes = 10;

struct Source {
    std::string_view bytes;
    std::size_t at = 0;

    static std::size_t Read(void* to, std::size_t size, std::size_t count, void* source) {
        auto& self = *static_cast<Source*>(source);
        std::size_t length = std::min(size * count, self.bytes.size() - self.at);
        std::memcpy(to, self.bytes.data() + self.at, length);
        self.at += length;
        return size ? length / size : 0;
    }
    static int Seek(void* source, ogg_int64_t offset, int from) {
        auto& self = *static_cast<Source*>(source);
        const auto start = ogg_int64_t(from == SEEK_SET ? 0 : from == SEEK_CUR ? self.at : self.bytes.size());
        // Both bounds are checked by subtraction, so a huge offset can't overflow the sum below. A
        // refused seek leaves the position as it was.
        if (offset < -start || offset > ogg_int64_t(self.bytes.size()) - start) return -1;
        self.at = std::size_t(start + offset);
        return 0;
    }
    static long Tell(void* source) { return long(static_cast<Source*>(source)->at); }
};

}  // namespace

/// Closed with its reader.
struct OggReader::File {
    explicit File(std::string_view bytes) : source{bytes} {
        if (ov_open_callbacks(&source, &ogg, nullptr, 0, {Source::Read, Source::Seek, nullptr, Source::Tell}) != 0)
            throw std::runtime_error("is no Ogg Vorbis sound");
    }
    ~File() { ov_clear(&ogg); }
    File(const File&) = delete;

    Source source;
    OggVorbis_File ogg{};
};

OggReader::OggReader(std::string_view bytes) : m_file(std::make_unique<File>(bytes)) {
    if (Channels() < 1 || Channels() > 2 || Rate() < 1 || Rate() > 192000)
        throw std::runtime_error("has neither one nor two channels, or an odd rate");
}
OggReader::~OggReader() = default;

int OggReader::Channels() const { return ov_info(&m_file->ogg, -1)->channels; }
int OggReader::Rate() const { return int(ov_info(&m_file->ogg, -1)->rate); }
double OggReader::Seconds() const { return std::max(0.0, ov_time_total(&m_file->ogg, -1)); }
void OggReader::GoTo(double seconds) { ov_time_seek(&m_file->ogg, seconds); }

std::size_t OggReader::Read(std::vector<std::int16_t>& to, std::size_t most) {
    char part[16384];
    int stream = 0;
    // A value has two bytes, so one call yields at most 8192 values, however many are wanted.
    const int length = int(std::min(sizeof part, most * 2));
    const long read = ov_read(&m_file->ogg, part, length, std::endian::native == std::endian::big, 2, 1, &stream);
    // A file may chain streams that differ in rate and channels. Callers couldn't tell where they
    // change, so all after the first are refused.
    if (read < 0 || stream != 0) throw std::runtime_error("is damaged");
    const auto from = to.size();
    to.resize(from + read / 2);
    std::memcpy(to.data() + from, part, read / 2 * 2);
    return read / 2;
}

double Samples::LengthOfOgg(std::string_view bytes) {
    try {
        return OggReader(bytes).Seconds();
    } catch (const std::runtime_error&) {
        return 0;
    }
}

Samples Samples::FromOgg(std::string_view bytes) {
    OggReader reader(bytes);
    Samples samples{.channels = reader.Channels(), .rate = reader.Rate()};
    // Counted in values: 10 * 60 * 44100 * 2 = 52,920,000 for stereo at 44100 Hz. The check
    // follows each read, so the vector overshoots by one part at most.
    const std::size_t longest = std::size_t(LongestMinutes) * 60 * samples.rate * samples.channels;
    while (reader.Read(samples.values, longest))
        if (samples.values.size() > longest) throw std::runtime_error("is too long");
    return samples;
}

}  // namespace engine
