#include "engine/ui/on_screen.h"
#include "support/new_farm.h"
#include "trading/outcome/match_outcome.h"

namespace tundrel {

struct NewLevel : NewFarm {};

/// Who opens a panel in the midst of it, or gets an offer, sees it afterwards; and no flags hang there for good.
TEST_F(NewLevel, ComesAgainWhenAPanelWasInTheWay) {
    LearnEverything();
    const auto hangs = [] { return bool(engine::ui::FindShown("LevelJoy/Flags")); };
    game.Run(1);
    for (int market = 0; market < 4; ++market) CompleteMission(0, market);
    game.RunUntil(hangs);
    game.Press("InventoryButton");
    game.Run(1);
    EXPECT_FALSE(hangs());
    game.Key("Escape");
    game.RunUntil(hangs);
    game.Run(4);
    EXPECT_FALSE(hangs()) << "once";
}

}  // namespace tundrel
