#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/render/camera.h"
#include "engine/scene/object.h"

namespace tundrel {

class TradingMatch;

/// What waits at the edge of the stage to be tapped: tokens that hop out of the booths, and balloons.
class MatchPrizes : public engine::Component {
private:
    void Frame() override;
    /// Brings it a little nearer to its place, and makes it first if it is new. True when it is there.
    bool Show(int number, const std::string& skin, const std::string& icon, engine::Vec3 from, engine::Vec3 to);
    void Tap(engine::Vec2 pixel);
    static bool IsNearEnd(const TradingMatch& match);
    void CallBeforeLost();
    void PointAtFirst();  ///< until the player has caught some

    struct Prize {
        engine::Ref<engine::Object> picture;
        int lastFrame = 0;  // in which the match still had it
        double liesSince = 0;
    };
    std::map<int, Prize> m_prizes;  // tokens by their number, balloons by its negative
    bool m_hadBallon = false;
    double m_callsAgain = 0;
    engine::Ref<engine::Object> m_hand;
    engine::Ref<engine::Camera> m_view;

    BOOST_DESCRIBE_CLASS(MatchPrizes, (engine::Component), (), (), (m_hand, m_view))
};

/// The bus of the bus rush, in the colour of those it brings.
class MatchBus : public engine::Component {
private:
    void Frame() override;
    void Paint(int trend);

    engine::Ref<engine::Object> m_body;
    std::vector<engine::Ref<engine::Object>> m_guests;  // who look out until the bus leaves
    bool m_isThere = false;

    BOOST_DESCRIBE_CLASS(MatchBus, (engine::Component), (), (), (m_body))
};

}  // namespace tundrel
