#include "scenes/startup_news_roller.h"

#include <algorithm>
#include <deque>

#include "core/event_bus.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "online/firebase_manager.h"
#include "online/redeem_modul.h"

namespace tundrel {

static const engine::KnownType<StartupNewsRoller> known;

static std::deque<NewsElement> newsElements;
static const engine::world::OnReset onReset([] { newsElements.clear(); });

void StartupNewsRoller::Created() {
    Instance = this;
    Bus::StartListeningGeneric(EventName::AddRolloutEvent, this, &StartupNewsRoller::AddRolloutEvent);
    Bus::StartListening(EventName::TriggerNextNews, this, &StartupNewsRoller::TriggerNextNews);
}

void StartupNewsRoller::AddRolloutEvent(const EventArgs& args) {
    const auto add = [](NewsType type) {
        if (!std::ranges::count(newsElements, type, &NewsElement::newsType)) newsElements.push_back({type, {}});
    };
    if (args[0].valueString == REDEEM_CODE) {
        const auto& parcel = RedeemParcel::Waiting();
        const bool isFarmInCloud = FirebaseManager::Instance->offeredSave.has_value();
        if (isFarmInCloud || (parcel && parcel->HasSaveGame())) add(NewsType::GotRedeemCodeSaveGame);
        if (parcel && parcel->HasGoods()) add(NewsType::GotRedeemCodeDiamond);
        std::ranges::stable_sort(newsElements, {}, &NewsElement::newsType);  // gifts go to the farm that stays
    }
    Bus::TriggerEvent(EventName::TriggerNextNews);
}

void StartupNewsRoller::TriggerNextNews() {
    constexpr const char* Next = "the next news";
    Cancel(Next);
    if (!newsElements.empty()) After(delayedTime, [this] { OpenNext(); }, Next);
}

/// Where something else is open, the news waits for its turn.
void StartupNewsRoller::OpenNext() {
    if (newsElements.empty()) return;
    const auto news = newsElements.front();
    const auto left = newsElements.size();
    Bus::TriggerEventGeneric(EventName::OpenRedeemPopUpPanel, {EventArgSpec(news)});
    if (newsElements.size() == left) TriggerNextNews();
}

void StartupNewsRoller::Told() {
    if (!newsElements.empty()) newsElements.pop_front();
}

}  // namespace tundrel
