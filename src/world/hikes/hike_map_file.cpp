/*
 * Turns the text of a hike into a HikeMapFile and collects problems instead of stopping at the
 * first. Reader goes through the lines and appends to the map, where later lines refer to the
 * layer or place that was begun last. Ways are laid out as stones while they are read, so the
 * place they come from must already be complete. After that the ground layer and the forks before
 * each place are found, and Check looks at how everything fits together. Problems carry their
 * line, or 0 if they concern the whole file.
 */
#include "world/hikes/hike_map_file.h"

#include <algorithm>
#include <boost/describe/enum_from_string.hpp>
#include <cmath>

#include "engine/base/strings.h"
#include "engine/scene/values.h"

namespace tundrel {

using engine::ToNumber;
using engine::Vec2;

namespace {

// Pixels between two stones, unless a way names its own distance.
constexpr float BetweenStones = 46;

// Gives nothing if the comma is missing or either half isn't a number.
std::optional<Vec2> ToPoint(std::string_view word) {
    const auto comma = word.find(',');
    if (comma == word.npos) return std::nullopt;
    const auto x = ToNumber<float>(word.substr(0, comma)), y = ToNumber<float>(word.substr(comma + 1));
    return x && y ? std::optional(Vec2(*x, *y)) : std::nullopt;
}

/// A smooth line through the points, as a fine trace.
std::vector<Vec2> Trace(const std::vector<Vec2>& points) {
    // Each stretch between two points gives 24 samples, so three points make 2 * 24 + 1 = 49 with
    // the last point.
    constexpr int Steps = 24;
    std::vector<Vec2> trace;
    // Past either end the outermost point is repeated, which gives the first and last stretch the
    // four points that the curve needs.
    const auto at = [&](std::ptrdiff_t i) {
        return points[std::size_t(std::clamp<std::ptrdiff_t>(i, 0, std::ptrdiff_t(points.size()) - 1))];
    };
    for (std::ptrdiff_t i = 0; i + 1 < std::ptrdiff_t(points.size()); ++i)
        for (int step = 0; step < Steps; ++step) {
            const float t = float(step) / Steps;
            const Vec2 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
            // A Catmull-Rom curve: at t = 0 it yields b, so the line passes through every authored
            // point.
            trace.push_back(0.5f * (2.0f * b + (c - a) * t + (2.0f * a - 5.0f * b + 4.0f * c - d) * t * t +
                                    (3.0f * b - a - 3.0f * c + d) * t * t * t));
        }
    // t never reaches 1, so the end has to be added by itself.
    trace.push_back(points.back());
    return trace;
}

/// Stones at equal distances along the line; none on its first point, one on the last.
std::vector<Vec2> LayStones(const std::vector<Vec2>& points, float apart) {
    const auto trace = Trace(points);
    // The distance walked up to each point of the trace, which never decreases.
    std::vector<float> length{0};
    for (std::size_t i = 1; i < trace.size(); ++i)
        length.push_back(length.back() + glm::distance(trace[i - 1], trace[i]));
    // The distance gives way so that a whole number of stones fits: a line of 100 with 46 apart
    // rounds 2.17 to 2 and puts the stones at 50 and 100.
    const int count = std::max(1, int(std::lround(length.back() / apart)));
    std::vector<Vec2> stones;
    for (int stone = 1; stone < count; ++stone) {
        const float place = length.back() * float(stone) / float(count);
        // The first trace point strictly farther than the stone. As the place lies between 0 and
        // the full length, it has a predecessor, and the two lengths differ, so the division below
        // can't be by zero.
        const auto next = std::size_t(std::ranges::upper_bound(length, place) - length.begin());
        stones.push_back(
            glm::mix(trace[next - 1], trace[next], (place - length[next - 1]) / (length[next] - length[next - 1])));
    }
    stones.push_back(points.back());
    return stones;
}

// Reads word by word: m_next moves on as words are taken, and the Read methods return false for a
// line that can't be understood. What was appended before a failure stays in the map.
class Reader {
public:
    explicit Reader(HikeMapFile& map) : m_map(map) {}

    void Read(std::string_view text) {
        for (const auto line : engine::Split(text, '\n')) {
            // Counted before empty lines are skipped, so that problems name the line of the file.
            ++m_line;
            // Everything behind a # is cut off, also in the middle of a line. The words are views
            // into the text, which must outlive the reading.
            m_words = engine::SplitWords(engine::Trim(line.substr(0, line.find('#'))), ' ');
            if (m_words.empty()) continue;
            m_next = 1;
            if (!ReadLine(m_words[0]))
                Wrong("can't be understood");
            else if (m_next < m_words.size())
                Wrong("\"" + std::string(m_words[m_next]) + "\" is too much");
        }
    }

private:
    bool ReadLine(std::string_view kind) {
        auto& path = m_map.path;
        if (kind == "hike") return Take(path.HikeIndex);
        if (kind == "seconds") return Take(path.HikeTimeOverride);
        if (kind == "screens") return Take(m_map.screens);
        if (kind == "start") return Take(path.Start);
        // Holds for the ways that follow; those already read keep their own look.
        if (kind == "stones") return Take(m_stones);
        if (kind == "colours") return Take(m_map.currentPathColor) && Take(m_map.disabledPathColor);
        if (kind == "friend") return Take(m_map.friends.emplace_back().sprite) && Take(m_map.friends.back().place);
        if (kind == "layer") return Take(m_map.layers.emplace_back().offset);
        if (kind == "every" || kind == "once") return !m_map.layers.empty() && ReadThing(kind == "every");
        if (kind == "drift") return !m_map.layers.empty() && ReadDrift();
        if (kind == "place") return ReadPlace();
        // What comes below belongs to the latest place, so without one the line is refused.
        if (path.hikeWaypoints.empty()) return false;
        if (kind == "from") return ReadWay(path.hikeWaypoints.back());
        return kind == "offers" && ReadOffers(path.hikeWaypoints.back());
    }

    bool ReadThing(bool isOnEachScreen) {
        auto& thing = m_map.layers.back().things.emplace_back();
        thing.isOnEachScreen = isOnEachScreen;
        if (!Take(thing.sprite)) return false;
        // A repeated thing may do without a place, one that stands once may not. A scale can only
        // follow a place.
        if (isOnEachScreen && m_next == m_words.size()) return true;
        return Take(thing.place) && (m_next == m_words.size() || Take(thing.scale));
    }

    bool ReadDrift() {
        auto& thing = m_map.layers.back().things.emplace_back();
        return Take(thing.sprite) && Take(thing.drift) && (m_next == m_words.size() || Take(thing.width));
    }

    bool ReadPlace() {
        auto& places = m_map.path.hikeWaypoints;
        auto& place = places.emplace_back();
        place.Line = m_line;
        int number = 0;
        if (!Take(number) || !TakeWord("at") || !Take(place.EndTrackPercentage)) return false;
        // Only reported: the position in the list is what counts as the number from here on.
        if (number != int(places.size()) - 1) Wrong("place " + std::to_string(places.size() - 1) + " comes next");
        place.RewardPercentage = place.EndTrackPercentage;
        // The words have a fixed order: "fork 2 shut" stores 2 as the partner and adds this place
        // to the shut ones.
        if (TakeWord("fork") && !Take(place.LockedIndex)) return false;
        if (TakeWord("shut")) m_map.path.StandardLockedSet.push_back(int(places.size()) - 1);
        return true;
    }

    bool ReadWay(HikeWaypoint& here) {
        auto& places = m_map.path.hikeWaypoints;
        const bool isFirst = TakeWord("start");
        PathConnection way{.Look = m_stones};
        if (!isFirst && !Take(way.HikeWaypointID)) return false;
        // A way must come from a lower number, so ways can't form a circle. The way from the start
        // keeps the default 0, which is place 0 itself.
        if (way.HikeWaypointID < 0 || way.HikeWaypointID >= int(places.size()) - (isFirst ? 0 : 1))
            return Wrong("the way comes from a place that stands before it"), Skip();
        if (isFirst && places.size() > 1) return Wrong("only place 0 is reached from the start"), Skip();
        float apart = BetweenStones;
        const auto isPoint = [&] { return m_next == m_words.size() || ToPoint(m_words[m_next]); };
        // The look comes first and the distance second. In "from 1 90 700,626" the 90 would
        // therefore be taken as the look.
        if (!isPoint()) Take(way.Look);
        if (!isPoint() && !Take(apart)) return false;
        if (way.Look == "none") way.Look.clear();

        const auto& before = places[std::size_t(way.HikeWaypointID)];
        // The line begins where the earlier place lies, but LayStones puts no stone there, so
        // joined ways don't double it.
        std::vector points{isFirst ? m_map.path.Start : before.Place};
        for (Vec2 point; m_next < m_words.size() && Take(point);) points.push_back(point);
        if (points.size() < 2) return false;
        // The first way settles where the place is; further ways must end on exactly the same
        // point.
        if (here.InConnection.empty()) here.Place = points.back();
        if (here.Place != points.back()) Wrong("ends elsewhere than the other way to this place");
        // At least one pixel, as LayStones divides by it.
        way.Parts = LayStones(points, std::max(apart, 1.0f));
        const float start = isFirst ? 0 : before.EndTrackPercentage;
        if (here.InConnection.empty()) here.StartTrackPercentage = start;
        // A place has a single start share, so all ways to it must leave at the same one. Places 2
        // and 3, both at 0.4, can lead to the same place 4.
        if (here.StartTrackPercentage != start)
            Wrong("doesn't join: the other way to this place is walked at another time");
        here.InConnection.push_back(std::move(way));
        // The way was moved, so its origin is read from the stored one. The outgoing entry has no
        // stones; these stay with the incoming way.
        if (!isFirst)
            places[std::size_t(here.InConnection.back().HikeWaypointID)].OutConnection.push_back(
                {int(places.size()) - 1, {}, {}});
        return true;
    }

    // "Gold" is looked up as PossibleGold. An unknown word is reported and the others still count;
    // if none is left, the line fails as well.
    bool ReadOffers(HikeWaypoint& here) {
        for (; m_next < m_words.size(); ++m_next) {
            RewardKey key{};
            if (!boost::describe::enum_from_string(("Possible" + std::string(m_words[m_next])).c_str(), key))
                Wrong("there is no \"" + std::string(m_words[m_next]) + "\" to be found");
            else
                here.PossibleRewardKeys.push_back(key);
        }
        return !here.PossibleRewardKeys.empty();
    }

    // Moves on only if the word matches, so optional words can be tried in turn.
    bool TakeWord(std::string_view word) {
        const bool isThere = m_next < m_words.size() && m_words[m_next] == word;
        m_next += isThere;
        return isThere;
    }
    // Uses up the word even if it doesn't fit the type; false also at the end of the line.
    template <class Value>
    bool Take(Value& value) {
        if (m_next == m_words.size()) return false;
        const auto word = m_words[m_next++];
        if constexpr (std::is_same_v<Value, std::string>)
            return value = word, true;
        else if constexpr (std::is_same_v<Value, Vec2>) {
            const auto point = ToPoint(word);
            return point && (value = *point, true);
        } else if constexpr (std::is_same_v<Value, engine::Color>) {
            // The file writes colours without #, since that begins a comment.
            return engine::FromText("#" + std::string(word), value);
        } else {
            const auto number = ToNumber<Value>(word);
            return number && (value = *number, true);
        }
    }
    // Marks the rest as read and returns true, so Read adds no second message to the one already
    // given.
    bool Skip() { return m_next = m_words.size(), true; }
    void Wrong(std::string text) { m_map.problems.push_back({m_line, std::move(text)}); }

    HikeMapFile& m_map;
    std::string m_stones;
    int m_line = 0;
    std::vector<std::string_view> m_words;
    std::size_t m_next = 0;
};

/// Rules that the hike relies on.
class Check {
public:
    explicit Check(HikeMapFile& map) : m_map(map), m_places(map.path.hikeWaypoints) {}

    void All() {
        if (m_map.layers.size() < 3) Wrong(0, "needs three layers at least");
        if (m_map.anchor < 0) Wrong(0, "needs a layer 0: the ground");
        // Has to return here: the lines below use the last place.
        if (m_places.empty()) return Wrong(0, "leads nowhere");
        if (m_map.path.StandardLockedSet.empty()) Wrong(0, "needs a fork with one way shut");
        for (int i = 0; i < int(m_places.size()); ++i) Place(i);
        const auto& last = m_places.back();
        if (last.EndTrackPercentage != 1) Wrong(last.Line, "the last place is reached at 1");
        if (last.PossibleRewardKeys.empty())
            Wrong(last.Line, "picking up what lies at the last place ends the hike: it offers nothing");
    }

private:
    void Place(int number) {
        const auto& place = m_places[std::size_t(number)];
        if (place.InConnection.empty()) Wrong(place.Line, "no way leads there");
        // Negated, so that a value that is not a number is reported too.
        if (!(place.StartTrackPercentage < place.EndTrackPercentage))
            Wrong(place.Line, "is reached before the place that leads there");
        if (place.OutConnection.empty() && number != m_map.path.LastWaypoint())
            Wrong(place.Line, "the way ends before the last place");
        if (place.OutConnection.size() > 2) Wrong(place.Line, "forks into more than two ways");
        // One direction is enough here, as Fork checks that partners name each other.
        if (place.OutConnection.size() == 2 &&
            m_places[std::size_t(place.OutConnection[0].HikeWaypointID)].LockedIndex !=
                place.OutConnection[1].HikeWaypointID)
            Wrong(place.Line, "leads to two places that are no fork of each other");
        if (place.LockedIndex != HikeWaypoint::None) Fork(number);
        // all_of is true for an empty list, hence the first condition. Wood and Metal alone are
        // reported, Wood and Gold are not.
        if (!place.PossibleRewardKeys.empty() && std::ranges::all_of(place.PossibleRewardKeys, MayBeMissing))
            Wrong(place.Line, "may have nothing to offer: not everybody can use wood, metal or pigment");
    }

    void Fork(int number) {
        const auto& place = m_places[std::size_t(number)];
        const int other = place.LockedIndex;
        // Range first, then the partner is looked up; the lines below rely on both.
        if (other < 0 || other >= int(m_places.size()) || m_places[std::size_t(other)].LockedIndex != number)
            return Wrong(place.Line, "the fork has no partner: place " + std::to_string(other) + " doesn't name it");
        const auto& partner = m_places[std::size_t(other)];
        if (place.InConnection.size() != 1 || partner.InConnection.size() != 1 ||
            place.InConnection[0].HikeWaypointID != partner.InConnection[0].HikeWaypointID)
            Wrong(place.Line, "both ways of a fork begin at the same place");
        // Fork runs for both partners, so only the lower number reports this.
        if (number < other && IsShut(number) == IsShut(other))
            Wrong(place.Line, "one way of the fork is shut, and only one");
    }

    bool IsShut(int number) const { return std::ranges::count(m_map.path.StandardLockedSet, number) > 0; }
    static bool MayBeMissing(RewardKey key) {
        return key == RewardKey::PossibleWood || key == RewardKey::PossibleMetal ||
               key == RewardKey::PossibleColorPigment;
    }
    void Wrong(int line, std::string text) { m_map.problems.push_back({line, std::move(text)}); }

    HikeMapFile& m_map;
    const std::vector<HikeWaypoint>& m_places;
};

/// What lies behind a fork is lost with it.
void FindForksBefore(std::vector<HikeWaypoint>& places) {
    // One pass in order is enough, because the place before has a lower number and is already
    // done. With a fork at 2, place 4 from 2 gets 2, and place 5 from 4 inherits it. Places with
    // several ways in keep None.
    for (auto& place : places) {
        if (place.InConnection.size() != 1 || place.LockedIndex != HikeWaypoint::None) continue;
        const int before = place.InConnection[0].HikeWaypointID;
        const auto& from = places[std::size_t(before)];
        if (&from != &place) place.PreCheckID = from.LockedIndex != HikeWaypoint::None ? before : from.PreCheckID;
    }
}

}  // namespace

HikeMapFile HikeMapFile::Read(std::string_view text) {
    HikeMapFile map;
    Reader(map).Read(text);
    const auto ground = std::ranges::find(map.layers, 0.0f, &Layer::offset);
    // Must be set before Check, which reports an anchor of -1.
    if (ground != map.layers.end()) map.anchor = int(ground - map.layers.begin());
    FindForksBefore(map.path.hikeWaypoints);
    Check(map).All();
    // Stable, so problems of the same line stay in the order in which they were found.
    std::ranges::stable_sort(map.problems, {}, &Problem::line);
    return map;
}

}  // namespace tundrel
