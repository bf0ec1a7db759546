#include "engine/render/picture.h"

#include <png.h>

#include <stdexcept>

#include "engine/base/numbers.h"

namespace engine {
namespace {

std::size_t Place(const Picture& picture, int x, int y) {
    if (x < 0 || y < 0 || x >= picture.width || y >= picture.height)
        throw std::out_of_range("no pixel " + std::to_string(x) + "," + std::to_string(y));
    return (std::size_t(y) * picture.width + x) * 4;
}

std::uint8_t Byte(float share) { return ToInt<std::uint8_t>(share * 255 + 0.5f); }

}  // namespace

Picture::Picture(int width, int height, Color fill)
    : width(width), height(height), pixels(std::size_t(width) * height * 4) {
    if (fill == Color{0, 0, 0, 0}) return;
    const std::uint8_t bytes[] = {Byte(fill.r), Byte(fill.g), Byte(fill.b), Byte(fill.a)};
    for (std::size_t i = 0; i < pixels.size(); ++i) pixels[i] = bytes[i & 3];
}

Color Picture::At(int x, int y) const {
    const auto* p = &pixels[Place(*this, x, y)];
    return {p[0] / 255.f, p[1] / 255.f, p[2] / 255.f, p[3] / 255.f};
}

void Picture::Set(int x, int y, Color color) {
    auto* p = &pixels[Place(*this, x, y)];
    p[0] = Byte(color.r), p[1] = Byte(color.g), p[2] = Byte(color.b), p[3] = Byte(color.a);
}

std::optional<Picture> Picture::FromPng(std::string_view bytes) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return std::nullopt;
    image.format = PNG_FORMAT_RGBA;
    constexpr unsigned Largest = 16384;
    if (image.width > Largest || image.height > Largest) {
        png_image_free(&image);
        return std::nullopt;
    }
    Picture picture(int(image.width), int(image.height));
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr)) return std::nullopt;
    return picture;
}

bool Picture::Save(const std::string& path) const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = unsigned(width);
    image.height = unsigned(height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    return png_image_write_to_file(&image, path.c_str(), 0, pixels.data(), 0, nullptr) != 0;
}

}  // namespace engine
