#include "visitors/games/match_three_game.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/random.h"

namespace tundrel {

using engine::Vec2;
using Pieces = MatchThreeGame::Pieces;

namespace {

constexpr float MoveSpeed = 7;  // fields a second
constexpr GridPos Steps[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
GridPos Beside(GridPos cell, int direction) { return {cell.x + Steps[direction].x, cell.y + Steps[direction].y}; }

int DirectionOf(Vec2 way) {
    if (std::abs(way.x) > std::abs(way.y)) return way.x > 0 ? MatchThreeGame::Right : MatchThreeGame::Left;
    return way.y > 0 ? MatchThreeGame::Up : way.y < 0 ? MatchThreeGame::Down : MatchThreeGame::None;
}

}  // namespace

MatchThreeGame::MatchThreeGame(const std::vector<std::vector<int>>& StartUp, int RandomTypeMAx)
    : m_size{int(StartUp.at(0).size()), int(StartUp.size())}, m_kinds(RandomTypeMAx) {
    CellMember.resize(std::size_t(m_size.x * m_size.y));
    for (int y = 0; y < m_size.y; ++y)
        for (int x = 0; x < m_size.x; ++x)
            setElementDirty(std::make_shared<GridGameElement>(
                GridGameElement{StartUp[std::size_t(y)].at(std::size_t(x)), {x, y}, Vec2(x, y)}));
}

const MatchThreeGame::Piece& MatchThreeGame::At(tundrel::GridPos cell) const {
    static const Piece none;
    const bool isInside = cell.x >= 0 && cell.y >= 0 && cell.x < m_size.x && cell.y < m_size.y;
    return isInside ? CellMember[std::size_t(cell.y * m_size.x + cell.x)] : none;
}

/// It lies on its field from now on, and is examined once it has come to rest there.
void MatchThreeGame::setElementDirty(const Piece& piece) {
    piece->isMoving = true;
    Cell(piece->GridPos) = piece;
    if (!std::ranges::count(m_pieces, piece)) m_pieces.push_back(piece);
    dirtyElements.push_back(piece);
}

// --- Lines

Pieces MatchThreeGame::CheckNeighbour(const Piece& piece, int axis) const {
    Pieces line{piece};
    for (const int direction : {axis * 2, axis * 2 + 1})
        for (auto next = At(Beside(piece->GridPos, direction)); next && next->Type == piece->Type;
             next = At(Beside(next->GridPos, direction)))
            line.push_back(next);
    return line;
}

void MatchThreeGame::ExamineOne() {
    std::erase_if(dirtyElements, [](auto& piece) { return piece->isGone; });
    const auto resting = std::ranges::find_if(dirtyElements, [](auto& piece) { return !piece->isMoving; });
    if (resting == dirtyElements.end()) return;
    const auto piece = *resting;
    dirtyElements.erase(resting);
    for (const int axis : {0, 1}) {
        const auto line = CheckNeighbour(piece, axis);
        if (line.size() < 3) continue;
        Score += int(line.size());
        std::vector<int> cleared(std::size_t(m_size.x));
        for (const auto& gone : line) {
            gone->isGone = true;
            Cell(gone->GridPos) = nullptr;
            ++cleared[std::size_t(gone->GridPos.x)];
        }
        std::erase_if(m_pieces, [](auto& other) { return other->isGone; });
        return Settle(cleared);
    }
}

/// What lay above slides down, and new ones fall in from above the board.
void MatchThreeGame::Settle(const std::vector<int>& cleared) {
    Pieces moved;
    for (int x = 0; x < m_size.x; ++x) {
        int free = 0;
        for (int y = 0; y < m_size.y; ++y) {
            const auto piece = std::exchange(Cell({x, y}), nullptr);
            if (!piece) continue;
            if (piece->GridPos.y != free) moved.push_back(piece);
            piece->GridPos = {x, free};
            Cell(piece->GridPos) = piece;
            ++free;
        }
    }
    for (int x = 0; x < m_size.x; ++x)
        for (int i = 0, count = cleared[std::size_t(x)]; i < count; ++i)
            moved.push_back(std::make_shared<GridGameElement>(
                GridGameElement{engine::random::Range(0, m_kinds), {x, m_size.y - count + i}, Vec2(x, m_size.y + i)}));
    for (const auto& piece : moved) setElementDirty(piece);
}

void MatchThreeGame::Frame(float seconds) {
    ExamineOne();
    for (const auto& piece : m_pieces) {
        if (piece == DragingElement && ElementOnSwitch) continue;
        const engine::Vec3 target(piece->GridPos.x, piece->GridPos.y, 0);
        piece->isMoving = Vec2(target) != piece->position;
        piece->position = engine::MoveTowards(engine::Vec3(piece->position, 0), target, MoveSpeed * seconds);
    }
}

// --- Under the finger

void MatchThreeGame::Drag(Vec2 way, bool isUp) {
    if (DragingElement && DragingElement->isGone) DragingElement = nullptr;
    if (ElementOnSwitch && ElementOnSwitch->isGone) ElementOnSwitch = nullptr;
    if (!DragingElement) return;
    constexpr float HalfWay = 0.5f;  // of a field
    const int direction = DirectionOf(way);
    if (direction != std::exchange(m_lastDir, direction)) {
        ElementOnSwitch = direction == None ? nullptr : At(Beside(DragingElement->GridPos, direction));
    } else if (direction == None) {
        ElementOnSwitch = nullptr;
        TargetLerp = 0;
    } else {
        TargetLerp = std::min(1.0f, glm::dot(way, way) * 0.5f / (HalfWay * HalfWay));
    }
    if (!isUp && TargetLerp <= 0.5f) return;
    if (TargetLerp > 0.5f && ElementOnSwitch) {
        std::swap(DragingElement->GridPos, ElementOnSwitch->GridPos);
        setElementDirty(DragingElement);
        setElementDirty(ElementOnSwitch);
    }
    DragingElement = ElementOnSwitch = nullptr;
    TargetLerp = 0;
}

}  // namespace tundrel
