/*
 * Turns saved data back into items. Each kind registers a number, a tag and its readers through a
 * Kind object; InitItem then picks the reader by the tag in a list of pairs, ShortInitItem by the
 * number in a compact record. GetValue finds single values in the pairs and first turns back the
 * shifted letters of very old saves, so isConverted has to be set before reading starts. Whatever
 * cannot be read comes back as null.
 */
#include <algorithm>
#include <optional>
#include <vector>

#include "data/building_lookups.h"
#include "data/known_value.h"
#include "engine/base/strings.h"
#include "items/interfaces.h"
#include "items/item.h"
#include "items/item_table.h"
#include "items/kinds/stored_text.h"

// How items come back from saved games.
namespace tundrel {

bool Item::isConverted = false;
std::vector<uint> Item::removedInBooth;

namespace {

struct KindEntry {
    int number;
    std::string_view tag;
    Item::Kind::FromPairs pairs;
    Item::Kind::FromRecord record;
};

// The list lives inside a function so that it exists as soon as the first Kind registers,
// whichever source file that one is in.
std::vector<KindEntry>& Kinds() {
    static std::vector<KindEntry> kinds;  // filled while the process starts, in any order
    return kinds;
}

/// The value if the text is exactly this key and one value.
std::optional<std::string_view> ValueIn(std::string_view pair, std::string_view key) {
    while (pair.starts_with(Item::sep)) pair.remove_prefix(1);
    if (!pair.starts_with(key)) return std::nullopt;
    pair.remove_prefix(key.size());
    // The key must end here: "LID|5" starts with "L" but is no match for it, while "|L|12|" gives
    // "12".
    if (!pair.starts_with(Item::sep)) return std::nullopt;
    while (pair.starts_with(Item::sep)) pair.remove_prefix(1);
    while (pair.ends_with(Item::sep)) pair.remove_suffix(1);
    // An empty value or a further separator inside it, as in "L|5|6", counts as no match.
    if (pair.empty() || pair.find(Item::sep) != std::string_view::npos) return std::nullopt;
    return pair;
}

}  // namespace

Item::Kind::Kind(int number, std::string_view tag, FromPairs pairs, FromRecord record) {
    Kinds().push_back({number, tag, pairs, record});
}

// Decodes UTF-8, takes 7 from each letter and encodes it again. "h" (104) becomes "a" (97); the
// two bytes C2 83 make 131 and become "|" (124). Separators were shifted as well, so a pair must
// be turned back before it is searched for them.
std::string Item::TurnBack(std::string_view text) {
    std::string turned;
    for (std::size_t at = 0; at < text.size();) {
        const auto lead = static_cast<unsigned char>(text[at]);
        const std::size_t length = lead < 0x80 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
        unsigned letter = length == 1 ? lead : lead & (0x7Fu >> length);
        // The bound on the text size keeps a letter cut off at the end from reading past it.
        for (std::size_t i = 1; i < length && at + i < text.size(); ++i)
            letter = letter << 6 | (static_cast<unsigned char>(text[at + i]) & 0x3F);
        at += length;
        letter -= CONVERTVALUE;
        if (letter < 0x80) {
            turned += char(letter);
        } else if (letter < 0x800) {
            turned += char(0xC0 | letter >> 6);
            turned += char(0x80 | (letter & 0x3F));
        } else {
            turned += char(0xE0 | (letter >> 12 & 0x0F));
            turned += char(0x80 | (letter >> 6 & 0x3F));
            turned += char(0x80 | (letter & 0x3F));
        }
    }
    return turned;
}

std::string Item::GetValue(std::string_view key, const ItemInfo& info) {
    for (const std::string& pair : info.Data) {
        const std::string turned = isConverted ? TurnBack(pair) : std::string();
        // The value is a view into turned or pair, so it is copied before turned goes away. The
        // first matching pair wins.
        if (const auto value = ValueIn(isConverted ? turned : pair, key)) return std::string(*value);
    }
    return "";
}

template <>
bool Item::GetValue<bool>(std::string_view key, const ItemInfo& info) {
    return engine::ToBool(GetValue(key, info)).value_or(false);
}
template <>
int Item::GetValue<int>(std::string_view key, const ItemInfo& info) {
    // A missing or unreadable number gives 0, which a caller cannot tell from a stored 0.
    return engine::ToNumber<int>(GetValue(key, info)).value_or(0);
}
template <>
uint Item::GetValue<uint>(std::string_view key, const ItemInfo& info) {
    return engine::ToNumber<uint>(GetValue(key, info)).value_or(0);
}

/// None for what only a newer version can show: its record stays as it is.
static engine::Shared<Item> IfKnown(engine::Shared<Item> item) {
    // Items without a rarity pass, and so does a null from the reader.
    const auto* rare = dynamic_cast<const IRarity*>(item.get());
    return rare && !IsKnown(rare->ItemRarity()) ? nullptr : item;
}

engine::Shared<Item> Item::InitItem(const ItemInfo& info) {
    const std::string tag = GetValue(ITEMTYPE, info);
    for (const auto& kind : Kinds())
        if (kind.tag == tag && kind.pairs) return IfKnown(kind.pairs(info));
    return nullptr;
}

engine::Shared<Item> Item::ShortInitItem(const IBM& record, bool rerollViewStat) {
    const std::string& typeName = ITEMTABLE::Get(record.TI);
    if (typeName.empty()) return nullptr;
    for (const auto& kind : Kinds()) {
        if (kind.number != record.IT || !kind.record) continue;
        const uint level = stored::SoundLevel(kind.tag, typeName, record.L);
        if (level == record.L) return IfKnown(kind.record(record, typeName, rerollViewStat));
        // The record belongs to the caller and is const, so the lowered level goes into a copy;
        // the usual case above avoids that copy.
        IBM sound = record;
        sound.L = level;
        return IfKnown(kind.record(sound, typeName, rerollViewStat));
    }
    return nullptr;
}

// Only ever lowers a level. A building at 12 whose highest level is 5 gets 5; with no known
// highest level (0) the limit is 10,000, as for other kinds. A resource keeps its amount here, so
// 50,000 stays 50,000.
uint stored::SoundLevel(std::string_view kindTag, const std::string& typeName, uint level) {
    constexpr uint HighestLevel = 10'000;          // far above all tables
    constexpr uint LargestAmount = 1'000'000'000;  // more can come to it without overflowing
    if (kindTag == Item::TYPERESOURCE) return std::min(level, LargestAmount);
    const uint highestRoom = kindTag == Item::TYPEBUILDING ? BuildingLookups::MaxBuildingLevel(typeName) : 0;
    return std::min(level, highestRoom > 0 ? highestRoom : HighestLevel);
}

// Past the end it returns a lasting empty text, so readers can ask a short record for later
// entries without checking its length.
const std::string& IBM::Text(std::size_t index) const {
    static const std::string none;
    return index < sD.size() ? sD[index] : none;
}

}  // namespace tundrel
