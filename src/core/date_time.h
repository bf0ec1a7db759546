#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace tundrel {

/// A moment of the calendar without a time zone: ticks of 100 ns since 0001-01-01. Records store the ticks.
struct DateTime {
    static constexpr std::int64_t PerMillisecond = 10'000;
    static constexpr std::int64_t PerSecond = 10'000'000;
    static constexpr std::int64_t PerDay = 86'400 * PerSecond;

    std::int64_t Ticks = 0;

    DateTime() = default;
    explicit constexpr DateTime(std::int64_t ticks) : Ticks(ticks) {}
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

    int Year() const;
    int Month() const;      ///< from 1
    int Day() const;        ///< from 1
    int DayOfWeek() const;  ///< Sunday 0 .. Saturday 6
    int Hour() const;
    int Minute() const;
    int Second() const;
    DateTime Date() const;  ///< the same day at 00:00

    /// What leaves the calendar stops at its end.
    DateTime AddTicks(std::int64_t ticks) const;
    DateTime AddSeconds(double seconds) const;
    DateTime AddDays(double days) const;

    /// Ticks from the other moment to this one.
    std::int64_t operator-(DateTime earlier) const;
    auto operator<=>(const DateTime&) const = default;

    /// "yyyy-MM-dd HH:mm:ss", the same on every device. Reading is strict: anything else is none.
    std::string ToText() const;
    static std::optional<DateTime> FromText(std::string_view text);
};

/// Whole seconds of a span of ticks, truncated toward zero.
constexpr std::int64_t ToSeconds(std::int64_t ticks) { return ticks / DateTime::PerSecond; }
constexpr double ToDays(std::int64_t ticks) { return double(ticks) / double(DateTime::PerDay); }

}  // namespace tundrel
