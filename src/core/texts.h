#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// All words that players read, by key ("Items/Names/Socks"), in the current language.
namespace tundrel::texts {

/// One of LanguageCodes. The words lie in assets/texts/; an unknown language changes nothing.
/// Texts that a layout writes by their key follow at once, those that code has written when it writes them anew.
void SetLanguage(const std::string& language);
const std::string& Language();

/// The text of a key, or nullptr where there need not be one.
const std::string* Find(std::string_view key);
/// The same; a missing one is empty and named in the log.
std::string Get(std::string_view key);
/// What stands for a key in each language there is.
std::vector<std::string> InAllLanguages(std::string_view key);
/// Puts the values in the places {0}, {1} ... of the text, one after the other.
std::string Insert(std::string text, const std::vector<std::string>& values);

/// What a text file holds: lines `Category/Path/Key = text`. "#" begins a comment, "\n" in a text breaks its line.
struct Line {
    std::string key;
    std::string text;
    int number = 0;  ///< in the file, from 1
};
/// A line that can't be understood, or whose key was there before.
struct BrokenLine : std::runtime_error {
    BrokenLine(int number, const std::string& reason)
        : std::runtime_error("line " + std::to_string(number) + ": " + reason), number(number), reason(reason) {}
    int number;
    std::string reason;
};
/// Throws BrokenLine.
std::vector<Line> Parse(std::string_view file);
/// These lines take the place of all texts, until the language changes.
void Use(std::string_view file);

}  // namespace tundrel::texts
