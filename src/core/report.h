#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/services/backend.h"

namespace tundrel {

/// One thing that an event tells: {"room_level", 3u}.
struct ParameterElement {
    enum Kind { Text = 1, Whole = 2, Fraction = 3 };

    std::string ParameterName;
    std::string ValueS;
    std::int64_t ValueL = 0;
    double ValueD = 0;
    int InitType = Text;

    ParameterElement(std::string name, std::string value)
        : ParameterName(std::move(name)), ValueS(std::move(value)), InitType(Text) {}
    ParameterElement(std::string name, const char* value) : ParameterElement(std::move(name), std::string(value)) {}
    ParameterElement(std::string name, std::integral auto value)
        : ParameterName(std::move(name)), ValueL(value), InitType(Whole) {}
    ParameterElement(std::string name, float value)
        : ParameterName(std::move(name)), ValueD(double(value)), InitType(Fraction) {}

    engine::Analytics::Parameter GetParameter() const;
    std::string ToString() const;  ///< "room_level:3"
};

/// Tells the makers that something happened (online/analytics.cpp): Report("box_opened", {{"name_id", "Mystery Box"}}).
void Report(const std::string& event, std::vector<ParameterElement> parameters = {});

}  // namespace tundrel
