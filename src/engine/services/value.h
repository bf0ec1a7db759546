#pragma once

#include <concepts>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

namespace json {
class Writer;
}

/// What stands at a place of the shared database: nothing, a single value, or named children in the order of their
/// names, where whole numbers come first and count as numbers.
class Value {
public:
    struct Order {
        bool operator()(const std::string& a, const std::string& b) const;
    };
    using Children = std::map<std::string, Value, Order>;

    Value() = default;
    Value(bool value) : m_value(value) {}
    Value(std::integral auto value) : m_value(std::int64_t(value)) {}
    Value(double value) : m_value(value) {}
    Value(const char* value) : m_value(std::string(value)) {}
    Value(std::string value) : m_value(std::move(value)) {}
    Value(Children children);

    bool IsNone() const { return std::holds_alternative<std::monostate>(m_value); }
    bool IsText() const { return std::holds_alternative<std::string>(m_value); }
    explicit operator bool() const { return !IsNone(); }
    bool operator==(const Value&) const = default;

    // Each gives the default for another kind of value.
    std::string Text() const;  ///< numbers as text too
    std::int64_t Whole(std::int64_t otherwise = 0) const;
    double Number(double otherwise = 0) const;
    bool Flag(bool otherwise = false) const;

    const Children& GetChildren() const;  ///< none for a single value
    const Value& operator[](const std::string& child) const;

    /// "Players/17/Score". Setting nothing removes, and a parent without children goes too.
    const Value& At(std::string_view path) const;
    void Set(std::string_view path, Value value);

    std::string ToJson() const;
    /// None for a broken text, and for one with more than `most` values in it.
    static std::optional<Value> FromJson(std::string_view text, std::size_t most = SIZE_MAX);

private:
    void Write(json::Writer& writer) const;

    std::variant<std::monostate, bool, std::int64_t, double, std::string, Children> m_value;
};

}  // namespace engine
