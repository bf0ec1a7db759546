#include "core/unbiased_time.h"

#include <algorithm>
#include <cstdlib>

#include "core/file_based_prefs.h"
#include "core/league_time.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"

namespace tundrel {

namespace {

const engine::KnownType<UnbiasedTime> known({.order = -1000});  // whoever asks in a frame hears this frame's time

constexpr int ResetHour = 3;
constexpr int ServerResetHour = 12;

/// A farm keeps the zone that it was begun in: on a journey, or when summer time ends, all its stamps would be wrong.
/// One that has none, or one that no place on earth has, gets that of the phone.
std::int64_t HomeZone() {
    constexpr const char* Key = "TimeZone";  // in seconds
    constexpr int Farthest = 14 * 3600, None = Farthest + 1;
    int zone = FileBasedPrefs::GetInt(Key, None);
    if (zone < -Farthest || zone > Farthest) {
        zone = int((engine::clock::LocalTicks() - engine::clock::UtcTicks()) / DateTime::PerSecond);
        FileBasedPrefs::SetInt(Key, zone);
    }
    return zone * DateTime::PerSecond;
}

}  // namespace

void UnbiasedTime::Created() {
    if (!s_clock) s_clock = this;
    UpdateTime();
}

void UnbiasedTime::Started() { startupTime = float(engine::clock::SinceStart()); }

void UnbiasedTime::UpdateTime() {
    m_serverTimeDateTime = DateTime(engine::clock::UtcTicks() + serverTimeOffsetTicks + localTimeOffsetTicks);
    m_currentDateTime = DateTime(m_serverTimeDateTime.Ticks + HomeZone());
}

/// Others ask now how long the player was away.
void UnbiasedTime::Resumed() { CancelJumps(); }

void UnbiasedTime::Frame() {
    CancelJumps();
    if (engine::input::WasPressed("S")) engine::log::Error("Date " + GetNextHighscoreTime().ToText());
}

void UnbiasedTime::CancelJumps() {
    UpdateTime();
    if (startupTick == 0) startupTick = m_serverTimeDateTime.Ticks;

    const auto played = engine::ToInt(engine::clock::SinceStart() - double(startupTime));
    const auto shown = [&] { return ToSeconds(m_serverTimeDateTime.Ticks - startupTick); };
    if (std::abs(played - shown()) > 60) {  // the device's clock was changed
        localTimeOffsetTicks = 0;
        UpdateTime();
        localTimeOffsetTicks = (played - shown()) * DateTime::PerSecond;
        UpdateTime();
    }
}

void UnbiasedTime::SetServerOffset(double milliseconds) {
    constexpr std::int64_t Century = 36'525 * DateTime::PerDay;  // no clock is that wrong
    const auto offset =
        std::clamp(engine::ToInt<std::int64_t>(milliseconds * double(DateTime::PerMillisecond)), -Century, Century);
    // The first frame stays the same moment, also if the device's clock was changed since then.
    if (startupTick != 0) startupTick += offset - serverTimeOffsetTicks - localTimeOffsetTicks;
    serverTimeOffsetTicks = offset;
    localTimeOffsetTicks = 0;
    HasFetchedServerOffset = true;
}

DateTime UnbiasedTime::GetNetworkTime(bool forceUpdate) {
    if (!s_clock) return DateTime(engine::clock::LocalTicks());
    if (forceUpdate) s_clock->UpdateTime();
    return s_clock->m_currentDateTime;
}

DateTime UnbiasedTime::GetServerTime() {
    return s_clock ? s_clock->m_serverTimeDateTime : DateTime(engine::clock::UtcTicks());
}

bool UnbiasedTime::HasServerTime() { return s_clock && s_clock->HasFetchedServerOffset; }

DateTime UnbiasedTime::GetLocalResetTime(bool setAllwaysOnNextDay) {
    const auto now = GetNetworkTime(true);
    const auto today = now.Date().AddSeconds(ResetHour * 3600);
    return !setAllwaysOnNextDay && now <= today ? today : today.AddDays(1);
}

DateTime UnbiasedTime::GetLocalResetWeeklyTime() {
    const auto now = GetNetworkTime(true);
    return now.Date().AddSeconds(ResetHour * 3600).AddDays((7 - now.DayOfWeek()) % 7 + 1);
}

DateTime UnbiasedTime::GetServerResetTime(int daysToReset, bool setAllwaysOnNextDay) {
    const auto now = GetServerTime();
    const auto today = now.Date().AddSeconds(ServerResetHour * 3600);
    return !setAllwaysOnNextDay && now <= today ? today : today.AddDays(daysToReset);
}

DateTime UnbiasedTime::GetNextHighscoreTime() { return LeagueTime::EndOfPeriod(GetServerTime()); }

int UnbiasedTime::GetIntervallCounter(DateTime lastDate) {
    return engine::ToInt(ToDays(GetServerTime() - lastDate) / LeagueTime::Days);
}

std::uint32_t UnbiasedTime::SwapEndianness(std::uint64_t x) { return __builtin_bswap32(std::uint32_t(x)); }

}  // namespace tundrel
