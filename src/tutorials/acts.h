#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

#include "data/costs.h"
#include "engine/scene/routine.h"
#include "tutorials/step.h"
#include "tutorials/target.h"
#include "tutorials/tutorial.h"

/// The words of a lesson's rows. A row that names no exit ends with the deed it asks for, else with the talk, else when
/// the view has arrived; a row that asks for nothing goes on at once.
namespace tundrel {

class Worker;

// --- What the player sees and hears

using People = std::function<std::vector<engine::Shared<Character>>()>;

/// Whoever speaks: a name from the texts, or a helper under his own.
struct Voice {
    std::string name = "Characters/Sam";
    std::function<engine::Shared<Worker>()> helper = {};
    Mood mood = Mood::Friendly;
    People about = {};  ///< they stand in the light meanwhile
};
Act Say(std::string key, Voice voice = {});

/// Light on something that is only looked at: from this sentence on until the talk is over.
Act Point(Target target, int sentence = 1, PresettedSetting form = {});

/// The view goes there before anybody speaks. Ids of rooms do as targets.
Act Visit(Target target);
Act Visit(std::vector<engine::Vec3> places, float seconds = 0);
Act Play(std::function<engine::Routine()> scene);  ///< likewise: anything that takes its time

// --- What he is to do

/// Of several targets the light falls on the last one that can be tapped just now: `Press("QuestLogButton",
/// "QuestLog/GoToButton")` also leads back into a list that was closed. Ways over the maps, and out of a panel that
/// lies above, are shown without being named.
Act Press(std::vector<Target> targets, PresettedSetting form = {});
template <std::convertible_to<Target>... More>
Act Press(Target first, More... more) {
    return Press(std::vector<Target>{std::move(first), Target(std::move(more))...});
}
inline Act Press(Target target, PresettedSetting form) { return Press(std::vector{std::move(target)}, form); }

/// One of them is carried into the room. Ends when he belongs to it.
Act Drag(People who, std::string room);

// The list of tasks, also when it was closed meanwhile. In the opening it shows the first one only.
Act OpenTasks();
Act GoToTask();                       ///< of the task that is chosen
Act ClaimTask(std::string key = {});  ///< the present of this one, such as "COLLECT-Wool", or of the only one
bool IsTaskOpen(const std::string& key);

/// For the room that he has chosen. Whoever leaves that by a tap beside it goes back to the row of the catalogue.
Act ChoosePlace(int grid, engine::Vec2 cell, int catalogue);

Act AlsoAllow(Target target);  ///< without light

// --- What ends the row, and which one is next

Act Await(Trigger trigger, int row = Step::NextRow);
Act AwaitTap(Target target, int row = Step::NextRow);  ///< of a room, a person or the booth
/// Where it is so already, nothing happens that stands behind it in the row.
Act Until(std::function<bool()> condition, int row = Step::NextRow);

// --- What happens by itself

Act Do(std::function<void()> deed);
/// As soon as a panel may open: one that opens in the frame of another is refused.
Act Open(std::function<void()> panel);
Act Select(std::string room);
Act Later(float seconds, std::vector<Act> acts);  ///< unless the row is over by then
template <std::convertible_to<Act>... More>
Act Later(float seconds, Act first, More... more) {
    return Later(seconds, std::vector<Act>{std::move(first), Act(std::move(more))...});
}
/// First a moment for whoever has been carried: he lands, and is glad.
template <std::convertible_to<Act>... More>
Act OnceThere(Act first, More... more) {
    return Later(1.5f, std::move(first), std::move(more)...);
}
Act Keep();        ///< from here on the farm is saved: whoever leaves comes back to this row
Act Checkpoint();  ///< likewise, but from here on nothing is saved again
/// The match begins: the lesson goes on when the farm is seen again. Row to begin if it doesn't begin.
Act ToMatch(int rowIfNot);
Act Count();  ///< statistics hear of it

// --- For `Do`

void CloseTopPanel();
void CloseAllPanels();
void ReleaseFocus();                                  ///< to the farm, where nothing is chosen or open
void LetThemWalk(bool on);                            ///< the herd; after the lesson it does in any case
void FillUp(const std::string& type, unsigned need);  ///< of what is counted: as much as the lesson takes, not more

engine::Shared<Character> Chosen();  ///< whom the lesson is about, see TutorialPlan::who
People AlpacasIn(std::string room);  ///< grown ones; "Entrance" is the gate
People HelpersIn(std::string room);

// --- For `prepare` and `repair`

void SettleIn();  ///< all who wait at the gate live in the stable by now
/// He is the player's from then on. Where all places are taken, somebody makes room.
void Seat(const engine::Shared<Character>& somebody, const std::string& room, bool atOnce = true);
void PutUp(const std::string& room, int grid, engine::Vec2 cell);
void CloseTasks(std::initializer_list<int> places);  ///< of the chapter, from 1; pays those that no row has claimed
bool HasWon(BiomLevel market);

}  // namespace tundrel
