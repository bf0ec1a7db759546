#include "engine/render/texture.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstring>
#include <optional>
#include <thread>
#include <tuple>
#include <unordered_map>
#include <unordered_set>
#include <utility>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/device.h"
#include "engine/render/gl.h"
#include "engine/render/sprite_source.h"

namespace engine {

struct TextureStore::Page {
    TextureArray array;
    PagePlan plan;
};

namespace {

using Page = TextureStore::Page;

constexpr int PageWidth = TextureStore::PageWidth, PageHeight = TextureStore::PageHeight;
constexpr int Largest = 2048;  // what every phone can do
constexpr int Cell = PageWidth / PagePlan::Columns;
static_assert(PagePlan::Rows * Cell == PageHeight);

/// On a page, but not drawn since the last look.
struct Unclaimed {
    const TextureArray* array;
    double since;
};

struct Pages {
    Pages() { onItsWay.width = PageWidth, onItsWay.height = PageHeight; }

    std::vector<std::unique_ptr<TextureArray>> blocks;
    std::vector<std::unique_ptr<Page>> all;  // of all blocks, in their order
    TextureArray onItsWay;                   // stands for the page of what is wanted and not there yet
    std::unordered_map<const Texture*, PixelSource> sources;
    std::unordered_set<const Texture*> wanted;      // for the picture that is drawn now
    std::unordered_set<const Texture*> there;       // on some page
    std::unordered_map<const Texture*, int> unfit;  // there, but not as large as shown: how often it should be halved
    std::unordered_map<const Texture*, Unclaimed> unclaimed;
    std::unordered_set<const Texture*> hidden;  // stay, though nobody draws them now
    double lastLook = 0;
    double lastFull = 0;  // when the last block was needed
    bool isTidy = true;
    std::vector<std::pair<const TextureArray*, PagePlan::Cells>> leaving;  // with the frame

    Page* PageOf(const TextureArray* array) {
        const auto found = std::ranges::find(all, array, [](auto& page) { return &page->array; });
        return found == all.end() ? nullptr : found->get();
    }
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

/// Nobody sees that a picture lies there a little smaller than it is shown.
float SharpUpTo(int halved) { return 1.3f / float(1 << halved); }

int HalvingsFor(float scale) {
    int halved = 0;
    while (halved < TextureStore::MostHalved && scale > 0 && scale <= SharpUpTo(halved + 1)) ++halved;
    return halved;
}

/// What a picture takes: on a page its own edge is repeated round it, unless it is as large as the page.
struct Frame {
    Frame(int drawnWidth, int drawnHeight, int halved) {
        const int last = (1 << halved) - 1;
        width = (drawnWidth + last) >> halved, height = (drawnHeight + last) >> halved;
        fitsOnPage = width <= PageWidth && height <= PageHeight;
        left = fitsOnPage && width + 2 <= PageWidth, top = fitsOnPage && height + 2 <= PageHeight;
        width += 2 * left, height += 2 * top;
    }
    int Columns() const { return (width + Cell - 1) / Cell; }
    int Rows() const { return (height + Cell - 1) / Cell; }
    bool fitsOnPage;
    int left, top;
    int width, height;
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
    if (id && !block && HasGl()) glDeleteTextures(1, &id);
}

void TextureArray::Create(int newWidth, int newHeight, int newLayers, int newLevels, GLenum filter) {
    if (id) glDeleteTextures(1, &id);
    width = newWidth, height = newHeight, layers = newLayers, levels = newLevels;
    lacksLevels = false;
    Changed();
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
    Changed();  // also where it is shown large
}

void AfterTheFrame::operator()(TextureArray* array) const {
    std::unique_ptr<TextureArray> last(array);
    if (HasGl()) LeavingArrays().push_back(std::move(last));
}

std::shared_ptr<Texture> TextureStore::Make(int width, int height, PixelSource read) {
    std::shared_ptr<Texture> texture(new Texture(width, height));
    All().sources.emplace(texture.get(), std::move(read));
    hasNew = true;
    return texture;
}

PixelSource TextureStore::SourceOf(const Texture& texture) {
    const auto found = All().sources.find(&texture);
    return found == All().sources.end() ? nullptr : found->second;
}

/// A picture that can't be unpacked stays empty; the others go on.
Picture TextureStore::Read(const Texture& texture) {
    Picture picture;
    Guarded("a picture", [&] { picture = All().sources.at(&texture)(); });
    if (picture.width == texture.m_width && picture.height == texture.m_height) return picture;
    return Picture(texture.m_width, texture.m_height);
}

void TextureStore::Want(const Texture& texture) {
    auto& pages = All();
    if (const auto known = pages.unclaimed.extract(&texture)) {
        texture.m_array = known.mapped().array;
        return;
    }
    texture.m_array = &pages.onItsWay;
    pages.wanted.insert(&texture);
    if (isHurried) UploadWanted();
}

/// So large it lies on its page from now on.
void TextureStore::SetHalved(const Texture& texture, int halved) {
    texture.m_halved = halved;
    texture.m_sharp = halved > 0 ? SharpUpTo(halved) : Texture::Always;
    texture.m_neededAt = clock::UnscaledNow();
}

/// As it will lie on its page. Any thread may ask for it.
std::vector<std::uint32_t> TextureStore::Unpack(const Texture& texture) {
    constexpr int Band = 32;  // rows that are made together: few enough to stay in the processor's cache
    const Picture picture = Read(texture);
    const int halved = texture.m_halved;
    const Frame frame(picture.width, picture.height, halved);
    const int left = frame.left << halved, top = frame.top << halved;
    if (!texture.m_shape) texture.m_shape = std::make_shared<PictureShape>(PictureShape::Of(picture));
    std::vector<std::uint32_t> all, pixels, smaller;
    all.reserve(std::size_t(frame.width) * frame.height);
    for (int first = 0; first < frame.height; first += Band >> halved) {
        int width = frame.width << halved, height = std::min(Band, (frame.height - first) << halved);
        pixels.resize(std::size_t(width) * height);
        for (int y = 0; y < height; ++y) {
            std::uint32_t* out = &pixels[std::size_t(y) * width];
            const int row = std::clamp((first << halved) + y - top, 0, picture.height - 1);
            std::memcpy(out + left, &picture.pixels[std::size_t(row) * picture.width * 4],
                        std::size_t(picture.width) * 4);
            std::uint32_t* end = out + left + picture.width;
            for (std::uint32_t* pixel = out + left; pixel < end; ++pixel) *pixel = Multiplied(*pixel);
            std::fill(out, out + left, out[left]);
            std::fill(end, out + width, end[-1]);
        }
        for (int i = 0; i < halved; ++i, width /= 2, height /= 2) Halve(pixels, smaller, width, height);
        all.insert(all.end(), pixels.begin(), pixels.begin() + std::ptrdiff_t(width) * height);
    }
    return all;
}

void TextureStore::Write(const Texture& texture, const std::vector<std::uint32_t>& pixels) {
    const Frame frame(texture.m_width, texture.m_height, texture.m_halved);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture.m_array->id);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, texture.m_x - frame.left, texture.m_y - frame.top, texture.m_array->layer,
                    frame.width, frame.height, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
}

void TextureStore::Free(const Texture& texture) {
    auto& pages = All();
    pages.sources.erase(&texture);
    pages.wanted.erase(&texture);
    const auto unclaimed = pages.unclaimed.extract(&texture);
    if (pages.there.contains(&texture)) LetGo(texture, unclaimed ? unclaimed.mapped().array : texture.m_array);
}

PagePlan::Cells TextureStore::CellsOf(const Texture& texture) {
    const Frame frame(texture.m_width, texture.m_height, texture.m_halved);
    return {(texture.m_x - frame.left) / Cell, (texture.m_y - frame.top) / Cell, frame.Columns(), frame.Rows()};
}

void TextureStore::LetGo(const Texture& texture, const TextureArray* array) {
    auto& pages = All();
    pages.there.erase(&texture);
    pages.hidden.erase(&texture);
    pages.unfit.erase(&texture);
    LeavePlace(texture, array);
}

void TextureStore::LeavePlace(const Texture& texture, const TextureArray* array) {
    if (texture.m_own) return texture.m_own.reset();
    All().leaving.push_back({array, CellsOf(texture)});
}

void TextureStore::LetGoOfUnclaimed(double patience, long smallest) {
    const double now = clock::UnscaledNow();
    std::erase_if(All().unclaimed, [&](const auto& entry) {
        const auto& [texture, unclaimed] = entry;
        const bool isSmall = long(texture->m_width) * texture->m_height < smallest;
        if (isSmall || std::abs(now - unclaimed.since) < patience) return false;
        LetGo(*texture, unclaimed.array);
        ++s_moves;
        return true;
    });
}

/// Before another page is added, what nobody draws any more goes at once: no list shows it.
void TextureStore::MakeRoom() {
    constexpr double Patience = 0.2;
    auto& pages = All();
    auto leaving = std::exchange(pages.leaving, {});  // these may still be on a list
    LetGoOfUnclaimed(Patience);
    GiveBack();
    pages.leaving = std::move(leaving);
}

/// Everything that can be made again has to be claimed by a drawing after each look.
void TextureStore::LetGoOfUnseen() {
    constexpr double Patience = 6, LessPatience = 2, BetweenLooks = 0.5;
    constexpr long Large = 100 * 100;  // eyes that blink and waving hands may stay
    auto& pages = All();
    const double now = clock::UnscaledNow();
    if (!isTight && std::abs(now - pages.lastLook) < BetweenLooks) return;
    LetGoOfUnclaimed(isTight ? 0 : Patience);
    if (pages.blocks.size() > 1) LetGoOfUnclaimed(LessPatience, Large);
    pages.lastLook = now;
    AskWhoDraws();
}

void TextureStore::AskWhoDraws() {
    auto& pages = All();
    const double now = clock::UnscaledNow();
    for (const Texture* texture : pages.there)
        if (texture->m_array && !pages.hidden.contains(texture)) {
            NoteTooLarge(*texture);
            pages.unclaimed[texture] = {std::exchange(texture->m_array, nullptr), now};
        }
}

/// Whoever looks at it from afar may soon come back: that takes patience.
void TextureStore::NoteTooLarge(const Texture& texture) {
    constexpr double Patience = 2, LessPatience = 1;
    const double now = clock::UnscaledNow();
    const float shown = std::exchange(texture.m_shown, 0.f);
    const int halved = HalvingsFor(1.1f * shown);
    if (halved <= texture.m_halved)
        texture.m_neededAt = now;
    else if (std::abs(now - texture.m_neededAt) > (All().blocks.size() > 1 ? LessPatience : Patience))
        All().unfit.try_emplace(&texture, halved);
}

void TextureStore::FitNow(const std::function<void()>& look) {
    auto& pages = All();
    AskWhoDraws();
    look();
    for (const Texture* texture : pages.there)
        if (texture->m_shown > 0 && HalvingsFor(texture->m_shown) > texture->m_halved) pages.wanted.insert(texture);
    UploadWanted();
}

void TextureStore::NoteBlurred(const Texture& texture) {
    constexpr float GoesOn = 1.5f;  // what grows is seldom there yet
    auto& pages = All();
    if (!pages.there.contains(&texture)) return;
    Array(texture);
    if (!isExact) return void(pages.unfit[&texture] = HalvingsFor(GoesOn * texture.m_shown));
    pages.wanted.insert(&texture);
    if (isHurried) UploadWanted();
}

/// What is shown larger than it lies on its page comes first, and of this what covers most of the screen.
bool TextureStore::Fit() {
    constexpr long Most = PageWidth * PageHeight / 2;
    auto& pages = All();
    if (pages.unfit.empty()) return false;
    std::vector<std::pair<const Texture*, int>> unfit(pages.unfit.begin(), pages.unfit.end());
    std::ranges::sort(unfit, std::greater(), [](const auto& entry) {
        const auto& [texture, halved] = entry;
        return std::tuple(halved < texture->m_halved, long(texture->m_width) * texture->m_height >> 2 * halved,
                          texture->m_number);
    });
    long work = 0;
    for (const auto& [texture, wanted] : unfit) {
        if (!texture->m_array) continue;  // until it is drawn again
        pages.unfit.erase(texture);
        const int halved = std::min(wanted, HalvingsFor(texture->m_shown));
        if (halved == texture->m_halved) continue;  // somebody came closer in the meantime
        LeavePlace(*texture, texture->m_array);
        GiveBack();
        SetHalved(*texture, halved);
        work += FindPlace(*texture);
        Write(*texture, Unpack(*texture));
        ++s_moves;
        if (work > Most) break;
    }
    return work > 0;
}

void TextureStore::KeepHidden(bool on) {
    auto& pages = All();
    if (on == !pages.hidden.empty()) return;
    pages.hidden.clear();
    if (!on) return AskWhoDraws();  // what hid the others was kept too
    for (const Texture* texture : pages.there)
        if (texture->m_array) pages.hidden.insert(texture);
}

/// Panels come and go, and leave holes: pictures of the last pages move to earlier ones, some with each frame, until
/// the last block can go. Large ones move first: they find no room between small ones.
void TextureStore::Tidy() {
    constexpr long Most = PageWidth * PageHeight / 4;
    auto& pages = All();
    if (pages.isTidy) return;
    long moved = 0;
    std::vector<const Texture*> largestFirst(pages.there.begin(), pages.there.end());
    std::ranges::sort(largestFirst, std::greater(), [](auto* texture) {
        const PagePlan::Cells cells = CellsOf(*texture);
        return std::pair(cells.width * cells.height, texture->m_number);
    });
    for (auto page = pages.all.rbegin(); page != pages.all.rend(); ++page)
        for (const Texture* texture : largestFirst) {
            const auto unclaimed = pages.unclaimed.find(texture);
            const bool isUnclaimed = unclaimed != pages.unclaimed.end();
            if ((isUnclaimed ? unclaimed->second.array : texture->m_array) != &(*page)->array) continue;
            const PagePlan::Cells cells = CellsOf(*texture);
            if (!Place(*texture, page->get())) continue;
            (*page)->plan.Give(cells);
            Write(*texture, Unpack(*texture));
            if (isUnclaimed) unclaimed->second.array = std::exchange(texture->m_array, nullptr);
            ++s_moves;
            if ((moved += long(texture->m_width) * texture->m_height) > Most) return;
        }
    pages.isTidy = moved == 0;
}

void TextureStore::CleanUp() {
    const bool isBusy = Fit();
    LetGoOfUnseen();
    GiveBack();
    LeavingArrays().clear();
    if (!isBusy) Tidy();
    DropABlock();
}

/// Whoever closes one panel soon opens another, and a new block costs time: so one that is empty stays for a while.
void TextureStore::DropABlock() {
    constexpr double Stays = 10;
    auto& pages = All();
    int empty = 0;  // at the end
    for (const auto& page : pages.all) empty = page->plan.Taken() > 0 ? 0 : empty + 1;
    const double now = clock::UnscaledNow();
    if (empty < OtherBlock) pages.lastFull = now;
    const bool isSpare = empty < 2 * OtherBlock && std::abs(now - pages.lastFull) < Stays;
    if (pages.blocks.size() < 2 || empty < OtherBlock || isSpare) return;
    pages.all.resize(pages.all.size() - OtherBlock);
    pages.blocks.pop_back();
}

void TextureStore::GiveBack() {
    auto& pages = All();
    if (!pages.leaving.empty()) pages.isTidy = false;
    for (const auto& [array, cells] : std::exchange(pages.leaving, {}))
        if (Page* page = pages.PageOf(array)) page->plan.Give(cells);
}

int TextureStore::PageCount() {
    return int(std::ranges::count_if(All().all, [](auto& page) { return page->plan.Taken() > 0; }));
}

void TextureStore::Forget() {
    for (TextureArray* array : Arrays()) array->id = 0;
    auto& pages = All();
    for (const Texture* texture : std::exchange(pages.there, {})) {
        texture->m_array = nullptr;
        texture->m_own.reset();
    }
    pages.unclaimed.clear();
    pages.hidden.clear();
    pages.unfit.clear();
    pages.leaving.clear();
    pages.all.clear();
    pages.blocks.clear();
    ++s_moves;
    hasNew = true;
}

bool TextureStore::UploadWanted(long most) {
    auto& pages = All();
    if (!HasGl() || pages.wanted.empty()) return true;
    ++uploads;
    hasNew = false;
    const auto wanted = std::exchange(pages.wanted, {});
    std::vector<const Texture*> textures(wanted.begin(), wanted.end());
    for (const Texture* texture : textures) {
        if (pages.there.contains(texture)) LetGo(*texture, texture->m_array), ++s_moves;
        SetHalved(*texture, HalvingsFor(texture->m_shown));
    }
    // The same pictures always lie in the same places: their edges would differ a little.
    std::ranges::sort(textures, std::greater(),
                      [](auto* one) { return std::pair(one->m_height >> one->m_halved, one->m_number); });
    auto next = textures.begin();
    for (; next != textures.end() && most > 0; ++next) most -= FindPlace(**next);
    pages.there.insert(textures.begin(), next);
    std::for_each(next, textures.end(), [](const Texture* left) { left->m_array = nullptr; });
    WriteAll({textures.begin(), next});
    return next == textures.end();
}

/// Several threads unpack them while the first ones go up already.
void TextureStore::WriteAll(std::span<const Texture* const> textures) {
    constexpr long WorthAThread = 200 * 200;
    constexpr std::size_t MostHelpers = 3;
    struct Unpacked {
        std::vector<std::uint32_t> pixels;
        std::atomic<bool> isReady = false;
    };
    std::vector<Unpacked> all(textures.size());
    std::atomic<std::size_t> next = 0;
    const auto unpackNext = [&] {
        const std::size_t i = next++;
        if (i >= all.size()) return false;
        all[i].pixels = Unpack(*textures[i]);
        all[i].isReady = true;
        all[i].isReady.notify_one();
        return true;
    };

    long work = 0;
    for (const Texture* texture : textures) work += long(texture->m_width) * texture->m_height;
    std::vector<std::jthread> helpers;
    while (helpers.size() < std::min(MostHelpers, std::size_t(work / WorthAThread)))
        helpers.emplace_back([&] {
            for (bool isLeft = true; isLeft;) isLeft = unpackNext();
        });
    for (std::size_t i = 0; i < all.size(); ++i) {
        while (!all[i].isReady)
            if (!unpackNext()) all[i].isReady.wait(false);
        Write(*textures[i], std::exchange(all[i].pixels, {}));
    }
}

void TextureStore::AddBlock() {
    auto& pages = All();
    const int layers = pages.blocks.empty() ? FirstBlock : OtherBlock;
    TextureArray& block = *pages.blocks.emplace_back(new TextureArray);
    block.Create(PageWidth, PageHeight, layers, 1, GL_LINEAR);
    for (int layer = 0; layer < layers; ++layer) {
        TextureArray& page = pages.all.emplace_back(new Page)->array;
        page.width = PageWidth, page.height = PageHeight;
        page.block = &block, page.id = block.id, page.layer = layer;
    }
}

/// Finds room for it on the first page that has some, or only on those before another one.
bool TextureStore::Place(const Texture& texture, const Page* before) {
    const Frame frame(texture.m_width, texture.m_height, texture.m_halved);
    for (const auto& page : All().all) {
        if (page.get() == before) return false;
        const auto cells = page->plan.Take(frame.Columns(), frame.Rows());
        if (!cells) continue;
        texture.m_array = &page->array;
        texture.m_x = cells->x * Cell + frame.left;
        texture.m_y = cells->y * Cell + frame.top;
        return true;
    }
    return false;
}

/// On a page that is there, or on a new one. Returns the work in pixels: a new block alone is enough for one frame.
long TextureStore::FindPlace(const Texture& texture) {
    const Frame frame(texture.m_width, texture.m_height, texture.m_halved);
    const long work = long(texture.m_width) * texture.m_height;  // most of it is to read the picture
    if (!frame.fitsOnPage) {
        texture.m_own.reset(new TextureArray);
        texture.m_own->Create(frame.width, frame.height, 1, 1, GL_LINEAR);
        texture.m_array = texture.m_own.get();
        texture.m_x = frame.left, texture.m_y = frame.top;
        return work;
    }
    if (Place(texture)) return work;
    MakeRoom();
    if (Place(texture)) return work;
    AddBlock();
    Place(texture);
    return work + WorkOfFrame;
}

Vec4 TextureStore::Edges(const Texture& texture, const Box& pixels) {
    const TextureArray* array = Array(texture);
    const float share = 1 / float(1 << texture.m_halved);
    float upper = pixels.min.y, lower = upper + pixels.size.y;
    if (texture.m_lowestFirst) upper = texture.m_height - upper, lower = texture.m_height - lower;
    const Vec2 from(texture.m_x + pixels.min.x * share, texture.m_y + lower * share);
    const Vec2 to(from.x + pixels.size.x * share, texture.m_y + upper * share), size(array->width, array->height);
    return {from / size, to / size};
}

const Sprite::Packed& TextureStore::PackAnew(const Sprite& sprite) {
    Sprite::Packed& packed = sprite.packed;
    const Vec4 edges = Edges(*sprite.texture, sprite.pixels);
    for (int i = 0; i < 4; ++i) packed.edges[i] = Share16(edges[i]);
    packed.layer = LayerAndSize(*sprite.texture);
    packed.picture = sprite.texture->m_number;
    packed.maskLayer = NoMask;
    if (const Sprite* mask = sprite.mask.get()) {
        const Vec4 corner = Edges(*mask->texture, mask->pixels);
        packed.mask[0] = Share16(corner.x), packed.mask[1] = Share16(corner.y);
        packed.maskLayer = PageLayer(*mask->texture);
    }
    const auto isThere = [](const Sprite& one) { return one.texture->m_array != &All().onItsWay; };
    packed.version = isThere(sprite) && (!sprite.mask || isThere(*sprite.mask)) ? PlacesVersion() : -1;
    return packed;
}

const Texture& TextureStore::White() {
    static auto& white = *new std::shared_ptr<Texture>;
    if (!white) white = Make(8, 8, [] { return Picture(8, 8, Color{}); });
    return *white;
}

const TextureArray* TextureStore::Array(const TextureStack& stack) {
    if (!HasGl() || stack.Count() == 0) return nullptr;
    if (stack.m_array && stack.m_array->id) return stack.m_array.get();
    ++stacks;
    const bool isDrawn = stack.m_slices.empty();
    const Vec2 size =
        isDrawn ? stack.m_sprites[0]->pixels.size : Vec2(stack.m_slices[0].width, stack.m_slices[0].height);
    const int width = int(size.x), height = int(size.y);
    stack.m_array.reset(new TextureArray);
    stack.m_array->Create(width, height, stack.Count(), 1, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_REPEAT);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_REPEAT);
    for (int i = 0; i < stack.Count(); ++i) {
        const Picture drawn = isDrawn ? Read(*stack.m_sprites[i]->texture) : Picture();
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, i, width, height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                        Multiplied(isDrawn ? drawn : stack.m_slices[i]).data());
    }
    return stack.m_array.get();
}

std::shared_ptr<Texture> Texture::Make(Picture picture) {
    if (picture.width < 1 || picture.height < 1 || picture.width > Largest || picture.height > Largest)
        throw std::invalid_argument("a picture of " + std::to_string(picture.width) + " x " +
                                    std::to_string(picture.height) + " pixels can't be drawn");
    const int width = picture.width, height = picture.height;
    return TextureStore::Make(width, height, [picture = std::move(picture)] { return picture; });
}

Texture::Texture(int width, int height) : m_width(width), m_height(height) {
    static std::uint32_t made = 0;
    m_number = ++made;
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

std::optional<Picture> sprites::Pixels(const std::string& name) {
    const auto sprite = FindShown(name);
    const PixelSource read = sprite ? TextureStore::SourceOf(*sprite->texture) : nullptr;
    std::optional<Picture> picture;
    if (read) Guarded("a picture", [&] { picture = read(); });
    return picture;
}

}  // namespace engine
