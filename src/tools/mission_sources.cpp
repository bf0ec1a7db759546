/*
 * Puts one edited market back into the JSON file of its area by replacing a single line. Write
 * finds the line by counting line breaks, fills it with the shortened text of the market, and
 * reads the whole result once more before the file is replaced. It relies on each market having
 * its own line.
 */
#include "tools/mission_sources.h"

#include <stdexcept>

#include "engine/app/system.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "trading/data/trading_loading_manager.h"

namespace tundrel {

namespace {

std::filesystem::path FindFolder() {
    std::error_code none;
    // Climbs from the package folder towards the root and takes the first match. With the error
    // code, a folder that can't be looked at counts as no match and does not throw.
    for (auto place = engine::app::PackageFolder(); place.has_relative_path(); place = place.parent_path())
        if (const auto folder = place / "assets/missions"; std::filesystem::is_directory(folder, none)) return folder;
    return {};
}

template <class T>
constexpr bool IsRecord = boost::describe::has_describe_members<T>::value;

/// The text that generate.py gives a record: without what it has by itself.
template <class T>
std::string Short(const T& value) {
    if constexpr (IsRecord<T>) {
        using namespace boost::describe;
        // Fields are compared as text with those of a default record, so the types need no
        // comparison of their own. A record with nothing unusual becomes {}, and nested records
        // are shortened the same way.
        static const T usual{};
        std::string text;
        boost::mp11::mp_for_each<describe_members<T, mod_any_access | mod_inherited>>([&](auto member) {
            const std::string field = Short(value.*member.pointer);
            if (field == Short(usual.*member.pointer)) return;
            text += (text.empty() ? "\"" : ", \"") + std::string(member.name) + "\": " + field;
        });
        return "{" + text + "}";
    } else if constexpr (requires { value.has_value(); }) {
        return value ? Short(*value) : "null";
    } else if constexpr (requires(T list) { list.push_back(list[0]); } && !std::is_same_v<T, std::string>) {
        std::string text;
        for (const auto& entry : value) text += (text.empty() ? "" : ", ") + Short(entry);
        return "[" + text + "]";
    } else {
        return engine::json::Write(value);
    }
}

std::size_t CountOfMarkets(const std::string& text) {
    std::string problem;
    const auto area = engine::json::Read<TradingBiom>(text, &problem);
    if (!area) throw std::runtime_error("it can't be read: " + problem);
    return area->tradingLevel.size();
}

}  // namespace

// The search runs once, on the first call. As a reference is returned, a caller can also set
// another folder.
std::filesystem::path& MissionSources::Folder() {
    static auto folder = FindFolder();
    return folder;
}

void MissionSources::Write(int biom, int mission, const TradingSequence& market) {
    if (Folder().empty()) throw std::runtime_error("there is no assets/missions above this game");
    const auto file = Folder() / ("area-" + std::to_string(biom + 1) + ".json");
    std::string text = engine::ReadFile(file);
    const std::size_t count = CountOfMarkets(text);

    std::size_t begin = 0;
    // begin ends on the line break before the market's line: mission 0 is the second line of the
    // file, mission 2 the fourth. From the second round on, the search starts one further, or it
    // would find the same break again.
    for (int line = 0; line <= mission && begin != text.npos; ++line) begin = text.find('\n', begin + (line > 0));
    const std::size_t end = begin == text.npos ? begin : text.find('\n', begin + 1);
    // A negative mission turns into a huge number in the cast and is refused here as well.
    if (end == text.npos || std::size_t(mission) >= count || text.find("TradingSequence", begin) > end)
        throw std::runtime_error(file.string() + " has no line for this market; generate.py puts it in order");
    // The last market in the list has no comma after it, and the new line has to keep that.
    const bool isLast = text[end - 1] != ',';
    text.replace(begin + 1, end - begin - 1,
                 "{\"ByHand\": true, \"TradingSequence\": " + Short(market) + (isLast ? "}" : "},"));
    // Checked before anything is written: if the count differs or the text can't be read, the
    // exception leaves the file as it was.
    if (CountOfMarkets(text) != count) throw std::runtime_error(file.string() + " does not have one market a line");
    engine::ReplaceFile(file, text);
}

}  // namespace tundrel
