/*
 * Converts item values to and from saved text and finds the kind that a saved item belongs to. The
 * ToSaved and FromSaved overloads come in pairs, and where the form matters, reading needs the
 * form used for writing. The SavedKind lookups all search one shared list and return null when
 * nothing fits.
 */
#include "items/saved_kind.h"

#include <algorithm>

#include "core/kvr_utils.h"
#include "items/kinds/storeable.h"

namespace tundrel {

// --- Values as texts

std::string ToSaved(const std::string& name, SavedForm form) {
    if (form == SavedForm::Record) return name;
    std::string text = name;  // a player may have typed what divides the pairs and their parts
    // The replaced characters are lost for good; reading gives back the spaces.
    std::ranges::replace_if(text, [](char letter) { return letter == Item::sep || letter == Item::subDatasep; }, ' ');
    return text;
}
void FromSaved(std::string& name, const std::string& text, SavedForm) { name = text; }

std::string ToSaved(const std::vector<int>& cells, SavedForm) {
    std::string text;
    for (const int cell : cells) {
        if (!text.empty()) text += Item::Datasep;
        text += std::to_string(cell);
    }
    return text;
}
void FromSaved(std::vector<int>& cells, const std::string& text, SavedForm) {
    cells.clear();
    // Pieces that aren't numbers are skipped and the later ones move up: 4, x and 7 give two
    // cells, 4 and 7.
    for (const auto piece : engine::Split(text, Item::Datasep))
        if (const auto cell = engine::ToNumber<int>(piece)) cells.push_back(*cell);
}

std::string ToSaved(const std::vector<CombatStat>& stats, SavedForm) { return JsonHelper::ToJson(stats); }
void FromSaved(std::vector<CombatStat>& stats, const std::string& text, SavedForm) {
    stats = JsonHelper::FromJson<CombatStat>(text);
}

std::string ToSaved(const EquippedItems& equipment, SavedForm form) {
    return form == SavedForm::Pairs ? equipment.ToJson() : equipment.ToShortJson();
}
// The two forms hold differently shaped JSON. Text that can't be read gives empty equipment.
void FromSaved(EquippedItems& equipment, const std::string& text, SavedForm form) {
    equipment = form == SavedForm::Pairs
                    ? engine::json::Read<EquippedItems>(text).value_or(EquippedItems())
                    : EquippedItems(engine::json::Read<EquippedItemsSet>(text).value_or(EquippedItemsSet()));
}

std::string ToSaved(const Customview& look, SavedForm) { return std::to_string(int(look.LookStatsID)); }
// Only the id of the look is saved; text that isn't a number becomes 0.
void FromSaved(Customview& look, const std::string& text, SavedForm) {
    look.LookStatsID = engine::ToNumber<uint>(text).value_or(0);
}

// --- The kinds

SavedField SavedNewState(RecordPlace place) {
    return SavedField::Of<Storeable>(
        Item::ITEMNEWSTATE, place, [](const Storeable& item) { return std::to_string(int(item.GetNewState())); },
        [](Storeable& item, const std::string& text) { item.SetNewState(text == "1", false); });
}

std::vector<const SavedKind*>& SavedKind::All() {
    // Being local, the list is created on first use, so a kind can register before the globals of
    // this file are set up.
    static std::vector<const SavedKind*> kinds;  // filled while the process starts, in any order
    return kinds;
}

// Compares the exact dynamic type, so an object of a class derived from a registered one isn't
// found.
const SavedKind* SavedKind::Of(const Item& item) {
    const auto found = std::ranges::find(All(), std::type_index(typeid(item)), &SavedKind::type);
    return found == All().end() ? nullptr : *found;
}

const SavedKind* SavedKind::Of(const IBM& record) {
    const auto found = std::ranges::find(All(), record.IT, &SavedKind::number);
    // Number 0 marks kinds without a compact form, so it must never count as a match.
    return record.IT == 0 || found == All().end() ? nullptr : *found;
}

const SavedKind* SavedKind::Of(const ItemInfo& pairs) {
    const auto found = std::ranges::find(All(), Item::GetValue(Item::ITEMTYPE, pairs), &SavedKind::tag);
    // A kind that matches by tag is still refused if its number is 0.
    return found == All().end() || (*found)->number == 0 ? nullptr : *found;
}

}  // namespace tundrel
