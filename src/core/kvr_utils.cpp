#include "core/kvr_utils.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <random>
#include <stdexcept>

#include "core/loca_helper.h"
#include "core/texts.h"
#include "engine/data/sha256.h"

namespace tundrel {

std::string KVRUtils::ConvertNumberToShortFormat(float value) {
    constexpr std::array Suffixes{"", "k", "M", "B", "T"};
    std::size_t i = 0;
    for (; i + 1 < Suffixes.size() && value >= 999; ++i) {
        if (i == 0 && value < 9000) break;  // prices of the first days are shown whole
        value = std::floor(value / 100) / 10;
    }
    return WithDecimals(value, value == std::floor(value) ? 0 : 1) + Suffixes[i];
}

std::string KVRUtils::WithDecimals(float value, int decimals) {
    char digits[64];
    const auto end = std::to_chars(digits, digits + sizeof digits, value, std::chars_format::fixed, decimals).ptr;
    std::string text(digits, end);
    constexpr std::string_view WithPoint[] = {"en", ""};  // without texts, too
    if (!std::ranges::count(WithPoint, texts::Language())) std::ranges::replace(text, '.', ',');
    return text;
}

std::string KVRUtils::ConvertSecToFormat(int secs, int maxTags) {
    const std::pair<int, const char*> units[] = {{secs / 86400, "Abbreviation_days"},
                                                 {secs / 3600 % 24, "Abbreviation_hours"},
                                                 {secs / 60 % 60, "Abbreviation_minutes"},
                                                 {secs % 60, "Abbreviation_seconds"}};
    std::string text;
    int tags = 0;
    for (const auto& [number, word] : units) {
        if (number == 0) continue;
        text += std::to_string(number) + LocaHelper::GetSingleWord(word) + " ";
        if (++tags == maxTags) break;
    }
    return text;
}

std::string KVRUtils::GenerateRandomString(int length) {
    constexpr std::string_view Letters = "0123456789ABCDEFGHIJKLMNOPQRSTUVXYZabcdefghijklmnopqrstuvwxyz-._";
    static_assert(Letters.size() == 64);
    if (length < 1) throw std::invalid_argument("Expected nonce to have positive length");
    std::random_device secure;
    std::string text;
    while (int(text.size()) < length) text += Letters[secure() % Letters.size()];
    return text;
}

std::string KVRUtils::GenerateSHA256NonceFromRawNonce(std::string_view rawNonce) { return engine::Sha256(rawNonce); }

}  // namespace tundrel
