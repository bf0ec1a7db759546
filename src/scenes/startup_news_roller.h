#pragma once

#include <string>

#include "engine/scene/component.h"

namespace tundrel {

class EventArgs;

enum class NewsType : int { PatchNotes, GotRedeemCodeSaveGame, GotRedeemCodeDiamond };

/// Something that the player hears after the start.
struct NewsElement {
    NewsType newsType{};
    std::string data;
};

/// Tells the news on the farm, one after the other. None is forgotten because another panel was open, or because the
/// player has left for the market.
class StartupNewsRoller : public engine::Component {
public:
    static inline engine::Ref<StartupNewsRoller> Instance;
    static constexpr const char* REDEEM_CODE = "Redeem";

    void Told();  ///< the first one has been seen

private:
    void Created() override;
    void Started() override { TriggerNextNews(); }
    void AddRolloutEvent(const EventArgs& args);
    void TriggerNextNews();
    void OpenNext();

    float delayedTime = 1;

    BOOST_DESCRIBE_CLASS(StartupNewsRoller, (engine::Component), (), (), (delayedTime))
};

}  // namespace tundrel
