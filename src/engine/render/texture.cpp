#include "engine/render/texture.h"

#include <algorithm>
#include <cstring>
#include <unordered_map>
#include <unordered_set>
#include <utility>

#include "engine/render/device.h"
#include "engine/render/gl.h"
#include "engine/render/shelves.h"

namespace engine {

namespace {

constexpr int PageWidth = TextureStore::PageWidth, PageHeight = TextureStore::PageHeight;
constexpr int Largest = 2048;  // what every phone can do
constexpr int Levels = TextureStore::Levels;
constexpr int Grid = 1 << (Levels - 1);  // a pixel of the smallest level: pictures start and end on it

struct Pages {
    Pages() { array.width = PageWidth, array.height = PageHeight; }  // known before there is a page

    TextureArray array;
    Shelves shelves{PageWidth, PageHeight};
    std::unordered_map<const Texture*, Picture> kept;  // never drawn yet
    std::unordered_set<const Texture*> wanted;         // of these, for the picture that is drawn now
    std::unordered_set<const Texture*> uploaded;
    std::vector<Shelves::Spot> leaving;          // with the frame
    std::vector<std::uint32_t> pixels, smaller;  // reused by every upload
};

Pages& All() {
    static auto* pages = new Pages;  // textures held by statics may be the last to go
    return *pages;
}

std::vector<std::unique_ptr<TextureArray>>& LeavingArrays() {
    static auto* arrays = new std::vector<std::unique_ptr<TextureArray>>;
    return *arrays;
}

std::unordered_set<TextureArray*>& Arrays() {
    static auto* arrays = new std::unordered_set<TextureArray*>;
    return *arrays;
}

int RoundUp(int value) { return (value + Grid - 1) / Grid * Grid; }

/// What a picture takes: its own edge is repeated round it, unless it is as large as the page.
struct Frame {
    explicit Frame(int pictureWidth, int pictureHeight)
        : left(pictureWidth + 2 * Grid <= PageWidth ? Grid : 0),
          top(pictureHeight + 2 * Grid <= PageHeight ? Grid : 0),
          width(RoundUp(pictureWidth + 2 * left)),
          height(RoundUp(pictureHeight + 2 * top)) {}
    int left, top;
    int width, height;
    bool FitsOnPage() const { return width <= PageWidth && height <= PageHeight; }
};

/// Colour times alpha, for the four bytes of a pixel.
std::uint32_t Multiplied(std::uint32_t pixel) {
    const std::uint32_t alpha = pixel >> 24;
    if (alpha == 255) return pixel;
    if (alpha == 0) return 0;
    const auto times = [&](std::uint32_t color) {
        const std::uint32_t product = (color & 255) * alpha + 128;
        return (product + (product >> 8)) >> 8;  // the same as / 255, rounded
    };
    return times(pixel) | times(pixel >> 8) << 8 | times(pixel >> 16) << 16 | alpha << 24;
}

/// Lets the graphics side copy out of texture arrays, layer by layer.
class PageReader {
public:
    PageReader() {
        glGetIntegerv(GL_FRAMEBUFFER_BINDING, &m_before);
        glGenFramebuffers(1, &m_framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    }
    ~PageReader() {
        glBindFramebuffer(GL_FRAMEBUFFER, GLuint(m_before));
        glDeleteFramebuffers(1, &m_framebuffer);
    }
    PageReader(const PageReader&) = delete;
    void Open(GLuint array, int level, int layer) {
        glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, array, level, layer);
    }

private:
    GLuint m_framebuffer = 0;
    GLint m_before = 0;
};

void Grow(Pages& pages, int layers) {
    if (layers <= pages.array.layers) return;
    // A page takes 11 MB of a phone's memory: few more than needed, however often they are copied on the way.
    const int room = std::max(layers, pages.array.layers + pages.array.layers / 4 + 1);
    TextureArray old;
    std::swap(old.id, pages.array.id);
    old.layers = pages.array.layers;
    pages.array.Create(PageWidth, PageHeight, room, Levels, GL_LINEAR);
    if (!old.id) return;

    PageReader reader;
    for (int layer = 0; layer < old.layers; ++layer)
        for (int level = 0; level < Levels; ++level) {
            reader.Open(old.id, level, layer);
            glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, layer, 0, 0, PageWidth >> level, PageHeight >> level);
        }
}

/// Halves a picture whose sides are even; every pixel is the mean of four.
void Halve(std::vector<std::uint32_t>& from, std::vector<std::uint32_t>& to, int width, int height) {
    constexpr std::uint32_t Even = 0x00FF00FF, Half = 0x00020002;  // two bytes at a time, with room for their sum
    to.resize(std::size_t(width / 2) * (height / 2));
    std::uint32_t* out = to.data();
    for (int y = 0; y < height; y += 2) {
        const std::uint32_t* upper = &from[std::size_t(y) * width];
        const std::uint32_t* lower = upper + width;
        for (int x = 0; x < width; x += 2) {
            const std::uint32_t a = upper[x], b = upper[x + 1], c = lower[x], d = lower[x + 1];
            const std::uint32_t even = (a & Even) + (b & Even) + (c & Even) + (d & Even) + Half;
            const std::uint32_t odd = (a >> 8 & Even) + (b >> 8 & Even) + (c >> 8 & Even) + (d >> 8 & Even) + Half;
            *out++ = (even >> 2 & Even) | (odd >> 2 & Even) << 8;
        }
    }
    std::swap(from, to);
}

}  // namespace

std::vector<std::uint32_t> Multiplied(const Picture& picture) {
    std::vector<std::uint32_t> pixels(picture.pixels.size() / 4);
    std::memcpy(pixels.data(), picture.pixels.data(), picture.pixels.size());
    for (std::uint32_t& pixel : pixels) pixel = Multiplied(pixel);
    return pixels;
}

TextureArray::TextureArray() { Arrays().insert(this); }

TextureArray::~TextureArray() {
    Arrays().erase(this);
    if (id && HasGl()) glDeleteTextures(1, &id);
}

void TextureArray::Create(int newWidth, int newHeight, int newLayers, int levels, GLenum filter) {
    if (id) glDeleteTextures(1, &id);
    width = newWidth, height = newHeight, layers = newLayers;
    lacksLevels = false;
    glGenTextures(1, &id);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, id);
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels, GL_RGBA8, width, height, layers);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_LINEAR : GLint(filter));
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GLint(filter));
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

void TextureArray::DropLevels() const {
    if (std::exchange(lacksLevels, true)) return;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, id);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAX_LEVEL, 0);
}

void TextureArray::MakeLevels() const {
    if (!std::exchange(lacksLevels, false)) return;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, id);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAX_LEVEL, 1000);
    glGenerateMipmap(GL_TEXTURE_2D_ARRAY);
}

void AfterTheFrame::operator()(TextureArray* array) const {
    std::unique_ptr<TextureArray> last(array);
    if (HasGl()) LeavingArrays().push_back(std::move(last));
}

const TextureArray& TextureStore::Pages() { return All().array; }

void TextureStore::Keep(Texture& texture, Picture picture) {
    All().kept.emplace(&texture, std::move(picture));
    hasNew = true;
}

void TextureStore::Want(const Texture& texture) {
    texture.m_array = &All().array;
    All().wanted.insert(&texture);
    if (isHurried) UploadWanted();
}

void TextureStore::Place(const Texture& texture, const Picture& picture) {
    auto& pages = All();
    pages.uploaded.insert(&texture);
    const Frame frame(picture.width, picture.height);
    Shelves::Spot spot{};
    if (frame.FitsOnPage()) {
        spot = pages.shelves.Take(frame.width, frame.height);
    } else {
        texture.m_own.reset(new TextureArray);
        texture.m_own->Create(frame.width, frame.height, 1, Levels, GL_LINEAR);
        texture.m_array = texture.m_own.get();
    }
    texture.m_layer = spot.layer;
    texture.m_x = spot.x + frame.left;
    texture.m_y = spot.y + frame.top;
}

void TextureStore::Write(const Texture& texture, const Picture& picture) {
    constexpr int Band = 4 * Grid;  // rows that go up together: few enough to stay in the processor's cache
    auto& pages = All();
    const Frame frame(picture.width, picture.height);
    const int left = texture.m_x - frame.left, top = texture.m_y - frame.top;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture.m_array->id);
    for (int first = 0; first < frame.height; first += Band) {
        int width = frame.width, height = std::min(Band, frame.height - first);
        auto& pixels = pages.pixels;
        pixels.resize(std::size_t(width) * height);
        for (int y = 0; y < height; ++y) {
            std::uint32_t* out = &pixels[std::size_t(y) * width];
            const int row = std::clamp(first + y - frame.top, 0, picture.height - 1);
            std::memcpy(out + frame.left, &picture.pixels[std::size_t(row) * picture.width * 4],
                        std::size_t(picture.width) * 4);
            std::uint32_t* end = out + frame.left + picture.width;
            for (std::uint32_t* pixel = out + frame.left; pixel < end; ++pixel) *pixel = Multiplied(*pixel);
            std::fill(out, out + frame.left, out[frame.left]);
            std::fill(end, out + width, end[-1]);
        }
        for (int level = 0; level < Levels; ++level) {
            if (level) {
                Halve(pixels, pages.smaller, width, height);
                width /= 2, height /= 2;
            }
            glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, left >> level, (top + first) >> level, texture.m_layer, width,
                            height, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        }
    }
}

void TextureStore::Free(const Texture& texture) {
    auto& pages = All();
    pages.uploaded.erase(&texture);
    pages.wanted.erase(&texture);
    if (pages.kept.erase(&texture) || texture.m_array != &pages.array) return;
    const Frame frame(texture.m_width, texture.m_height);
    pages.leaving.push_back({texture.m_layer, texture.m_x - frame.left, texture.m_y - frame.top});
}

void TextureStore::CleanUp() {
    auto& pages = All();
    for (const Shelves::Spot& spot : pages.leaving) pages.shelves.Give(spot);
    pages.leaving.clear();
    LeavingArrays().clear();
}

void TextureStore::Forget() {
    static auto& nothing = *new TextureArray;
    nothing.width = nothing.height = 1;
    for (TextureArray* array : Arrays()) array->id = 0;
    auto& pages = All();
    pages.array.layers = 0;
    pages.shelves = {PageWidth, PageHeight};
    pages.leaving.clear();
    for (const Texture* texture : std::exchange(pages.uploaded, {})) texture->m_array = &nothing;
    sprites::LookAgain();
}

bool TextureStore::IsWanted(const Texture& texture) { return All().wanted.contains(&texture); }

void TextureStore::UploadWanted() {
    auto& pages = All();
    if (!HasGl() || pages.wanted.empty()) return;
    ++uploads;
    hasNew = false;
    std::vector<std::pair<const Texture*, Picture>> pictures;
    for (const Texture* texture : std::exchange(pages.wanted, {})) {
        auto kept = pages.kept.extract(texture);
        pictures.emplace_back(texture, std::move(kept.mapped()));
    }
    std::ranges::sort(pictures, [](auto& a, auto& b) { return a.second.height > b.second.height; });
    int layers = 0;
    for (auto& [texture, picture] : pictures) {
        Place(*texture, picture);
        layers = std::max(layers, texture->m_layer + 1);
    }
    Grow(pages, layers);
    for (auto& [texture, picture] : pictures) Write(*texture, picture);
}

Vec4 TextureStore::Edges(const Texture& texture, const Box& pixels) {
    const TextureArray* array = Array(texture);
    const float left = texture.m_x + pixels.min.x, right = left + pixels.size.x;
    float upper = pixels.min.y, lower = upper + pixels.size.y;
    if (texture.m_lowestFirst) upper = texture.m_height - upper, lower = texture.m_height - lower;
    const float width = array->width, height = array->height;
    return {left / width, (texture.m_y + lower) / height, right / width, (texture.m_y + upper) / height};
}

const Sprite::Packed& TextureStore::PackAnew(const Sprite& sprite) {
    Sprite::Packed& packed = sprite.packed;
    const Vec4 edges = Edges(*sprite.texture, sprite.pixels);
    for (int i = 0; i < 4; ++i) packed.edges[i] = Share16(edges[i]);
    packed.layer = std::uint8_t(sprite.texture->m_layer);
    packed.maskLayer = NoMask;
    if (const Sprite* mask = sprite.mask.get()) {
        const Vec4 corner = Edges(*mask->texture, mask->pixels);
        packed.mask[0] = Share16(corner.x), packed.mask[1] = Share16(corner.y);
        packed.maskLayer = std::uint8_t(mask->texture->m_layer);
    }
    const bool isThere = !IsWanted(*sprite.texture) && !(sprite.mask && IsWanted(*sprite.mask->texture));
    packed.version = isThere ? sprites::Version() : -1;
    return packed;
}

const Texture& TextureStore::White() {
    static auto& white = *new std::shared_ptr<Texture>;
    if (!white || (white->m_array && white->m_array != &All().array)) white = Texture::Make(Picture(8, 8, Color{}));
    return *white;
}

const TextureArray* TextureStore::Array(const TextureStack& stack) {
    if (!HasGl() || stack.Count() == 0) return nullptr;
    if (stack.m_array && stack.m_array->id) return stack.m_array.get();
    bool isThere = true;
    for (const auto& sprite : stack.m_sprites) {
        Array(*sprite->texture);
        isThere = isThere && !IsWanted(*sprite->texture);
    }
    if (!isThere) return nullptr;  // drawn again when they are
    const bool isDrawn = stack.m_slices.empty();
    const Vec2 size =
        isDrawn ? stack.m_sprites[0]->pixels.size : Vec2(stack.m_slices[0].width, stack.m_slices[0].height);
    const int width = int(size.x), height = int(size.y);
    stack.m_array.reset(new TextureArray);
    stack.m_array->Create(width, height, stack.Count(), 1, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_REPEAT);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_REPEAT);
    for (int i = 0; i < int(stack.m_slices.size()); ++i)
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, i, width, height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                        Multiplied(stack.m_slices[i]).data());
    if (!isDrawn) return stack.m_array.get();

    PageReader reader;
    for (int i = 0; i < stack.Count(); ++i) {
        const Sprite& sprite = *stack.m_sprites[i];
        reader.Open(sprite.texture->m_array->id, 0, sprite.texture->m_layer);
        glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, i, sprite.texture->m_x + int(sprite.pixels.min.x),
                            sprite.texture->m_y + int(sprite.pixels.min.y), width, height);
    }
    return stack.m_array.get();
}

std::shared_ptr<Texture> Texture::Make(Picture picture) {
    if (picture.width < 1 || picture.height < 1 || picture.width > Largest || picture.height > Largest)
        throw std::invalid_argument("a picture of " + std::to_string(picture.width) + " x " +
                                    std::to_string(picture.height) + " pixels can't be drawn");
    std::shared_ptr<Texture> texture(new Texture(picture.width, picture.height));
    TextureStore::Keep(*texture, std::move(picture));
    return texture;
}

Texture::Texture(int width, int height) : m_width(width), m_height(height) {}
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
