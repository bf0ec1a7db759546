/*
 * Packs and unpacks GZip with zlib, and turns bytes into Base64 and back. From and Into point a
 * z_stream at its input and at the free part of an output string. Both decoders throw for
 * malformed input and never return a partial result.
 */
#include "engine/data/encoding.h"

#include <zlib.h>

#include <algorithm>
#include <stdexcept>

namespace engine {

namespace {

constexpr int GzipWindow = 15 + 16;  // zlib's way to ask for the file format
constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

z_stream From(std::string_view bytes) {
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
    return stream;
}

void Into(z_stream& stream, std::string& bytes, std::size_t from) {
    stream.next_out = reinterpret_cast<Bytef*>(bytes.data() + from);
    stream.avail_out = uInt(bytes.size() - from);
}

}  // namespace

std::string Gzip(std::string_view bytes) {
    z_stream stream = From(bytes);
    if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, GzipWindow, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    // deflateBound is the most that the packed bytes can take, so a single deflate with Z_FINISH
    // completes the file.
    std::string packed(deflateBound(&stream, uLong(bytes.size())), '\0');
    Into(stream, packed, 0);
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::string Gunzip(std::string_view packed, std::size_t limit) {
    z_stream stream = From(packed);
    if (inflateInit2(&stream, GzipWindow) != Z_OK) throw std::bad_alloc();
    std::string bytes;
    int state = Z_OK;
    while (state == Z_OK && bytes.size() <= limit) {
        const std::size_t known = bytes.size();
        // Room grows from 4096 bytes by doubling, up to one byte beyond the limit: that byte tells
        // a result of exactly the limit from one that is too long.
        bytes.resize(std::min(std::max<std::size_t>(4096, 2 * known), limit + 1));
        // The resize may have moved the string, so the stream has to be pointed at it anew each
        // time.
        Into(stream, bytes, known);
        state = inflate(&stream, Z_NO_FLUSH);
        bytes.resize(stream.total_out);
    }
    // Input that stops early never reaches Z_STREAM_END, and bytes left over after the end are
    // refused as well.
    const bool isWhole = state == Z_STREAM_END && stream.avail_in == 0 && bytes.size() <= limit;
    inflateEnd(&stream);
    if (!isWhole) throw std::runtime_error("these bytes are no whole GZip file");
    return bytes;
}

std::string ToBase64(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t at = 0; at < bytes.size(); at += 3) {
        const std::string_view group = bytes.substr(at, 3);
        unsigned bits = 0;
        for (std::size_t i = 0; i < 3; ++i)
            bits = bits << 8 | (i < group.size() ? static_cast<unsigned char>(group[i]) : 0u);
        // A group of n bytes fills n + 1 letters, and '=' the rest: the single byte "M" is
        // 0x4D0000 in bits and gives "TQ==".
        for (std::size_t i = 0; i < 4; ++i) text += i <= group.size() ? Letters[bits >> (18 - 6 * i) & 63] : '=';
    }
    return text;
}

std::string FromBase64(std::string_view text) {
    // For an empty text or one of '=' alone, npos + 1 wraps to 0, so filled is the whole size: 0
    // passes, "====" is refused.
    const std::size_t filled = text.size() - std::min(text.size(), text.find_last_not_of('=') + 1);
    if (text.size() % 4 != 0 || filled > 2) throw std::runtime_error("this text has no length of Base64");
    std::string bytes;
    bytes.reserve(text.size() / 4 * 3);
    unsigned bits = 0;
    for (std::size_t at = 0; at < text.size(); ++at) {
        // Only the '=' at the end count as 0; one further in is not among the letters and throws.
        const std::size_t value = at < text.size() - filled ? Letters.find(text[at]) : 0;
        if (value == Letters.npos) throw std::runtime_error("this text has other letters than Base64");
        bits = bits << 6 | unsigned(value);
        if (at % 4 == 3) bytes += {char(bits >> 16), char(bits >> 8), char(bits)};
    }
    // The padding was decoded as zero bytes: "TQ==" first gives three bytes, and the last two go.
    bytes.resize(bytes.size() - filled);
    return bytes;
}

}  // namespace engine
