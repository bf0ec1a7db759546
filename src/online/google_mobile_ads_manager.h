#pragma once

#include "engine/scene/component.h"

namespace tundrel {

/// What adverts have paid for today.
class GoogleMobileAdsManager : public engine::Component {
public:
    static engine::Ref<GoogleMobileAdsManager> Instance;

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
