/*
 * Reads the text plan of a land into an AreaPlan and keeps it for later calls. Of looks in the
 * store first, else fetches the text and gives it to Read, which goes through it row by row; Line
 * hands out the words, and the first word decides what the rest means. A mistake throws an error
 * with file and line, so a half-read plan is never stored.
 */
#include "world/areas/area_plan.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/assets/bundles.h"
#include "engine/base/strings.h"
#include "engine/scene/world.h"

namespace tundrel {

using engine::Vec2;

namespace {

// A map does not move its entries, so references from Of stay good while other plans are added,
// until a reset clears them.
std::map<std::string, AreaPlan> s_plans;
const engine::world::OnReset s_onReset([] { s_plans.clear(); });

/// The words of one line, taken one after the other.
class Line {
public:
    Line(std::string_view text, std::string place) : m_place(std::move(place)) {
        // What follows a # is dropped. The words are views into the text, which must outlive the
        // Line.
        m_words = engine::SplitWords(text.substr(0, text.find('#')), ' ');
    }
    bool IsEmpty() const { return m_next == m_words.size(); }

    std::string Word() {
        if (IsEmpty()) Fail("something is missing at its end");
        return std::string(m_words[m_next++]);
    }
    float Number() {
        const std::string word = Word();
        const auto number = engine::ToNumber<float>(word);
        if (!number) Fail(word + " is no number");
        return *number;
    }
    int Count() {
        const float number = Number();
        // The range is checked first, so the conversion to int can't overflow; 2.5 fails because
        // it differs from 2.
        if (number < 1 || number > 1000 || number != float(int(number))) Fail("a count from 1 to 1000 belongs here");
        return int(number);
    }
    Vec2 Place() {
        const float x = Number(), y = Number();
        // From pixels of a 1280 by 720 screen, y down, to units with y up: 640 360 becomes 0,0 and
        // 0 0 becomes -6.4,3.6. Later screens go on to the right, so x may exceed 1280.
        return {(x - 640) / 100, (360 - y) / 100};
    }
    [[noreturn]] void Fail(const std::string& what) const { throw AreaPlan::Error(m_place + ": " + what); }

private:
    std::string m_place;
    std::vector<std::string_view> m_words;
    std::size_t m_next = 0;
};

void ReadMarket(AreaPlan& plan, int number, Line& line) {
    constexpr float Finger = 0.88f;
    // Markets must come in order from 1, since their index in the list is what missions count by.
    if (number != int(plan.markets.size()) + 1)
        line.Fail("market " + std::to_string(plan.markets.size() + 1) + " belongs here");
    AreaPlan::Market market{.at = line.Place()};
    if (!line.IsEmpty()) market.scene = line.Word();
    if (!line.IsEmpty()) market.goods = line.Word();
    // Depends on the number of screens known so far, so that line has to come before markets on
    // later screens.
    if (market.at.x < -AreaPlan::ScreenWidth / 2 || market.at.x > plan.LastScreen() + AreaPlan::ScreenWidth / 2 ||
        std::abs(market.at.y) > AreaPlan::ScreenHeight / 2)
        line.Fail("lies beyond the land");
    // 0.88 units are 88 pixels of the plan.
    for (std::size_t i = 0; i < plan.markets.size(); ++i)
        if (glm::distance(plan.markets[i].at, market.at) < Finger)
            line.Fail("is too close to market " + std::to_string(i + 1) + " for a finger");
    // Until "end" each market is also a point of the road, in the order of the lines. Behind it,
    // markets no longer lengthen the road, but lines with "way" still do.
    if (!plan.hasEnd) plan.way.push_back(market.at);
    plan.markets.push_back(std::move(market));
}

void ReadLine(AreaPlan& plan, Line& line) {
    const std::string what = line.Word();
    if (what == "land") {
        plan.land = line.Word();
    } else if (what == "screens") {
        plan.screens = line.Count();
    } else if (what == "scenes") {
        plan.sceneSize = line.Number();
    } else if (what == "landmark") {
        plan.landmark = line.Place();
    } else if (what == "berries") {
        plan.berries.push_back(line.Place());
    } else if (what == "way") {
        plan.way.push_back(line.Place());
    } else if (what == "end") {
        plan.hasEnd = true;
    } else if (const auto number = engine::ToNumber<int>(what)) {
        ReadMarket(plan, *number, line);
    } else {
        line.Fail("nobody knows what \"" + what + "\" is");
    }
    // Words left over are an error, so a misplaced value is not silently lost.
    if (!line.IsEmpty()) line.Fail("\"" + line.Word() + "\" is too much");
}

}  // namespace

AreaPlan AreaPlan::Read(std::string_view text, const std::string& file) {
    AreaPlan plan;
    int number = 0;
    for (const auto row : engine::Split(text, '\n')) {
        // Empty rows are counted too, so the number in an error fits the file.
        Line line(engine::Trim(row), file + ":" + std::to_string(++number));
        if (!line.IsEmpty()) ReadLine(plan, line);
    }
    if (plan.land.empty()) throw Error(file + ":1: its land is missing");
    if (plan.markets.empty()) throw Error(file + ":1: there is no market");
    return plan;
}

const AreaPlan& AreaPlan::Of(const std::string& area) {
    if (const auto known = s_plans.find(area); known != s_plans.end()) return known->second;
    const std::string name = "areas/" + area;
    const auto text = engine::bundles::Text(name);
    if (!text) throw Error("there is no " + name);
    // Read runs before anything is stored; if it throws, the next call tries again.
    return s_plans.emplace(area, Read(*text, name + ".txt")).first->second;
}

}  // namespace tundrel
