#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/data/nrbf_codec.h"

/// Records as binary files in the published format [MS-NRBF]. They list their fields as for JSON, and say under which
/// name their class is stored; a class inside another is "Outer+Inner":
///
///     struct RedeemModul {
///         static constexpr const char* ClassName = "RedeemModul";
///         int Gems = 0;
///         ...
///
/// Only the classes that the asked-for record can hold are ever read. Lists are stored as arrays.
namespace engine::nrbf {

template <class T>
std::string Write(const T& record) {
    Writer writer;
    Codec<T>::Write(writer, record);
    return std::move(writer).Finish();
}

/// Missing members keep their defaults. A file that breaks the format, or holds anything but this record, gives none;
/// what is wrong with it goes to `error`.
template <class T>
std::optional<T> Read(std::string_view bytes, std::string* error = nullptr) {
    std::optional<T> record(std::in_place);
    const bool read = Guard(error, [&] {
        ClassNames known;
        Codec<T>::AddNames(known);
        Graph graph(bytes, known);
        Codec<T>::Read(graph, graph.Root(), *record);
    });
    if (!read) record.reset();
    return record;
}

}  // namespace engine::nrbf
