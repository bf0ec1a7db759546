#pragma once

#include <filesystem>
#include <functional>
#include <source_location>
#include <stdexcept>
#include <string>

#include "engine/base/math.h"
#include "engine/scene/object.h"

namespace engine {

/// A step of a play that could not be done, or showed something else than it should.
struct StepFailed : std::runtime_error {
    explicit StepFailed(const std::string& reason, const std::string& place = {})
        : std::runtime_error(place.empty() ? reason : reason + " (" + place + ")"), reason(reason) {}
    std::string reason;
};

/// The game without a window, on a clock that only moves when told to. For tests, scripts and pictures:
///
///     Headless game;
///     game.Open("gallery");
///     game.Press("UpgradeButton");
///     game.Run(3);
///     game.Expect("CoinText", "6000");
///
/// Every step that fails throws, which ends the test with the step's place and reason. One game at a time; each starts
/// clean. Points are pixels from the lower left corner. What a test itself has opened or filled is laid out before
/// fingers and pictures meet it.
class Headless {
public:
    using Place = std::source_location;

    /// Without a folder everything is stored in one that goes with this game.
    explicit Headless(Vec2 size = {1280, 720}, std::filesystem::path home = {});
    ~Headless();
    Headless(const Headless&) = delete;

    void Open(const std::string& scene, Place place = Place::current());
    void Frame(double seconds = 1.0 / 60);
    void Run(double seconds);  ///< played time, without waiting for it
    /// Runs until the condition holds; fails when it does not within so many seconds.
    void RunUntil(const std::function<bool()>& condition, double seconds = 10, Place place = Place::current());

    void Tap(float x, float y);
    void Drag(Vec2 from, Vec2 to, double seconds = 0.3, double rest = 0);  ///< the finger rests first
    void Pinch(float factor);  ///< two fingers around the middle; above 1 they part
    /// A tap on its middle; "Info/FarmName" is a name below another. Things of the world, such as a room or a sign on a
    /// map, are pressed on their box.
    void Press(const std::string& element, Place place = Place::current());
    void Type(const std::string& text, Place place = Place::current());  ///< into the field that was pressed
    void Key(const std::string& name);
    void Expect(const std::string& element, const std::string& text, Place place = Place::current());

    void MoveClock(double seconds);  ///< as a player who changes the date of the device
    void Pause();                    ///< the player leaves the app
    void Resume(double secondsAway = 0);

    bool PrepareScreen();  ///< the first picture comes sooner then; false where nothing can draw
    void Picture(const std::filesystem::path& file,
                 Place place = Place::current());  ///< the screen as it is now, as a PNG

    /// The thing of that name or path that is on the screen; see ui::FindShown.
    Object& Find(const std::string& name, Place place = Place::current()) const;
    /// What an element shows: its own text, or else that of the first text below it.
    std::string TextOf(const std::string& element, Place place = Place::current()) const;

private:
    bool m_hasScreen = false;
    std::filesystem::path m_ownHome;  // removed at the end
};

}  // namespace engine
