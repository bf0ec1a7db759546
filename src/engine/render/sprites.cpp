#include <algorithm>
#include <map>
#include <set>

#include "engine/base/log.h"
#include "engine/base/supply.h"
#include "engine/render/gl.h"
#include "engine/render/texture.h"
#include "engine/scene/world.h"

namespace engine::sprites {
namespace {

struct Known {
    std::string owner;
    std::shared_ptr<Sprite> sprite;
};
std::map<std::string, Known, std::less<>> known;
int version = 0;
std::set<std::string> missed;
const world::OnReset onReset([] { missed.clear(); });

/// The silhouette of a figure's part, small and blurred, with room for the blur round it.
SpriteRef SoftShadow(const Sprite& line, const Picture& page) {
    constexpr float DrawnUnits = 6;  // of one of its pixels
    constexpr int Air = 3;
    const int step = std::max(1, int(DrawnUnits * line.scale));
    const int left = int(line.pixels.min.x), top = int(line.pixels.min.y);
    const int right = int(line.pixels.max().x), lower = int(line.pixels.max().y);
    Picture soft((right - left + step - 1) / step + 2 * Air, (lower - top + step - 1) / step + 2 * Air);
    std::vector<int> alpha(std::size_t(soft.width) * soft.height), smoothed(alpha.size());
    for (int y = top; y < lower; ++y) {
        int* sum = &alpha[std::size_t((y - top) / step + Air) * soft.width + Air];
        const std::uint8_t* pixel = &page.pixels[(std::size_t(y) * page.width + left) * 4 + 3];
        for (int x = left; x < right; ++sum)
            for (const int end = std::min(x + step, right); x < end; ++x, pixel += 4) *sum += *pixel;
    }
    for (int& sum : alpha) sum /= step * step;
    for (int round = 0; round < 2; ++round)
        for (const int along : {1, soft.width}) {
            for (std::size_t i = std::size_t(along); i + along < alpha.size(); ++i)
                smoothed[i] = (alpha[i - along] + 2 * alpha[i] + alpha[i + along] + 2) / 4;
            std::swap(alpha, smoothed);
        }
    for (std::size_t i = 0; i < alpha.size(); ++i) soft.pixels[i * 4 + 3] = std::uint8_t(std::min(alpha[i], 255));

    auto shadow = std::make_shared<Sprite>(*Sprite::Of(Texture::Make(soft)));
    shadow->scale = line.scale / float(step);
    const Vec2 pivot = line.pivot * line.pixels.size;  // from the lower left corner
    const Vec2 below(Air * step, soft.height * step - Air * step - line.pixels.size.y);
    shadow->pivot = (pivot + below) / (Vec2(soft.width, soft.height) * float(step));
    return shadow;
}

}  // namespace

void Add(const std::string& owner, std::vector<Picture> pages, const std::vector<SpriteInfo>& list) {
    struct Made {
        std::shared_ptr<Sprite> sprite;
        std::size_t page;
    };
    std::map<std::string, Made> made;
    for (const SpriteInfo& info : list) {
        if (info.page < 0 || info.page >= int(pages.size())) {
            log::Error("Sprite " + info.name + " of " + owner + " lies on page " + std::to_string(info.page) +
                       ", which is missing");
            continue;
        }
        auto sprite = std::make_shared<Sprite>();
        sprite->name = info.name;
        sprite->pixels = {Vec2(info.x, info.y), Vec2(info.w, info.h)};
        sprite->pivot = {info.pivotX, info.pivotY};
        sprite->scale = info.scale > 0 ? info.scale : 1;
        sprite->border = {info.left, info.bottom, info.right, info.top};
        sprite->air = {info.airLeft, info.airBottom, info.airRight, info.airTop};
        made[info.name] = {std::move(sprite), std::size_t(info.page)};
    }
    for (auto& [name, one] : made) {
        if (name.ends_with(".mask") || name.ends_with(".line")) continue;
        if (auto mask = made.find(name + ".mask"); mask != made.end()) one.sprite->mask = mask->second.sprite;
        if (auto line = made.find(name + ".line"); line != made.end()) {
            one.sprite->line = line->second.sprite;
            one.sprite->shadow = SoftShadow(*line->second.sprite, pages[line->second.page]);
        }
    }
    std::vector<std::shared_ptr<Texture>> textures;
    for (Picture& page : pages) textures.push_back(Texture::Make(std::move(page)));
    for (auto& [name, one] : made) one.sprite->texture = textures[one.page];
    for (auto& [name, one] : made) {
        Known& entry = known[name];
        // Added once more because the screen has lost them: whoever holds one sees its new pixels.
        if (entry.sprite && entry.owner == owner)
            *entry.sprite = *one.sprite;
        else
            entry = {owner, one.sprite};
    }
    ++version;
}

void Remove(const std::string& owner) {
    std::erase_if(known, [&](const auto& entry) { return entry.second.owner == owner; });
    ++version;
}

SpriteRef Find(const std::string& name) {
    auto found = known.find(name);
    if (found == known.end() && supply::Fetch(supply::Kind::Sprite, name)) found = known.find(name);
    return found == known.end() ? nullptr : found->second.sprite;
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
void LookAgain() { ++version; }

}  // namespace engine::sprites
