#pragma once

#include <boost/describe/enum_from_string.hpp>
#include <boost/describe/enumerators.hpp>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/curve.h"
#include "engine/base/math.h"
#include "engine/base/name.h"

/// Text of a layout to the value of a field; false if it does not fit. A new kind of value brings its own FromText in
/// its own namespace.
namespace engine {

bool FromText(std::string_view text, bool& value);
bool FromText(std::string_view text, int& value);
bool FromText(std::string_view text, unsigned& value);
bool FromText(std::string_view text, std::int64_t& value);
bool FromText(std::string_view text, float& value);
bool FromText(std::string_view text, double& value);
bool FromText(std::string_view text, std::string& value);
bool FromText(std::string_view text, Name& value);
bool FromText(std::string_view text, Vec2& value);  ///< "x,y"; one number stands for both
bool FromText(std::string_view text, Vec3& value);  ///< "x,y,z"; with two, z is 0
bool FromText(std::string_view text, Vec4& value);
bool FromText(std::string_view text, Quat& value);   ///< degrees about z, or about x, y and z
bool FromText(std::string_view text, Color& value);  ///< "#RRGGBB" or "#RRGGBBAA"
bool FromText(std::string_view text, Box& value);    ///< "x,y,width,height"
/// "0,0; 0.6,1.2; 1,1": time and value of each point, and its slope if it is to have a certain one.
bool FromText(std::string_view text, Curve& value);

template <class Enum>
    requires std::is_enum_v<Enum>
bool FromText(std::string_view text, Enum& value) {
    if constexpr (boost::describe::has_describe_enumerators<Enum>::value) {
        if (boost::describe::enum_from_string(std::string(text).c_str(), value)) return true;
    }
    int number = 0;
    if (!FromText(text, number)) return false;
    value = Enum(number);
    return true;
}

/// The next entry of a list; what is left stays in `rest`.
std::string_view NextEntry(std::string_view& rest, char separator);

/// Entries stand between semicolons.
template <class T>
    requires requires(T& value) { FromText(std::string_view(), value); }
bool FromText(std::string_view text, std::vector<T>& values) {
    values.clear();
    while (!text.empty()) {
        T value{};
        if (!FromText(NextEntry(text, ';'), value)) return false;
        values.push_back(std::move(value));
    }
    return true;
}

}  // namespace engine
