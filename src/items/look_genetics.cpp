/*
 * Builds a new look from the looks of two parents and stores it in the inventory. createLook runs
 * one step per rarity, from common up to the wanted one, on the same LookStats; a later step
 * overwrites parts of what the earlier ones set and keeps the rest, so their order matters.
 * Colours go through SetColor, which takes one from the parents or calls the step's own roll. A
 * colour is an index together with the type of its palette, and the two are written as a pair.
 */
#include <algorithm>
#include <numeric>

#include "engine/base/random.h"
#include "items/inventory.h"
#include "items/item_rolls.h"

namespace tundrel {

using engine::random::Range;

namespace {

struct ColorPair {
    int index, type;
    bool operator==(const ColorPair&) const = default;
};

// Lists each pair once, so a colour that both parents wear takes no more places than another. If
// one parent has simple 3 in all slots and the other has simple 3, complex 3 and complex 3, the
// list holds two entries, not six.
std::vector<ColorPair> GetColorIndicies(const FullLook& a, const FullLook& b) {
    std::vector<ColorPair> pairs;
    for (const auto* parent : {&a, &b})
        for (const ColorPair pair : {ColorPair{parent->Color0Index, parent->Color0Type},
                                     {parent->Color1Index, parent->Color1Type},
                                     {parent->Color2Index, parent->Color2Type}})
            if (!std::ranges::count(pairs, pair)) pairs.push_back(pair);
    return pairs;
}

bool IsInherited(float chance) { return chance >= Range(0.0f, 1.0f); }

/// A colour of the parents, or else what the roll gives.
template <class Roll>
void SetColor(int& index, int& type, const FullLook& a, const FullLook& b, float inheritendChance, Roll roll) {
    ColorPair color;
    if (IsInherited(inheritendChance)) {
        auto pairs = GetColorIndicies(a, b);
        // The list holds at least the first colour of the first parent, so there is always
        // something to pick.
        color = *engine::random::Pick(pairs);
    } else {
        color = roll();
    }
    // Written only after the roll has run: some rolls read look.C0, and one for the first colour
    // itself must still see the value of the step before.
    index = color.index;
    type = color.type;
}

}  // namespace

int ItemRolls::ColorCount(ColorType type) const {
    switch (type) {
        case ColorType::advanced:
            return int(data.possibleAdvancedColors.size());
        case ColorType::complex:
            return int(data.possibleComplexColors.size());
        case ColorType::special:
            return int(data.possibleSpecialColors.size());
        case ColorType::SkinEditor:
            return int(data.possibleSkinableColors.size());
        default:
            return int(data.possibleSimpleColor.size());
    }
}

/// Any colour of the palette but the one with the first colour's index.
static ColorPair OtherThanFirst(const ItemRolls& factory, const LookStats& look, ColorType type) {
    std::vector<int> indices(std::size_t(factory.ColorCount(type)));
    std::iota(indices.begin(), indices.end(), 0);
    // Compares the index without its type: with C0 = 2 and a palette of four, 0, 1 and 3 remain,
    // even if C0 belongs to another palette. If nothing remains, the index of C0 is used again.
    std::erase(indices, look.C0);
    const int* picked = engine::random::Pick(indices);
    return {picked ? *picked : look.C0, int(type)};
}

uint ItemRolls::createLook(const FullLook& a, const FullLook& b, Rarity rareity, float inheritendChance,
                           const std::vector<int>& usedAlpacaColors, int forcedColor) {
    LookStats look;
    // A rarity outside this range still stores a look, with the default values.
    if (rareity >= Rarity::common && rareity <= Rarity::legendary) {
        look.RC = int(rareity);
        // Only a common look can be forced to a colour; -1 stands for none.
        SetCommonStats(look, a, b, inheritendChance, usedAlpacaColors, rareity == Rarity::common ? forcedColor : -1);
        if (rareity >= Rarity::uncommon) SetUnCommonStats(look, a, b, inheritendChance);
        if (rareity >= Rarity::rare) SetRareStats(look, a, b, inheritendChance);
        if (rareity >= Rarity::epic) SetEpicStats(look, a, b, inheritendChance);
        if (rareity >= Rarity::legendary) SetLegendaryStats(look, a, b, inheritendChance);
    }
    return Inventory::Instance().AddLookStat(look);
}

void ItemRolls::SetCommonStats(LookStats& look, const FullLook& a, const FullLook& b, float inheritendChance,
                               const std::vector<int>& usedAlpacaColors, int forcedColor) {
    // A rolled colour avoids those in use: of four simple colours with 0 and 2 used, 1 or 3 is
    // drawn. Once all are used, any simple one will do. An inherited colour isn't compared with
    // the used ones.
    SetColor(look.C0, look.C0T, a, b, inheritendChance, [&] {
        std::vector<int> unused(data.possibleSimpleColor.size());
        std::iota(unused.begin(), unused.end(), 0);
        std::erase_if(unused, [&](int color) { return std::ranges::count(usedAlpacaColors, color) > 0; });
        const int* picked = engine::random::Pick(unused);
        return ColorPair{picked ? *picked : Range(0, int(data.possibleSimpleColor.size())), int(ColorType::simple)};
    });
    if (forcedColor != -1) look.C0 = forcedColor;
    // Has to follow the forced colour, so that all three slots share it.
    look.C1 = look.C2 = look.C0;
    look.C1T = look.C2T = look.C0T;

    look.PBI = Range(0, int(data.ParentBodyLabel.size()) - 1);  // the last one is shorn,
    look.PHI = Range(0, int(data.ParentHeadLabel.size()) - 1);  // the last one is for hats
    look.PFI = Range(0, int(data.ParentFaceLabel.size()));
    look.PEAI = Range(0, int(data.ParentEarLabel.size()));
    look.PEI = Range(0, int(data.ParentEyeLabel.size()));
    look.BEI = Range(0, int(data.BabyEyeLabelLeft.size()));
}

void ItemRolls::SetUnCommonStats(LookStats& look, const FullLook& a, const FullLook& b, float inheritendChance) {
    // Drawn up front because both colours depend on them. Three colours come up for r1 below 0.3,
    // and r2 then tells which rolled colour is complex: with r1 = 0.2 and r2 = 0.7 it is the
    // first, with r2 = 0.4 the second.
    const float r1 = Range(0.0f, 1.0f), r2 = Range(0.0f, 1.0f);
    const bool hasThreeColors = r1 < 0.3f;
    SetColor(look.C0, look.C0T, a, b, inheritendChance, [&] {
        const auto type = hasThreeColors && r2 >= 0.5f ? ColorType::complex : ColorType::simple;
        return ColorPair{Range(0, ColorCount(type)), int(type)};
    });
    // C0 has to be settled by now, since this roll avoids its index.
    SetColor(look.C1, look.C1T, a, b, inheritendChance, [&] {
        return OtherThanFirst(*this, look, hasThreeColors && r2 < 0.5f ? ColorType::complex : ColorType::simple);
    });
    look.G = Range(0, int(data.TwoColorGradientTexturesIndicies.size()));
    // C2 then keeps the colour of the common step, which may be neither of the two just set.
    if (!hasThreeColors) return;
    // Looks at the type C0 really got, since an inherited colour overrules the roll.
    const bool isFirstComplex = look.C0T == int(ColorType::complex);
    look.C2 = isFirstComplex ? look.C0 : look.C1;
    look.C2T = isFirstComplex ? look.C0T : look.C1T;
}

void ItemRolls::SetRareStats(LookStats& look, const FullLook& a, const FullLook& b, float inheritendChance) {
    look.SP = Range(0, 2);
    look.TCP = 0;
    look.PT = Range(2, 7);
    look.PO = Range(0, 11);
    look.PS = Range(1, 4);
    look.PSP = look.PGS = 0;
    look.PD = Range(0, 2);

    // Only rare parents pass on a pattern here. A legendary look draws its pattern from another
    // list, where the same index means something else.
    const bool hasA = a.RarityColorIndex == int(Rarity::rare), hasB = b.RarityColorIndex == int(Rarity::rare);
    if (IsInherited(inheritendChance) && (hasA || hasB)) {
        const bool takesB = hasA && hasB ? Range(0, 2) == 1 : hasB;
        look.P = takesB ? b.PatternIndex : a.PatternIndex;
    } else {
        look.P = Range(0, int(data.SimplePatternTexturesIndicies.size()));
    }
    SetColor(look.C1, look.C1T, a, b, inheritendChance,
             [&] { return OtherThanFirst(*this, look, ColorType::complex); });

    // Half of the looks stop here with C2 as it was. In the others a new complex colour goes into
    // C2 and also into C0 or C1, so two slots match.
    if (Range(0, 2) == 1) return;
    const bool changesSecond = Range(0, 2) == 1;
    look.C2 = Range(0, ColorCount(ColorType::complex));
    look.C2T = int(ColorType::complex);
    (changesSecond ? look.C1 : look.C0) = look.C2;
    (changesSecond ? look.C1T : look.C0T) = look.C2T;
}

void ItemRolls::SetEpicStats(LookStats& look, const FullLook& a, const FullLook& b, float inheritendChance) {
    look.SP = 0;
    look.TCP = Range(0, 2);
    look.PS = Range(2, 4);
    const bool movesAsAWhole = Range(0, 2) == 1;
    // One of the two speeds gets 0 to 4 and the other stays 0.
    look.PSP = look.PGS = 0;
    (movesAsAWhole ? look.PGS : look.PSP) = Range(0, 5);
    look.PD = Range(0, 2);

    // Legendary parents never pass on their gradient
    const bool canA = a.RarityColorIndex <= int(Rarity::epic), canB = b.RarityColorIndex <= int(Rarity::epic);
    // One draw serves both parents. If both qualify, a coin in the first branch chooses, and a 1
    // falls through to the second. Index and type are copied together because the type tells which
    // gradient list the index belongs to.
    const bool isInherited = IsInherited(inheritendChance);
    if (isInherited && canA && (!canB || Range(0, 2) == 0)) {
        look.G = a.GradientIndex;
        look.GTY = a.GradientIndexType;
    } else if (isInherited && canB) {
        look.G = b.GradientIndex;
        look.GTY = b.GradientIndexType;
    } else {
        look.G = Range(0, int(data.ThreeColorGradientTexturesIndicies.size()));
        look.GTY = 1;
    }

    const auto roll = [&](ColorType type) { return OtherThanFirst(*this, look, type); };
    SetColor(look.C0, look.C0T, a, b, inheritendChance, [&] { return roll(ColorType::complex); });
    SetColor(look.C1, look.C1T, a, b, inheritendChance,
             [&] { return roll(Range(0, 2) == 1 ? ColorType::complex : ColorType::advanced); });
    // A rolled C2 avoids the palette of C1, so the two differ even with equal indices. If C1
    // inherited a simple colour, C2 rolls an advanced one.
    SetColor(look.C2, look.C2T, a, b, inheritendChance,
             [&] { return roll(look.C1T == int(ColorType::advanced) ? ColorType::complex : ColorType::advanced); });
}

void ItemRolls::SetLegendaryStats(LookStats& look, const FullLook& a, const FullLook& b, float inheritendChance) {
    const auto roll = [&](ColorType type) { return OtherThanFirst(*this, look, type); };
    SetColor(look.C0, look.C0T, a, b, inheritendChance, [&] { return roll(ColorType::complex); });
    SetColor(look.C1, look.C1T, a, b, inheritendChance,
             [&] { return roll(Range(0, 2) == 1 ? ColorType::advanced : ColorType::special); });
    // The epic scheme again, with special in place of complex: a special C1 leads to an advanced
    // C2, and any other C1 to a special one.
    SetColor(look.C2, look.C2T, a, b, inheritendChance,
             [&] { return roll(look.C1T == int(ColorType::special) ? ColorType::advanced : ColorType::special); });
    look.PS = 3;
    look.SP = 0;
    look.TCP = Range(0, 2);
    // P now counts in the complex list, so PTY has to change with it. The gradient stays as the
    // epic step chose it.
    look.P = Range(0, int(data.ComplexPatternTexturesIndicies.size()));
    look.PTY = 1;
}

}  // namespace tundrel
