#include "engine/assets/sheet.h"

#include "engine/assets/archive.h"

namespace engine {
namespace {

constexpr int LargestSide = 4096;

/// One list for both ways. `Each` is called with every number of a sprite in its order.
template <class Info, class Each>
void EachNumber(Info& info, Each each) {
    for (auto* number : {&info.page, &info.x, &info.y, &info.w, &info.h}) each(*number);
    for (auto* number : {&info.pivotX, &info.pivotY, &info.scale, &info.left, &info.bottom, &info.right, &info.top,
                         &info.airLeft, &info.airBottom, &info.airRight, &info.airTop})
        each(*number);
}

}  // namespace

std::string Sheet::ToBytes() const {
    archive::Writer writer;
    writer.Whole(std::uint32_t(pages.size()));
    for (const Picture& page : pages) {
        writer.Whole(std::uint32_t(page.width));
        writer.Whole(std::uint32_t(page.height));
        writer.Text({reinterpret_cast<const char*>(page.pixels.data()), page.pixels.size()});
    }
    writer.Whole(std::uint32_t(sprites.size()));
    for (const SpriteInfo& sprite : sprites) {
        writer.Text(sprite.name);
        EachNumber(sprite, [&](auto number) {
            if constexpr (std::is_same_v<decltype(number), int>)
                writer.Whole(std::uint32_t(number));
            else
                writer.Fraction(number);
        });
    }
    return std::move(writer.bytes);
}

Sheet Sheet::FromBytes(std::string_view bytes) {
    archive::Reader reader(bytes);
    Sheet sheet;
    for (std::uint32_t left = reader.Whole(); left > 0; --left) {
        std::uint32_t width = reader.Whole(), height = reader.Whole();
        auto pixels = reader.Text();
        if (width > LargestSide || height > LargestSide || pixels.size() != std::size_t(width) * height * 4)
            throw archive::Damaged("holds a page of no sound size");
        Picture& page = sheet.pages.emplace_back();
        page.width = int(width);
        page.height = int(height);
        page.pixels.assign(pixels.begin(), pixels.end());
    }
    for (std::uint32_t left = reader.Whole(); left > 0; --left) {
        SpriteInfo sprite{.name = std::string(reader.Text())};
        EachNumber(sprite, [&](auto& number) {
            if constexpr (std::is_same_v<decltype(number), int&>)
                number = int(reader.Whole());
            else
                number = reader.Fraction();
        });
        bool hasPage = sprite.page >= 0 && sprite.page < int(sheet.pages.size());
        if (!hasPage || sprite.x < 0 || sprite.y < 0 || sprite.w < 0 || sprite.h < 0 ||
            sprite.x > sheet.pages[sprite.page].width - sprite.w ||
            sprite.y > sheet.pages[sprite.page].height - sprite.h)
            throw archive::Damaged("holds a sprite outside of its page");
        sheet.sprites.push_back(std::move(sprite));
    }
    if (!reader.IsAtEnd()) throw archive::Damaged("is longer than it says");
    return sheet;
}

}  // namespace engine
