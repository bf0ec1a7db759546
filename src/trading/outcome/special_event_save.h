#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/file_based_prefs.h"
#include "engine/data/json.h"

namespace tundrel {

/// A visitor who is on the farm: his kind, and what he told about himself.
struct SpecialEventData {
    std::string Type, Information;
};
BOOST_DESCRIBE_STRUCT(SpecialEventData, (), (Type, Information))

/// Who visits the farm, and who is to come next; stored under "SPEK". Matches write down whom they promise, the
/// worker's sheet who was fired.
struct SpecialEventSaveGame {
    static constexpr const char* SaveKey = "SPEK";

    std::vector<SpecialEventData> specialEventDatas;
    std::vector<std::string> allCreatedTyes;  // each kind that ever came, once
    std::int64_t HirehumanFallbackTimer = 0;  // ticks of the game's clock when the next applicant is due; 0: never set
    int HireHumanCounter = 0, FiredHumanCounter = 0;
    int LSP = 0;        // profession of the last professional, 1 to 5
    float PC = 0;       // percent: the next applicant is a professional
    bool SNHH = false;  // a match promised a worker, and he hasn't come yet
    int DPM = 0;        // repeated matches since the last applicant

    /// A farm on which nobody ever wrote one is still owed the worker that a won match has promised.
    static SpecialEventSaveGame LoadOrNew();

    /// Each change begins with what it holds now.
    template <class Edit>
    static SpecialEventSaveGame Change(Edit edit) {
        auto record = LoadOrNew();
        edit(record);
        FileBasedPrefs::Store(SaveKey, record, true);
        return record;
    }
};
BOOST_DESCRIBE_STRUCT(SpecialEventSaveGame, (),
                      (specialEventDatas, allCreatedTyes, HirehumanFallbackTimer, HireHumanCounter, FiredHumanCounter,
                       LSP, PC, SNHH, DPM))

}  // namespace tundrel
