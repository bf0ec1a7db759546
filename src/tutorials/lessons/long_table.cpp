#include "tutorials/lessons/long_table.h"

#include <algorithm>
#include <limits>
#include <string>

#include "engine/scene/feel.h"
#include "engine/ui/rect.h"
#include "framework/panel_motion.h"
#include "framework/panel_navigator.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "scenes/transition_fader.h"
#include "tutorials/acts.h"

namespace tundrel {

using namespace engine;

namespace {

UIPanel& Supper() { return PanelNavigator::Instance->Find("Supper"); }

/// How near one is to the picture, and where its middle lies on the screen.
struct View {
    float size = 1;
    Vec2 middle{0};
};
constexpr View AllOfIt, SamAndOdette{1.45f, {-370, -150}}, TheGate{1.3f, {280, -190}};

void LookAt(const View& view, float seconds) {
    Object& table = *Supper().object().Find("Table");
    Tween::Scale(table, view.size, seconds).Ease(Ease::InOutSine);
    Tween::Move(*table.Get<Rect>(), view.middle, seconds).Ease(Ease::InOutSine);
}

Tween Jump(const std::string& guest) {
    constexpr float High = 36;
    return feel::Hop(*Supper().object().Find(guest), High);
}

/// Who lives on the farm has a seat. Where there are too few, guests sit there.
void SeatTheFarm(const Object& supper) {
    const auto seat = [&](const std::string& guest) {
        supper.Find(guest + "/Cut")->SetActive(false);
        supper.Find(guest + "/Own")->SetActive(true);
    };
    const auto herd = Inventory::Instance().GetAllFarmAlpacas(true);
    auto others = std::ranges::count_if(herd, [](auto& alpaca) { return alpaca->Name != "Daisy"; });
    for (const std::string guest : {"Luna", "Biscuit", "Baby"}) {
        if (others-- <= 0) break;
        seat(guest);
        if (const auto legs = supper.Find(guest + "/Legs")) legs->SetActive(false);  // of another colour
    }
    if (!HelpersIn("BoothShowcase")().empty()) seat("Maya");
    if (!HelpersIn("Kitchen")().empty()) seat("Cook");
}

}  // namespace

Routine long_table::SitDown() {
    constexpr float PresentFlies = 0.8f, Dusk = 1.6f, UntilAllSit = 3, ComesNearer = 1.2f, OdetteIsNamed = 2.4f;
    const Color night = Color::Hex(0x35202C);
    co_await Seconds(PresentFlies);
    const auto layTheTable = [] {
        CloseAllPanels();
        Object& supper = Supper().object();
        supper.SetIndex(std::numeric_limits<int>::max());  // over the farm's own buttons
        SeatTheFarm(supper);
        supper.SetActive(true);
    };
    TransitionFader::FadeToAction(night, Dusk, {layTheTable}, {}, false, true);
    co_await Seconds(Dusk / 2 + UntilAllSit);
    LookAt(SamAndOdette, ComesNearer);
    co_await Seconds(ComesNearer);
    Jump("Sam");
    Jump("Odette").Delay(OdetteIsNamed);
}

Routine long_table::LookToTheGate() {
    constexpr float Turns = 1.4f;
    LookAt(TheGate, Turns);
    co_await Seconds(Turns);
}

Routine long_table::SitOn() {
    constexpr float Turns = 1.4f, Looks = 2, Dawn = 1.4f, Apart = 0.07f;
    const Color morning = Color::Hex(0xFAD58C);
    LookAt(AllOfIt, Turns);
    co_await Seconds(Turns);
    float delay = 0;
    for (const char* guest : {"Baby", "Maya", "Otto", "Luna", "You", "Daisy", "Sam", "Cook", "Odette", "Biscuit"})
        Jump(guest).Delay(delay += Apart);
    co_await Seconds(Looks);
    TransitionFader::FadeToAction(morning, Dawn, {[] { Supper().object().SetActive(false); }}, {}, false, true);
    co_await Seconds(Dawn);
}

void long_table::Clear() {
    const auto supper = PanelNavigator::Instance->Made("Supper");
    if (!supper) return;
    if (supper->object().IsActive()) panel_motion::Leave(*supper);
    supper->object().Destroy();
}

}  // namespace tundrel
