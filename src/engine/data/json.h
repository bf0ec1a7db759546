#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/data/json_codec.h"

/// Records as text. A record lists its stored fields once and is written and read by their names:
///
///     struct TutorialSave {
///         int TutorialIndex = -1;
///         std::vector<int> completedTutorials;
///         BOOST_DESCRIBE_CLASS(TutorialSave, (), (TutorialIndex, completedTutorials), (), ())
///     };
///
/// Outside the class, for records with public fields only: BOOST_DESCRIBE_STRUCT(TutorialSave, (), (TutorialIndex,
/// ...)) Fields may be numbers, bool, enums, text, further records, and lists, optionals, shared_ptr and text-keyed
/// maps of these.
namespace engine::json {

/// Compact text in the order of declaration, inherited fields first. Enums are numbers, a null text is "",
/// a null record is written as a new one.
template <class T>
std::string Write(const T& record) {
    Writer writer;
    Codec<T>::Write(writer, record);
    return std::move(writer).Text();
}

/// Missing fields and those of another kind keep their defaults, unknown ones are ignored. Empty or broken text gives
/// none: what is wrong with it goes to `error` or, without one, to the log.
template <class T>
std::optional<T> Read(std::string_view text, std::string* error = nullptr) {
    std::optional<T> record(std::in_place);
    if (!Guard(text, error, [&](Reader& reader) { ReadRoot(reader, *record); })) record.reset();
    return record;
}

}  // namespace engine::json
