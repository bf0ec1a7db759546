#pragma once

#include <optional>
#include <string>
#include <vector>

namespace tundrel {

class Character;

/// How long something takes: whole seconds below the second bound, or anything between the two.
class Span {
public:
    constexpr Span(int from, int below) : m_from(float(from)), m_to(float(below)), m_isWhole(true) {}
    constexpr Span(float from, float to) : m_from(from), m_to(to) {}
    float Draw() const;

private:
    float m_from, m_to;
    bool m_isWhole = false;
};

/// What somebody does for a while.
struct Pastime {
    std::vector<std::string> poses;  // one of them, unless the place has its own
    float odds = 1;                  // that he takes a pose at all
    Span before{0.0f, 0.0f};
    Span during{0, 0};
    bool storyPoses = false;    // he waves instead when he has something to tell
    bool facesHerd = false;     // he looks to the middle of a row of rooms
    bool meets = false;         // whoever stands near, and both look at each other
    bool staysUpright = false;  // while the player is being shown whom to carry
};

/// One that is named like the places it leads to is done there, any other in one's own slot.
struct Activity {
    std::string key;
    std::optional<Pastime> worker, alpaca;  // none: not for them

    const Pastime* For(const Character& character) const;
};

/// How everybody in a type of room spends the day.
struct RoomKind {
    std::vector<Activity> activities;
    int restsPerSlot = 1;           // the first activity is there so often for each slot
    bool calmInTutorials = false;   // nobody walks about while the player is being shown something
    bool storytellersStay = false;  // who has something to tell doesn't walk about
    int walksFromLevel = 0;         // of the missions the player has completed
    bool keepsAlpacas = false;      // who is shorn or learns something doesn't run off to a feast

    static const RoomKind* Of(const std::string& roomType);  ///< none: everybody only stands there
};

}  // namespace tundrel
