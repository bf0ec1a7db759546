#pragma once

#include <string>
#include <vector>

#include "engine/ui/graphic.h"

namespace tundrel {

/// One of the pictures that the game begins with, on the devices that it names.
class SplashSequence : public engine::Component {
public:
    enum class PlattformRestricts : int { Pc, Switch, XboxOne, PsFour, Android, IOS, OSX };

    std::vector<PlattformRestricts> plattformRestricts;
    float BlendInTime = 0, StayTime = 0, BlendOutTime = 0;
    std::vector<engine::Ref<engine::Graphic>> SplashImage;  ///< fade together

    bool IsMeantFor(PlattformRestricts device) const;
    engine::Routine Blend(float from, float to, float seconds);

private:
    BOOST_DESCRIBE_NESTED_ENUM(PlattformRestricts, Pc, Switch, XboxOne, PsFour, Android, IOS, OSX)
    BOOST_DESCRIBE_CLASS(SplashSequence, (engine::Component),
                         (plattformRestricts, BlendInTime, StayTime, BlendOutTime, SplashImage), (), ())
};

/// Leads from the first frame to the farm. The farm is got ready behind the picture from the start on; the services of
/// others are asked beside it, and nobody waits for their answers.
class MenuBlending : public engine::Component {
public:
    static inline engine::Ref<MenuBlending> Instance;  ///< none once the player is on his farm

    void GiveUp();  ///< the farm's scene can't be opened

private:
    void Created() override;
    void Started() override;
    engine::Routine ShowSplash();
    engine::Routine StartInit();
    engine::Routine startLoading();
    engine::Routine BlendOut();

    std::string MenuName = "MainMenu";
    engine::Ref<engine::Object> UI_AcceptToUnflagDeletion;
    bool m_hasShownAll = false;  // of the splash pictures

    BOOST_DESCRIBE_CLASS(MenuBlending, (engine::Component), (), (), (MenuName, UI_AcceptToUnflagDeletion))
};

}  // namespace tundrel
