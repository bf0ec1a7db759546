#include "items/kinds/room_information.h"

#include "core/kvr_utils.h"
#include "engine/base/strings.h"
#include "items/item.h"
#include "items/saved_kind.h"

namespace tundrel {

namespace {

constexpr char EntSep = '$';

}  // namespace

std::string EnterList::ToString() const {
    return std::to_string(EnterTime) + EntSep + std::to_string(DynamicProductionPoints) + EntSep +
           JsonHelper::ToJson(buffedLevel);
}

void EnterList::SetData(const std::string& text) {
    const auto pieces = engine::Split(text, EntSep);
    if (pieces.size() < 3) return;
    EnterTime = engine::ToNumber<std::int64_t>(pieces[0]).value_or(0);
    DynamicProductionPoints = engine::ToNumber<int>(pieces[1]).value_or(0);
    buffedLevel = JsonHelper::FromJson<int>(pieces[2]);
}

std::string RoomInformation::ToString() const {
    std::vector<std::string> entries;
    for (const auto& entry : enterLists) entries.push_back(entry.ToString());
    const auto name = [](const std::string& typed) { return ToSaved(typed, SavedForm::Pairs); };
    std::string text = std::to_string(DataValue1);
    for (const std::string& piece : {std::to_string(DataValue2), name(StringValue1), name(StringValue2),
                                     std::string(wasCombinedOnUpgrade ? "True" : "False"), JsonHelper::ToJson(entries),
                                     JsonHelper::ToJson(SubUpgrades)})
        text.append(1, Item::subDatasep).append(piece);
    return text;
}

void RoomInformation::SetData(const std::string& text) {
    *this = {};
    const auto pieces = engine::Split(text, Item::subDatasep);
    if (pieces.size() < 6) return;
    const auto first = engine::ToNumber<uint>(pieces[0]), second = engine::ToNumber<uint>(pieces[1]);
    const auto wasCombined = engine::ToBool(pieces[4]);
    if (!first || !second || !wasCombined) return;

    DataValue1 = *first;
    DataValue2 = *second;
    StringValue1 = pieces[2];
    StringValue2 = pieces[3];
    wasCombinedOnUpgrade = *wasCombined;
    for (const auto& entry : JsonHelper::FromJson<std::string>(pieces[5])) enterLists.emplace_back().SetData(entry);
    if (pieces.size() > 6) SubUpgrades = JsonHelper::FromJson<int>(pieces[6]);  // older games had none
}

}  // namespace tundrel
