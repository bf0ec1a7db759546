#include "core/league_time.h"

#include "engine/base/numbers.h"

namespace tundrel {

DateTime LeagueTime::EndOfPeriod(DateTime serverTime) {
    const DateTime first(2023, 7, 7, 18);
    return first.AddDays(engine::ToInt(ToDays(serverTime - first)) / Days * Days + Days);
}

}  // namespace tundrel
