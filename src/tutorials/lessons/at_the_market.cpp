#include <algorithm>
#include <string>

#include "core/event_bus.h"
#include "economy/progress_manager.h"
#include "engine/ui/on_screen.h"
#include "trading/trading.h"
#include "tutorials/acts.h"
#include "ui/trading/match/trading_bar_action_button.h"

/// The lessons that are taught in the middle of a match. It waits for them; they count real seconds.
namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

void Freeze(bool on) {
    if (const auto match = Trading::Instance; match && (match->TimeScale() == 0) != on)
        Bus::TriggerEvent(EventName::ToggleFreezeTradingSimulation);
}
void StandStill() { Freeze(true); }
void GoOn() { Freeze(false); }

/// The guests wait, but breathe.
void Pause() { Trading::Instance->SetTradingState(true); }
void Resume() {
    if (const auto match = Trading::Instance; match && match->StoppedSimulation) match->SetTradingState(false);
}

/// All stop as soon as the first one is seen by everybody.
Routine AGuestComes() {
    const auto isInLight = [] {
        const auto& guests = Trading::Instance->attractionCustomers;
        return !guests.empty() && MatchPlaces::Market().OnHisWay(guests.front()->Position()).isInLight;
    };
    co_await engine::Until([isInLight] { return !Trading::Instance || isInLight(); });
    StandStill();
}

const Tutorial firstMatch({
    .lesson = Lesson::FirstMatch,
    .name = "FirstCombat",
    .number = 200,
    .steps =
        {
            {Play(AGuestComes), Say("Dialogs/FirstCombat/1")},
            {Do(GoOn)},
        },
    .atEnd = GoOn,
});

void MegaphoneArrives(int state) { Bus::TriggerEventWithID(EventName::PremiumUseableInit, state); }

/// The crowd that it calls lets the match go on when it has bought.
void ResumeWithoutCrowd() {
    if (Trading::Instance && !Trading::Instance->premiumCustomer) Resume();
}
/// Guests who had decided before go on buying: at the end nothing helps any more.
bool IsTooLate() { return !Trading::Instance->CanUseUseable; }

const Tutorial premiumUseable({
    .lesson = Lesson::PremiumUseable,
    .name = "PremiumUseable",
    .number = 201,
    .steps =
        {
            {Do(Pause), Say("Dialogs/PremiumUseable/1")},
            {Do([] { MegaphoneArrives(0); }), Say("Dialogs/PremiumUseable/2")},
            {Do([] { MegaphoneArrives(1); }), Await(Trigger::PREMIUMUSEABLEARRIVE)},
            {Until(IsTooLate), Press("Trading/Premium"), Await(Trigger::PREMIUMUSEABLEPRESSED)},
        },
    .atEnd = ResumeWithoutCrowd,
});

/// The match waits until the player has used what he brought.
Act PressTrick(const std::string& trick) {
    return [trick](Step& step) {
        std::string button = trick;
        if (const auto bar = ui::FindShown("Tricks"))
            for (const auto& action : bar->GetAllInChildren<TradingBarActionButton>())
                if (action->Trick() == trick) button = action->object().Name();
        Press("Tricks/" + button)(step);
    };
}
Act UntilCounted(const char* timesUsed) {
    return Until([timesUsed] { return ProgressManager::Instance->GetRawValue(timesUsed).currentValue() > 0; });
}

const Tutorial firstMegaphone({
    .lesson = Lesson::FirstMegaphone,
    .name = "FirstMegaphone",
    .number = 205,
    .steps =
        {
            {Do(Pause), Say("Dialogs/FirstMegaphone/1")},
            {UntilCounted("UMPH"), PressTrick("Megaphone")},
        },
    .atEnd = Resume,
});

const Tutorial firstTreats({
    .lesson = Lesson::FirstTreats,
    .name = "FirstTreats",
    .number = 206,
    .steps =
        {
            {Do(Pause), Say("Dialogs/FirstTreats/1")},
            {UntilCounted("UTRE"), PressTrick("Treats")},
        },
    .atEnd = Resume,
});

/// What hangs in the air over the bus.
struct Balloon : Target::Kind {
    std::optional<Sight> Look() const override {
        const auto balloon = ui::FindShown("Prizes/balloon-white");
        const auto area = balloon ? ui::AreaOf(*balloon) : std::nullopt;
        return area ? std::optional(Sight{balloon, *area, true}) : std::nullopt;
    }
    void Allow(const Sight&) const override {}  // no gate lies before what the stage holds
};

const Tutorial busRush({
    .lesson = Lesson::BusRush,
    .name = "BusRushCombat",
    .number = 202,
    .steps =
        {
            {Do(Pause), Say("Dialogs/BusRushCombat/1")},
            {Do(Resume), Await(Trigger::ARRIVEDBUBBLEPOS)},
            {Do(Pause), Press(Target(std::make_shared<const Balloon>())), Await(Trigger::TRIGGERENDLESSBUBBLE)},
            {Do(Resume)},
        },
    .atEnd = Resume,
});

/// The show shows itself; whoever has been through it knows it.
const Tutorial talentShow({
    .lesson = Lesson::TalentShow,
    .name = "TalentMode",
    .number = 203,
    .steps = {{AlsoAllow("TalentShowStage/Card1"), AlsoAllow("TalentShowStage/Card2"),
               AlsoAllow("TalentShowStage/Card3"), Await(Trigger::FINISHTALENTMODE)}},
});

/// At the first try Aunt Odette wins, at the second one the player does; the lesson on the farm counts them.
bool IsSecondTry() { return HasReached(LessonRow::LostAtThePond); }
void SayAtThePond(Step& step) {
    Say(IsSecondTry() ? "Dialogs/TradePowerMatch/2" : "Dialogs/TradePowerMatch/1", {.name = "Characters/Odette"})(step);
}

const Tutorial duckPond({
    .lesson = Lesson::DuckPond,
    .name = "TradePower",
    .number = 204,
    .steps =
        {
            {Do(StandStill), SayAtThePond},
            {Do(GoOn)},
        },
    .atEnd = GoOn,
    .isLearnt = IsSecondTry,
});

}  // namespace
}  // namespace tundrel
