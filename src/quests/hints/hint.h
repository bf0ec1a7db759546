#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "core/hints.h"
#include "core/lessons.h"
#include "data/ids.h"
#include "engine/scene/object.h"
#include "ui/messages/ui_dialog_panel.h"

namespace tundrel {

/// Something that the player does, as hints hear of it: by its name, or whom or what he touched, by its unique id.
struct HintId {
    int value;
    HintId(HintStep step) : value(int(step)) {}
    HintId(uint uniqueID) : value(int(uniqueID)) {}
    bool operator==(const HintId&) const = default;
};

/// Where the next tap goes: a button by its path (see ui::FindShown), or whatever the call finds, somebody on the farm
/// as well. It is looked up in every frame, so it may come later, move, or be built anew.
class HintTarget {
public:
    HintTarget() = default;
    HintTarget(const char* path);
    template <std::invocable Find>
    HintTarget(Find find) : m_find(std::move(find)) {}

    explicit operator bool() const { return m_find != nullptr; }
    engine::Ref<engine::Object> Find() const { return m_find(); }

private:
    std::function<engine::Ref<engine::Object>()> m_find;
};

/// One step of a hint. It begins from nothing: what the last one showed and waited for is forgotten. One that waits for
/// nothing is passed at once; behind the last one the hint ends.
struct HintRow {
    std::function<void()> act;                   ///< what happens by itself; the hint does not hear what that causes
    std::function<std::vector<HintRow>()> then;  ///< the rows that follow, where only now is known which
    Dialog talk;                                 ///< its end leads on
    HintTarget press;                            ///< gets an arrow
    std::function<bool()> during;                ///< once that is over, so is the hint
    std::vector<HintId> next;                    ///< what leads on
    std::vector<HintId> also;                    ///< what does no harm; all else ends the hint
    std::function<void()> leave;                 ///< however the row ends
};
using HintRows = std::vector<HintRow>;

/// What a hint leads to, as far as its kind leaves that open.
struct HintGoal {
    std::string type;              ///< of a room or a thing
    uint level = 0;                ///< that the room shall reach
    std::pair<int, int> market{};  ///< land and place in it, from 0
    bool isDoorEnough = false;     ///< what is to be done inside is clear
    int story = 0;
    uint item = 0;            ///< which of several better ones; the best if it is none
    bool isAskedFor = false;  ///< on the farm: nobody has to be told why, and the first panel opens by itself
};

/// Shows the way to something, tap by tap, and ends as soon as the player does something else. Each kind is a table in
/// a file of this folder, made known by a line:
///
///     const Hint hikes(HintType::GoToHikeQuest, [](const HintGoal&) -> HintRows {
///         return {{.press = "InGame/MapButton", .next = {HintStep::TRIGGERMAPBUTTON}},
///                 {.act = PointAtPlace(MapPlace::Hikes), .next = {HintStep::TRIGGERHIKEBUTTON}}};
///     });
struct Hint {
    using Plan = HintRows (*)(const HintGoal& goal);  ///< without any rows there is nothing to show
    Hint(HintType type, Plan plan);
    Hint(const Hint&) = delete;

    static HintRows RowsOf(HintType type, const HintGoal& goal = {});
};

/// Lines without another name are Sam's.
inline Dialog Sam(std::string key) { return {.CharacterName = "Characters/Sam", .LocaKey = std::move(key)}; }

}  // namespace tundrel
