#pragma once

#include <climits>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/render/gl.h"

namespace engine {

/// A picture in small squares: what can be seen in each of them, and what of that has to be drawn. Things are laid on
/// them in their order, each with its number.
class Tiles {
public:
    void Begin(Vec2 pixels);
    std::size_t Count() const { return m_tiles.size(); }
    const Area& All() const { return m_pixels; }
    void Cover(std::uint64_t color, int number);  ///< with a colour: nothing below it can be seen
    /// `grounds` are the sums of what lies in each tile's ground.
    void Lay(const Trace& thing, int number, bool isStill, std::span<const std::uint64_t> grounds);
    /// Where the sums of last time were others. False when nothing has changed.
    bool FindChanged(std::vector<std::uint64_t>& sums, bool isWhole);

    /// Where it is worth while to draw first what stands still, to keep it as ground.
    void ChooseGround(std::vector<Area>& parts);
    void TakeGround(std::vector<std::uint64_t>& grounds);  ///< it was drawn

    /// Few parts that hold all that changed and don't overlap.
    void FindPatches(std::vector<Area>& parts);
    void FindOnGround(const Area& part, std::vector<Area>& parts) const;  ///< where it has to be brought to the screen
    void FindBare(const Area& part, std::vector<Area>& parts) const;      ///< where it doesn't lie

    /// Up to which tiles a thing that covers this part is to be drawn. While it is loose nothing forbids to draw more.
    struct Share {
        Area area;
        bool isLoose = true;
    };
    Share Seen(const Area& part, int number) const;
    const std::vector<Area>& SeenParts(const Area& part, int number);  ///< the same to the very tile

private:
    struct Tile {
        std::uint64_t sum = 0;  // of all that can be seen in it, in its order
        // Things from the first one on are drawn. Those before it are hidden, or lie in the ground.
        int first = 0;
        int end = INT_MAX;
        int groundEnd = 0;            // the first thing that isn't in the ground; 0: what lies there is another one
        int stillEnd = 0;             // up to here nothing has moved for long
        std::uint64_t stillSum = 0;   // of these
        std::uint8_t stillAbove = 0;  // how many of these aren't in the ground
        bool hasMoving = false;
        bool isChanged = false;
        bool isChosen = false;    // what stands still is drawn first
        bool isOnGround = false;  // things before the first one mustn't be drawn
        bool Shows(int number) const { return first <= number && number < end; }
    };

    Tile& At(int x, int y) { return m_tiles[std::size_t(y * m_across + x)]; }
    const Tile& At(int x, int y) const { return m_tiles[std::size_t(y * m_across + x)]; }
    Area Pixels(const Area& tiles) const;
    /// Adds rectangles of all tiles in this part that are wanted.
    template <class Wants>
    void AddParts(const Area& tiles, Wants wants, std::vector<Area>& parts) const;
    void Split(const Area& part, std::vector<Area>& parts);

    int m_across = 0, m_down = 0;
    Area m_pixels;
    std::vector<Tile> m_tiles;
    std::vector<Area> m_parts;
    std::vector<Area> m_rows, m_columns, m_behind;  // what changed there
};

}  // namespace engine
