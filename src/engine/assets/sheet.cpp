/*
 * Packs sprites and their pictures into bytes and reads them back. SheetWriter compresses each
 * picture as it is added; ToBytes writes a count and then name, numbers and packed picture for
 * each sprite. FromBytes reads the same order and checks sizes without unpacking. Its entries
 * point into the given bytes, which must outlive the sheet and any call of Unpack on it.
 */
#include "engine/assets/sheet.h"

#include <zstd.h>

#include "engine/assets/archive.h"

namespace engine {
namespace {

// Bounds the memory for one unpacked picture: 2048 * 2048 * 4 bytes are 16 MiB.
constexpr int LargestSide = 2048;
constexpr int Level = 12;  // packed once, unpacked on phones

/// One list for both ways. `Each` is called with every number of a sprite in its order.
template <class Info, class Each>
void EachNumber(Info& info, Each each) {
    // This order is the layout in the file: after a change, sheets already written would be read
    // wrongly.
    for (auto* number : {&info.w, &info.h}) each(*number);
    for (auto* number : {&info.pivotX, &info.pivotY, &info.scale, &info.left, &info.bottom, &info.right, &info.top,
                         &info.airLeft, &info.airBottom, &info.airRight, &info.airTop})
        each(*number);
}

std::size_t SizeOf(const SpriteInfo& info) { return std::size_t(info.w) * std::size_t(info.h) * 4; }

}  // namespace

void SheetWriter::Add(const SpriteInfo& info, const Picture& picture) {
    std::string packed(ZSTD_compressBound(picture.pixels.size()), '\0');
    const std::size_t size =
        ZSTD_compress(packed.data(), packed.size(), picture.pixels.data(), picture.pixels.size(), Level);
    if (ZSTD_isError(size)) throw std::runtime_error(ZSTD_getErrorName(size));
    packed.resize(size);
    m_entries.emplace_back(info, std::move(packed));
}

std::string SheetWriter::ToBytes() const {
    archive::Writer writer;
    writer.Whole(std::uint32_t(m_entries.size()));
    for (const auto& [info, packed] : m_entries) {
        writer.Text(info.name);
        EachNumber(info, [&](auto number) {
            // Written numbers come by value and read ones by reference, hence int here and int& in
            // FromBytes.
            if constexpr (std::is_same_v<decltype(number), int>)
                writer.Whole(std::uint32_t(number));
            else
                writer.Fraction(number);
        });
        writer.Text(packed);
    }
    return std::move(writer.bytes);
}

Sheet Sheet::FromBytes(std::string_view bytes) {
    archive::Reader reader(bytes);
    Sheet sheet;
    for (std::uint32_t left = reader.Whole(); left > 0; --left) {
        SpriteInfo info{.name = std::string(reader.Text())};
        EachNumber(info, [&](auto& number) {
            if constexpr (std::is_same_v<decltype(number), int&>)
                number = int(reader.Whole());
            else
                number = reader.Fraction();
        });
        // A stored value above the range of int turns negative and fails here as well. SizeOf
        // below relies on these limits.
        if (info.w < 1 || info.h < 1 || info.w > LargestSide || info.h > LargestSide)
            throw archive::Damaged("holds a picture of no sound size");
        const std::string_view packed = reader.Text();
        // zstd answers an unknown or broken size with huge values, which can't equal a size within
        // the limits.
        if (ZSTD_getFrameContentSize(packed.data(), packed.size()) != SizeOf(info))
            throw archive::Damaged("holds a picture that isn't as large as it says");
        sheet.entries.push_back({std::move(info), packed});
    }
    if (!reader.IsAtEnd()) throw archive::Damaged("is longer than it says");
    return sheet;
}

Picture Unpack(const Sheet::Entry& entry) {
    Picture picture(entry.info.w, entry.info.h);
    const std::size_t size =
        ZSTD_decompress(picture.pixels.data(), picture.pixels.size(), entry.packed.data(), entry.packed.size());
    // Error codes of zstd are huge sizes too, so one comparison catches both failure and too few
    // bytes.
    if (size != picture.pixels.size()) throw archive::Damaged("holds a damaged picture: " + entry.info.name);
    return picture;
}

}  // namespace engine
