#include "core/date_time.h"

#include <charconv>
#include <chrono>
#include <cmath>
#include <cstdio>

#include "engine/base/numbers.h"

namespace tundrel {

namespace {

using namespace std::chrono;

constexpr std::int64_t DaysToEpoch = -sys_days(year(1) / 1 / 1).time_since_epoch().count();
constexpr std::int64_t Last =
    (sys_days(year(10000) / 1 / 1).time_since_epoch().count() + DaysToEpoch) * DateTime::PerDay - 1;

std::int64_t InCalendar(std::int64_t ticks) { return std::clamp<std::int64_t>(ticks, 0, Last); }

sys_days ToDay(std::int64_t ticks) { return sys_days(days(InCalendar(ticks) / DateTime::PerDay - DaysToEpoch)); }

std::int64_t SecondOfDay(std::int64_t ticks) { return InCalendar(ticks) % DateTime::PerDay / DateTime::PerSecond; }

}  // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
    const sys_days date = std::chrono::year(year) / month / day;
    Ticks = (date.time_since_epoch().count() + DaysToEpoch) * PerDay + (hour * 3600 + minute * 60 + second) * PerSecond;
}

int DateTime::Year() const { return int(year_month_day(ToDay(Ticks)).year()); }
int DateTime::Month() const { return int(unsigned(year_month_day(ToDay(Ticks)).month())); }
int DateTime::Day() const { return int(unsigned(year_month_day(ToDay(Ticks)).day())); }
int DateTime::DayOfWeek() const { return int(weekday(ToDay(Ticks)).c_encoding()); }
int DateTime::Hour() const { return int(SecondOfDay(Ticks) / 3600); }
int DateTime::Minute() const { return int(SecondOfDay(Ticks) / 60 % 60); }
int DateTime::Second() const { return int(SecondOfDay(Ticks) % 60); }
DateTime DateTime::Date() const { return DateTime(InCalendar(Ticks) / PerDay * PerDay); }

DateTime DateTime::AddTicks(std::int64_t ticks) const {
    std::int64_t sum = 0;
    if (__builtin_add_overflow(Ticks, ticks, &sum)) sum = ticks < 0 ? 0 : Last;
    return DateTime(InCalendar(sum));
}

DateTime DateTime::AddSeconds(double seconds) const {
    return AddTicks(engine::ToInt<std::int64_t>(std::round(seconds * double(PerSecond))));
}
DateTime DateTime::AddDays(double days) const {
    return AddTicks(engine::ToInt<std::int64_t>(std::round(days * double(PerDay))));
}

std::int64_t DateTime::operator-(DateTime earlier) const { return InCalendar(Ticks) - InCalendar(earlier.Ticks); }

std::string DateTime::ToText() const {
    char text[32];
    std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d:%02d", Year(), Month(), Day(), Hour(), Minute(),
                  Second());
    return text;
}

std::optional<DateTime> DateTime::FromText(std::string_view text) {
    constexpr std::string_view form = "0000-00-00 00:00:00";
    if (text.size() != form.size()) return std::nullopt;
    for (std::size_t i = 0; i < form.size(); ++i)
        if (form[i] == '0' ? text[i] < '0' || text[i] > '9' : text[i] != form[i]) return std::nullopt;
    const auto number = [&](std::size_t at, std::size_t length) {
        int value = 0;
        std::from_chars(text.data() + at, text.data() + at + length, value);
        return value;
    };
    const int y = number(0, 4), month = number(5, 2), d = number(8, 2);
    const int hour = number(11, 2), minute = number(14, 2), second = number(17, 2);
    if (y < 1 || !(year(y) / month / d).ok() || hour > 23 || minute > 59 || second > 59) return std::nullopt;
    return DateTime(y, month, d, hour, minute, second);
}

}  // namespace tundrel
