#include "engine/audio/samples.h"

#include <vorbis/vorbisfile.h>

#include <bit>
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
};

}  // namespace

Samples Samples::FromOgg(std::string_view bytes) {
    Source source{bytes};
    OggVorbis_File file{};
    if (ov_open_callbacks(&source, &file, nullptr, 0, {Source::Read, nullptr, nullptr, nullptr}) != 0)
        throw std::runtime_error("is no Ogg Vorbis sound");
    std::unique_ptr<OggVorbis_File, int (*)(OggVorbis_File*)> closing(&file, ov_clear);

    const vorbis_info* info = ov_info(&file, -1);
    Samples samples{.channels = info->channels, .rate = int(info->rate)};
    if (samples.channels < 1 || samples.channels > 2 || samples.rate < 1 || samples.rate > 192000)
        throw std::runtime_error("has neither one nor two channels, or an odd rate");
    const std::size_t longest = std::size_t(LongestMinutes) * 60 * samples.rate * samples.channels;
    for (;;) {
        char part[16384];
        int stream = 0;
        long read = ov_read(&file, part, sizeof part, std::endian::native == std::endian::big, 2, 1, &stream);
        if (read == 0) return samples;
        if (read < 0 || stream != 0) throw std::runtime_error("is damaged");
        if (samples.values.size() + read / 2 > longest) throw std::runtime_error("is too long");
        auto from = samples.values.size();
        samples.values.resize(from + read / 2);
        std::memcpy(samples.values.data() + from, part, read / 2 * 2);
    }
}

}  // namespace engine
