#include "engine/render/kept_picture.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/render/draw_list.h"
#include "engine/render/painter.h"
#include "engine/render/pixel_buffer.h"
#include "engine/render/render_texture.h"
#include "engine/render/texture_store.h"
#include "engine/render/tiles.h"

namespace engine {
namespace {

constexpr int WorthACall = 10'000;  // pixels that are hidden

/// For how many pictures a thing has looked the same.
class Ages {
public:
    void NextPicture() { ++m_picture; }
    int Of(std::uint64_t sum) {
        constexpr int Tries = 4;  // two things that fall on one place
        for (std::uint64_t i = 0; i < Tries; ++i) {
            Known& known = m_known[(sum + i) % m_known.size()];
            const bool isCurrent = m_picture - known.last <= 1;
            if (isCurrent && known.sum != sum) continue;
            if (!isCurrent) known = {sum, m_picture};
            known.last = m_picture;
            return m_picture - known.first;
        }
        return 0;
    }

private:
    struct Known {
        std::uint64_t sum = 0;
        int first = 0, last = -2;
    };
    std::array<Known, 1 << 14> m_known;
    int m_picture = 0;
};

/// One picture on its way to the graphics side.
struct Work {
    Tiles tiles;
    std::vector<Call> calls;
    std::vector<Quad> quads;
    std::vector<std::size_t> starts;  // of each patch's calls
    std::vector<Area> patches, parts;
    DrawList floor;  // only its view is used
    Run clearing, restoring;

    void Begin(const Canvas2D& canvas, const TextureArray* ground) {
        calls.clear();
        starts.clear();
        quads.clear();
        Painter::Begin(floor, canvas, nullptr);
        clearing.kind = Run::Kind::Ground;
        clearing.textures[0] = TextureStore::Pages(TextureStore::White());
        restoring.kind = Run::Kind::Kept;
        restoring.textures[0] = ground;
    }

    void Put(const DrawList& list, const Run& run, const Area& area, std::span<const Quad> thing) {
        const Call call{area, &list, &run, std::uint32_t(quads.size())};
        if (calls.size() == starts.back() || calls.back().area != area || !calls.back().HasStateOf(call))
            calls.push_back(call);
        calls.back().count += std::uint32_t(thing.size());
        quads.insert(quads.end(), thing.begin(), thing.end());
    }

    void Cover(const Run& run, const Area& area, const Color& color = {}) {
        Quad quad{};
        quad.origin[0] = float(area.left), quad.origin[1] = float(area.low);
        quad.right[0] = float(area.right - area.left), quad.up[1] = float(area.high - area.low);
        quad.color[0] = Share8(color.r), quad.color[1] = Share8(color.g);
        quad.color[2] = Share8(color.b), quad.color[3] = Share8(color.a);
        Put(floor, run, tiles.All(), {&quad, 1});
    }

    void Paint(const Canvas2D& canvas) {
        SortByState();
        Painter::Paint(calls, quads, canvas);
    }

private:
    /// To turn from one effect or texture to another costs much. Patches don't overlap, so each goes on as soon as it
    /// finds what it needs next.
    void SortByState() {
        waiting.clear();
        for (std::size_t i = 0; i < starts.size(); ++i) {
            const std::size_t end = i + 1 < starts.size() ? starts[i + 1] : calls.size();
            waiting.push_back({calls.data() + starts[i], end - starts[i]});
        }
        sorted.clear();
        for (auto& patch : waiting)
            while (!patch.empty()) {
                const Call& next = patch.front();
                for (auto& other : waiting)
                    for (; !other.empty() && other.front().HasStateOf(next); other = other.subspan(1))
                        sorted.push_back(other.front());
            }
        std::swap(calls, sorted);
    }

    std::vector<std::span<const Call>> waiting;  // of each patch
    std::vector<Call> sorted;
};

Work& Now() {
    static auto* work = new Work;
    return *work;
}

/// Calls `use` with each thing and its number, in the order in which they are drawn.
template <class Use>
void ForEach(std::span<const Run* const> runs, int& number, Use use) {
    for (const Run* run : runs)
        for (std::uint32_t i = run->first; i < run->first + run->count; i += run->Step()) use(i, number++);
}

}  // namespace

struct KeptPicture::Ground {
    TextureArray pixels;  // a single picture, to be laid like those of pages
    GLuint framebuffer = 0;
    std::vector<std::uint64_t> sums;  // of what lies there in each tile; 0 where nothing does
    Ages ages;

    void Fit(Vec2 size, std::size_t tiles) {
        if (Canvas().size == size) return;
        pixels.Create(int(size.x), int(size.y), 1, 1, GL_NEAREST);
        if (!framebuffer) glGenFramebuffers(1, &framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, pixels.id, 0, 0);
        sums.assign(tiles, 0);
    }
    Canvas2D Canvas() const { return {framebuffer, Vec2(pixels.width, pixels.height)}; }
};

KeptPicture::KeptPicture() = default;
KeptPicture::~KeptPicture() = default;
KeptPicture& KeptPicture::operator=(KeptPicture&&) noexcept = default;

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

/// Lays all things on the tiles, in their order.
void KeptPicture::Arrange(std::span<const Layer> layers, Ground* ground) {
    constexpr int Long = 15;  // pictures
    Tiles& tiles = Now().tiles;
    if (ground) ground->ages.NextPicture();
    int number = 0;
    for (const Layer& layer : layers) {
        DrawList& list = *layer.list;
        list.Arrange();
        if (layer.color) tiles.Cover(SumOf(*layer.color, 1), number);
        ForEach(list.m_order, number, [&](std::uint32_t thing, int place) {
            const Trace& trace = list.m_traces[thing];
            if (ground)
                tiles.Lay(trace, place, ground->ages.Of(trace.sum) >= Long, ground->sums);
            else
                tiles.Lay(trace, place, false, {});
        });
    }
}

/// Draws what has long stood still where something changes, and keeps a copy of it.
void KeptPicture::KeepGround(std::span<const Layer> layers, const Canvas2D& canvas) {
    Work& work = Now();
    work.tiles.ChooseGround(work.patches);
    if (work.patches.empty()) return;
    work.Begin(canvas, nullptr);
    for (const Area& patch : work.patches) Collect(layers, patch);
    work.Paint(canvas);
    Copy(canvas, m_ground->Canvas(), work.patches);
    work.tiles.TakeGround(m_ground->sums);
}

/// All that is to be drawn in this part of the picture.
void KeptPicture::Collect(std::span<const Layer> layers, const Area& part) {
    Work& work = Now();
    Color color{0, 0, 0, 0};
    for (const Layer& layer : layers) color = layer.color.value_or(color);
    work.starts.push_back(work.calls.size());
    work.tiles.FindBare(part, work.parts);
    for (const Area& bare : work.parts) work.Cover(work.clearing, bare, color);
    work.tiles.FindOnGround(part, work.parts);
    for (const Area& covered : work.parts) work.Cover(work.restoring, covered);

    int number = 0;
    for (const Layer& layer : layers) {
        const DrawList& list = *layer.list;
        for (const Run* run : list.m_order) {
            const Area whole = run->clip < 0 ? part : part.Meet(list.AreaOf(run->clip));
            // Who cleans up after a shadow must reach as far as it does.
            const bool isShadow = run->kind == Run::Kind::Shadow || run->kind == Run::Kind::ShadowArea;
            ForEach({&run, 1}, number, [&](std::uint32_t thing, int place) {
                const Area shown = list.m_traces[thing].shown.Meet(part);
                if (shown.IsEmpty()) return;
                const Tiles::Share seen = work.tiles.Seen(shown, place);
                if (seen.area.IsEmpty()) return;
                const std::span quads(&list.m_quads[thing], run->Step());
                // A large thing of which little is left, such as the hills behind the grass, is worth a call of its
                // own.
                const bool isMostlyHidden = !isShadow && shown.Size() - seen.area.Size() > WorthACall;
                if (seen.isLoose) return work.Put(list, *run, isMostlyHidden ? seen.area : whole, quads);
                for (const Area& area : work.tiles.SeenParts(shown, place)) work.Put(list, *run, area, quads);
            });
        }
    }
}

bool KeptPicture::Draw(std::span<const Layer> layers, const Canvas2D& canvas) {
    MaskTexture::UploadAll();
    for (const Layer& layer : layers) layer.list->MakeLevels();
    std::uint64_t sum = SumOf(canvas.size, 1);
    for (const Layer& layer : layers) sum = Mix(layer.color ? SumOf(*layer.color, sum) : sum, Sum(*layer.list));
    if (std::exchange(m_sum, sum) == sum && !m_sums.empty()) return false;

    Work& work = Now();
    const bool isWhole = std::exchange(m_size, canvas.size) != canvas.size || m_sums.empty();
    work.tiles.Begin(canvas.size);
    if (canvas.isScreen) {
        if (!m_ground) m_ground = std::make_unique<Ground>();
        m_ground->Fit(canvas.size, work.tiles.Count());
    }
    const auto ground = isWhole ? nullptr : m_ground.get();
    Arrange(layers, ground);
    if (!work.tiles.FindChanged(m_sums, isWhole)) return false;
    if (ground) KeepGround(layers, canvas);

    work.Begin(canvas, ground ? &ground->pixels : nullptr);
    work.tiles.FindPatches(work.patches);
    for (const Area& patch : work.patches) Collect(layers, patch);
    work.Paint(canvas);
    return true;
}

}  // namespace engine
