#include "ui/trading/match/ui_trading_message_panel.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "framework/spectacle.h"

namespace tundrel {

using namespace engine;

static const KnownType<UI_TradingMessagePanel> known;

static constexpr float Stays = 1.25f;  // however fast the match is

void UI_TradingMessagePanel::Created() {
    Bus::StartListening(EventName::StartTrading, this, &UI_TradingMessagePanel::Opened);
    Bus::StartListening(EventName::FinishTrading, this, &UI_TradingMessagePanel::Closed);
}

void UI_TradingMessagePanel::Opened() { displayMessage(LocaHelper::GetPhrase("TheMarketHasOpened"), Stays); }
void UI_TradingMessagePanel::Closed() { displayMessage(LocaHelper::GetPhrase("TheMarketHasClosed"), Stays); }

void UI_TradingMessagePanel::displayMessage(const std::string& message, float seconds) {
    Spectacle::Begin(seconds + 0.6f);
    messageText->SetText(message);
    Tween::KillAll(*messageObject);
    messageObject->SetActive(true);
    messageObject->SetScale({1, 0.1f, 1});
    Tween::Sequence()
        .Append(Tween::ScaleY(*messageObject, 1, 0.2f).Ease(Ease::OutBack))
        .Interval(seconds)
        .Append(Tween::ScaleY(*messageObject, 0.05f, 0.15f).Ease(Ease::InQuad))
        .RealTime()
        .OnEnd([this] { messageObject->SetActive(false); });
}

}  // namespace tundrel
