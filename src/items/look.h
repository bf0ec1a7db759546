#pragma once

#include <boost/describe.hpp>
#include <string>

#include "data/enums.h"

namespace tundrel {

/// How an alpaca looks, as saved games hold it: colours, gradient, pattern and parts, each an index into the palettes.
struct LookStats {
    static constexpr const char* ClassName = "LookStats";

    int C0 = 0, C0T = 0, C1 = 0, C1T = 0, C2 = 0, C2T = 0;  // three colours, each with its palette
    int RC = 0;                                             // rarity
    int G = 0, GTY = 0;                                     // gradient and its table
    int P = 0, PTY = 0, PD = 0, SP = 0, TCP = 0;            // pattern, its table, direction, simple, three colours
    int PS = 0, PO = 0, PT = 0, PSP = 0, PGS = 0;           // strength, offset, tiling, speeds
    uint UID = 0;
    int PBI = 0, PHI = 0, PFI = 0, PEAI = 0, PEI = 0, BEI = 0;  // body, head, face, ears, eyes, baby eyes

    bool HasThreeColors() const;
    std::string ToString() const;
    void SetData(const std::string& text);  ///< a text with too few values changes nothing

    bool operator==(const LookStats&) const = default;
};
BOOST_DESCRIBE_STRUCT(LookStats, (),
                      (C0, C0T, C1, C1T, C2, C2T, RC, G, GTY, P, PTY, PD, SP, TCP, PS, PO, PT, PSP, PGS, UID, PBI, PHI,
                       PFI, PEAI, PEI, BEI))

/// The same look for whoever draws it.
struct FullLook {
    int Color0Index = 0, Color0Type = 0, Color1Index = 0, Color1Type = 0, Color2Index = 0, Color2Type = 0;
    int RarityColorIndex = 0;
    int GradientIndex = 0, GradientIndexType = 0;
    int PatternIndex = 0, PatternIndexType = 0, PatternDirection = 0, SimplePattern = 0, ThreeColorPattern = 0;
    int PatternStrength = 0, PatternOffset = 0, PatternTilling = 0, PatternSpeed = 0, PatternGlobalSpeed = 0;
    int SkinColorIndex = 0;
    int ParentBodyIndex = 0, ParentHeadIndex = 0, ParentFaceIndex = 0, ParentEarIndex = 0, ParentEyeIndex = 0;
    int BabyEyeIndex = 0;

    bool operator==(const FullLook&) const = default;
};

FullLook FullLookOf(const LookStats& look);

/// Refers to a look that the inventory keeps.
struct Customview {
    uint LookStatsID = 0;

    FullLook GetFullLook() const;

    bool operator==(const Customview&) const = default;
};
BOOST_DESCRIBE_STRUCT(Customview, (), (LookStatsID))

/// How a human looks; every index selects a part among the labels of his type.
struct HumanSkinning {
    static constexpr const char* ClassName = "HumanSkinning";

    int Gender = 0;  // 0 male, 1 female
    int ShirtIndex = 0, EyeIndex = 0, EyeBrowIndex = 0, NoseIndex = 0, MouthIndex = 0, HairIndex = 0;
    int HairColorIndex = 0, SkinColorIndex = 0, EyeLidIndex = 0, BeardIndex = 0;

    std::string ToString() const;
    void SetData(const std::string& text);  ///< missing or malformed values are 0

    bool operator==(const HumanSkinning&) const = default;
};
BOOST_DESCRIBE_STRUCT(HumanSkinning, (),
                      (Gender, ShirtIndex, EyeIndex, EyeBrowIndex, NoseIndex, MouthIndex, HairIndex, HairColorIndex,
                       SkinColorIndex, EyeLidIndex, BeardIndex))

}  // namespace tundrel
