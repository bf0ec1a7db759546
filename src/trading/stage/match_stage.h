#pragma once

#include <map>
#include <memory>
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
class MatchTeam;

/// Somebody new who likes such things, dressed for it.
engine::Ref<HumanModel> MakeGuest(engine::Object& parent, HumanType type);

/// Shows the match that is played: both booths with their people, and every guest where the match has him.
class MatchStage : public engine::Component {
public:
    MatchStage();
    ~MatchStage() override;

    /// 0 is the player's, 1 the rival's; none before the match has begun, and no rival in the bus rush.
    MatchTeam* Team(int side) const { return side < int(m_teams.size()) ? m_teams[std::size_t(side)].get() : nullptr; }
    void WaveFromHill(float gameSeconds);
    void CheerFromHill(int side, float gameSeconds);
    void BossLikes(int side);                ///< nothing without one
    void Answer(const engine::Ray& finger);  ///< whoever stands under it hops and is heard

private:
    void Created() override;
    void Frame() override;
    void FitView();

    struct Guest {
        std::shared_ptr<CustomerBehaviour> who;
        engine::Ref<HumanModel> model;
        int number = 0;
        float animationSpeed = -1;
        float light = 0;  // 1 is full colour
        double greetsUntil = 0, cheersUntil = 0;
        bool cheersRight = false;
        engine::Ref<engine::Object> pennant;  // of the side that he comes for
    };
    void Welcome(const std::shared_ptr<CustomerBehaviour>& customer);
    void Follow(Guest& guest);
    void GivePennant(Guest& guest, int side);
    void FollowWithPennant(Guest& guest);
    void ShowEmote(int emotion);  ///< over all who listen to the booths
    void ShowCrowd();             ///< whom the golden megaphone has called

    std::map<const CustomerBehaviour*, Guest> m_guests;
    std::vector<engine::Ref<HumanModel>> m_crowd;
    engine::Vec3 m_crowdWasAt{0};
    bool m_hasCrowdBought = false;
    std::vector<std::unique_ptr<MatchTeam>> m_teams;
    engine::Ref<engine::Camera> m_view;
    engine::Ref<engine::Object> m_curtainLeft, m_curtainRight;
    int m_count = 0;  // of guests so far

    BOOST_DESCRIBE_CLASS(MatchStage, (engine::Component), (), (), (m_view, m_curtainLeft, m_curtainRight))
};

/// What stands around the booths. Its sign has the name of the mission.
class MatchEnvironment : public engine::Component {
public:
    engine::Color ShadowColor;  ///< behind all figures

private:
    void Started() override;
    void Frame() override;

    engine::Ref<engine::WorldText> m_missionName;

    BOOST_DESCRIBE_CLASS(MatchEnvironment, (engine::Component), (ShadowColor), (), (m_missionName))
};

}  // namespace tundrel
