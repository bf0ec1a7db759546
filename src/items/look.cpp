/*
 * Turns looks into saved text and back, and into the form used for drawing. Alpaca looks pass
 * through one flat list of numbers, so ValuesOf, SetValues and FullLookOf must agree on its order.
 * Reading them accepts a JSON array or text divided by bars, while writing gives JSON. Human looks
 * are a shorter list divided by stars.
 */
#include "items/look.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string_view>
#include <vector>

#include "core/kvr_utils.h"
#include "engine/base/strings.h"
#include "items/inventory.h"

namespace tundrel {

namespace {

// Place of UID in the list, counted from 0; it moves with any field added or removed before it.
constexpr std::size_t UidField = 19;
constexpr std::size_t FieldCount = 26;

/// All fields in order; the id is one of them, whatever its sign.
std::array<int, FieldCount> ValuesOf(const LookStats& look) {
    return {look.C0,  look.C0T,      look.C1,  look.C1T, look.C2,  look.C2T,  look.RC,  look.G,  look.GTY,
            look.P,   look.PTY,      look.PD,  look.SP,  look.TCP, look.PS,   look.PO,  look.PT, look.PSP,
            look.PGS, int(look.UID), look.PBI, look.PHI, look.PFI, look.PEAI, look.PEI, look.BEI};
}

void SetValues(LookStats& look, const std::vector<int>& v) {
    look = {v[0],  v[1],  v[2],  v[3],  v[4],  v[5],  v[6],  v[7],  v[8],  v[9],
            v[10], v[11], v[12], v[13], v[14], v[15], v[16], v[17], v[18], uint(v[UidField]),
            v[20], v[21], v[22], v[23], v[24], v[25]};
}

/// The numbers between the separators; none if something else stands there.
std::optional<std::vector<int>> Numbers(std::string_view text, char separator) {
    std::vector<int> numbers;
    for (const auto piece : engine::Split(text, separator)) {
        const auto number = engine::ToNumber<std::int64_t>(piece);  // ids may use all 32 bits
        if (!number) return std::nullopt;
        // An id such as 4294967295 wraps to -1 here and comes back whole through the cast to uint
        // in SetValues.
        numbers.push_back(int(*number));
    }
    return numbers;
}

}  // namespace

bool LookStats::HasThreeColors() const { return (SP == 0 && PS != 0 && TCP == 1) || GTY == 1; }

std::string LookStats::ToString() const {
    const auto values = ValuesOf(*this);
    return JsonHelper::ToJson(std::vector<int>(values.begin(), values.end()));
}

void LookStats::SetData(const std::string& text) {
    if (text.find('|') == std::string::npos) {
        const auto values = JsonHelper::FromJson<std::int64_t>(text);
        if (values.size() >= FieldCount) SetValues(*this, std::vector<int>(values.begin(), values.end()));
        return;  // newer games may have more
    }
    // Text with bars is held to stricter rules than JSON: it must have 26 numbers, or 27 with the
    // surplus one at index 19, and one bad piece rejects it all.
    auto values = Numbers(text, '|');
    if (!values) return;
    if (values->size() == FieldCount + 1) values->erase(values->begin() + UidField);  // older games had one more
    if (values->size() == FieldCount) SetValues(*this, *values);
}

FullLook Customview::GetFullLook() const { return FullLookOf(Inventory::Instance().GetLookStat(LookStatsID)); }

FullLook FullLookOf(const LookStats& look) {
    auto v = ValuesOf(look);
    // FullLook has its skin colour at this place, so the id must not slip in; looks that differ
    // only in id also come out equal.
    v[UidField] = 0;
    return {v[0],  v[1],  v[2],  v[3],  v[4],  v[5],  v[6],  v[7],  v[8],  v[9],  v[10], v[11], v[12],
            v[13], v[14], v[15], v[16], v[17], v[18], v[19], v[20], v[21], v[22], v[23], v[24], v[25]};
}

std::string HumanSkinning::ToString() const {
    std::string text = std::to_string(Gender);
    for (const int index : {ShirtIndex, EyeIndex, EyeBrowIndex, NoseIndex, MouthIndex, HairIndex, HairColorIndex,
                            SkinColorIndex, EyeLidIndex, BeardIndex})
        text.append("*").append(std::to_string(index));
    return text;
}

// "1*4" gives Gender 1 and ShirtIndex 4 with zeros for the rest; pieces after the eleventh are
// ignored.
void HumanSkinning::SetData(const std::string& text) {
    std::array<int, 11> v{};
    const auto pieces = engine::Split(text, '*');
    for (std::size_t i = 0; i < std::min(v.size(), pieces.size()); ++i)
        v[i] = engine::ToNumber<int>(pieces[i]).value_or(0);
    *this = {v[0], v[1], v[2], v[3], v[4], v[5], v[6], v[7], v[8], v[9], v[10]};
}

}  // namespace tundrel
