#pragma once

#include <array>

namespace tundrel {

/// What the texts are called in each language, in the order of LanguageOption.
inline constexpr std::array LanguageCodes{"en", "de", "fr", "es", "it", "pt", "ru"};

}  // namespace tundrel
