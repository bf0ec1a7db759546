#include "engine/render/texture.h"

#include <stdexcept>
#include <utility>

#include "engine/render/texture_store.h"

namespace engine {

static constexpr int Largest = 2048;  // what every phone can do

std::shared_ptr<Texture> Texture::Make(Picture picture) {
    if (picture.width < 1 || picture.height < 1 || picture.width > Largest || picture.height > Largest)
        throw std::invalid_argument("a picture of " + std::to_string(picture.width) + " x " +
                                    std::to_string(picture.height) + " pixels can't be drawn");
    const int width = picture.width, height = picture.height;
    return TextureStore::Make(width, height, [picture = std::move(picture)] { return picture; });
}

static std::uint32_t NewNumber() {
    static std::uint32_t made = 0;
    return ++made;
}

Texture::Texture(int width, int height, PixelSource read)
    : m_width(width), m_height(height), m_number(NewNumber()), m_read(std::move(read)) {}

Texture::Texture(int width, int height) : Texture(width, height, nullptr) {
    m_stay.state = State::Painted;
    m_stay.own.reset(new TextureArray);
    m_stay.own->width = width, m_stay.own->height = height;
    m_stay.array = m_stay.own.get();
}

Texture::~Texture() { TextureStore::Free(*this); }

TextureStack::TextureStack(std::vector<Picture> slices) : m_slices(std::move(slices)) {
    for (const Picture& slice : m_slices)
        if (slice.width != m_slices[0].width || slice.height != m_slices[0].height || slice.width < 1)
            throw std::invalid_argument("the pictures of a stack must be equal in size");
}

TextureStack::~TextureStack() = default;

std::shared_ptr<TextureStack> TextureStack::Named(const std::string& name) {
    auto stack = std::make_shared<TextureStack>(std::vector<Picture>());
    while (auto sprite = sprites::Find(name + "#" + std::to_string(stack->Count()))) {
        if (stack->Count() && sprite->pixels.size != stack->m_sprites[0]->pixels.size)
            throw std::invalid_argument(sprite->name + " is not as large as " + stack->m_sprites[0]->name);
        stack->m_sprites.push_back(std::move(sprite));
    }
    return stack;
}

SpriteRef Sprite::Of(std::shared_ptr<Texture> texture) {
    auto sprite = std::make_shared<Sprite>();
    sprite->pixels.size = Vec2(texture->Width(), texture->Height());
    sprite->texture = std::move(texture);
    return sprite;
}

}  // namespace engine
