#pragma once

#include <filesystem>
#include <string>
#include <string_view>

/// The bitmaps of a baked drawing, as the game reads a sheet.
std::string BakedSheet(const std::filesystem::path& folder);
/// A PNG as one sprite.
std::string SinglePicture(const std::filesystem::path& file, std::string_view bytes);
