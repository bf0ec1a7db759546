#include "engine/render/texture_store.h"

#include <atomic>
#include <cmath>
#include <thread>
#include <tuple>
#include <unordered_set>
#include <utility>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/gl.h"

namespace engine {

struct TextureStore::Page {
    TextureArray array;
    PagePlan plan;
};

namespace {

using Page = TextureStore::Page;

constexpr int PageWidth = TextureStore::PageWidth, PageHeight = TextureStore::PageHeight;
constexpr int Cell = PageWidth / PagePlan::Columns;
static_assert(PagePlan::Rows * Cell == PageHeight);

struct Pages {
    Pages() { onItsWay.width = PageWidth, onItsWay.height = PageHeight; }

    std::vector<std::unique_ptr<TextureArray>> blocks;
    std::vector<std::unique_ptr<Page>> all;     // of all blocks, in their order
    TextureArray onItsWay;                      // stands for the page of what is wanted
    std::unordered_set<const Texture*> there;   // on some page, or in an array of their own
    std::unordered_set<const Texture*> wanted;  // and those that are a misfit
    bool hasUnfit = false;                      // some that are drawn should get another size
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

/// Nobody sees that a picture lies there a little smaller than it is shown.
float SharpUpTo(int halved) { return 1.3f / float(1 << halved); }

int HalvingsFor(float scale) {
    int halved = 0;
    while (halved < TextureStore::MostHalved && scale > 0 && scale <= SharpUpTo(halved + 1)) ++halved;
    return halved;
}

}  // namespace

std::shared_ptr<Texture> TextureStore::Make(int width, int height, PixelSource read) {
    hasNew = true;
    return std::shared_ptr<Texture>(new Texture(width, height, std::move(read)));
}

/// A picture that can't be unpacked stays empty; the others go on.
Picture TextureStore::Read(const Texture& texture) {
    Picture picture;
    Guarded("a picture", [&] { picture = texture.m_read(); });
    if (picture.width == texture.m_width && picture.height == texture.m_height) return picture;
    return Picture(texture.m_width, texture.m_height);
}

// --- What is drawn

/// Somebody draws it, for the first time since the last look.
void TextureStore::Claim(const Texture& texture) {
    Stay& stay = texture.m_stay;
    if (stay.state == State::Away) {
        stay.array = &All().onItsWay;
        return Want(texture, State::Wanted);
    }
    stay.state = State::Shown;
    All().hasUnfit |= stay.fitting >= 0;
}

void TextureStore::Want(const Texture& texture, State as) {
    texture.m_stay.state = as;
    All().wanted.insert(&texture);
    if (isHurried) UploadWanted();
}

bool TextureStore::UploadWanted(long most) {
    auto& pages = All();
    if (!HasGl() || pages.wanted.empty()) return true;
    ++uploads;
    hasNew = false;
    const auto wanted = std::exchange(pages.wanted, {});
    std::vector<const Texture*> textures(wanted.begin(), wanted.end());
    for (const Texture* texture : textures) {
        if (texture->m_stay.state == State::Misfit) Leave(*texture), ++s_moves;
        SetHalved(*texture, HalvingsFor(texture->m_stay.shown));
    }
    // The same pictures always lie in the same places: their edges would differ a little.
    std::ranges::sort(textures, std::greater(),
                      [](auto* one) { return std::pair(one->m_height >> one->m_stay.halved, one->m_number); });
    auto next = textures.begin();
    for (; next != textures.end() && most > 0; ++next) {
        most -= FindPlace(**next);
        (*next)->m_stay.state = State::Shown;
        pages.there.insert(*next);
    }
    std::for_each(next, textures.end(), [](const Texture* left) { left->m_stay.state = State::Away; });
    WriteAll({textures.begin(), next});
    return next == textures.end();
}

/// As it will lie on its page. Any thread may ask for it.
std::vector<std::uint32_t> TextureStore::Unpack(const Texture& texture) {
    const Picture picture = Read(texture);
    auto& shape = texture.m_stay.shape;
    if (!shape) shape = std::make_shared<PictureShape>(PictureShape::Of(picture));
    return OnPage(texture).Pixels(picture);
}

void TextureStore::Write(const Texture& texture, const std::vector<std::uint32_t>& pixels) {
    const PagePicture picture = OnPage(texture);
    const Stay& stay = texture.m_stay;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, stay.array->id);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, stay.x - picture.left, stay.y - picture.top, stay.array->layer,
                    picture.width, picture.height, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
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

// --- What isn't drawn any more

void TextureStore::Free(const Texture& texture) {
    const State state = texture.m_stay.state;
    if (state == State::Away || state == State::Painted) return;
    All().wanted.erase(&texture);
    if (All().there.erase(&texture)) LeavePlace(texture);
}

/// It can be made again from its source.
void TextureStore::Leave(const Texture& texture) {
    All().there.erase(&texture);
    LeavePlace(texture);
    texture.m_stay.state = State::Away;
    texture.m_stay.fitting = -1;
}

void TextureStore::LeavePlace(const Texture& texture) {
    Stay& stay = texture.m_stay;
    if (stay.own) return stay.own.reset();
    All().leaving.push_back({stay.array, CellsOf(texture)});
}

void TextureStore::LetGoOfUnseen(double patience, long smallest) {
    const double now = clock::UnscaledNow();
    static std::vector<const Texture*> gone;
    gone.clear();
    for (const Texture* texture : All().there) {
        const bool isSmall = long(texture->m_width) * texture->m_height < smallest;
        const bool isUnseen = texture->m_stay.state == State::Unseen;
        if (isUnseen && !isSmall && std::abs(now - texture->m_stay.unseenSince) >= patience) gone.push_back(texture);
    }
    for (const Texture* texture : gone) Leave(*texture), ++s_moves;
}

/// Everything that can be made again has to be claimed by a drawing after each look.
void TextureStore::LookRound() {
    constexpr double Patience = 6, LessPatience = 2, BetweenLooks = 0.5;
    constexpr long Large = 100 * 100;  // eyes that blink and waving hands may stay
    auto& pages = All();
    const double now = clock::UnscaledNow();
    if (!isTight && std::abs(now - pages.lastLook) < BetweenLooks) return;
    LetGoOfUnseen(isTight ? 0 : Patience);
    if (pages.blocks.size() > 1) LetGoOfUnseen(LessPatience, Large);
    pages.lastLook = now;
    AskWhoDraws();
}

void TextureStore::AskWhoDraws() {
    for (const Texture* texture : All().there) {
        if (texture->m_stay.state != State::Shown) continue;
        NoteTooLarge(*texture);
        texture->m_stay.state = State::Unseen;
        texture->m_stay.unseenSince = clock::UnscaledNow();
    }
}

void TextureStore::KeepHidden(bool on) {
    bool didKeep = false;
    for (const Texture* texture : All().there) didKeep |= texture->m_stay.state == State::Kept;
    if (on == didKeep) return;
    const State from = on ? State::Shown : State::Kept, to = on ? State::Kept : State::Shown;
    for (const Texture* texture : All().there)
        if (texture->m_stay.state == from) texture->m_stay.state = to;
    if (!on) AskWhoDraws();  // what hid the others was kept too
}

void TextureStore::Forget() {
    TextureArray::ForgetAll();
    auto& pages = All();
    for (const Texture* texture : std::exchange(pages.there, {})) {
        Stay& stay = texture->m_stay;
        stay.state = stay.state == State::Misfit ? State::Wanted : State::Away;
        stay.array = &pages.onItsWay;
        stay.own.reset();
        stay.fitting = -1;
    }
    pages.leaving.clear();
    pages.all.clear();
    pages.blocks.clear();
    ++s_moves;
    hasNew = true;
}

// --- How large it lies there

/// So large it lies on its page from now on.
void TextureStore::SetHalved(const Texture& texture, int halved) {
    Stay& stay = texture.m_stay;
    stay.halved = std::int8_t(halved);
    stay.fitting = -1;
    stay.sharp = halved > 0 ? SharpUpTo(halved) : Stay::Always;
    stay.neededAt = clock::UnscaledNow();
}

void TextureStore::NoteBlurred(const Texture& texture) {
    constexpr float GoesOn = 1.5f;  // what grows is seldom there yet
    Stay& stay = texture.m_stay;
    if (stay.state == State::Away || stay.state == State::Wanted) return;
    Array(texture);
    if (isExact) return Want(texture, State::Misfit);
    stay.fitting = std::int8_t(HalvingsFor(GoesOn * stay.shown));
    All().hasUnfit = true;
}

/// Whoever looks at it from afar may soon come back: that takes patience.
void TextureStore::NoteTooLarge(const Texture& texture) {
    constexpr double Patience = 2, LessPatience = 1;
    Stay& stay = texture.m_stay;
    const double now = clock::UnscaledNow();
    const int halved = HalvingsFor(1.1f * std::exchange(stay.shown, 0.f));
    if (halved <= stay.halved)
        stay.neededAt = now;
    else if (stay.fitting < 0 && std::abs(now - stay.neededAt) > (All().blocks.size() > 1 ? LessPatience : Patience))
        stay.fitting = std::int8_t(halved);
}

void TextureStore::FitNow(const std::function<void()>& look) {
    AskWhoDraws();
    look();
    for (const Texture* texture : std::vector(All().there.begin(), All().there.end()))
        if (texture->m_stay.shown > 0 && HalvingsFor(texture->m_stay.shown) > texture->m_stay.halved)
            Want(*texture, State::Misfit);
    UploadWanted();
}

/// What is shown larger than it lies on its page comes first, and of this what covers most of the screen.
bool TextureStore::Fit() {
    constexpr long Most = PageWidth * PageHeight / 2;
    auto& pages = All();
    if (!pages.hasUnfit) return false;
    std::vector<const Texture*> unfit;  // the others have time until they are drawn again
    for (const Texture* texture : pages.there)
        if (texture->m_stay.fitting >= 0 && IsClaimed(texture->m_stay)) unfit.push_back(texture);
    std::ranges::sort(unfit, std::greater(), [](auto* texture) {
        const Stay& stay = texture->m_stay;
        return std::tuple(stay.fitting < stay.halved, long(texture->m_width) * texture->m_height >> 2 * stay.fitting,
                          texture->m_number);
    });
    pages.hasUnfit = false;
    long work = 0;
    for (const Texture* texture : unfit) {
        Stay& stay = texture->m_stay;
        if (work > Most) {
            pages.hasUnfit = true;
            break;
        }
        const int halved = std::min(int(std::exchange(stay.fitting, std::int8_t(-1))), HalvingsFor(stay.shown));
        if (halved == stay.halved) continue;  // somebody came closer in the meantime
        LeavePlace(*texture);
        GiveBack();
        SetHalved(*texture, halved);
        work += FindPlace(*texture);
        Write(*texture, Unpack(*texture));
        ++s_moves;
    }
    return work > 0;
}

// --- Pages

void TextureStore::CleanUp() {
    const bool isBusy = Fit();
    LookRound();
    GiveBack();
    TextureArray::CleanUp();
    if (!isBusy) Tidy();
    DropABlock();
}

PagePicture TextureStore::OnPage(const Texture& texture) {
    return {texture.m_width, texture.m_height, texture.m_stay.halved};
}

PagePlan::Cells TextureStore::CellsOf(const Texture& texture) {
    const PagePicture picture = OnPage(texture);
    return {(texture.m_stay.x - picture.left) / Cell, (texture.m_stay.y - picture.top) / Cell,
            (picture.width + Cell - 1) / Cell, (picture.height + Cell - 1) / Cell};
}

/// Finds room for it on the first page that has some, or only on those before another one.
bool TextureStore::Place(const Texture& texture, const Page* before) {
    const PagePicture picture = OnPage(texture);
    for (const auto& page : All().all) {
        if (page.get() == before) return false;
        const auto cells = page->plan.Take((picture.width + Cell - 1) / Cell, (picture.height + Cell - 1) / Cell);
        if (!cells) continue;
        texture.m_stay.array = &page->array;
        texture.m_stay.x = cells->x * Cell + picture.left;
        texture.m_stay.y = cells->y * Cell + picture.top;
        return true;
    }
    return false;
}

/// On a page that is there, or on a new one. Returns the work in pixels: a new block alone is enough for one frame.
long TextureStore::FindPlace(const Texture& texture) {
    const PagePicture picture = OnPage(texture);
    const long work = long(texture.m_width) * texture.m_height;  // most of it is to read the picture
    if (!picture.fitsOnPage) {
        Stay& stay = texture.m_stay;
        stay.own.reset(new TextureArray);
        stay.own->Create(picture.width, picture.height, 1, 1, GL_LINEAR);
        stay.array = stay.own.get();
        stay.x = picture.left, stay.y = picture.top;
        return work;
    }
    if (Place(texture)) return work;
    MakeRoom();
    if (Place(texture)) return work;
    AddBlock();
    Place(texture);
    return work + WorkOfFrame;
}

/// Before another page is added, what nobody draws any more goes at once: no list shows it.
void TextureStore::MakeRoom() {
    constexpr double Patience = 0.2;
    auto& pages = All();
    auto leaving = std::exchange(pages.leaving, {});  // these may still be on a list
    LetGoOfUnseen(Patience);
    GiveBack();
    pages.leaving = std::move(leaving);
}

void TextureStore::GiveBack() {
    auto& pages = All();
    if (!pages.leaving.empty()) pages.isTidy = false;
    for (const auto& [array, cells] : std::exchange(pages.leaving, {}))
        if (Page* page = pages.PageOf(array)) page->plan.Give(cells);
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
            if (texture->m_stay.array != &(*page)->array) continue;
            const PagePlan::Cells cells = CellsOf(*texture);
            if (!Place(*texture, page->get())) continue;
            (*page)->plan.Give(cells);
            Write(*texture, Unpack(*texture));
            ++s_moves;
            if ((moved += long(texture->m_width) * texture->m_height) > Most) return;
        }
    pages.isTidy = moved == 0;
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

int TextureStore::PageCount() {
    return int(std::ranges::count_if(All().all, [](auto& page) { return page->plan.Taken() > 0; }));
}

// --- Places, as quads tell them

Vec4 TextureStore::Edges(const Texture& texture, const Box& pixels) {
    const TextureArray* array = Array(texture);
    const Stay& stay = texture.m_stay;
    const float share = 1 / float(1 << stay.halved);
    float upper = pixels.min.y, lower = upper + pixels.size.y;
    if (stay.state == State::Painted) upper = texture.m_height - upper, lower = texture.m_height - lower;
    const Vec2 from(stay.x + pixels.min.x * share, stay.y + lower * share);
    const Vec2 to(from.x + pixels.size.x * share, stay.y + upper * share), size(array->width, array->height);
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
    const auto isThere = [](const Sprite& one) { return one.texture->m_stay.state != State::Wanted; };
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

}  // namespace engine
