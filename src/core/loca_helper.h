#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

#include "core/texts.h"

namespace tundrel {

/// The game's names in the player's language: each kind of name has its place among the texts. Empty if there is none.
struct LocaHelper {
    static std::string GetRoomName(std::string_view itemTypeName) { return At("Rooms/RoomKeys/", itemTypeName); }
    static std::string GetRoomDescription(std::string_view roomKey) { return At("Rooms/RoomDescriptions/", roomKey); }
    static std::string GetShortRoomDescription(std::string_view roomKey) {
        return At("Rooms/ShortRoomDescriptions/", roomKey);
    }
    static std::string GetFeedbackMessageHeader(std::string_view messageName) {
        return At("FeedbackMessage/Header/", messageName);
    }
    static std::string GetSingleWord(std::string_view word) { return At("SingleWords/", word); }
    static std::string GetUseableName(std::string_view itemType) { return At("Useables/UseableNames/", itemType); }
    static std::string GetUseableDescription(std::string_view itemType) {
        return At("Useables/UseableDescriptions/", itemType);
    }
    static std::string GetProduceActionName(std::string_view itemType) { return At("Actions/Produce/", itemType); }
    static std::string GetUseActionName(std::string_view itemTypePlusActionIdx) {
        return At("Actions/Use/", itemTypePlusActionIdx);
    }
    static std::string GetStatName(std::string_view statName) { return At("Stats/StatKeys/", statName); }
    static std::string GetShortenedStatName(std::string_view statName) {
        return At("Stats/ShortenedStatKeys/", statName);
    }
    static std::string GetStatDescription(std::string_view statName) { return At("Stats/StatDescriptions/", statName); }
    static std::string GetSkillName(std::string_view skillName) { return At("Skills/SkillKeys/", skillName); }
    static std::string GetSkillDescription(std::string_view skillName) {
        return At("Skills/SkillDescriptions/", skillName);
    }
    static std::string GetTrendName(std::string_view trendName) { return At("Trends/TrendKeys/", trendName); }
    static std::string GetTrendDescription(std::string_view trendName) {
        return At("Trends/TrendDescription/", trendName);
    }
    static std::string GetItemName(std::string_view itemName) { return At("Items/Names/", itemName); }
    static std::string GetItemDescription(std::string_view itemName) { return At("Items/Description/", itemName); }
    static std::string GetSlotCategoryName(std::string_view slotCategoryName) {
        return At("Items/SlotCategory/", slotCategoryName);
    }
    static std::string GetItemPackageName(std::string_view itemCategory) {
        return At("Items/ItemPackage/", itemCategory);
    }
    static std::string GetSpecialAbilityName(std::string_view skillName) {
        return At("SpecialAbilities/Names/", skillName);
    }
    static std::string GetSpecialAbilityDescription(std::string_view skillName) {
        return At("SpecialAbilities/Descriptions/", skillName);
    }
    static std::string GetQuestName(std::string_view questKey) { return OfTask("Quests/Name/", questKey); }
    static std::string GetQuestDescription(std::string_view questKey) {
        return OfTask("Quests/Description/", questKey);
    }
    static std::string GetDailyQuestName(std::string_view questKey) { return OfTask("DailyQuests/Name/", questKey); }
    static std::string GetDailyQuestDescription(std::string_view questKey) {
        return OfTask("DailyQuests/Description/", questKey);
    }
    /// A task has words of its own, or those that serve every number: "COLLECT-Wool-X".
    static std::string ForAnyNumber(std::string_view questKey);
    static std::string GetHikeName(std::string_view hikeName) { return At("Hikes/Names/", hikeName); }
    static std::string GetLoadingMessage(std::string_view messageKey) { return At("LoadingMessages/", messageKey); }
    static std::string GetInfoText(std::string_view key) { return At("Infos/", key); }
    static std::string GetIAPLoca(std::string_view key) { return At("IAP/", key); }
    static std::string GetBaseSkinningCategory(std::string_view categoryKey) {
        return At("BaseSkinning/Category/", categoryKey);
    }
    static std::string GetAchievementName(std::string_view categoryKey) {
        return At("Achievements/Name/", categoryKey);
    }
    static std::string GetAchievementDescription(std::string_view categoryKey) {
        return At("Achievements/Description/", categoryKey);
    }
    static std::string GetEmergingStorySentence(std::string_view storyKey) { return At("EmergingStory/", storyKey); }

    /// The areas of the world map from 0 to 9; any other index is "".
    static std::string GetBiomName(int biomIdx);
    static std::string GetHeroName(int heroIdx) { return At("Heroes/Names/", std::to_string(heroIdx)); }
    static std::string GetDialog(std::string_view dialogPath) { return texts::Get(dialogPath); }

    // Texts with places for values: GetPhrase("BuildXOfY", 3, roomName)
    static std::string GetPhrase(std::string_view locaKey, const std::vector<std::string>& valuesToInsert = {}) {
        return texts::Insert(At("Phrases/", locaKey), valuesToInsert);
    }
    template <class... Values>
        requires(sizeof...(Values) > 0)
    static std::string GetPhrase(std::string_view locaKey, const Values&... values) {
        return GetPhrase(locaKey, std::vector<std::string>{AsText(values)...});
    }
    static std::string GetFeedbackMessageText(std::string_view messageName) {
        return At("FeedbackMessage/Text/", messageName);
    }
    template <class Value>
    static std::string GetFeedbackMessageText(std::string_view messageName, const Value& valueToInsert) {
        return texts::Insert(GetFeedbackMessageText(messageName), {AsText(valueToInsert)});
    }

private:
    static std::string OfTask(std::string_view path, std::string_view questKey);
    static std::string At(std::string_view path, std::string_view name) {
        return texts::Get(std::string(path).append(name));
    }
    static std::string AsText(std::string_view value) { return std::string(value); }
    static std::string AsText(std::integral auto value) { return std::to_string(value); }
};

}  // namespace tundrel
