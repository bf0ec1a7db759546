#pragma once

#include <cstdint>

namespace tundrel {

/// A lesson leads the player by the hand; a hint only shows the way and ends when he does something else.
#define TRIGGER(name, number)
#define HINTSTEP(name, number)
#define LESSON(name, number) name = number,
enum class Lesson : int {
#include "core/lessons.inc"
};
#undef LESSON
#undef TRIGGER
#define LESSON(name, number)
#define TRIGGER(name, number) name = number,
enum class Trigger : int {
#include "core/lessons.inc"
};
#undef TRIGGER
#undef HINTSTEP
#define TRIGGER(name, number)
#define HINTSTEP(name, number) name = number,
enum class HintStep : int {
#include "core/lessons.inc"
};
#undef LESSON
#undef TRIGGER
#undef HINTSTEP
/// Rows of lessons that others ask for. In the lesson's table the row stands behind its name.
enum class LessonRow {
    TasksAreTracked,   ///< Crafting: the task that is chosen is seen on the farm
    LostAtThePond,     ///< TradePower: Aunt Odette has won the first try
    AllTasksAreShown,  ///< Decoration: until then the list has one
    TimeHasAPrice,     ///< Training: until then it is free
};

void Tell(Trigger);
void Tell(HintStep);
/// A room, a person, an alpaca or the booth was touched, known by its unique id; or a thing on a shelf, known by its
/// place there, below 0 when another one lies where it would go.
void TellLesson(std::uint32_t uniqueID);
void TellHint(std::uint32_t uniqueID);

bool IsTaught();  ///< a lesson runs
bool IsLearning(Lesson);
bool HasLearned(Lesson);
bool HasReached(LessonRow);  ///< its lesson runs, and has come so far
void SetLearned(Lesson);     ///< he knows it by now, without having been taught
void BeginLesson(Lesson);    ///< nothing happens while another one runs

}  // namespace tundrel
