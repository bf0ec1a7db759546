#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/random.h"
#include "engine/base/strings.h"
#include "engine/data/json.h"

namespace tundrel {

/// Small things that every screen needs.
struct KVRUtils {
    static std::string ConvertNumberToShortFormat(float value);  ///< 12345 is "12.3k"
    /// 2.5 with two decimals is "2.50", or "2,50" where the player's device writes it so.
    static std::string WithDecimals(float value, int decimals);
    /// "1d 2h ": the largest units that are not 0, at most maxTags of them (0: all)
    static std::string ConvertSecToFormat(int secs, int maxTags);
    /// Farms, alpacas and helpers are called by three letters or more.
    static bool IsLongEnoughName(std::string_view name) { return engine::Utf16Length(name) >= 3; }
    static float Remap(float value, float from1, float to1, float from2, float to2) {
        return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
    }

    static std::string GenerateRandomString(int length);  ///< from a source that nobody can foresee
    static std::string GenerateSHA256NonceFromRawNonce(std::string_view rawNonce);

    template <class List>
    static void Shuffle(List& list) {
        for (int n = int(list.size()); n > 1;) {
            const int k = engine::random::Range(0, n--);
            std::swap(list[k], list[n]);
        }
    }
};

/// Lists that stand alone are stored as {"Items":[...]}.
struct JsonHelper {
    template <class T>
    struct Wrapper {
        std::vector<T> Items;
        BOOST_DESCRIBE_CLASS(Wrapper, (), (Items), (), ())
    };
    template <class T>
    static std::string ToJson(std::vector<T> array) {
        return engine::json::Write(Wrapper<T>{std::move(array)});
    }
    template <class T>
    static std::vector<T> FromJson(std::string_view text) {
        auto wrapper = engine::json::Read<Wrapper<T>>(text);
        return wrapper ? std::move(wrapper->Items) : std::vector<T>();
    }
};

}  // namespace tundrel
