#pragma once

#include "engine/base/shared.h"

namespace tundrel {

class Booth;
class DecorationItem;
struct EquippmentSlot;

/// The piece in the bag that would make the booth strongest in this place, and how much stronger; none if the present
/// one is as good.
struct BetterPiece {
    engine::Shared<DecorationItem> piece;
    int gain = 0;

    static BetterPiece For(const Booth& booth, const EquippmentSlot& slot);
    /// What the booth's own number rises by with it. Pieces are weighed at the booth's present level, and that changes,
    /// too.
    int Rise(const Booth& booth) const;
};

}  // namespace tundrel
