#include <algorithm>

#include "core/fallback_state.h"
#include "data/goods.h"
#include "economy/berries.h"
#include "framework/panel_navigator.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "quests/hints/hint_ways.h"
#include "ui/trading/team_portrait.h"

// Somebody says something, and shows it.
namespace tundrel {

using namespace engine;

namespace {

uint BoothRoomId() {
    const auto room = FindRoom("BoothShowcase");
    return room ? room->UniqueID : 0;
}

const Hint list(HintType::NothingHappensShowNextQuest, [](const HintGoal&) -> HintRows {
    return {{.talk = Sam("Dialogs/ShowNextQuest/1")},
            {.press = "InGame/QuestLogButton", .next = {HintStep::OPENQUESTUI}},
            {.talk = Sam("Dialogs/ShowNextQuest/2")}};
});

const Hint box(HintType::GoToLootbox, [](const HintGoal&) -> HintRows {
    return {{.talk = Sam("Dialogs/Lootbox/1"), .also = {BoothRoomId()}},
            {.press = "InGame/LootBoxButton", .next = {HintStep::OPENLOOTBOXUI}},
            {.act = [] { FallbackState::Change([](auto& now) { now.TriggeredLootboxCheck = true; }); }}};
});

const Hint colour(HintType::AlpacaColorAvailableHint, [](const HintGoal&) -> HintRows {
    const auto team = Booth::GetBoothAlpaca();
    const auto model = std::ranges::find_if(team, [](const auto& alpaca) { return !alpaca->IsHeroAlpaca(); });
    if (model == team.end()) return {};
    return {{.talk = Sam("Dialogs/AlpacaColor/1")},
            {.act = hints::LookAt(*model), .press = hints::BodyOf(*model), .next = {(*model)->UniqueID}},
            {.press = "Alpaca/ColorButton", .next = {HintStep::TRIGGERALPACACOLORBUTTON}},
            {.act = [] { FallbackState::Change([](auto& now) { now.TriggeredAlpacaColor = true; }); }}};
});

// --- Before a market

void GiveBerry() {
    using goods::Berry;
    if (Inventory::Instance().GetCountByType(Berry) == 0) PremiumItem::Create(0, 1, Berry, 1, true, InventoryOwner::Me);
}

/// The first of the team who has never had one.
Ref<Object> WhoHadNoBerry() {
    const auto alpacas = Booth::GetBoothAlpaca();
    const auto hungry = std::ranges::find(alpacas, 0, &Alpaca::PowerInfused);
    return hungry == alpacas.end() ? nullptr : hints::TeamButtonOf(**hungry);
}

/// Who had the fewest wants the fewest.
void OpenSheetOfHungry() {
    auto team = Booth::GetBoothAlpaca();
    std::erase_if(team, [](const auto& alpaca) { return alpaca->PowerInfused >= Berries::Most; });
    const auto cheapest = std::ranges::min_element(team, {}, &Alpaca::PowerInfused);
    if (cheapest != team.end()) OpenSheetOf(*cheapest, true);
}

const Hint berry(HintType::DisplayAlpacaBerry, [](const HintGoal& goal) -> HintRows {
    if (goal.isAskedFor)
        return {{.act = OpenSheetOfHungry,
                 .press = "Alpaca/InfusePowerButton",
                 .next = {HintStep::TRIGGERALPACABERRYFEEDBUTTON}}};
    return {{.talk = Sam("Dialogs/AlpacaBerry/1"), .also = {HintStep::AREAMAPBUTTON}},
            {.act = GiveBerry, .press = WhoHadNoBerry, .next = {HintStep::OPENALPACAUI}},
            {.press = "Alpaca/InfusePowerButton", .next = {HintStep::TRIGGERALPACABERRYFEEDBUTTON}}};
});

// --- A postcard

/// Nobody touches anything while it is read.
void LockFarm() {
    using Gate = UIInputControllerBehaviour;
    constexpr uint Nobody = uint(-1);
    Gate::AllowAll();
    Gate::LockedAllowedUIElement = {&PanelNavigator::Instance->object()};
    Gate::AllowedUniqueInterAction = Gate::AllowedUniqueDrag = Gate::AllowedUniqueDragRoomTarget = {Nobody};
    Gate::PressableType = PressableType::AllLocked;
    Gate::DisableSpecialEvent = Gate::DisableBaseEditing = Gate::DisableClickZoom = Gate::DisableSalvage =
        Gate::DisableCameraMovement = true;
}

const Hint postcard(HintType::StoryDialog, [](const HintGoal& goal) -> HintRows {
    const auto wasRead = [story = goal.story] {
        FallbackState::Change([story](auto& now) {
            now.TriggerStoryProgressionID.push_back(story);
            if (now.CompleteMissionWithStoryFlag == story) now.CompleteMissionWithStoryFlag = -1;
        });
    };
    return {
        {.act = LockFarm,
         .talk = {.CharacterName = "Characters/Granny", .LocaKey = "Dialogs/Postcard/" + std::to_string(goal.story)}},
        {.act = wasRead}};
});

}  // namespace

}  // namespace tundrel
