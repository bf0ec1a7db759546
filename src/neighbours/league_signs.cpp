#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "online/online_manager.h"
#include "scenes/fx_collect_items.h"
#include "scenes/object_pooler.h"
#include "ui/farm/in_game_ui.h"

// What one sees of the league outside of its panel.
namespace tundrel {

using namespace engine;

namespace {

/// How long the league's period still runs.
class FarmersLeagueTimer : public Component {
    void Shown() override { Write(); }
    void Frame() override {
        updateTick += clock::Delta();
        if (updateTick <= 1) return;
        updateTick = 0;
        Write();
    }
    void Write() { Timer->SetText(OnlineManager::LeagueTimeLeft()); }

    Ref<Text> Timer;
    float updateTick = 0;
    BOOST_DESCRIBE_CLASS(FarmersLeagueTimer, (Component), (), (), (Timer))
};

const KnownType<FarmersLeagueTimer> known;

}  // namespace

void OnlineManager::TriggerBackToBaseEffect() {
    After(0.3f, [] {
        const auto pool = ObjectPooler::instance;
        const auto farm = world::Find<InGameUI>();
        if (!farm || !pool || !pool->uiCamera()) return;
        const auto middle = FX_CollectItems::PlaceOf(pool->uiCamera()->PixelSize() * 0.5f);
        FX_CollectItems::Fly(*middle, farm->FarmersLeagueIconPosition(), FARMERS_CUP, 1, [farm] {
            if (farm) farm->AnimateFarmersLeagueIconScale();
        });
    });
}

}  // namespace tundrel
