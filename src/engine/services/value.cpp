#include "engine/services/value.h"

#include <charconv>

#include "engine/base/numbers.h"
#include "engine/data/json_codec.h"

namespace engine {
namespace {

std::optional<std::int32_t> WholeName(const std::string& name) {
    std::int32_t number = 0;
    auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
    if (error != std::errc() || end != name.data() + name.size() || std::to_string(number) != name) return std::nullopt;
    return number;
}

const Value Nothing;

/// `room` is left for so many values.
Value Read(json::Reader& reader, std::size_t& room, int depth) {
    constexpr int Deepest = 64;
    if (depth > Deepest) throw json::BrokenText("too deep");
    if (room-- == 0) throw json::BrokenText("too many values");
    using Kind = json::Reader::Kind;
    switch (reader.Next()) {
        case Kind::Null:
            reader.Skip();
            return {};
        case Kind::Bool:
            return reader.Bool();
        case Kind::Text:
            return reader.Text();
        case Kind::Number: {
            const std::string_view digits = reader.Number();
            std::int64_t whole = 0;
            if (auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), whole);
                error == std::errc() && end == digits.data() + digits.size())
                return whole;
            double number = 0;
            std::from_chars(digits.data(), digits.data() + digits.size(), number);
            return number;
        }
        case Kind::List: {
            Value::Children children;
            reader.Enter();
            for (int i = 0; reader.More(); ++i) children[std::to_string(i)] = Read(reader, room, depth + 1);
            return children;
        }
        case Kind::Record: {
            Value::Children children;
            reader.Enter();
            while (reader.More()) {
                std::string name = reader.Key();
                children[std::move(name)] = Read(reader, room, depth + 1);
            }
            return children;
        }
    }
    return {};
}

}  // namespace

bool Value::Order::operator()(const std::string& a, const std::string& b) const {
    const auto left = WholeName(a), right = WholeName(b);
    if (left && right) return *left < *right;
    if (left || right) return left.has_value();
    return a < b;
}

Value::Value(Children children) {
    std::erase_if(children, [](const auto& child) { return child.second.IsNone(); });
    if (!children.empty()) m_value = std::move(children);
}

std::string Value::Text() const {
    if (auto* text = std::get_if<std::string>(&m_value)) return *text;
    if (auto* flag = std::get_if<bool>(&m_value)) return *flag ? "True" : "False";
    if (IsNone() || std::holds_alternative<Children>(m_value)) return {};
    return ToJson();
}

double Value::Number(double otherwise) const {
    if (auto* whole = std::get_if<std::int64_t>(&m_value)) return double(*whole);
    if (auto* number = std::get_if<double>(&m_value)) return *number;
    return otherwise;
}

std::int64_t Value::Whole(std::int64_t otherwise) const {
    if (auto* whole = std::get_if<std::int64_t>(&m_value)) return *whole;
    if (auto* number = std::get_if<double>(&m_value)) return ToInt<std::int64_t>(*number);
    return otherwise;
}

bool Value::Flag(bool otherwise) const {
    auto* flag = std::get_if<bool>(&m_value);
    return flag ? *flag : otherwise;
}

const Value::Children& Value::GetChildren() const {
    static const Children none;
    auto* children = std::get_if<Children>(&m_value);
    return children ? *children : none;
}

const Value& Value::operator[](const std::string& child) const {
    auto found = GetChildren().find(child);
    return found == GetChildren().end() ? Nothing : found->second;
}

const Value& Value::At(std::string_view path) const {
    const Value* at = this;
    while (!path.empty()) {
        const auto end = std::min(path.find('/'), path.size());
        if (end > 0) at = &(*at)[std::string(path.substr(0, end))];
        path.remove_prefix(std::min(end + 1, path.size()));
    }
    return *at;
}

void Value::Set(std::string_view path, Value value) {
    while (path.starts_with('/')) path.remove_prefix(1);
    if (path.empty()) {
        *this = std::move(value);
        return;
    }
    const auto end = std::min(path.find('/'), path.size());
    const std::string name(path.substr(0, end));
    Children children = std::holds_alternative<Children>(m_value) ? std::move(std::get<Children>(m_value)) : Children();
    children[name].Set(path.substr(end), std::move(value));
    *this = Value(std::move(children));
}

void Value::Write(json::Writer& writer) const {
    if (IsNone()) writer.Null();
    if (auto* flag = std::get_if<bool>(&m_value)) writer.Bool(*flag);
    if (auto* whole = std::get_if<std::int64_t>(&m_value)) writer.Digits(*whole);
    if (auto* number = std::get_if<double>(&m_value)) writer.Fraction(*number);
    if (auto* text = std::get_if<std::string>(&m_value)) writer.Text(*text);
    if (!std::holds_alternative<Children>(m_value)) return;
    writer.Begin('{');
    for (auto& [name, child] : GetChildren()) {
        writer.Key(name);
        child.Write(writer);
    }
    writer.End('}');
}

std::string Value::ToJson() const {
    json::Writer writer;
    Write(writer);
    return std::move(writer).Text();
}

std::optional<Value> Value::FromJson(std::string_view text, std::size_t most) {
    std::optional<Value> value;
    std::string error;
    json::Guard(text, &error, [&](json::Reader& reader) {
        value = Read(reader, most, 0);
        reader.ExpectEnd();
    });
    return error.empty() ? value : std::nullopt;
}

}  // namespace engine
