#pragma once

#include <string_view>

namespace engine::input {

/// Whoever has answered a key keeps it from all others: nobody hears of it in this frame any more.
void TakeKey(std::string_view key);
void TakeWheel();  ///< the same with its steps, also as a pinch

}  // namespace engine::input
