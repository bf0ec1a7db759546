#pragma once

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// How a bundle lies on the disk: named pieces of data in one compressed, checked file. The asset build writes it and
/// the game reads it.
namespace engine::archive {

enum class Kind : std::uint8_t { Text, Template, Rig, Sprites, Sound, Font, Animator };
constexpr int KindCount = 7;
constexpr const char* KindNames[KindCount] = {"text", "template", "rig", "sprite", "sound", "font", "animator"};

struct Entry {
    std::string name;
    Kind kind = Kind::Text;
    std::string bytes;
};

struct Damaged : std::runtime_error {
    using std::runtime_error::runtime_error;
};

std::string Write(const std::vector<Entry>& entries);

/// The unpacked file, and where in it everything lies.
struct Contents {
    struct Part {
        std::string_view name;
        Kind kind;
        std::string_view bytes;
    };
    std::unique_ptr<char[]> memory;
    std::vector<Part> parts;
};
/// Throws Damaged for whatever Write has not written, however it came about.
Contents Read(std::string_view file);

/// Numbers and texts one after the other, for what lies inside an entry.
class Writer {
public:
    void Whole(std::uint32_t value);
    void Fraction(float value);
    void Text(std::string_view text);
    std::string bytes;
};

/// Reads them back. Throws Damaged before it reads past the end.
class Reader {
public:
    explicit Reader(std::string_view bytes) : m_rest(bytes) {}
    std::uint32_t Whole();
    float Fraction();
    std::string_view Text();
    std::string_view Bytes(std::size_t count);
    bool IsAtEnd() const { return m_rest.empty(); }

private:
    std::string_view m_rest;
};

}  // namespace engine::archive
