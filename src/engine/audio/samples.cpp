#include "engine/audio/samples.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <bit>
#include <cstdio>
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
        if (offset < -start || offset > ogg_int64_t(self.bytes.size()) - start) return -1;
        self.at = std::size_t(start + offset);
        return 0;
    }
    static long Tell(void* source) { return long(static_cast<Source*>(source)->at); }
};

/// An opened file, closed with it.
struct Ogg {
    explicit Ogg(std::string_view bytes) : source{bytes} {
        isOpen =
            ov_open_callbacks(&source, &file, nullptr, 0, {Source::Read, Source::Seek, nullptr, Source::Tell}) == 0;
    }
    ~Ogg() {
        if (isOpen) ov_clear(&file);
    }
    Ogg(const Ogg&) = delete;

    Source source;
    OggVorbis_File file{};
    bool isOpen;
};

}  // namespace

double Samples::LengthOfOgg(std::string_view bytes) {
    Ogg ogg(bytes);
    return ogg.isOpen ? std::max(0.0, ov_time_total(&ogg.file, -1)) : 0;
}

Samples Samples::FromOgg(std::string_view bytes) {
    Ogg ogg(bytes);
    if (!ogg.isOpen) throw std::runtime_error("is no Ogg Vorbis sound");

    const vorbis_info* info = ov_info(&ogg.file, -1);
    Samples samples{.channels = info->channels, .rate = int(info->rate)};
    if (samples.channels < 1 || samples.channels > 2 || samples.rate < 1 || samples.rate > 192000)
        throw std::runtime_error("has neither one nor two channels, or an odd rate");
    const std::size_t longest = std::size_t(LongestMinutes) * 60 * samples.rate * samples.channels;
    for (;;) {
        char part[16384];
        int stream = 0;
        long read = ov_read(&ogg.file, part, sizeof part, std::endian::native == std::endian::big, 2, 1, &stream);
        if (read == 0) return samples;
        if (read < 0 || stream != 0) throw std::runtime_error("is damaged");
        if (samples.values.size() + read / 2 > longest) throw std::runtime_error("is too long");
        auto from = samples.values.size();
        samples.values.resize(from + read / 2);
        std::memcpy(samples.values.data() + from, part, read / 2 * 2);
    }
}

}  // namespace engine
