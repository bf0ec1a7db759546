#include "ui/messages/ui_locked_video_panel.h"

#include <limits>
#include <utility>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "ui/ui_director.h"
#include "ui/ui_director_trading.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_LockedVideoPanel>().Call<&UI_LockedVideoPanel::CompleteVideo>();

/// It lies over all panels and is none of them: whoever has sent the player here is still there afterwards.
template <class Navigator>
void Switch(Navigator& ui, const EventArgs& args) {
    constexpr int Show = 1;
    if (args[0].ID != Show && !ui.IsShown(ui.VideoAdPanel)) return;
    UI_LockedVideoPanel& panel = *ui.VideoAdPanel;
    panel.object().SetIndex(std::numeric_limits<int>::max());
    panel.object().SetActive(args[0].ID == Show);
    if (args[0].ID == Show) panel.init(args);
}
const PanelEvent<UI_Director> onFarm(EventName::SetupAdLocalVideo, &Switch<UI_Director>);
const PanelEvent<UI_DirectorTrading> atMarket(EventName::SetupAdLocalVideo, &Switch<UI_DirectorTrading>);
const PanelEvent<UI_DirectorTalentShow> atShow(EventName::SetupAdLocalVideo, &Switch<UI_DirectorTalentShow>);

const PanelExample example("VideoAd", [] {
    Bus::TriggerEventGeneric(EventName::SetupAdLocalVideo, {EventArgSpec([] {}, EventArg{.ID = 1})});
});

}  // namespace

void UI_LockedVideoPanel::init(const EventArgs& args) {
    m_completedVideo = args.Value<std::function<void()>>(0);
    Locked = true;
    CloseXText->SetColor(LockedXColor);
    StopAll();
    Start(Countdown());
}

Routine UI_LockedVideoPanel::Countdown() {
    const double start = clock::UnscaledNow();
    for (double passed = 0; passed < WaitingTime; passed = clock::UnscaledNow() - start) {
        TimedText->SetText(LocaHelper::GetPhrase("XSecondsLeft", int(WaitingTime - passed) + (passed > 0 ? 1 : 0)));
        co_await NextFrame();
    }
    CloseXText->SetColor(ClickableXColor);
    TimedText->SetText(LocaHelper::GetPhrase("ClaimReward"));
    Locked = false;
}

void UI_LockedVideoPanel::CompleteVideo() {
    if (Locked) return;
    Locked = true;
    Bus::TriggerEventGeneric(EventName::SetupAdLocalVideo, {EventArg{}});
    if (const auto reward = std::exchange(m_completedVideo, nullptr)) reward();
}

}  // namespace tundrel
