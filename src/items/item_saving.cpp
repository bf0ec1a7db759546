#include <algorithm>
#include <optional>
#include <vector>

#include "data/building_lookups.h"
#include "data/known_value.h"
#include "engine/base/strings.h"
#include "items/interfaces.h"
#include "items/item.h"
#include "items/item_rolls.h"
#include "items/item_table.h"
#include "items/kinds/farm_product.h"
#include "items/saved_kind.h"

// How items go into saved games and come back.
namespace tundrel {

namespace {

std::string Pair(std::string_view key, std::string_view value) {
    std::string pair;
    pair.reserve(key.size() + 1 + value.size());
    return pair.append(key).append(1, Item::sep).append(value);
}
std::string Pair(std::string_view key, std::int64_t value) { return Pair(key, std::to_string(value)); }

/// The value if the text is exactly this key and one value.
std::optional<std::string_view> ValueIn(std::string_view pair, std::string_view key) {
    while (pair.starts_with(Item::sep)) pair.remove_prefix(1);
    if (!pair.starts_with(key)) return std::nullopt;
    pair.remove_prefix(key.size());
    if (!pair.starts_with(Item::sep)) return std::nullopt;
    while (pair.starts_with(Item::sep)) pair.remove_prefix(1);
    while (pair.ends_with(Item::sep)) pair.remove_suffix(1);
    if (pair.empty() || pair.find(Item::sep) != std::string_view::npos) return std::nullopt;
    return pair;
}

std::string ValueAt(const RecordPlace& place, const IBM& record) {
    const bool isNumber = place.list == RecordPlace::List::Numbers, isText = place.list == RecordPlace::List::Texts;
    if (isNumber && place.index < record.iD.size()) return std::to_string(record.iD[place.index]);
    return isText && place.index < record.sD.size() ? record.sD[place.index] : "";
}

/// As high as its kind can have it: whoever counts up to a level must come to an end.
uint SoundLevel(const SavedKind& kind, const std::string& typeName, uint level) {
    constexpr uint HighestLevel = 10'000;          // far above all tables
    constexpr uint LargestAmount = 1'000'000'000;  // more can come to it without overflowing
    if (kind.number == Item::RESOURCETYPE) return std::min(level, LargestAmount);
    const uint highestRoom = kind.number == Item::BUILDINGTYPE ? BuildingLookups::MaxBuildingLevel(typeName) : 0;
    return std::min(level, highestRoom > 0 ? highestRoom : HighestLevel);
}

}  // namespace

// --- Writing

std::vector<std::string> Item::ItemToPairs() const {
    std::vector pairs{Pair(ITEMLEVEL, m_level), Pair(ITEMNAME, m_itemTypeName), Pair(ITEMOWNER, std::int64_t(m_owner)),
                      Pair(UNIQUEID, UniqueID), Pair(ASSIGNEDUNIQUEID, AssignedUniqueID)};
    const SavedKind* kind = SavedKind::Of(*this);
    if (!kind) return pairs;
    pairs.push_back(Pair(ITEMTYPE, kind->tag));
    for (const auto& field : kind->fields)
        if (const auto value = field.key.empty() ? std::nullopt : field.write(*this, SavedForm::Pairs))
            pairs.push_back(Pair(field.key, *value));
    return pairs;
}

IBM Item::GetIBM() const {
    IBM record{
        .L = m_level, .O = m_owner, .UI = UniqueID, .AI = AssignedUniqueID, .TI = ITEMTABLE::Get(m_itemTypeName)};
    const SavedKind* kind = SavedKind::Of(*this);
    if (!kind) return record;
    record.IT = kind->number;
    const auto put = [](auto& list, std::size_t index, auto value) {
        if (list.size() <= index) list.resize(index + 1);
        list[index] = std::move(value);
    };
    for (const auto& [key, place, write, read] : kind->fields) {
        if (place.list == RecordPlace::List::None) continue;
        auto value = write(*this, SavedForm::Record).value_or("");
        if (place.list == RecordPlace::List::Numbers)
            put(record.iD, place.index, engine::ToNumber<int>(value).value_or(0));
        else
            put(record.sD, place.index, std::move(value));
    }
    return record;
}

// --- Reading

std::string Item::TurnBack(std::string_view text) {
    std::string turned;
    for (std::size_t at = 0; at < text.size();) {
        const auto lead = static_cast<unsigned char>(text[at]);
        const std::size_t length = lead < 0x80 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
        unsigned letter = length == 1 ? lead : lead & (0x7Fu >> length);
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
    return engine::ToNumber<int>(GetValue(key, info)).value_or(0);
}
template <>
uint Item::GetValue<uint>(std::string_view key, const ItemInfo& info) {
    return engine::ToNumber<uint>(GetValue(key, info)).value_or(0);
}

std::string Item::GetValue(std::string_view key, const IBM& record) {
    if (const SavedKind* kind = SavedKind::Of(record))
        for (const auto& field : kind->fields)
            if (field.key == key) return ValueAt(field.place, record);
    return "";
}

engine::Shared<Item> SavedKind::Restore(const IBM& head, const std::string& typeName, SavedForm form,
                                        const std::function<std::string(const SavedField&)>& valueOf) const {
    const auto item = make(SoundLevel(*this, typeName, head.L), typeName, head.O);
    item->UniqueID = head.UI;
    if (holder == Holder::Anybody) item->AssignedUniqueID = head.AI;
    for (const auto& field : fields)
        if (const std::string value = valueOf(field); !value.empty()) field.read(*item, value, form);
    const auto* rare = dynamic_cast<const IRarity*>(item.get());
    if (rare && !IsKnown(rare->ItemRarity())) return nullptr;  // its record waits for the newer version that wrote it
    item->Store(head.UI, false);                               // whole: a stack may join others there
    return item;
}

engine::Shared<Item> Item::InitItem(const ItemInfo& info) {
    const SavedKind* kind = SavedKind::Of(info);
    if (!kind) return nullptr;
    const IBM head{.L = GetValue<uint>(ITEMLEVEL, info),
                   .O = InventoryOwner(GetValue<int>(ITEMOWNER, info)),
                   .UI = GetValue<uint>(UNIQUEID, info),
                   .AI = GetValue<uint>(ASSIGNEDUNIQUEID, info)};
    return kind->Restore(head, GetValue(ITEMNAME, info), SavedForm::Pairs,
                         [&](const SavedField& field) { return field.key.empty() ? "" : GetValue(field.key, info); });
}

engine::Shared<Item> Item::ShortInitItem(const IBM& record, bool rerollViewStat) {
    const SavedKind* kind = SavedKind::Of(record);
    const std::string& typeName = ITEMTABLE::Get(record.TI);
    if (!kind || typeName.empty()) return nullptr;
    const auto item = kind->Restore(record, typeName, SavedForm::Record,
                                    [&](const SavedField& field) { return ValueAt(field.place, record); });
    const auto product = rerollViewStat ? engine::Cast<FarmProduct>(item) : nullptr;
    if (product && ItemRolls::Instance)
        product->SetStats({ItemRolls::Instance->createLook({}, {}, product->ItemRarity(), 0)});
    return item;
}

}  // namespace tundrel
