#pragma once

#include <filesystem>
#include <string_view>

#include "engine/assets/sheet.h"

/// The bitmaps of a baked drawing side by side on as few and small pages as they need.
engine::Sheet BakedSheet(const std::filesystem::path& folder);
/// A PNG as one sprite.
engine::Sheet SinglePicture(const std::filesystem::path& file, std::string_view bytes);
