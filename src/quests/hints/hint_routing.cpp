#include <algorithm>

#include "core/at_home.h"
#include "core/event_bus.h"
#include "core/fallback_state.h"
#include "core/lessons.h"
#include "core/tell_player.h"
#include "data/goods.h"
#include "data/products.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "economy/requirements.h"
#include "engine/base/random.h"
#include "engine/base/strings.h"
#include "farm/jobs/crafting_behavior.h"
#include "farm/jobs/product_recipe.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/lootbox.h"
#include "quests/hints/fallback_state_manager.h"
#include "quests/hints/hint_ways.h"
#include "quests/quest_container.h"
#include "ui/characters/alpaca/ui_alpaca_editor.h"
#include "ui/characters/widgets/counter_item.h"
#include "world/replays/mission_replay_manager.h"

// Which hint answers which question.
namespace tundrel {

using namespace engine;

namespace {

struct Way {
    HintType hint;
    HintGoal goal = {};
};

/// Of "UPGRADEBUILDING-Office-2".
std::string WordOf(const std::string& task, std::size_t place) {
    const auto words = SplitWords(task, '-');
    return place < words.size() ? std::string(words[place]) : "";
}

// --- The story's tasks

/// Whichever is wanted, only this one is open.
Way ToNextMarket() { return {HintType::GoToMissionQuest, {.market = ProgressManager::Instance->GetNextLevel()}}; }

Way WayOf(const StoryQuest& quest) {
    using enum HintType;
    const auto& task = quest.ProgressionCheck;
    const std::string kind = WordOf(task, 0), subject = WordOf(task, 1), number = WordOf(task, 2);
    if (quest.QuestType == QuestType::Mission) return ToNextMarket();
    if (kind == "UNLOCK" && !ProductRecipe::MarketBefore(subject).empty()) return ToNextMarket();
    if (task == "COMPLETE-Tutorial-2") return {GoToSpecificRoomQuest, {.type = "BoothShowcase"}};
    if (task == "COMPLETE-Tutorial-3") return {GoToReplaceBetterSocksQuest};
    if (task == "COMPLETE-Tutorial-4") return {GoToSpecificRoomQuest, {.type = "Food"}};
    if (kind == "BUILD") return {GoToBuildQuest, {.type = subject}};
    if (kind == "UPGRADEBUILDING")
        return {GoToUpgradeQuest, {.type = subject, .level = ToNumber<uint>(number).value_or(0)}};
    if (kind == "BUY") return {GoToAuctionSellQuest, {.isDoorEnough = true}};
    if (kind == "SELL") return {GoToAuctionSellQuest};
    if (kind == "FINISH") return {GoToHikeQuest};
    if (kind == "OWN") return {GoToOwnQuest};
    if (kind == "RECYCLE") return {RecyleLowestProduct, {.type = subject}};
    return {GoToSpecificRoomQuest, {.type = subject}};
}

// --- Those of today

/// Something that the player's rooms can still learn to make better.
std::string AnyProductToImprove() {
    std::vector<std::string> products;
    for (const auto& type : WoolWorkshops()) {
        const auto room = FindRoom(type);
        if (!room || !room->IsBuilded) continue;
        std::ranges::copy_if(ProductsOf(type), std::back_inserter(products), [&](const std::string& product) {
            return !CraftingBehavior::Instance->RecipieIsOnRoomMax(product, type, room->Level());
        });
    }
    return products.empty() ? "Socks" : products[std::size_t(random::Range(0, int(products.size())))];
}

Way ToReplay() {
    const auto replays = MissionReplayManager::Instance;
    if (replays) replays->InitReplay();
    const auto* first = replays ? replays->GetFirstReplayMission() : nullptr;
    if (!first) return ToNextMarket();
    return {HintType::GoToMissionQuest, {.market = {first->BiomIndex, first->MissionIndex}}};
}

Way WayOf(const DailyQuest& quest) {
    using enum HintType;
    const auto& task = quest.QuestProgression;
    if (task == "UPGRADEITEM-PRODUCT-1") return {GoToSpecificRoomQuest, {.type = AnyProductToImprove()}};
    if (task == "FINISH-Hike-1") return {GoToHikeQuest};
    if (task == "FINISH-BusRush-1") return {GoToEndlessQuest};
    if (task == "FINISH-TalentShow-1") return {GoToTalentQuest};
    if (task == "RECYLE-Stuff-X") return {GoToRecyle};
    if (task == "COLLECT-Free-1") return {GoToFreeRessource};
    if (task == "COMPLETE-Market-3") return ToReplay();
    return {GoToSpecificRoomQuest, {.type = WordOf(task, 1)}};
}

// --- What the next office asks for

std::optional<Way> WayOf(const BaseUpgradeRequirement& requirement) {
    using enum HintType;
    if (dynamic_cast<const MissionRequirement*>(&requirement)) return ToNextMarket();
    if (dynamic_cast<const ProductLevelRequirement*>(&requirement))
        return Way{GoToSpecificRoomQuest, {.type = "Socks"}};
    if (dynamic_cast<const AlpacaAmountRequirement*>(&requirement))
        return Way{GoToAuctionSellQuest, {.isDoorEnough = true}};
    if (dynamic_cast<const AlpacaTradeshowSkillRequirement*>(&requirement))
        return Way{GoToSpecificRoomQuest, {.type = "Training"}};
    if (const auto* upgrade = dynamic_cast<const UpgradeBuildingRequirement*>(&requirement))
        return Way{GoToUpgradeQuest, {.type = upgrade->BuildingType, .level = uint(upgrade->Level)}};
    if (const auto* build = dynamic_cast<const ConstructBuildingRequirement*>(&requirement))
        return Way{GoToBuildQuest, {.type = build->BuildingType}};
    return {};
}

}  // namespace

void FallbackStateManager::StartQuestHint(const QuestContainer& quest) {
    runningSequences->FinishSequence();
    if (quest.StoryQuest && quest.Key() == "COMPLETE-Tutorial-1") return BeginLesson(Lesson::RenameFarm);
    if (quest.DailyQuest && quest.DailyQuest->questType == QuestType::DailyAd) return TellInPanel("LookOutForWatch");
    const auto way = quest.StoryQuest ? WayOf(*quest.StoryQuest) : WayOf(*quest.DailyQuest);
    Lead(way.hint, way.goal);
}

void FallbackStateManager::GotoHQRequirement(const BaseUpgradeRequirement& requirement) {
    runningSequences->FinishSequence();
    const auto way = WayOf(requirement);
    if (!way) return;
    Bus::TriggerEvent(EventName::CloseAllPanels);
    Lead(way->hint, way->goal);
}

void FallbackStateManager::StartGoToBuild(const std::string& neededRoom) {
    Lead(HintType::GoToBuildQuest, {.type = neededRoom});
}

// --- He has come to his farm

/// A story waits until no lesson runs, and then comes first, until it was read. Who keeps losing is shown what would
/// help.
void FallbackStateManager::CheckStartUp() {
    using enum HintType;
    const auto state = FallbackState::Get();
    const int story = state.CompleteMissionWithStoryFlag;
    if (story != -1 && !state.HasRead(story)) return StartHint(StoryDialog, story);
    if (state.LosesTillLastWon == 0 || AtHome::IsAwaited()) return;
    const auto& inventory = Inventory::Instance();
    if (inventory.GetBetterAlpacaToEquipForBooth()) StartHint(EquipBetterAlpaca);
    if (inventory.GetBetterProductToEquipForBooth()) return StartHint(EquipBetterProduct);
    if (inventory.GetBetterItemToEquipForBooth()) return;
    const auto boxes = inventory.GetLootboxes(InventoryOwner::Me);
    if (std::ranges::any_of(boxes, [](const auto& box) { return box->ItemTypeName() != "Supply Crate"; }))
        StartHint(GoToLootbox);
}

void FallbackStateManager::CheckColorFallback() {
    if (FallbackState::Get().TriggeredAlpacaColor || IsHintRunning() || !opens::AlpacaColors.IsReached() ||
        GameDataManager::Instance->TriedMissionIndex == 0 ||
        CounterAmount(goods::Pigment) < UI_AlpacaEditor::getCostPerTier(0))
        return;
    StartHint(HintType::AlpacaColorAvailableHint);
}

}  // namespace tundrel
