#include <utility>

#include "engine/scene/type.h"
#include "farm/dynamic_manager.h"
#include "game/game_data_manager.h"
#include "online/firebase_manager.h"
#include "shop/shop_gates.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

namespace {

/// Brings what the far side has for the player of today to those whom it concerns.
class StartPrompts : public engine::Component {
    void Frame() override {
        auto& farSide = *FirebaseManager::Instance;
        farSide.CheckOnlineState(IsFarmQuiet());
        for (const auto& event : std::exchange(farSide.PremiumEvents, {})) PremiumShopSave::AddRemoteEvent(event);
    }

    static bool IsFarmQuiet() {
        const auto farm = DynamicManager::Instance;
        return farm && farm->InitIsReady && GameDataManager::IsFarmReady() && TutorialManager::Instance &&
               !TutorialManager::IsRunning();
    }

    BOOST_DESCRIBE_CLASS(StartPrompts, (engine::Component), (), (), ())
};

const engine::KnownType<StartPrompts> known;

}  // namespace
}  // namespace tundrel
