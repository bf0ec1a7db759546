#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace tundrel {

/// Puts stars over words that nobody should have to read. The words stand in assets/manners/UnkindWords.txt.
class WordFilter {
public:
    explicit WordFilter(std::string_view lines);  ///< a word or phrase each; # begins a remark

    /// Only whole words count, in capitals or not. Of two that begin alike the earlier line is tried first.
    std::string Filter(std::string_view text) const;

private:
    std::vector<std::u32string> m_words;
};

}  // namespace tundrel
