#pragma once

#include <vector>

#include "engine/ui/text.h"
#include "items/item.h"

namespace tundrel {

class Alpaca;
class AlpacaUIRendererBehavior;
class UI_PickButton;

/// A hike as small as a button: the first of the herd walks past what one could find, in ten seconds. It is for
/// looking at; nothing is handed out.
class UI_HikeButton : public engine::Component {
public:
    struct PathPoint {
        engine::Vec3 place{0};
        float relativeTimeToPoint = 0;
    };
    struct HikePath {
        std::vector<PathPoint> Points;
        engine::Vec3 getCurrentPosition(float relativeTime) const;  ///< straight from the first to the last
        int GetHighestPassedPoint(float relativeTime) const;
    };

private:
    void Created() override;
    void Shown() override;
    void Frame() override;
    void placeAlpaca(const engine::Shared<Alpaca>& alpaca);
    void setupRewards();
    void updateAlpacaPosition(float relativeTime);
    float RelativeTime() const { return 1 - currentTime / HikeDuration; }
    static void claimReward(const Item& item);

    HikePath m_Path;  // from stone to stone, at equal times
    float HikeDuration = 10, currentTime = 10;
    engine::Ref<engine::Text> m_TimerText;
    std::vector<engine::Ref<UI_PickButton>> m_RewardButtons;
    std::vector<engine::Ref<engine::Object>> m_stones;
    engine::Ref<AlpacaUIRendererBehavior> m_dynRenderer;

    BOOST_DESCRIBE_CLASS(UI_HikeButton, (engine::Component), (), (),
                         (HikeDuration, m_TimerText, m_RewardButtons, m_stones, m_dynRenderer))
};

}  // namespace tundrel
