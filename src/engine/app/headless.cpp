/*
 * Plays the game without a window by feeding touches, letters, keys and time into the same frame
 * that a window uses. The constructor puts world, home folder, clock, random numbers and screen
 * into a known state, and the destructor gives them back; as all of this is shared by the process,
 * two games would disturb each other. Gestures are touch calls with frames between them, and Press
 * goes through Find and PlaceToPress to Tap. Steps that fail end in StepFailed, mostly through
 * Fail, which adds the caller's file and line.
 */
#include "engine/app/headless.h"

#include <cmath>
#include <cstdlib>
#include <fstream>
#include <regex>

#include "engine/app/loop.h"
#include "engine/app/scenes.h"
#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/input/picking.h"
#include "engine/input/pointer.h"
#include "engine/render/device.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/world.h"
#include "engine/ui/events.h"
#include "engine/ui/layout.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/text.h"

namespace fs = std::filesystem;

namespace engine {
namespace {

// Ten million ticks make a second, counted from the start of year 1: these are 739,006.5 days,
// hence noon.
constexpr std::int64_t FirstDay = 638'501'616'000'000'000;     // 2024-05-01 12:00
constexpr std::int64_t EndOfDays = 3'155'378'976'000'000'000;  // 10000-01-01
constexpr double Tick = 1.0 / 60;

[[noreturn]] void Fail(const std::string& what, const Headless::Place& place) {
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole name stays.
    std::string file = place.file_name();
    throw StepFailed(what, file.substr(file.rfind('/') + 1) + ":" + std::to_string(place.line()));
}

/// Made for this game alone, whatever an earlier one left behind.
fs::path NewHome() {
    std::string folder = (fs::temp_directory_path() / "tundrel-XXXXXX").string();
    // The six X are replaced in place, so afterwards the string holds the real name of a new,
    // empty folder.
    if (!mkdtemp(folder.data())) throw std::system_error(errno, std::generic_category(), folder);
    return folder;
}

fs::path ClockFile() { return app::HomeFolder() / "headless-clock.txt"; }

/// A home that was played in without a window goes on where it was left, one of a player has the present day.
std::int64_t FirstTicks() {
    // Needs the home folder to be set already, as both the clock file and the test for an empty
    // folder depend on it.
    std::int64_t ticks = 0;
    if (std::ifstream(ClockFile()) >> ticks) return ticks;
    if (fs::is_empty(app::HomeFolder())) return FirstDay;
    clock::Reset();
    return clock::UtcTicks();
}

/// The place where a finger taps it. Things of the world are tapped on their box, which the game tests.
Vec2 PlaceToPress(const Object& target, const Headless::Place& place) {
    // With a Rect the box stays null, even if a collider lies below the target, and the element's
    // own centre is pressed.
    const auto box = target.Get<Rect>() ? nullptr : target.GetInChildren<BoxCollider>();
    if (!box) {
        if (const auto reason = ui::WhyNotPressable(target); !reason.empty()) Fail(target.Name() + " " + reason, place);
        return target.Get<Rect>()->ScreenCenter();
    }
    if (!box->IsEnabled()) Fail(target.Name() + " is switched off", place);
    const auto [low, high] = box->Bounds();
    const auto at = ui::PlaceOf(box->object(), (low + high) * 0.5f);
    if (!at) Fail(target.Name() + " lies outside of the screen", place);
    // An element above would take the touch, so this fails here rather than press the wrong thing.
    if (const auto above = ui::TopmostAt(*at)) Fail(target.Name() + " lies below " + above->Name(), place);
    return *at;
}

std::string WithoutTags(const std::string& text) {
    // "<color=red>6000</color>" becomes "6000". The \b keeps longer names apart: "<big>" is not
    // taken for "<b>".
    static const std::regex tags("</?(color|link|size|b|i)\\b[^>]*>");
    return std::regex_replace(text, tags, "");
}

}  // namespace

Headless::Headless(Vec2 size, fs::path home) {
    world::Reset();
    // m_ownHome stays empty when the caller names a folder; the destructor tells by this whether
    // to keep the folder or remove it.
    if (home.empty()) home = m_ownHome = NewHome();
    app::SetHomeFolder(home);
    app::Pretend() = {
        .online = true, .freeMegabytes = 10'000, .language = "English", .openUrl = [](const std::string&) {
            return true;
        }};
    clock::Drive(FirstTicks());
    // A fixed seed lets the same steps meet the same random numbers in each run.
    random::Seed(1);
    app::SetScreen(size, {Vec2(0), size});
    device::OpenWhenNeeded([this] { PrepareScreen(); });  // portraits are taken once and shown in later pictures
}

Headless::~Headless() {
    app::Leave();
    // Only a home that stays needs its time; FirstTicks of the next game reads it from there.
    if (m_ownHome.empty()) std::ofstream(ClockFile()) << clock::UtcTicks();
    world::Reset();
    // The callback holds this object, so it has to go before the object does.
    device::OpenWhenNeeded(nullptr);
    // A device that was open before this game is left open, since PrepareScreen sets m_hasScreen
    // only for one it opened itself.
    if (m_hasScreen) device::Close();
    device::SetWatched(true);
    device::SetShown(true);
    // With an error code remove_all reports failure there instead of throwing out of a destructor.
    std::error_code ignored;
    if (!m_ownHome.empty()) fs::remove_all(m_ownHome, ignored);
}

void Headless::Open(const std::string& scene, Place place) {
    // Loading moves on in the inbox that each frame reads first, so frames must run until it is
    // done.
    auto loading = scenes::Load(scene);
    while (!loading->IsDone() && !loading->HasFailed()) Frame();
    if (loading->HasFailed()) Fail("the scene " + scene + " can't be opened", place);
}

void Headless::Frame(double seconds) { app::RunFrame(seconds); }

void Headless::Run(double seconds) {
    // Half a tick less absorbs the rounding of added sixtieths: Run(1) ends after 60 frames, not
    // 61. Even Run(0) plays one frame.
    const double end = clock::UnscaledNow() + seconds - Tick / 2;
    do Frame(Tick);
    while (clock::UnscaledNow() < end);
}

void Headless::RunUntil(const std::function<bool()>& condition, double seconds, Place place) {
    for (double end = clock::UnscaledNow() + seconds; !condition(); Frame(Tick))
        if (clock::UnscaledNow() > end) Fail("waited in vain for " + std::to_string(int(seconds)) + " s", place);
}

void Headless::Tap(float x, float y) {
    // A frame lays out after it has handled fingers, so what changed since the last one would
    // otherwise be hit at its old place.
    ui::LayoutChanged();
    input::TouchDown(0, {x, y});
    // Fingers are handled once a frame, so press and release each get their own.
    Frame();
    input::TouchUp(0, {x, y});
    Frame();
}

void Headless::Drag(Vec2 from, Vec2 to, double seconds, double rest) {
    ui::LayoutChanged();
    input::TouchDown(0, from);
    Run(rest);
    // 0.3 s make 18 steps. At least one is taken, so a drag of 0 s still reaches its end.
    const int steps = std::max(1, int(std::lround(seconds / Tick)));
    for (int i = 1; i <= steps; ++i) {
        input::TouchMove(0, glm::mix(from, to, float(i) / float(steps)));
        Frame();
    }
    input::TouchUp(0, to);
    Frame();
}

void Headless::Pinch(float factor) {
    constexpr int Steps = 15;
    const Vec2 middle = device::Size() / 2.0f;
    const Vec2 narrow{device::Size().x / 8, 0};
    // The narrow end is an eighth of the width. At 1280 pixels a factor of 2 moves each finger
    // from 160 to 320 pixels off the middle, and 0.5 from 320 to 160. The factor must be above 0.
    const Vec2 from = factor >= 1 ? narrow : narrow / factor, to = from * factor;
    input::TouchDown(0, middle - from);
    input::TouchDown(1, middle + from);
    Frame();
    for (int i = 1; i <= Steps; ++i) {
        const Vec2 reach = glm::mix(from, to, float(i) / Steps);
        input::TouchMove(0, middle - reach);
        input::TouchMove(1, middle + reach);
        Frame();
    }
    input::TouchUp(0, middle - to);
    input::TouchUp(1, middle + to);
    Frame();
}

void Headless::Press(const std::string& element, Place place) {
    Object& target = Find(element, place);
    ui::LayoutChanged();
    // Has to follow the layout, as it reads where the target now lies.
    const Vec2 middle = PlaceToPress(target, place);
    Tap(middle.x, middle.y);
}

void Headless::Type(const std::string& text, Place place) {
    if (!input::WantsText()) Fail("no text field waits for letters", place);
    input::TypeText(text);
    Frame();
}

void Headless::Key(const std::string& name) {
    input::PressKey(name);
    Frame();
}

void Headless::Expect(const std::string& element, const std::string& text, Place place) {
    std::string shown = TextOf(element, place);
    // Either form will do: "<b>6000</b>" matches itself as well as "6000".
    if (shown != text && WithoutTags(shown) != text)
        Fail(element + " shows \"" + shown + "\", not \"" + text + "\"", place);
}

void Headless::MoveClock(double seconds) {
    // The sum is made in double, so a huge span can't overflow the integer before the range is
    // checked.
    const double ticks = seconds * clock::TicksPerSecond, date = double(clock::UtcTicks()) + ticks;
    if (date < 0 || date >= double(EndOfDays)) throw StepFailed("no calendar goes that far");
    clock::MoveWallClock(std::int64_t(ticks));
    Frame();
}

void Headless::Pause() { app::Leave(); }

void Headless::Resume(double secondsAway) {
    // The time away must have passed before Return, which lets the clock catch up.
    clock::Sleep(secondsAway);
    app::Return();
    Frame();
}

bool Headless::PrepareScreen() {
    device::SetShown(true);
    if (device::IsOpen()) return true;
    const Vec2 size = device::Size();
    m_hasScreen = device::Open(int(size.x), int(size.y));
    // Once a screen was opened here, frames count as unwatched; Picture changes that just for its
    // own drawing.
    device::SetWatched(!m_hasScreen);
    return m_hasScreen;
}

void Headless::Picture(const fs::path& file, Place place) {
    if (!PrepareScreen()) Fail("nothing here can draw", place);
    device::SetWatched(true);
    ui::LayoutChanged();
    device::Draw();
    device::SetWatched(!m_hasScreen);
    if (!device::Read().Save(file)) Fail(file.string() + " can't be written", place);
}

Object& Headless::Find(const std::string& name, Place place) const {
    if (const auto found = ui::FindShown(name)) return *found;
    // Only the last part is looked up to tell hidden from missing: for "Info/FarmName" that is
    // "FarmName".
    Fail(world::FindByName(name.substr(name.rfind('/') + 1)) ? name + " is hidden" : "there is no " + name, place);
}

std::string Headless::TextOf(const std::string& element, Place place) const {
    const Object& shown = Find(element, place);
    if (const auto text = shown.GetInChildren<Text>()) return text->GetText();
    if (const auto text = shown.GetInChildren<WorldText>()) return text->GetText();
    Fail(element + " has no text", place);
}

}  // namespace engine
