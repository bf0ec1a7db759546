#pragma once

#include <cstddef>
#include <string>
#include <string_view>

/// Bytes as programs exchange them: packed, and as plain text.
namespace engine {

/// The GZip file format.
std::string Gzip(std::string_view bytes);
/// Throws std::runtime_error for what is no whole GZip file, or would grow beyond the limit: it may come from anybody.
std::string Gunzip(std::string_view packed, std::size_t limit = std::size_t(16) << 20);

/// The usual letters, "=" to a multiple of four.
std::string ToBase64(std::string_view bytes);
std::string FromBase64(std::string_view text);  ///< throws std::runtime_error for anything else

}  // namespace engine
