#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "items/item.h"

namespace tundrel {

class AlpacaUIRendererBehavior;
class UI_InventoryContainer;

/// A hike in a list, one that is a job of the farm's clock: what it may bring and how long it takes, who is on the way,
/// and what she has brought. Hikes count from 1. The list around it tells it when its job begins and ends.
class HikeButtonBehavior : public engine::Component {
public:
    void init(int hikeIdx);  ///< nobody is on the way
    void SwapToRunning(std::int64_t EndTime, uint DynamicID);
    void SwapToComplete(uint DynamicID);
    bool isRunning() const { return m_isRunning; }
    bool isCompleted() const { return m_isCompleted; }

    void OnClickLogic();  ///< asks for somebody to send
    void ClaimRewardAndResetHikeButton();
    std::function<void(int hikeIdx)> openAlpacaSelection;  ///< set by the list around it

    static std::string GetFormatedTime(int seconds);  ///< rounded up: "1d 24h", "2h", "5m", "60s"

private:
    void Frame() override;
    void ShowWhoCouldGo();
    void setRunning(bool isRunning, uint DynamicID);

    int m_HikeIdx = 0;
    bool m_isRunning = false, m_isCompleted = false;
    std::int64_t m_EndingTime = 0;  // in ticks
    engine::Ref<engine::Text> m_hikeName, hikeOverallTime, hikeRunningime;
    engine::Ref<UI_InventoryContainer> m_rewards;
    engine::Ref<engine::Object> StartButton, ClaimButton;
    engine::Ref<AlpacaUIRendererBehavior> dynRenderer;
    engine::Ref<engine::Image> ButtonBG;

    BOOST_DESCRIBE_CLASS(HikeButtonBehavior, (engine::Component), (), (),
                         (m_hikeName, hikeOverallTime, hikeRunningime, m_rewards, StartButton, ClaimButton, dynRenderer,
                          ButtonBG))
};

}  // namespace tundrel
