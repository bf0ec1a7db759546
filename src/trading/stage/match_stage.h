#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "data/enums.h"
#include "engine/render/camera.h"
#include "engine/scene/object.h"

namespace engine {
class WorldText;
}

namespace tundrel {

class CustomerBehaviour;
class HumanModel;
class AlpacaModel;
class TradingElementContainer;
class TradingShop;

/// Somebody new who likes such things, dressed for it.
engine::Ref<HumanModel> MakeGuest(engine::Object& parent, HumanType type);

/// Shows the match that is played: both booths with their people, and every guest where the match has him.
class MatchStage : public engine::Component {
private:
    void Created() override;
    void Frame() override;
    void FitView();

    // The sides
    void SetUp(const TradingShop& shop);
    void BuildBooth(const TradingShop& shop);
    engine::Object& Put(const std::string& sprite, engine::Vec3 at, int order, bool isMirrored, float scale = 1);
    void ShowAttacks();

    // Guests
    struct Guest {
        std::shared_ptr<CustomerBehaviour> who;
        engine::Ref<HumanModel> model;
        int number = 0;
        float animationSpeed = -1;
        float light = 0;  // 1 is full colour
    };
    void Welcome(const std::shared_ptr<CustomerBehaviour>& customer);
    void Follow(Guest& guest);
    void ShowEmote(int emotion);  ///< over all who listen to the booths
    void ShowCrowd();             ///< whom the golden megaphone has called

    std::map<const CustomerBehaviour*, Guest> m_guests;
    std::vector<engine::Ref<HumanModel>> m_crowd;
    engine::Vec3 m_crowdWasAt{0};
    bool m_hasCrowdBought = false;
    std::map<const TradingElementContainer*, engine::Ref<engine::Object>> m_team;
    engine::Ref<engine::Camera> m_view;
    engine::Ref<engine::Object> m_curtainLeft, m_curtainRight;
    bool m_isSetUp = false;
    int m_count = 0;  // of guests so far

    BOOST_DESCRIBE_CLASS(MatchStage, (engine::Component), (), (), (m_view, m_curtainLeft, m_curtainRight))
};

/// What stands around the booths. Its sign has the name of the mission.
class MatchEnvironment : public engine::Component {
private:
    void Frame() override;

    engine::Ref<engine::WorldText> m_missionName;

    BOOST_DESCRIBE_CLASS(MatchEnvironment, (engine::Component), (), (), (m_missionName))
};

}  // namespace tundrel
