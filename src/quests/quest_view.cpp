#include "quests/quest_view.h"

#include <map>

#include "core/loca_helper.h"
#include "engine/base/strings.h"
#include "farm/jobs/product_recipe.h"
#include "framework/cost_text.h"
#include "items/kinds/lootbox.h"
#include "quests/quest_manager.h"
#include "scenes/item_factory.h"

namespace tundrel {

namespace {

std::string Filled(std::string text, int target) {
    const std::string place = "{X}", number = ShortAmount(target);
    for (auto at = text.find(place); at != text.npos; at = text.find(place, at + number.size()))
        text.replace(at, place.size(), number);
    return text;
}

/// Descriptions begin with the name of their task; the sheet has it above them.
std::string WithoutName(const std::string& words, const std::string& name) {
    return words.starts_with(name + ". ") ? words.substr(name.size() + 2) : words;
}

/// Most tasks are about something that has a picture of its own: "COLLECT-Wool-60".
std::string PictureOf(const QuestContainer& quest) {
    static const std::map<std::string, const char*, std::less<>> others{
        {"Hike", "icon-suitcase"},     {"Market", "icon-map"},       {"DAILY", "icon-sun"},
        {"Free", "item-Present"},      {"Happy", "farm-star"},       {"Stuff", "icon-recycle"},
        {"PRODUCT", "item-Pullover"},  {"BusRush", "item-Customer"}, {"TalentShow", "item-Stage-Puppet-Theatre"},
        {"Tutorial-1", "icon-farm"},   {"Tutorial-2", "item-Booth"}, {"Tutorial-3", "item-Socks"},
        {"Tutorial-4", "item-Kitchen"}};
    if (quest.StoryQuest && quest.StoryQuest->QuestType == QuestType::Mission) return "icon-map";
    const auto words = engine::SplitWords(quest.Key(), '-');
    if (words.size() < 2) return "icon-quest";
    const std::string subject(words[1]);
    const auto found =
        others.find(subject == "Tutorial" && words.size() > 2 ? subject + "-" + std::string(words[2]) : subject);
    return found == others.end() ? ItemFactory::GetItemSprite(subject) : found->second;
}

}  // namespace

QuestView ViewOf(QuestManager& manager, const QuestContainer& quest) {
    if (!quest) return {};
    QuestView view{.done = manager.GetQuestProgressElement(quest), .rewards = quest_claims::RewardsOf(quest)};
    if (quest.StoryQuest && quest.StoryQuest->QuestType == QuestType::ChapterEnd) {
        const auto& chest = quest.StoryQuest->LootboxReward;
        view.name = LocaHelper::GetItemName(chest);
        view.words = LocaHelper::GetPhrase("ChapterIsDone");
        view.icon = view.thing = ItemFactory::GetItemSprite(chest);
        view.rewards = {std::make_shared<LootboxItem>(1, chest, InventoryOwner::TradingMission, 1)};
        view.isChest = true;
        return view;
    }
    const auto& key = quest.Key();
    view.name = quest.StoryQuest ? LocaHelper::GetQuestName(key) : LocaHelper::GetDailyQuestName(key);
    const auto words =
        quest.StoryQuest ? LocaHelper::GetQuestDescription(key) : LocaHelper::GetDailyQuestDescription(key);
    view.words = Filled(WithoutName(words, view.name), view.done.TargetValue);
    const auto parts = engine::SplitWords(key, '-');
    view.hasSteps = parts[0] != "BUILD" && !parts[0].starts_with("UPGRADE");
    const auto market = parts[0] == "UNLOCK" ? ProductRecipe::MarketBefore(std::string(parts[1])) : "";
    if (!market.empty()) view.words = market;
    view.name = Filled(view.name, view.done.TargetValue);
    view.icon = PictureOf(quest);
    view.thing = view.icon == "icon-map" ? "item-Booth" : view.icon;
    return view;
}

}  // namespace tundrel
