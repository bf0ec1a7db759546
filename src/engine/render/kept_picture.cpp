#include "engine/render/kept_picture.h"

#include <algorithm>
#include <utility>

#include "engine/render/draw_list.h"
#include "engine/render/gl.h"
#include "engine/render/painter.h"
#include "engine/render/render_texture.h"

namespace engine {
namespace {

constexpr int TileSize = 16;        // pixels
constexpr int PatchSize = 16;       // tiles, at most: each patch costs calls, but of a small one more can be left out
constexpr int WorthACall = 10'000;  // pixels that are hidden

struct Tile {
    std::uint64_t sum = 0;
    int first = 0;  // of all quads in their order: those before it are hidden
};

/// All tiles that an area touches.
Area Touched(const Area& area) {
    return {area.left / TileSize, area.low / TileSize, (area.right + TileSize - 1) / TileSize,
            (area.high + TileSize - 1) / TileSize};
}

Area Pixels(const Area& tiles) {
    return {tiles.left * TileSize, tiles.low * TileSize, tiles.right * TileSize, tiles.high * TileSize};
}

/// One picture on its way to the graphics side.
struct Work {
    int across = 0, down = 0;
    std::vector<Tile> tiles;
    std::vector<Call> calls;
    std::vector<Quad> quads;

    Tile& At(int x, int y) { return tiles[std::size_t(y * across + x)]; }

    void Lay(const Trace& trace, int number) {
        const Area shown = Touched(trace.shown), &hides = trace.hides;
        const Area hidden = hides.IsEmpty()
                                ? Area{}
                                : Area{(hides.left + TileSize - 1) / TileSize, (hides.low + TileSize - 1) / TileSize,
                                       hides.right / TileSize, hides.high / TileSize};
        for (int y = shown.low; y < shown.high; ++y) {
            const bool isHidden = y >= hidden.low && y < hidden.high;
            for (int x = shown.left; x < shown.right; ++x) {
                Tile& tile = At(x, y);
                if (isHidden && x >= hidden.left && x < hidden.right) tile = {1, number};
                tile.sum = Mix(tile.sum, trace.sum);
            }
        }
    }

    /// Up to which tiles this part of a thing isn't hidden by others.
    Area Seen(const Area& part, int number) {
        if (part.IsEmpty()) return {};
        const Area touched = Touched(part);
        Area seen{across, down, 0, 0};
        for (int y = touched.low; y < touched.high; ++y)
            for (int x = touched.left; x < touched.right; ++x)
                if (At(x, y).first <= number) seen.Include(x, y);
        return seen.IsEmpty() ? Area{} : Pixels(seen).Meet(part);
    }
};

Work& Now() {
    static auto* work = new Work;
    return *work;
}

}  // namespace

/// Gives each thing, a quad or the three corners of a triangle, the sum of all that it looks like. Returns that of all.
std::uint64_t KeptPicture::Sum(DrawList& list) {
    const std::uint64_t view = SumOf(list.m_view, 1);
    std::uint64_t all = view;
    list.m_traces.assign(list.m_quads.size(), {});
    for (const Run& run : list.m_runs) {
        std::uint64_t state = Mix(view, reinterpret_cast<std::uintptr_t>(run.effect) + std::uint64_t(run.kind));
        for (const TextureArray* texture : run.textures) state = Mix(state, texture ? texture->version : 0);
        if (run.clip >= 0) state = SumOf(list.m_clips[std::size_t(run.clip)], state);
        all = Mix(all, run.key);
        for (std::uint32_t i = run.first; i < run.first + run.count; ++i) {
            Quad quad = list.m_quads[i];
            std::uint64_t sum = run.effect ? Mix(state, MaterialStore::Sum(quad.material)) : state;
            quad.material = 0;  // its row may be another one
            sum = SumOf(quad, sum);
            all = Mix(all, sum);
            Trace& thing = list.m_traces[i - (i - run.first) % run.Step()];
            thing.sum = Mix(thing.sum, sum);
        }
    }
    return all;
}

/// Calls `use` with each thing and its number, in the order in which they are drawn.
template <class Use>
void ForEach(std::span<const Run* const> runs, int& number, Use use) {
    for (const Run* run : runs)
        for (std::uint32_t i = run->first; i < run->first + run->count; i += run->Step()) use(i, number++);
}

/// All that can be seen in this part of the picture.
void KeptPicture::Redraw(std::span<const Layer> layers, const Area& part) {
    Work& work = Now();
    Color ground{0, 0, 0, 0};
    for (const Layer& layer : layers) ground = layer.ground.value_or(ground);
    work.calls.push_back({part, ground});
    int number = 0, turn = 0;
    for (const Layer& layer : layers) {
        const DrawList& list = *layer.list;
        for (const Run* run : list.m_order) {
            ++turn;
            const Area whole = run->clip < 0 ? part : part.Meet(list.AreaOf(run->clip));
            ForEach({&run, 1}, number, [&](std::uint32_t thing, int place) {
                const Area shown = list.m_traces[thing].shown.Meet(part), seen = work.Seen(shown, place);
                if (seen.IsEmpty()) return;
                // A large thing of which little is left, such as the hills behind the grass, is worth a call of its
                // own.
                const Area area = shown.Size() - seen.Size() > WorthACall ? seen : whole;
                const Call& last = work.calls.back();
                if (last.list != &list || !last.run->SameState(*run) || last.area != area)
                    work.calls.push_back({area, {}, &list, run, turn, std::uint32_t(work.quads.size())});
                work.calls.back().count += run->Step();
                work.quads.insert(work.quads.end(), &list.m_quads[thing], &list.m_quads[thing] + run->Step());
            });
        }
    }
}

bool KeptPicture::Draw(std::span<const Layer> layers, const Canvas2D& canvas) {
    MaskTexture::UploadAll();
    for (const Layer& layer : layers) layer.list->MakeLevels();
    std::uint64_t sum = SumOf(canvas.size, 1);
    for (const Layer& layer : layers) sum = Mix(layer.ground ? SumOf(*layer.ground, sum) : sum, Sum(*layer.list));
    if (std::exchange(m_sum, sum) == sum && !m_sums.empty()) return false;

    Work& work = Now();
    const Area all{0, 0, int(canvas.size.x), int(canvas.size.y)}, tiles = Touched(all);
    work.across = tiles.right, work.down = tiles.high;
    work.tiles.assign(std::size_t(work.across * work.down), {});
    work.calls.clear();
    work.quads.clear();
    int number = 0;
    for (const Layer& layer : layers) {
        layer.list->Arrange();
        if (layer.ground) std::ranges::fill(work.tiles, Tile{SumOf(*layer.ground, 1), number});
        ForEach(layer.list->m_order, number,
                [&](std::uint32_t thing, int place) { work.Lay(layer.list->m_traces[thing], place); });
    }

    const bool isWhole = std::exchange(m_size, canvas.size) != canvas.size || m_sums.empty();
    m_sums.resize(work.tiles.size());
    for (int y = 0; y < work.down; y += PatchSize)
        for (int x = 0; x < work.across; x += PatchSize) {
            Area changed{work.across, work.down, 0, 0};
            for (int row = y; row < std::min(y + PatchSize, work.down); ++row)
                for (int column = x; column < std::min(x + PatchSize, work.across); ++column) {
                    const std::uint64_t sum = work.At(column, row).sum;
                    std::uint64_t& before = m_sums[std::size_t(row * work.across + column)];
                    if (std::exchange(before, sum) != sum || isWhole) changed.Include(column, row);
                }
            if (!changed.IsEmpty()) Redraw(layers, Pixels(changed).Meet(all));
        }
    if (work.calls.empty()) return false;
    // Patches don't overlap. To turn from one effect to the next costs more than to go from patch to patch.
    std::ranges::stable_sort(work.calls, {}, &Call::turn);
    Painter::Paint(work.calls, work.quads, canvas);
    return true;
}

}  // namespace engine
