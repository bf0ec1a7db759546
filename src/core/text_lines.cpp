#include <algorithm>
#include <set>

#include "core/texts.h"
#include "engine/base/strings.h"

namespace tundrel::texts {

namespace {

void ReplaceAll(std::string& text, std::string_view place, std::string_view value) {
    for (auto at = text.find(place); at != text.npos; at = text.find(place, at + value.size()))
        text.replace(at, place.size(), value);
}

}  // namespace

std::string Insert(std::string text, const std::vector<std::string>& values) {
    for (std::size_t i = 0; i < values.size(); ++i) ReplaceAll(text, "{" + std::to_string(i) + "}", values[i]);
    return text;
}

std::vector<Line> Parse(std::string_view file) {
    std::vector<Line> lines;
    std::set<std::string_view> keys;
    for (int number = 1; !file.empty(); ++number) {
        const auto end = std::min(file.find('\n'), file.size());
        const auto line = engine::Trim(file.substr(0, end));
        file.remove_prefix(std::min(end + 1, file.size()));
        if (line.empty() || line[0] == '#') continue;

        const auto fail = [&](const char* what) { throw BrokenLine(number, what + (": " + std::string(line))); };
        const auto equals = line.find('=');
        if (equals == line.npos) fail("a text needs \"key = text\"");
        const auto key = engine::Trim(line.substr(0, equals));
        if (key.empty() || !keys.insert(key).second) fail("this key is missing or was there before");
        std::string text(engine::Trim(line.substr(equals + 1)));
        ReplaceAll(text, "\\n", "\n");
        lines.push_back({std::string(key), std::move(text), number});
    }
    return lines;
}

}  // namespace tundrel::texts
