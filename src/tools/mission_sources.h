#pragma once

#include <filesystem>

#include "trading/data/trading_sequence.h"

namespace tundrel {

/// The markets where the next build finds them. tools/balance/generate.py writes them too, but leaves what is marked as
/// made by hand.
struct MissionSources {
    /// assets/missions of the work tree that this game was built in; empty for a game that left it.
    static std::filesystem::path& Folder();

    /// The market takes its line in the file of its area; all others stay letter by letter. Both count from 0. Throws
    /// std::exception with the reason, and then nothing has changed.
    static void Write(int biom, int mission, const TradingSequence& market);
};

}  // namespace tundrel
