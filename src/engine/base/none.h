#pragma once

#include <stdexcept>
#include <typeinfo>

namespace engine {

/// Thrown where a handle is used that leads nowhere.
struct NoneError : std::logic_error {
    using std::logic_error::logic_error;
};

namespace detail {
[[noreturn]] void ThrowNone(const std::type_info& type);
}

}  // namespace engine
