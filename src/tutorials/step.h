#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "framework/cutout_hint_option.h"
#include "tutorials/target.h"
#include "tutorials/tutorial.h"
#include "ui/messages/ui_dialog_panel.h"

namespace tundrel {

/// All that a row has said by now: what is shown and allowed, and what ends it. Each row begins with a new one, so
/// nothing is left over from the way there. acts.h has the words that fill it; TutorialSequnce acts on it.
struct Step {
    static constexpr int NextRow = -1;

    /// Whoever comes first leads on: something that lessons are told, or a state of the farm.
    struct Exit {
        int told = 0;
        std::function<bool()> isSo;
        int row = NextRow;
    };
    std::vector<Exit> exits;

    /// Of a row that names no exit: that of the word which takes the player longest.
    enum class Takes { Nothing, AWay, ATalk, ADeed };
    void EndsBy(Takes rank, Exit exit) {
        if (rank > m_rank) m_rank = rank, m_natural = std::move(exit);
    }
    std::vector<Exit> Exits() const {
        return !exits.empty() ? exits : m_natural ? std::vector{*m_natural} : std::vector<Exit>{};
    }

    struct Pointer {
        std::vector<Target> targets;  ///< the light falls on the last one in reach
        tundrel::PresettedSetting form{};
        int sentence = 0;  ///< from which one on it is lit while somebody talks; 0: only when he has finished
    };
    std::vector<Pointer> pointers;
    std::vector<Target> allowed;

    struct Carrying {
        std::vector<engine::Shared<Character>> who;
        Target room;
    };
    std::optional<Carrying> carrying;

    std::optional<Dialog> talk;                 ///< still to be said
    std::vector<std::function<void()>> toOpen;  ///< panels, as soon as one may open
    std::vector<std::pair<float, Act>> later;   ///< with the seconds that are left
    int ways = 0;                               ///< of the view, that lead on still; nobody speaks meanwhile

    /// Nothing is awaited, and all that it began is done.
    bool IsOver() const { return exits.empty() && !m_natural && toOpen.empty() && later.empty() && !talk && ways == 0; }

private:
    Takes m_rank = Takes::Nothing;
    std::optional<Exit> m_natural;
};

}  // namespace tundrel
