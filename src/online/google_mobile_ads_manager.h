#pragma once

#include <functional>

#include "engine/scene/component.h"

namespace tundrel {

/// What a film is watched for.
enum class AdType : int {
    BreedingTimeSpeedup,
    BuildingTimeSpeedup,
    DecorationTimeSpeedup,
    PremiumFreeRessource,
    DoubledSellAlpaca,
    DoubledBusRushReward,
    DoubledDailyReward,
    DoubledMissionReward,
    RefreshAuctionHouse,
    FillBusRushTicket,
    FillTalentTicket,
    SpinningWheel,
    DoubledHikeReward,
    AddTalentRewardToken,
    SpindleTimeSpeedup
};

/// What adverts have paid for today.
class GoogleMobileAdsManager : public engine::Component {
public:
    static engine::Ref<GoogleMobileAdsManager> Instance;

    /// Plays a film and calls back when it was watched to its end. Without it none are offered.
    std::function<void(AdType type, std::function<void()> reward)> PlayFilm;
    bool CheckAdsState(AdType type) const;                          ///< may one be offered now?
    float CoolDownState() const { return PlayFilm ? 1.0f : 0.0f; }  ///< 1: the next one can be watched
    void ShowRewardedAd(std::function<void()> reward, AdType type);

    int GetSpinningWheelCount() const { return m_spins; }
    void SetSpinningWheelCount(int spins) { m_spins = spins; }
    bool GetSpinningWheelColorPigment() const { return m_hasWonPigment; }  ///< won once, it comes like all else
    void SetSpinningWheelColorPigment(bool won) { m_hasWonPigment = won; }

private:
    void Created() override { Instance = this; }

    int m_spins = 0;
    bool m_hasWonPigment = false;
};

}  // namespace tundrel
