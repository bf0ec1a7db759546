#include "core/report.h"

#include "engine/services/value.h"

namespace tundrel {

engine::Analytics::Parameter ParameterElement::GetParameter() const {
    if (InitType == Text) return {ParameterName, ValueS};
    if (InitType == Whole) return {ParameterName, ValueL};
    return {ParameterName, ValueD};
}

std::string ParameterElement::ToString() const {
    const auto value = InitType == Text
                           ? ValueS
                           : engine::Value(InitType == Whole ? engine::Value(ValueL) : engine::Value(ValueD)).ToJson();
    return ParameterName + ":" + value;
}

}  // namespace tundrel
