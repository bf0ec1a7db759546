#include "engine/assets/archive.h"

#include <zstd.h>

#include <bit>

namespace engine::archive {
namespace {

constexpr std::string_view Mark = "TUNDREL1";
constexpr std::size_t LargestFile = std::size_t(96) << 20;  // unpacked; twice the largest bundle of ours
constexpr int Level = 6;

}  // namespace

void Writer::Whole(std::uint32_t value) {
    for (int shift = 0; shift < 32; shift += 8) bytes += char(value >> shift & 255);
}

void Writer::Fraction(float value) { Whole(std::bit_cast<std::uint32_t>(value)); }

void Writer::Text(std::string_view text) {
    Whole(std::uint32_t(text.size()));
    bytes += text;
}

std::string_view Reader::Bytes(std::size_t count) {
    if (count > m_rest.size()) throw Damaged("ends too early");
    auto part = m_rest.substr(0, count);
    m_rest.remove_prefix(count);
    return part;
}

std::uint32_t Reader::Whole() {
    std::uint32_t value = 0;
    int shift = 0;
    for (unsigned char byte : Bytes(4)) {
        value |= std::uint32_t(byte) << shift;
        shift += 8;
    }
    return value;
}

float Reader::Fraction() { return std::bit_cast<float>(Whole()); }

std::string_view Reader::Text() { return Bytes(Whole()); }

std::string Write(const std::vector<Entry>& entries) {
    Writer plain;
    plain.Whole(std::uint32_t(entries.size()));
    for (const Entry& entry : entries) {
        plain.Whole(std::uint32_t(entry.kind));
        plain.Text(entry.name);
        plain.Text(entry.bytes);
    }
    std::unique_ptr<ZSTD_CCtx, std::size_t (*)(ZSTD_CCtx*)> context(ZSTD_createCCtx(), ZSTD_freeCCtx);
    ZSTD_CCtx_setParameter(context.get(), ZSTD_c_compressionLevel, Level);
    ZSTD_CCtx_setParameter(context.get(), ZSTD_c_checksumFlag, 1);
    std::string file(Mark);
    file.resize(Mark.size() + ZSTD_compressBound(plain.bytes.size()));
    std::size_t size = ZSTD_compress2(context.get(), file.data() + Mark.size(), file.size() - Mark.size(),
                                      plain.bytes.data(), plain.bytes.size());
    if (ZSTD_isError(size)) throw std::runtime_error(ZSTD_getErrorName(size));
    file.resize(Mark.size() + size);
    return file;
}

Contents Read(std::string_view file) {
    if (!file.starts_with(Mark)) throw Damaged("is no bundle of this game");
    file.remove_prefix(Mark.size());
    auto size = ZSTD_getFrameContentSize(file.data(), file.size());
    if (size == ZSTD_CONTENTSIZE_ERROR || size == ZSTD_CONTENTSIZE_UNKNOWN || size > LargestFile)
        throw Damaged("has no sound size");
    Contents contents{std::make_unique_for_overwrite<char[]>(size), {}};
    std::size_t unpacked = ZSTD_decompress(contents.memory.get(), size, file.data(), file.size());
    if (ZSTD_isError(unpacked)) throw Damaged(ZSTD_getErrorName(unpacked));
    if (unpacked != size) throw Damaged("has no sound size");

    Reader reader({contents.memory.get(), size});
    for (std::uint32_t left = reader.Whole(); left > 0; --left) {
        std::uint32_t kind = reader.Whole();
        if (kind >= KindCount) throw Damaged("holds an asset of an unknown kind");
        auto name = reader.Text();
        contents.parts.push_back({name, Kind(kind), reader.Text()});
    }
    if (!reader.IsAtEnd()) throw Damaged("is longer than it says");
    return contents;
}

}  // namespace engine::archive
