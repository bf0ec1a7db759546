#include "engine/render/tiles.h"

#include <algorithm>
#include <utility>

namespace engine {
namespace {

constexpr int Size = 16;  // pixels

/// All tiles that an area touches.
Area Touched(const Area& area) {
    return {area.left / Size, area.low / Size, (area.right + Size - 1) / Size, (area.high + Size - 1) / Size};
}

/// All tiles that lie in it.
Area Inner(const Area& area) {
    return {(area.left + Size - 1) / Size, (area.low + Size - 1) / Size, area.right / Size, area.high / Size};
}

}  // namespace

void Tiles::Begin(Vec2 pixels) {
    m_pixels = {0, 0, int(pixels.x), int(pixels.y)};
    const Area all = Touched(m_pixels);
    m_across = all.right, m_down = all.high;
    m_tiles.assign(std::size_t(m_across * m_down), {});
}

Area Tiles::Pixels(const Area& tiles) const {
    return m_pixels.Meet({tiles.left * Size, tiles.low * Size, tiles.right * Size, tiles.high * Size});
}

void Tiles::Cover(std::uint64_t color, int number) {
    Tile covered;
    covered.sum = color, covered.first = number;
    std::ranges::fill(m_tiles, covered);
}

void Tiles::Lay(const Trace& thing, int number, bool isStill, std::span<const std::uint64_t> grounds) {
    const Area shown = Touched(m_pixels.Meet(thing.shown)),
               hidden = thing.hides.IsEmpty() ? Area{} : Inner(thing.hides);
    for (int y = shown.low; y < shown.high; ++y) {
        const bool isHidden = y >= hidden.low && y < hidden.high;
        for (int x = shown.left; x < shown.right; ++x) {
            Tile& tile = At(x, y);
            if (isHidden && x >= hidden.left && x < hidden.right) tile = {.sum = 1, .first = number};
            tile.sum = Mix(tile.sum, thing.sum);
            if (grounds.empty()) continue;
            tile.hasMoving |= !isStill;
            if (!tile.hasMoving) tile.stillEnd = number + 1, tile.stillSum = tile.sum, ++tile.stillAbove;
            if (tile.sum == grounds[std::size_t(y * m_across + x)]) tile.groundEnd = number + 1, tile.stillAbove = 0;
        }
    }
}

bool Tiles::FindChanged(std::vector<std::uint64_t>& sums, bool isWhole) {
    bool any = false;
    sums.resize(m_tiles.size());
    for (std::size_t i = 0; i < m_tiles.size(); ++i) {
        Tile& tile = m_tiles[i];
        tile.isChanged = std::exchange(sums[i], tile.sum) != tile.sum || isWhole;
        any |= tile.isChanged;
    }
    return any;
}

/// Somebody who walks soon comes to the next tile, so the neighbours go with it.
void Tiles::ChooseGround(std::vector<Area>& parts) {
    constexpr int Neighbours = 4;
    parts.clear();
    const auto isWorthIt = [](const Tile& tile) {
        return tile.isChanged && tile.stillEnd > tile.groundEnd && tile.stillAbove > (tile.groundEnd ? 1 : 0);
    };
    for (int y = 0; y < m_down; y += Neighbours)
        for (int x = 0; x < m_across; x += Neighbours) {
            const int right = std::min(x + Neighbours, m_across), high = std::min(y + Neighbours, m_down);
            bool any = false;
            for (int row = y; row < high; ++row)
                for (int column = x; column < right; ++column) any |= isWorthIt(At(column, row));
            if (!any) continue;
            for (int row = y; row < high; ++row)
                for (int column = x; column < right; ++column) {
                    Tile& tile = At(column, row);
                    tile.isChosen = tile.stillEnd > tile.groundEnd;
                    tile.end = tile.stillEnd;
                }
        }
    AddParts({0, 0, m_across, m_down}, [](const Tile& tile) { return tile.isChosen; }, parts);
}

void Tiles::TakeGround(std::vector<std::uint64_t>& grounds) {
    for (std::size_t i = 0; i < m_tiles.size(); ++i) {
        Tile& tile = m_tiles[i];
        if (tile.isChosen) grounds[i] = tile.stillSum, tile.groundEnd = tile.stillEnd, tile.isChanged = true;
    }
}

void Tiles::FindPatches(std::vector<Area>& parts) {
    parts.clear();
    Split({0, 0, m_across, m_down}, parts);
    for (Tile& tile : m_tiles) {
        tile.end = INT_MAX;
        tile.isOnGround = tile.groundEnd > 0;
        if (tile.isOnGround) tile.first = tile.groundEnd;
    }
    for (Area& part : parts) part = Pixels(part);
}

/// Cuts in two as long as that leaves out more than another patch costs.
void Tiles::Split(const Area& part, std::vector<Area>& parts) {
    constexpr int Worth = 12;  // tiles
    Area changed{m_across, m_down, 0, 0};
    m_rows.assign(std::size_t(m_down), {m_across, m_down, 0, 0});
    m_columns.assign(std::size_t(m_across), {m_across, m_down, 0, 0});
    for (int y = part.low; y < part.high; ++y)
        for (int x = part.left; x < part.right; ++x)
            if (At(x, y).isChanged) m_rows[std::size_t(y)].Include(x, y), m_columns[std::size_t(x)].Include(x, y);
    for (const Area& row : m_rows) changed = changed.Join(row);
    if (changed.IsEmpty()) return;

    Area first, second;
    int least = changed.Size() - Worth;
    const auto cut = [&](std::span<const Area> lines) {
        m_behind.assign(lines.size() + 1, {m_across, m_down, 0, 0});
        for (std::size_t i = lines.size(); i-- > 0;) m_behind[i] = m_behind[i + 1].Join(lines[i]);
        Area before{m_across, m_down, 0, 0};
        for (std::size_t i = 0; i + 1 < lines.size(); ++i) {
            before = before.Join(lines[i]);
            const Area& behind = m_behind[i + 1];
            if (before.IsEmpty() || behind.IsEmpty() || before.Size() + behind.Size() >= least) continue;
            least = before.Size() + behind.Size();
            first = before, second = behind;
        }
    };
    cut(std::span(m_rows).subspan(std::size_t(changed.low), std::size_t(changed.high - changed.low)));
    cut(std::span(m_columns).subspan(std::size_t(changed.left), std::size_t(changed.right - changed.left)));
    if (first.IsEmpty()) return parts.push_back(changed);
    Split(first, parts);
    Split(second, parts);
}

template <class Wants>
void Tiles::AddParts(const Area& tiles, Wants wants, std::vector<Area>& parts) const {
    const std::size_t before = parts.size();
    for (int y = tiles.low; y < tiles.high; ++y)
        for (int x = tiles.left; x < tiles.right; ++x) {
            if (!wants(At(x, y))) continue;
            const int left = x;
            while (x < tiles.right && wants(At(x, y))) ++x;
            const auto above = std::find_if(parts.begin() + std::ptrdiff_t(before), parts.end(), [&](const Area& part) {
                return part.high == y && part.left == left && part.right == x;
            });
            if (above != parts.end())
                ++above->high;
            else
                parts.push_back({left, y, x, y + 1});
        }
    for (std::size_t i = before; i < parts.size(); ++i) parts[i] = Pixels(parts[i]);
}

void Tiles::FindOnGround(const Area& part, std::vector<Area>& parts) const {
    parts.clear();
    AddParts(Touched(part), [](const Tile& tile) { return tile.isOnGround && !tile.isChosen; }, parts);
}

void Tiles::FindBare(const Area& part, std::vector<Area>& parts) const {
    parts.clear();
    AddParts(Touched(part), [](const Tile& tile) { return !tile.isOnGround; }, parts);
}

Tiles::Share Tiles::Seen(const Area& part, int number) const {
    const Area touched = Touched(part);
    Area seen{m_across, m_down, 0, 0};
    bool isLoose = true;
    for (int y = touched.low; y < touched.high; ++y)
        for (int x = touched.left; x < touched.right; ++x) {
            const Tile& tile = At(x, y);
            if (tile.Shows(number))
                seen.Include(x, y);
            else if (tile.isOnGround || number >= tile.end)
                isLoose = false;
        }
    return {seen.IsEmpty() ? Area{} : Pixels(seen).Meet(part), isLoose};
}

const std::vector<Area>& Tiles::SeenParts(const Area& part, int number) {
    m_parts.clear();
    AddParts(Touched(part), [&](const Tile& tile) { return tile.Shows(number); }, m_parts);
    for (Area& one : m_parts) one = one.Meet(part);
    return m_parts;
}

}  // namespace engine
