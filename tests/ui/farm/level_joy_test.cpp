#include "engine/ui/on_screen.h"
#include "support/new_farm.h"
#include "trading/outcome/match_outcome.h"

namespace tundrel {

struct NewLevel : NewFarm {};

/// Who opens a panel in the midst of it doesn't find the flags hanging there for good.
TEST_F(NewLevel, EndsWhenAPanelOpens) {
    LearnEverything();
    const auto hangs = [] { return bool(engine::ui::FindShown("LevelJoy/Flags")); };
    game.Run(1);
    for (int market = 0; market < 4; ++market) CompleteMission(0, market);
    game.RunUntil(hangs);
    game.Press("InventoryButton");
    game.Run(1);
    game.Key("Escape");
    game.Run(2);
    EXPECT_FALSE(hangs());
}

}  // namespace tundrel
