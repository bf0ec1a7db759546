/*
 * Parses text into numbers, vectors, colours, boxes and curves for the FromText overloads. Single
 * numbers go through ReadNumber, lists of them through ReadNumbers, which cuts its text with
 * NextEntry; the overload then decides which counts it takes. A value is written only once the
 * whole text has passed, so after a false the caller's value is as it was.
 */
#include "engine/scene/values.h"

#include <algorithm>
#include <charconv>

#include "engine/base/strings.h"

namespace engine {

namespace {

template <class Number>
bool ReadNumber(std::string_view text, Number& value) {
    text = Trim(text);
    // std::from_chars takes a minus but no plus, so "+5" has to lose its sign first.
    if (text.starts_with('+')) text.remove_prefix(1);
    Number read{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
    // Both tests are needed: from_chars stops at the "px" of "12px" without an error, and a number
    // out of range for the type gives an error.
    if (error != std::errc() || end != text.data() + text.size()) return false;
    value = read;
    return true;
}

/// Reads up to `most` numbers between commas; gives how many there were, or 0 if one does not fit.
int ReadNumbers(std::string_view text, float* values, int most) {
    int count = 0;
    while (!text.empty()) {
        // The count is tested first, so a surplus entry never reaches values[most]. An empty entry
        // as in "1,,2" fails, while a comma at the very end leaves nothing to read and passes.
        if (count == most || !ReadNumber(NextEntry(text, ','), values[count])) return 0;
        ++count;
    }
    return count;
}

}  // namespace

std::string_view NextEntry(std::string_view& rest, char separator) {
    auto end = rest.find(separator);
    auto entry = rest.substr(0, end);
    // With no separator left, rest must become empty, as callers loop until it is; end + 1 would
    // wrap from npos to 0 and give the same text again.
    rest = end == rest.npos ? std::string_view() : rest.substr(end + 1);
    return Trim(entry);
}

bool FromText(std::string_view text, bool& value) {
    text = Trim(text);
    if (text != "true" && text != "false") return false;
    value = text == "true";
    return true;
}

bool FromText(std::string_view text, int& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, unsigned& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, std::int64_t& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, float& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, double& value) { return ReadNumber(text, value); }

bool FromText(std::string_view text, std::string& value) {
    value = text;
    return true;
}

bool FromText(std::string_view text, Name& value) {
    value = Name(text);
    return true;
}

bool FromText(std::string_view text, Vec2& value) {
    float read[2] = {};
    int count = ReadNumbers(text, read, 2);
    if (count == 0) return false;
    value = {read[0], count == 1 ? read[0] : read[1]};
    return true;
}

bool FromText(std::string_view text, Vec3& value) {
    float read[3] = {};
    int count = ReadNumbers(text, read, 3);
    if (count < 2) return false;
    value = {read[0], read[1], read[2]};
    return true;
}

bool FromText(std::string_view text, Vec4& value) {
    float read[4] = {};
    if (ReadNumbers(text, read, 4) != 4) return false;
    value = {read[0], read[1], read[2], read[3]};
    return true;
}

bool FromText(std::string_view text, Quat& value) {
    float read[3] = {};
    int count = ReadNumbers(text, read, 3);
    // "90" is a quarter turn about z, "0,0,90" gives an angle for each axis; two numbers are
    // refused, and 0 means a failed read.
    if (count != 1 && count != 3) return false;
    value = count == 1 ? glm::angleAxis(glm::radians(read[0]), Vec3(0, 0, 1))
                       : Quat(glm::radians(Vec3(read[0], read[1], read[2])));
    return true;
}

bool FromText(std::string_view text, Color& value) {
    text = Trim(text);
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return false;
    unsigned bits = 0;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    bool hasAlpha = text.size() == 9;
    // "#FF000080" gives bits 0xFF000080: the shift leaves FF0000 for the colour, the low byte 128
    // / 255, about 0.5, for alpha.
    value = Color::Hex(hasAlpha ? bits >> 8 : bits, hasAlpha ? float(bits & 255) / 255 : 1);
    return true;
}

bool FromText(std::string_view text, Box& value) {
    float read[4] = {};
    if (ReadNumbers(text, read, 4) != 4) return false;
    value = {{read[0], read[1]}, {read[2], read[3]}};
    return true;
}

bool FromText(std::string_view text, Curve& value) {
    std::vector<std::pair<float, float>> points;
    std::vector<Curve::Key> keys;
    while (!text.empty()) {
        float read[3] = {};
        int count = ReadNumbers(NextEntry(text, ';'), read, 3);
        if (count < 2) return false;
        points.emplace_back(read[0], read[1]);
        if (count == 3) keys.push_back({read[0], read[1], read[2]});
    }
    // Slopes come for all points or for none: "0,0,1; 1,1" has one key for two points and fails.
    if (!keys.empty() && keys.size() != points.size()) return false;
    if (!std::ranges::is_sorted(points, {}, &std::pair<float, float>::first)) return false;
    value = keys.empty() ? Curve::Through(points) : Curve(std::move(keys));
    return true;
}

}  // namespace engine
