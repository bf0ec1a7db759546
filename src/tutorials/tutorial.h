#pragma once

#include <functional>
#include <initializer_list>
#include <limits>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/lessons.h"
#include "engine/base/shared.h"

namespace tundrel {

class Character;
struct Step;

/// One word of a row; acts.h has them all.
using Act = std::function<void(Step&)>;

struct Row {
    Row() = default;
    Row(std::initializer_list<Act> acts) : acts(acts) {}
    Row(LessonRow name, std::initializer_list<Act> acts) : acts(acts), name(name) {}

    std::vector<Act> acts;
    std::optional<LessonRow> name;  ///< for others than the lesson
};

/// Where a lesson goes on after the game was left: from the row that was saved to the one to begin.
namespace AfterKill {
constexpr int Never = -1, End = std::numeric_limits<int>::max();
inline int GoOn(int row) { return row; }
inline int Restart(int) { return 0; }
inline int Drop(int) { return Never; }  ///< it is offered again by whoever began it
}  // namespace AfterKill

/// What a lesson is made of. README.md in this folder tells how to write one.
struct TutorialPlan {
    Lesson lesson;
    std::string name;  ///< for statistics, as is the number
    int number = 0;
    std::function<int(int row)> afterKill = AfterKill::GoOn;
    /// Whom it is about: chosen when it begins, and after a kill. Without anybody it doesn't begin.
    std::function<engine::Shared<Character>()> who;
    std::function<void()> preStart;  ///< before the player sees the farm, if it is the first that he sees there
    std::vector<Row> steps;
    std::function<void()> repair;    ///< leaves the farm as all rows would; the end and the skip of the opening call it
    std::function<void()> atEnd;     ///< also after an interruption
    std::function<void()> atSkip;    ///< what whoever skips the opening gets besides
    std::function<bool()> isLearnt;  ///< asked at its end; no: it is taught again
    std::optional<Lesson> next;
    bool isAskedFor = false;       ///< by the player: he may ask again when it was given up
    bool pausesSaving = false;     ///< until it ends, or Keep: whoever leaves in between begins at its start again
    bool countsSentences = false;  ///< statistics hear of each
    bool countsEnd = true;
    std::function<void()> prepare;  ///< makes a new farm one on which it can begin, for those who look at it, and tests
};

/// A lesson that exists: `static const Tutorial renameFarm({.lesson = Lesson::RenameFarm, ...});` makes it known.
struct Tutorial : TutorialPlan {
    explicit Tutorial(TutorialPlan plan);
    Tutorial(const Tutorial&) = delete;

    int RowCount() const { return int(steps.size()); }
    int EventStartIndex() const { return int(lesson) * 100; }  ///< its first number in statistics

    /// `./play --scene lessons/Hike`: set until the farm has opened and the lesson is begun there.
    static const Tutorial* Wanted;

    static const std::vector<const Tutorial*>& All();  ///< in the order of their places in the record
    static const Tutorial* Find(Lesson lesson);        ///< null: nobody teaches it
    static std::pair<Lesson, int> Find(LessonRow row);
};

}  // namespace tundrel
