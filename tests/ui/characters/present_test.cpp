#include "core/event_bus.h"
#include "core/tell_player.h"
#include "economy/progress_manager.h"
#include "engine/app/system.h"
#include "engine/ui/on_screen.h"
#include "framework/panel_example.h"
#include "framework/panel_navigator.h"
#include "items/kinds/goods.h"
#include "support/new_farm.h"

namespace tundrel {

using namespace engine;

/// "Hooray!", and the present flies home. Something else opens in that very second.
TEST_F(NewFarm, APresentFliesHomeWhateverOpensAboveIt) {
    LearnEverything();
    ProgressManager::Instance->SetLastTriedLevel(0, 9);
    ProgressManager::Instance->CompleteLevel();  // from now on films are offered
    app::Pretend().online = false;
    const auto& panels = *PanelNavigator::Instance;
    const std::pair<const char*, std::function<void()>> others[] = {
        {"a message", [] { TellInPanel("CanNotOpenDailyQuests"); }},
        {"the list of tasks", [] { Bus::TriggerEventWithID(EventName::OpenQuestLogUI, 0); }},
        {"another present", [] { PanelExample::Find("OpenReward-Alone")->Open(); }},
        {"\"Twice\" without a line", [this] { game.Press("OpenReward/DoubleRewardButton"); }},
    };
    for (const auto& [name, open] : others)
        for (const double later : {0.05, 0.4, 0.8}) {
            const std::vector<Shared<Item>> find{std::make_shared<ResourceItem>(30, "Wood", InventoryOwner::Me)};
            Bus::TriggerEventGeneric(EventName::OpenRewardPanel, {EventArgSpec(find, {.valueInt = 1})});
            game.Run(3);
            game.Press("OpenReward/Main");
            game.Run(later);
            ASSERT_TRUE(ui::FindShown("OpenReward")) << later;
            open();
            game.Run(3);
            for (int i = 0; i < 3 && panels.HasOpenPanels(); ++i) game.Key("Escape"), game.Run(2);
            EXPECT_FALSE(panels.HasOpenPanels()) << name << " after " << later << " s";
            Bus::TriggerEvent(EventName::CloseAllPanels);
            game.Run(1);
        }
}

/// They have no button while they play: below a message, the nest stayed for ever.
TEST_F(NewFarm, WhatPlaysByItselfComesToItsEndWhateverOpensAboveIt) {
    LearnEverything();
    const auto& panels = *PanelNavigator::Instance;
    const std::pair<const char*, std::function<void()>> others[] = {
        {"a message", [] { TellInPanel("CanNotOpenDailyQuests"); }},
        {"the list of tasks", [] { Bus::TriggerEventWithID(EventName::OpenQuestLogUI, 0); }},
    };
    for (const char* film : {"Breeding", "AlpacaAuctionAnimation", "OfficeUpgradeReward"})
        for (const auto& [name, open] : others) {
            PanelExample::Find(film)->Open();
            game.Run(1);
            open();
            game.Run(6);
            for (int i = 0; i < 6 && panels.HasOpenPanels(); ++i) game.Key("Escape"), game.Run(3);
            EXPECT_FALSE(panels.HasOpenPanels()) << film << " below " << name;
            Bus::TriggerEvent(EventName::CloseAllPanels);
            game.Run(1);
        }
}

}  // namespace tundrel
