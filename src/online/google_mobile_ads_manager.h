#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "data/enums.h"
#include "engine/scene/component.h"

namespace tundrel {

/// What a film is watched for.
BOOST_DEFINE_FIXED_ENUM_CLASS(AdType, int, BreedingTimeSpeedup, BuildingTimeSpeedup, DecorationTimeSpeedup,
                              PremiumFreeRessource, DoubledSellAlpaca, DoubledBusRushReward, DoubledDailyReward,
                              DoubledMissionReward, RefreshAuctionHouse, FillBusRushTicket, FillTalentTicket,
                              SpinningWheel, DoubledHikeReward, AddTalentRewardToken, SpindleTimeSpeedup)

/// How many films were watched. Saved as "ADVSK".
struct AdDataSave {
    std::int64_t rTT = 0;                      ///< ticks at which the next day begins
    int tAB = 0, tAT = 0, tATT = 0, tASW = 0;  ///< today: for births, the bus rush, the talent show, the wheel
    int OASW = 0;                              ///< for the wheel, ever
    bool CCP = false;                          ///< the wheel's pigment has been won
};
BOOST_DESCRIBE_STRUCT(AdDataSave, (), (rTT, tAB, tAT, tATT, tASW, OASW, CCP))

/// Films for a reward: whoever offers one asks CheckAdsState first, and ShowRewardedAd when it is wanted. Where no film
/// can be had, the player waits for half a minute instead.
class GoogleMobileAdsManager : public engine::Component {
public:
    static inline engine::Ref<GoogleMobileAdsManager> Instance;
    static constexpr const char* AD_VALUE_SAVEKEY = "ADVSK";

    /// May films be offered at all, and this one now?
    static bool Offers(AdType type);
    bool CheckAdsState(AdType type) const;
    bool SpinningWheelIsAllowed() const { return Offers(AdType::SpinningWheel); }
    float CoolDownState() const;  ///< 1: the next one can be watched
    bool IsTooSoon() const;       ///< who asks for a film now is told to wait

    /// The reward comes in the frame after the film, once, and only if it was watched to its end.
    void ShowRewardedAd(std::function<void()> reward, AdType type);
    void InitAds();  ///< when the farm is open
    /// The app was left, or comes back, only because a film covers it.
    static bool IsOnRealAddPause() { return Instance && Instance->m_isFilmOn; }

    int GetSpinningWheelCount(bool justDaily) const { return justDaily ? m_save.tASW : m_save.OASW; }
    bool GetSpinningWheelColorPigment() const { return m_save.CCP; }  ///< won once, it comes like all else
    void ClaimColorPigment();
    std::map<Rarity, std::vector<RewardTag>> rolledRewards;  ///< what the wheel shows until it has been turned

private:
    void Created() override;
    void Frame() override;
    void Resumed() override;
    void Save() const;
    void BeginDay();
    void GiveReward();
    void ShowLocalVideo();
    void ShowFilm(AdType type);

    AdDataSave m_save;
    bool m_init = false, m_isLoaded = false, m_activateReward = false, m_wasLocalAd = false, m_isFilmOn = false;
    std::function<void()> m_rewardAction;
    AdType m_adType = AdType::BreedingTimeSpeedup;
    float m_coolDownTimer = 0, m_shortLock = 0;
};

}  // namespace tundrel
