/*
 * Fills the places of a chopping board with random things, tells whether a point lies over a whole
 * one, and plays the cut. StartKitchenMinigame empties the board first, while spawnObjects alone
 * adds to the places left free. A cut piece still occupies its place until its object is
 * destroyed.
 */
#include "visitors/games/cuttings_renderer.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<CuttableObjects> pieces;
static const KnownType<CuttingsRenderer> boards;

bool CuttableObjects::IsUnder(Vec2 screenPoint) const {
    return !m_isCutted && object().Get<Rect>()->ContainsScreenPoint(screenPoint);
}

void CuttableObjects::CutObject(Vec3 target) {
    constexpr float Apart = 26, Turned = 12, Falls = 0.2f, Flies = 0.45f, Gone = 1.5f;
    // From here on IsUnder and CurrentItems pass over the piece, although its object lives on for
    // the flight.
    m_isCutted = true;
    m_whole->SetActive(false);
    // The sides mirror each other: the left half goes to -26 and turns by 12, the right one to 26
    // and by -12. Falling, pause and flight take 0.75 seconds, well within the 1.5 until the
    // object is destroyed.
    for (const auto& [part, side] : {std::pair(m_left, -1.0f), std::pair(m_right, 1.0f)}) {
        part->SetActive(true);
        Tween::Sequence()
            .Append(Tween::MoveX(*part, side * Apart, Falls))
            .Join(Tween::Turn(*part, -side * Turned, Falls))
            .Interval(0.1f)
            .Append(Tween::MoveWorld(*part, target, Flies).Ease(Ease::InQuad))
            .Join(Tween::Scale(*part, 0, Flies).Ease(Ease::InCubic));
    }
    object().Destroy(Gone);
}

void CuttingsRenderer::StartKitchenMinigame() {
    // Removed at once, not at some later time, so that the places are empty when new pieces are
    // copied in.
    for (const auto& place : SpawnPositions)
        for (Object* piece : place->Children()) piece->DestroyNow();
    spawnedObjects.clear();
    spawnObjects(int(SpawnPositions.size()));
}

void CuttingsRenderer::spawnObjects(int most) {
    auto free = SpawnPositions;
    for (const auto& piece : spawnedObjects)
        if (piece) std::erase_if(free, [&](const auto& place) { return place.Get() == piece->object().Parent(); });
    spawnedObjects.clear();
    const int count = std::min({most, random::Range(1, int(free.size()) - 1), int(free.size())});
    auto kinds = cuttableObjectsPrefab;  // one of each before any comes again
    for (int i = 0; i < count; ++i) {
        const auto chosen = free.begin() + random::Range(0, int(free.size()));
        // Starts the kinds over once all were used: with three kinds, the fourth piece may be any
        // of them again.
        if (kinds.empty()) kinds = cuttableObjectsPrefab;
        const auto kind = kinds.begin() + random::Range(0, int(kinds.size()));
        Object& piece = (*kind)->object().Copy(chosen->Get());
        // Only the local list shrinks, and only after the copy, because kind points into it.
        kinds.erase(kind);
        piece.Get<Rect>()->SetPosition({0, 0});
        piece.SetRotationZ(float(random::Range(-14.0, 14.0)));
        piece.SetActive(true);
        piece.SetScale(Vec3(0.2f));
        // Each piece starts 0.06 seconds after the one before, so the third waits 0.12.
        Tween::Scale(piece, 0.76f, 0.25f).Ease(Ease::OutBack).Delay(0.06f * float(i));
        spawnedObjects.emplace_back(piece.Get<CuttableObjects>());
        free.erase(chosen);
    }
}

int CuttingsRenderer::CurrentItems() const {
    return int(std::ranges::count_if(spawnedObjects, [](const auto& piece) { return piece && !piece->IsCutted(); }));
}

}  // namespace tundrel
