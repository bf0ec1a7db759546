#pragma once

#include <cstdint>

namespace tundrel {

/// A lesson leads the player by the hand; a hint only shows the way and ends when he does something else.
enum class Lesson : int {
#define LESSON(name, number) name = number,
#include "core/lessons.inc"
};
enum class Trigger : int {
#define TRIGGER(name, number) name = number,
#define DEED(name, forLessons, forHints) name = forLessons,
#include "core/lessons.inc"
};
enum class HintStep : int {
#define HINTSTEP(name, number) name = number,
#define DEED(name, forLessons, forHints) name = forHints,
#include "core/lessons.inc"
};
/// What lessons and hints both wait for.
enum class Deed : int {
#define DEED(name, forLessons, forHints) name,
#include "core/lessons.inc"
};

/// Rows of lessons that others ask for. In the lesson's table the row stands behind its name.
enum class LessonRow {
    TasksAreTracked,   ///< Crafting: the task that is chosen is seen on the farm
    LostAtThePond,     ///< TradePower: Aunt Odette has won the first try
    AllTasksAreShown,  ///< Decoration: until then the list has one
    TimeHasAPrice,     ///< Training: until then it is free
};

void Tell(Trigger);
void Tell(HintStep);
void Tell(Deed);  ///< both
/// A room, a person, an alpaca or the booth was touched, known by its unique id; or a thing on a shelf, known by its
/// place there, below 0 when another one lies where it would go.
void TellLesson(std::uint32_t uniqueID);
void TellHint(std::uint32_t uniqueID);

// These stand in tutorials/tutorial_manager.cpp.
bool IsTaught();  ///< a lesson runs
bool IsLearning(Lesson);
bool HasLearned(Lesson);
bool HasReached(LessonRow);  ///< its lesson runs, and has come so far
void SetLearned(Lesson);     ///< he knows it by now, without having been taught

void BeginLesson(Lesson);  ///< nothing happens while another one runs

}  // namespace tundrel
