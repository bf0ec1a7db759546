#pragma once

#include <boost/describe.hpp>
#include <string>
#include <vector>

#include "data/enums.h"
#include "engine/data/json.h"

namespace tundrel {

enum class ColorType : int { simple, advanced, complex, special, SkinEditor };

struct SkinColorSet {
    engine::Color Color;
    int Tier = 0;
};
BOOST_DESCRIBE_STRUCT(SkinColorSet, (), (Color, Tier))

enum class HeroType : int { Averange, Trade, Wool };

/// A hero alpaca: its gift, and the parts it is drawn with.
struct HeroSet {
    std::string HeroName, AbilitySprite;
    tundrel::HeroType HeroType{};
    float AbilityChance = 0;
    int LibaryIndex = 0;
    bool Dropable = false;  // may appear in the auction house
    bool HasWings = false;
    std::string BodyLabel, HeadLabel, EarRLabel, EarLLabel, NoseLabel;
    std::string LowerLegFrontLLabel, LowerLegFrontRLabel, UpperLegFrontRLabel;
    std::string LowerLegRearLLabel, LowerLegRearRLabel, UpperLegRearRLabel;
    std::string FrontToeRLabel, FrontToeLLabel, RearToeRLabel, RearToeLLabel, WingRLabel, WingLLabel;
};
BOOST_DESCRIBE_STRUCT(HeroSet, (),
                      (HeroName, AbilitySprite, HeroType, AbilityChance, LibaryIndex, Dropable, HasWings, BodyLabel,
                       HeadLabel, EarRLabel, EarLLabel, NoseLabel, LowerLegFrontLLabel, LowerLegFrontRLabel,
                       UpperLegFrontRLabel, LowerLegRearLLabel, LowerLegRearRLabel, UpperLegRearRLabel, FrontToeRLabel,
                       FrontToeLLabel, RearToeRLabel, RearToeLLabel, WingRLabel, WingLLabel))

/// The parts that one kind of human of one gender can be drawn with.
struct SkinningLabels {
    HumanType humanType{};
    std::string LegCategory, HipCategory, ArmCategory, ShirtCategory, EyeBrowCategory, NoseCategory, HairCategory,
        HatCategory, BeardCategory;
    std::vector<std::string> LegLabel, HipLabel, ArmLabel, ShirtLabel, EyeBrowLabel, NoseLabel, HairLabel, HatLabel,
        BeardLabel;
};
BOOST_DESCRIBE_STRUCT(SkinningLabels, (),
                      (humanType, LegCategory, HipCategory, ArmCategory, ShirtCategory, EyeBrowCategory, NoseCategory,
                       HairCategory, HatCategory, BeardCategory, LegLabel, HipLabel, ArmLabel, ShirtLabel, EyeBrowLabel,
                       NoseLabel, HairLabel, HatLabel, BeardLabel))

/// Everything that looks are drawn from: assets/types/factory.json.
struct FactoryData {
    std::vector<engine::Color> possibleSimpleColor, possibleComplexColors, possibleAdvancedColors,
        possibleSpecialColors;
    std::vector<std::vector<engine::Color>> possibleCoatHairColors;  // for coats of one simple colour, by its index
    std::vector<SkinColorSet> possibleSkinableColors;
    std::vector<engine::Color> possibleRarityColors, possibleRarityColorsAdditive;  // one per rarity
    std::vector<engine::Color> possibleHairColors, possibleHumanSkinColors;
    std::vector<int> TwoColorGradientTexturesIndicies, ThreeColorGradientTexturesIndicies;
    std::vector<int> SimplePatternTexturesIndicies, ComplexPatternTexturesIndicies;
    std::vector<std::string> BabyEyeLabelLeft, BabyEyeLabelRight, ParentBodyLabel, ParentHeadLabel, ParentFaceLabel,
        ParentEarLabel, ParentEyeLabel;
    std::vector<SkinningLabels> MaleSkins, WomanSkins;  // by HumanType
    std::vector<HeroSet> HeroAlpacaSets;                // hero n is element n - 1
};
BOOST_DESCRIBE_STRUCT(FactoryData, (),
                      (possibleSimpleColor, possibleComplexColors, possibleAdvancedColors, possibleSpecialColors,
                       possibleCoatHairColors, possibleSkinableColors, possibleRarityColors,
                       possibleRarityColorsAdditive, possibleHairColors, possibleHumanSkinColors,
                       TwoColorGradientTexturesIndicies, ThreeColorGradientTexturesIndicies,
                       SimplePatternTexturesIndicies, ComplexPatternTexturesIndicies, BabyEyeLabelLeft,
                       BabyEyeLabelRight, ParentBodyLabel, ParentHeadLabel, ParentFaceLabel, ParentEarLabel,
                       ParentEyeLabel, MaleSkins, WomanSkins, HeroAlpacaSets))

}  // namespace tundrel
