#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <set>
#include <string>

#include "core/event_bus.h"
#include "engine/app/headless.h"
#include "framework/cutout_hint_option.h"
#include "tutorials/target.h"
#include "tutorials/tutorial.h"

namespace tundrel {

/// A player who knows no lesson: he looks at what he is shown, and does just that. Where he gets stuck, so would a
/// child.
///
///     ObedientPlayer player;
///     player.OpenFarm();
///     player.Begin(*Tutorial::Find(Lesson::Hike));
///     player.PlayToTheEnd();
///
/// PICTURES=folder keeps what he sees in each row, while somebody talks and when it is his turn.
class ObedientPlayer {
public:
    /// A tablet, and the phones that are seen most and see most.
    static constexpr engine::Vec2 Screens[] = {{1024, 768}, {1280, 720}, {2400, 1080}};

    explicit ObedientPlayer(engine::Vec2 screen = {1280, 720});
    ~ObedientPlayer();

    void OpenFarm();                       ///< as it was left, without the first picture
    void OpenAsPlayersDo();                ///< from the first picture on
    void KillAndOpen();                    ///< what has not reached the disk by now is lost
    void Kill();                           ///< likewise, and the phone lies there
    void WinMatch();                       ///< the one that he has gone to; he comes home with it
    void Begin(const Tutorial& tutorial);  ///< after what it needs was prepared

    /// Does what is pointed at until no lesson runs, or the condition holds. Fails when nothing goes on for 20 seconds,
    /// and when the log names a row that has failed or can't show what is to be done.
    void PlayToTheEnd(const std::function<bool()>& isEnough = {});
    /// Taps beside what is pointed at, and presses the phone's back button. Nothing may come of it.
    void PressWhatHeMayNot();

    std::filesystem::path KeepView(const std::string& name);  ///< a picture beside the test program, for who mends it

    /// One tap or carry, also for hints; false while there is nothing to do but wait.
    bool DoWhatIsShown();
    void LookOn(double seconds);
    bool Tap(const Target& thing);  ///< false: it is not in sight, or not in reach

    static int Row();            ///< -1 while no lesson runs
    static std::string Where();  ///< for messages: "Hike, row 2"
    bool IsPointedAt() const;    ///< there is something to do just now
    std::string Shown() const;   ///< what that is, or who talks; empty while there is nothing to do but wait

    bool isLedOn = false;       ///< one lesson may begin the next, as for those who come from the first picture
    bool isHasty = false;       ///< taps everything twice, and thinks afterwards
    bool isIgnored = false;     ///< whatever he does, the game doesn't answer
    bool skipsMatches = false;  ///< he wins each as soon as it begins, but for Aunt Odette's first
    std::string language;       ///< of the device: "German"
    std::map<std::string, double> waits;  ///< seconds from his last deed until he was shown what to do next
    std::optional<engine::Headless> game;

private:
    struct Watcher;
    void Open(const char* scene);
    void KeepPicture();
    std::optional<engine::Box> AreaToTap() const;
    void GoToMarket();
    void Tap(engine::Vec2 place);
    void Lift(engine::Vec2 place);
    std::optional<engine::Vec2> PlaceToTap() const;

    engine::Vec2 m_screen;
    std::filesystem::path m_home;
    engine::Ref<Watcher> m_watcher;
    std::set<std::string> m_seen;
    int m_kills = 0;
    std::string m_shown, m_answered;  // what he was shown last, and what he did last
    double m_doneAt = 0;
};

/// Those of the opening follow one another and have a play of their own; those of a match begin there.
std::vector<const Tutorial*> LessonsOfTheFarm();

}  // namespace tundrel
