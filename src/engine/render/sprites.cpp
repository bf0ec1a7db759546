/*
 * Keeps sprites by name and derives further pictures from them. Add turns an owner's list into
 * sprites, ties each to its `.line` and `.mask` companions and enters them in known, where Find,
 * Rim and Pixels look; Remove takes an owner's entries out. Shadows, rims and stacked pairs are
 * handed to TextureStore as functions, so their pixels are computed when such a function is
 * called. Add and Remove raise version, by which holders of a sprite see that they must look
 * again.
 */
#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "engine/base/log.h"
#include "engine/base/supply.h"
#include "engine/render/sprite_source.h"
#include "engine/render/texture_store.h"
#include "engine/scene/world.h"

namespace engine::sprites {
namespace {

struct Known {
    std::string owner;
    std::shared_ptr<Sprite> sprite;
    SpriteRef rim;  // once somebody drew it
};
// A name that is added again replaces the earlier entry, whoever owned it, and drops its rim.
std::map<std::string, Known, std::less<>> known;
int version = 0;
// Names already warned about, so that a picture looked for again and again is logged once between
// resets.
std::set<std::string> missed;
const world::OnReset onReset([] { missed.clear(); });

constexpr float ShadowUnits = 6;  // drawn units in one pixel of a soft shadow
// The blur reaches 2 pixels, so the outermost ring stays at 0. Soften relies on it: its pass along
// the rows runs on over their ends.
constexpr int ShadowAir = 3;      // pixels round it, for the blur

int ShadowStep(const SpriteInfo& line) { return std::max(1, int(ShadowUnits * line.scale)); }
// Rounded up, with air on both sides: 100 pixels at scale 1 have a step of 6, which gives 17 + 6 =
// 23.
glm::ivec2 ShadowSize(const SpriteInfo& line) {
    const int step = ShadowStep(line);
    return (glm::ivec2(line.w, line.h) + step - 1) / step + 2 * ShadowAir;
}

/// The silhouette of a figure's part, small and blurred.
Picture Soften(const Picture& line, int step, glm::ivec2 size) {
    Picture soft(size.x, size.y);
    std::vector<int> alpha(std::size_t(soft.width) * soft.height), smoothed(alpha.size());
    for (int y = 0; y < line.height; ++y) {
        int* sum = &alpha[std::size_t(y / step + ShadowAir) * soft.width + ShadowAir];
        const std::uint8_t* pixel = &line.pixels[std::size_t(y) * line.width * 4 + 3];
        for (int x = 0; x < line.width; ++sum)
            for (const int end = std::min(x + step, line.width); x < end; ++x, pixel += 4) *sum += *pixel;
    }
    // Blocks that the picture's edge cuts off are divided by their full area too, so they come out
    // paler.
    for (int& sum : alpha) sum /= step * step;
    for (int round = 0; round < 2; ++round)
        for (const int along : {1, soft.width}) {
            // Weights of 1, 2, 1 with both neighbours, first along the rows, then down the
            // columns; the added 2 rounds to the nearest. What the loop skips at both ends lies in
            // the air and is 0 in both buffers.
            for (std::size_t i = std::size_t(along); i + along < alpha.size(); ++i)
                smoothed[i] = (alpha[i - along] + 2 * alpha[i] + alpha[i + along] + 2) / 4;
            std::swap(alpha, smoothed);
        }
    for (std::size_t i = 0; i < alpha.size(); ++i) soft.pixels[i * 4 + 3] = std::uint8_t(std::min(alpha[i], 255));
    return soft;
}

SpriteRef SoftShadow(const Packed& line) {
    const int step = ShadowStep(line.info);
    const glm::ivec2 size = ShadowSize(line.info);
    auto shadow = std::make_shared<Sprite>(*Sprite::Of(
        TextureStore::Make(size.x, size.y, [read = line.read, step, size] { return Soften(read(), step, size); })));
    shadow->scale = line.info.scale / float(step);
    const Vec2 full(line.info.w, line.info.h);
    const Vec2 pivot = Vec2(line.info.pivotX, line.info.pivotY) * full;  // from the lower left corner
    // What the shadow has to the left of the line and under it: the air, and below also what
    // rounding up added. For 100 by 100 pixels and a step of 6 that is 18 and 138 - 18 - 100 = 20.
    const Vec2 below(ShadowAir * step, float(size.y * step - ShadowAir * step) - full.y);
    shadow->pivot = (pivot + below) / (Vec2(size) * float(step));
    return shadow;
}

constexpr float RimUnits = 11;

/// The silhouette moved once round in a circle.
Picture Grow(const Picture& line, float radius, int air) {
    const int width = line.width + 2 * air, height = line.height + 2 * air;
    std::vector<std::uint8_t> from(std::size_t(line.width) * line.height), grown(std::size_t(width) * height);
    for (std::size_t i = 0; i < from.size(); ++i) from[i] = line.pixels[i * 4 + 3];
    for (int down = -air; down <= air; ++down)
        for (int right = -air; right <= air; ++right) {
            const float far = std::hypot(float(right), float(down));
            // The circle's edge is softened over one pixel: with a radius of 11, a move of 10.5
            // counts in full, one of 11 half and one of 11.5 not at all.
            const int share = int(256 * std::clamp(radius + 0.5f - far, 0.f, 1.f));
            // Moves well inside the circle can be left out as long as the silhouette is in one
            // piece and more than two radii across: those along the edge then cover its middle
            // too.
            if (share == 0 || far < radius - 1) continue;
            for (int y = 0; y < line.height; ++y) {
                const std::uint8_t* in = &from[std::size_t(y) * line.width];
                std::uint8_t* out = &grown[std::size_t(y + air + down) * width + air + right];
                for (int x = 0; x < line.width; ++x) out[x] = std::max(out[x], std::uint8_t(in[x] * share >> 8));
            }
        }
    Picture rim(width, height, Color::Hex(0xFFF9EE));
    for (std::size_t i = 0; i < grown.size(); ++i) rim.pixels[i * 4 + 3] = grown[i];
    return rim;
}

/// One below the other: a coat and its mask must share a page.
constexpr int Gap = 8;
Picture Stacked(const Picture& upper, const Picture& lower) {
    Picture both(std::max(upper.width, lower.width), upper.height + Gap + lower.height);
    const auto lay = [&](const Picture& picture, int top) {
        for (int y = 0; y < picture.height; ++y)
            std::copy_n(&picture.pixels[std::size_t(y) * picture.width * 4], picture.width * 4,
                        &both.pixels[std::size_t(y + top) * both.width * 4]);
    };
    lay(upper, 0);
    lay(lower, upper.height + Gap);
    return both;
}

std::shared_ptr<Sprite> Make(const SpriteInfo& info) {
    auto sprite = std::make_shared<Sprite>();
    sprite->name = info.name;
    sprite->pixels = {Vec2(0), Vec2(info.w, info.h)};
    sprite->pivot = {info.pivotX, info.pivotY};
    sprite->scale = info.scale > 0 ? info.scale : 1;
    sprite->border = {info.left, info.bottom, info.right, info.top};
    sprite->air = {info.airLeft, info.airBottom, info.airRight, info.airTop};
    return sprite;
}

// The returned source shares the page and keeps it alive. The rectangle in `info` must lie within
// the page, as its rows are copied straight from there.
PixelSource Cut(std::shared_ptr<const Picture> page, const SpriteInfo& info) {
    return [page = std::move(page), info] {
        Picture picture(info.w, info.h);
        for (int y = 0; y < info.h; ++y)
            std::copy_n(&page->pixels[(std::size_t(info.y + y) * page->width + info.x) * 4], info.w * 4,
                        &picture.pixels[std::size_t(y) * info.w * 4]);
        return picture;
    };
}

}  // namespace

void Add(const std::string& owner, std::vector<Picture> pages, const std::vector<SpriteInfo>& list) {
    std::vector<std::shared_ptr<const Picture>> shared;
    for (Picture& page : pages) shared.push_back(std::make_shared<Picture>(std::move(page)));
    std::vector<Packed> packed;
    for (const SpriteInfo& info : list) {
        const bool hasPage = info.page >= 0 && info.page < int(shared.size());
        if (hasPage)
            packed.push_back({info, Cut(shared[info.page], info)});
        else
            log::Error("Sprite " + info.name + " of " + owner + " lies on page " + std::to_string(info.page) +
                       ", which is missing");
    }
    Add(owner, packed);
}

void Add(const std::string& owner, const std::vector<Packed>& list) {
    struct Made {
        const Packed* from;
        std::shared_ptr<Sprite> sprite;
    };
    // The keys point into the names in `list`, which outlives this map. Of two entries with one
    // name the later stands.
    std::map<std::string_view, Made> made;
    for (const Packed& one : list) made[one.info.name] = {&one, Make(one.info)};
    const auto find = [&](const std::string& name) {
        const auto found = made.find(name);
        return found == made.end() ? nullptr : &found->second;
    };
    for (auto& [name, one] : made) {
        if (name.ends_with(".mask") || name.ends_with(".line")) continue;
        if (Made* line = find(std::string(name) + ".line")) {
            one.sprite->line = line->sprite;
            one.sprite->shadow = SoftShadow(*line->from);
        }
        if (Made* mask = find(std::string(name) + ".mask")) {
            const SpriteInfo &upper = one.from->info, &lower = mask->from->info;
            // The size and the mask's place must agree with Stacked: below a coat 60 high the mask
            // starts at row 68.
            one.sprite->texture = mask->sprite->texture = TextureStore::Make(
                std::max(upper.w, lower.w), upper.h + Gap + lower.h,
                [coat = one.from->read, mask = mask->from->read] { return Stacked(coat(), mask()); });
            mask->sprite->pixels.min.y = float(upper.h + Gap);
            one.sprite->mask = mask->sprite;
        }
    }
    // Comes after the pairing, since a coat and its mask have their texture by then; the others
    // get one of their own. Companions are entered as well, so that Rim finds a line by its name.
    for (auto& [name, one] : made) {
        const SpriteInfo& info = one.from->info;
        if (!one.sprite->texture) one.sprite->texture = TextureStore::Make(info.w, info.h, one.from->read);
        known[std::string(name)] = {owner, one.sprite};
    }
    ++version;
}

void Remove(const std::string& owner) {
    std::erase_if(known, [&](const auto& entry) { return entry.second.owner == owner; });
    ++version;
}

SpriteRef Find(const std::string& name) {
    auto found = known.find(name);
    // Fetching may add the sprite to known, so the search is repeated.
    if (found == known.end() && supply::Fetch(supply::Kind::Sprite, name)) found = known.find(name);
    return found == known.end() ? nullptr : found->second.sprite;
}

// Made at the first call and kept in the line's entry, so it goes when the owner is removed or the
// name is added again.
SpriteRef Rim(const Sprite& line) {
    const auto found = known.find(line.name);
    if (found == known.end()) return nullptr;
    SpriteRef& rim = found->second.rim;
    if (rim) return rim;
    const float radius = RimUnits * line.scale;
    const int air = int(std::ceil(radius + 0.5f));
    const Vec2 size = line.pixels.size, grown = size + 2.f * float(air);
    auto made = std::make_shared<Sprite>(*Sprite::Of(TextureStore::Make(
        int(grown.x), int(grown.y), [read = TextureStore::SourceOf(*found->second.sprite->texture), radius, air] {
            return Grow(read(), radius, air);
        })));
    made->scale = line.scale;
    // Keeps the pivot on the same point of the figure: with a width of 100 and 12 pixels of air on
    // each side, 0 becomes 12 / 124, about 0.1.
    made->pivot = (line.pivot * size + float(air)) / grown;
    return rim = made;
}

SpriteRef FindShown(const std::string& name) {
    auto found = Find(name);
    if (!found && missed.insert(name).second) log::Warning("There is no picture '" + name + "'");
    return found;
}

std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (auto& [name, entry] : known) names.push_back(name);
    return names;
}

int Version() { return version; }

std::optional<Picture> Pixels(const std::string& name) {
    const auto sprite = FindShown(name);
    const PixelSource read = sprite ? TextureStore::SourceOf(*sprite->texture) : nullptr;
    std::optional<Picture> picture;
    // The picture is set only once `read` has returned, so a read that fails leaves none.
    if (read) Guarded("a picture", [&] { picture = read(); });
    return picture;
}

}  // namespace engine::sprites
