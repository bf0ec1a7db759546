/*
 * Turns a look into colours and material values by way of the palettes and texture lists in the
 * item data. Lookups go through Clamped and ColorOf, which give null for an empty list or an
 * unknown type; callers then leave the material alone or use a default colour. A type and its
 * index have to come from the same look, since the type chooses the list. HairOf depends on
 * nothing but the data and the look, so GrownHair and SetLookStatsToMaterial agree on the hair.
 */
#include <algorithm>
#include <cstdlib>
#include <limits>
#include <optional>

#include "engine/render/material.h"
#include "items/item_rolls.h"
#include "items/kinds/alpaca.h"
#include "items/wool_colour.h"

namespace tundrel {

namespace {

/// The element of an index; past the end it is the last one.
template <class List>
auto Clamped(const List& list, int index) -> const typename List::value_type* {
    // With five elements, index 12 gives element 4 and index -1 gives element 0. The result points
    // into the list and is valid only as long as the list stays unchanged.
    return list.empty() ? nullptr : &list[std::size_t(std::clamp(index, 0, int(list.size()) - 1))];
}

// A type that is none of the enumerators falls out of the switch and gives null, just as an empty
// palette does.
const engine::Color* ColorOf(const FactoryData& data, int type, int index) {
    switch (ColorType(type)) {
        case ColorType::simple:
            return Clamped(data.possibleSimpleColor, index);
        case ColorType::advanced:
            return Clamped(data.possibleAdvancedColors, index);
        case ColorType::complex:
            return Clamped(data.possibleComplexColors, index);
        case ColorType::special:
            return Clamped(data.possibleSpecialColors, index);
        case ColorType::SkinEditor: {
            const auto* set = Clamped(data.possibleSkinableColors, index);
            return set ? &set->Color : nullptr;
        }
    }
    return nullptr;
}

/// What grows on the head of a coat of one colour: another one, and always the same for the same look. Who is painted
/// in one colour was meant to be.
engine::Color HairOf(const FactoryData& data, const FullLook& look) {
    // Alpha 0 is the sign for "no hair colour of its own"; GrownHair tests for it.
    const engine::Color fromTheCoat{0, 0, 0, 0};
    if (look.Color0Index != look.Color1Index || look.Color0Type != look.Color1Type) return fromTheCoat;
    if (look.Color0Type == int(ColorType::SkinEditor)) return fromTheCoat;
    const bool isSimple = look.Color0Type == int(ColorType::simple);
    // A simple colour has its own list of hair colours under its index; the other types share the
    // first list.
    const auto* hair = Clamped(data.possibleCoatHairColors, isSimple ? look.Color0Index : 0);
    if (!hair || hair->empty()) return fromTheCoat;
    // Face 2 and head 3 give 2 + 9 = 11, which in a list of four is entry 3. No random draw is
    // involved, so the colour needn't be saved. The absolute value keeps a negative sum from
    // turning into a huge unsigned index.
    return (*hair)[std::size_t(std::abs(look.ParentFaceIndex + 3 * look.ParentHeadIndex)) % hair->size()];
}

}  // namespace

// Tells which of the three colours of a look stands for its wool as a whole. The gradient is first
// translated to its texture slice, and the slice is looked up in the table: slice 5 gives slot 2.
int WoolSlot(int gradientType, int gradient) {
    constexpr int ByGradient[] = {0, 1, 0, 1, 0, 2, 1, 0};
    const auto& data = ItemRolls::Instance->data;
    const int* slice = Clamped(
        gradientType ? data.ThreeColorGradientTexturesIndicies : data.TwoColorGradientTexturesIndicies, gradient);
    // A negative slice becomes a huge number in the cast, so this one comparison catches both
    // ends; such slices count as slot 0.
    return slice && std::size_t(*slice) < std::size(ByGradient) ? ByGradient[*slice] : 0;
}

engine::Color WoolColour(const FullLook& look) {
    const auto& data = ItemRolls::Instance->data;
    const int slot = WoolSlot(look.GradientIndexType, look.GradientIndex);
    const auto* colour = slot == 1   ? ColorOf(data, look.Color1Type, look.Color1Index)
                         : slot == 2 ? ColorOf(data, look.Color2Type, look.Color2Index)
                                     : ColorOf(data, look.Color0Type, look.Color0Index);
    return colour ? *colour : engine::Color{};
}

int ItemRolls::LowestThreeColorGradientIndex() const {
    const auto& slices = data.ThreeColorGradientTexturesIndicies;
    // Without any slices the largest int is returned, so every smaller slice still counts as below
    // the lowest.
    return slices.empty() ? std::numeric_limits<int>::max() : *std::ranges::min_element(slices);
}

// Any id other than 1 or 2 means the first colour. An alpaca without a view is treated as having a
// default look.
engine::Color ItemRolls::GetColor(const Alpaca& alpaca, int id) const {
    const auto view = alpaca.GetCustomView();
    const FullLook look = view ? view->GetFullLook() : FullLook{};
    const auto* color = id == 1   ? ColorOf(data, look.Color1Type, look.Color1Index)
                        : id == 2 ? ColorOf(data, look.Color2Type, look.Color2Index)
                                  : ColorOf(data, look.Color0Type, look.Color0Index);
    return color ? *color : engine::Color{};
}

// Finds the hair colour among the skin editor's colours and returns its index there. The match has
// to be exact, and the first one wins.
std::optional<int> ItemRolls::GrownHair(const FullLook& look) const {
    const engine::Color hair = HairOf(data, look);
    const auto paint = std::ranges::find(data.possibleSkinableColors, hair, &SkinColorSet::Color);
    // The alpha test is needed even after a match, as the palette itself could hold a fully
    // transparent entry.
    if (hair.a == 0 || paint == data.possibleSkinableColors.end()) return {};
    return int(paint - data.possibleSkinableColors.begin());
}

void ItemRolls::SetColorToType(int colorType, const std::string& ColorSlot, int index,
                               engine::Material& material) const {
    // Without a colour the slot keeps what the material had before.
    if (const auto* color = ColorOf(data, colorType, index)) material.Set(ColorSlot, *color);
}

void ItemRolls::SetLookStatsToMaterial(const FullLook& look, engine::Material& material) const {
    SetColorToType(look.Color0Type, "_Color0", look.Color0Index, material);
    SetColorToType(look.Color1Type, "_Color1", look.Color1Index, material);
    SetColorToType(look.Color2Type, "_Color2", look.Color2Index, material);
    material.Set("_Hair", HairOf(data, look));
    material.Set("_ThreeColorPattern", look.ThreeColorPattern);
    if (Gradients) material.Set("_GradientTexture", Gradients);
    if (Pattern) material.Set("_PatternTexture", Pattern);

    // The material gets the slice number from the list, not the index of the look: for slices 4, 6
    // and 9, index 1 sets 6. An empty list sets nothing.
    const auto slice = [&](const char* name, const std::vector<int>& slices, int index) {
        if (const int* found = Clamped(slices, index)) material.Set(name, *found);
    };
    slice("_GradientIndex",
          look.GradientIndexType ? data.ThreeColorGradientTexturesIndicies : data.TwoColorGradientTexturesIndicies,
          look.GradientIndex);
    slice("_PatternIndex",
          look.PatternIndexType ? data.ComplexPatternTexturesIndicies : data.SimplePatternTexturesIndicies,
          look.PatternIndex);
    material.Set("_PatternSwitch", float(look.PatternDirection));
    material.Set("_SimplePatternSwitch", float(look.SimplePattern));
    material.Set("_Pattern_Strength", float(look.PatternStrength));
    material.Set("_Pattern_Offset", float(look.PatternOffset));
    material.Set("_Pattern_Tilling", float(look.PatternTilling));
    material.Set("_Pattern_Speed_Global", float(look.PatternGlobalSpeed));
    material.Set("_Pattern_Speed", float(look.PatternSpeed));
}

}  // namespace tundrel
