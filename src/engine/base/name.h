#pragma once

#include <string>
#include <string_view>

namespace engine {

/// A text that compares as a number: parameters of animations and materials are looked up by it all the time.
/// Make it once (`static const Name Speed("Speed");`) where it is used in every frame.
class Name {
public:
    Name() = default;
    Name(std::string_view text);
    Name(const char* text);
    Name(const std::string& text) : Name(std::string_view(text)) {}

    const std::string& Text() const;
    int Id() const { return m_id; }
    bool operator==(const Name&) const = default;

private:
    int m_id = 0;  // 0 is the empty text
};

}  // namespace engine
