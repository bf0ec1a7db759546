/*
 * Turns described structs and the usual value types into JSON text and back. Codec<T> picks the
 * form at compile time: a record goes through a table of Fields, whose functions call the Codec of
 * each member, and so on down to a single Writer or Reader call. A Codec's Read takes exactly one
 * value from the Reader, even one of an unfitting kind, which it skips; otherwise the items behind
 * it would be read out of step. Targets already hold their defaults when reading starts, so
 * whatever the text lacks stays as it was.
 */
#pragma once

#include <algorithm>
#include <array>
#include <boost/describe.hpp>
#include <boost/mp11.hpp>
#include <charconv>
#include <cstdint>
#include <cstring>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/numbers.h"

/// How each kind of field becomes text and back. Game code needs only json.h; a type with a form of its own
/// specialises Codec.
namespace engine::json {

struct Field;

class Writer {
public:
    void Null() { Raw("null"); }
    void Bool(bool value) { Raw(value ? "true" : "false"); }
    void Text(std::string_view value);
    // The buffer is asked for the longest case first: a 64-bit number has at most 20 characters,
    // as in -9223372036854775808, so 32 are enough. The real end then comes from to_chars.
    template <class Number>
    void Digits(Number value) {
        char* start = Room(32);
        m_size = std::size_t(std::to_chars(start, start + 32, value).ptr - m_text.data());
    }
    void Fraction(float value);  ///< the shortest digits that read back as the same value
    void Fraction(double value);
    void Begin(char bracket);  ///< '[' or '{'
    void End(char bracket);
    void Key(std::string_view name);
    void FieldName(std::string_view name);  ///< a key that needs no escapes

    // Cuts off the spare room behind m_size. It needs an expiring Writer because the buffer is
    // moved out and the Writer cannot go on afterwards.
    std::string Text() && {
        m_text.resize(m_size);
        return std::move(m_text);
    }

    /// The field tables of the records that are being written: a null one inside its own kind stays null, or it
    /// would never end.
    std::vector<const Field*> open;

private:
    // Room has to come first: it may move the buffer and may put a comma, which changes m_size.
    // Only then do the letters count as written.
    void Raw(std::string_view value) {
        std::memcpy(Room(value.size()), value.data(), value.size());
        m_size += value.size();
    }
    /// Room for so many letters of a new value, behind its comma.
    char* Room(std::size_t letters) {
        // The extra 1 is for the comma. Doubling keeps the number of copies low in long texts: an
        // empty buffer asked for 32 letters grows to 152, and the next time to at least 304.
        if (m_size + letters + 1 > m_text.size()) m_text.resize(2 * m_text.size() + letters + 120);
        if (m_comma) m_text[m_size++] = ',';
        // From here on a value has been written, so the next call puts a comma in front of its
        // own: 1 and then 2 become "1,2".
        m_comma = true;
        return m_text.data() + m_size;
    }
    std::string m_text;  // larger than what is written, so that letters only need to be put in
    std::size_t m_size = 0;
    bool m_comma = false;
};

struct BrokenText : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Walks through a text once, from front to back, past the mark that some editors put first. Throws BrokenText, which
/// never leaves json::Read.
class Reader {
public:
    enum class Kind { Null, Bool, Number, Text, List, Record };

    // The reader keeps a view, so the text must outlive it.
    explicit Reader(std::string_view text) : m_text(text), m_at(text.starts_with("\xEF\xBB\xBF") ? 3 : 0) {}

    Kind Next();  ///< what stands here
    void Skip();
    bool Bool();
    std::string Text();
    std::string_view Number();  ///< its digits, checked
    void Enter();               ///< a list or record; then More before each item, until it says no
    bool More();
    std::string Key();
    void ExpectEnd();
    std::size_t Place() const { return m_at; }  ///< characters read so far

private:
    [[noreturn]] void Fail(const char* what) const;
    char Peek();
    void Word(std::string_view word);
    unsigned Hex4();
    std::string_view m_text;
    std::size_t m_at = 0;
    std::vector<char> m_open;  // the closing brackets that must come
    bool m_first = false;
};

/// Runs the reader over the text; false if it is empty or broken.
bool Guard(std::string_view text, std::string* error, const std::function<void(Reader&)>& read);

// Declared before the tables because their functions name the Codec of each member; which one that
// is gets settled when a record's table is made.
template <class T>
struct Codec;

// One member with its type erased, so that WriteFields and ReadFields can handle any record
// without being templates. The void pointer must point to the very record type for which the table
// was made.
struct Field {
    std::string_view name;
    void (*write)(Writer&, const void* record);
    void (*read)(Reader&, void* record);
};
void WriteFields(Writer&, const void* record, std::span<const Field> fields);
void ReadFields(Reader&, void* record, std::span<const Field> fields);

// Makes one Field per described member. The functions capture nothing and therefore convert to
// plain pointers, which lets the whole table be a constant.
template <class T, class... Members>
constexpr std::array<Field, sizeof...(Members)> MakeFields(boost::mp11::mp_list<Members...>) {
    return {Field{Members::name,
                  [](Writer& writer, const void* record) {
                      // The cast goes to T and not to the class that declares the member. For an
                      // inherited member the language then finds the right place inside T, even
                      // where the base does not lie at its start.
                      const auto& value = static_cast<const T*>(record)->*Members::pointer;
                      Codec<std::remove_cvref_t<decltype(value)>>::Write(writer, value);
                  },
                  [](Reader& reader, void* record) {
                      auto& value = static_cast<T*>(record)->*Members::pointer;
                      Codec<std::remove_cvref_t<decltype(value)>>::Read(reader, value);
                  }}...};
}

// The field table of T, with private and inherited members too. The span stays valid for the whole
// run, and its address identifies the record type, which WriteHeld relies on.
template <class T>
std::span<const Field> FieldsOf() {
    using namespace boost::describe;
    using Members = describe_members<T, mod_any_access | mod_inherited>;
    // The list is renamed to mp_list so that MakeFields can deduce the members from its argument.
    // Without static the span would point to an array that is gone after the return.
    static constexpr auto fields = MakeFields<T>(boost::mp11::mp_rename<Members, boost::mp11::mp_list>{});
    return fields;
}

/// Records
template <class T>
struct Codec {
    static_assert(boost::describe::has_describe_members<T>::value,
                  "the record must list its fields: BOOST_DESCRIBE_CLASS");
    static void Write(Writer& writer, const T& value) { WriteFields(writer, &value, FieldsOf<T>()); }
    // A value of another kind leaves the whole record at its defaults, and OnAfterDeserialize does
    // not run then. Otherwise it runs after the last field, so it sees them all; a record nested
    // inside has had its own call by that time.
    static void Read(Reader& reader, T& value) {
        if (reader.Next() != Reader::Kind::Record) return reader.Skip();
        ReadFields(reader, &value, FieldsOf<T>());
        if constexpr (requires { value.OnAfterDeserialize(); }) value.OnAfterDeserialize();
    }
};

template <>
struct Codec<bool> {
    static void Write(Writer& writer, bool value) { writer.Bool(value); }
    static void Read(Reader& reader, bool& value) {
        if (reader.Next() != Reader::Kind::Bool) return reader.Skip();
        value = reader.Bool();
    }
};

/// Whole numbers are exact; what does not fit becomes the nearest that does.
template <class T>
    requires(std::is_integral_v<T> && !std::is_same_v<T, bool>)
struct Codec<T> {
    // Signed and unsigned numbers are widened separately: the largest 64-bit unsigned number would
    // come out as -1 if it went through the signed type.
    static void Write(Writer& writer, T value) {
        if constexpr (std::is_signed_v<T>)
            writer.Digits(std::int64_t(value));
        else
            writer.Digits(std::uint64_t(value));
    }
    static void Read(Reader& reader, T& value) {
        if (reader.Next() != Reader::Kind::Number) return reader.Skip();
        const auto digits = reader.Number();
        const auto* end = digits.data() + digits.size();
        const auto result = std::from_chars(digits.data(), end, value);
        // Stopping before the end means that the digits are not a plain whole number. For "1e3"
        // the first attempt reads 1 and halts at the e; without this check 1 would be the result,
        // while the second attempt finds 1000.
        if (result.ec == std::errc() && result.ptr == end) return;
        double fraction = 0;
        // Reached also when the number is too large for T, such as 300 for an 8-bit field, or
        // negative for an unsigned one.
        if (std::from_chars(digits.data(), end, fraction).ec == std::errc()) value = ToInt<T>(fraction);
    }
};

template <class T>
    requires std::is_floating_point_v<T>
struct Codec<T> {
    static void Write(Writer& writer, T value) { writer.Fraction(value); }
    static void Read(Reader& reader, T& value) {
        if (reader.Next() != Reader::Kind::Number) return reader.Skip();
        const auto digits = reader.Number();
        T read = 0;
        // A number beyond the range of T, such as 1e39 for a float, is reported as an error, and
        // the field keeps its default.
        if (std::from_chars(digits.data(), digits.data() + digits.size(), read).ec == std::errc()) value = read;
    }
};

template <class T>
    requires std::is_enum_v<T>
struct Codec<T> {
    using Number = std::underlying_type_t<T>;
    static void Write(Writer& writer, T value) { Codec<Number>::Write(writer, Number(value)); }
    static void Read(Reader& reader, T& value) {
        // Starts from the present value, so a skipped entry puts the default back unchanged. A
        // number without a named enumerator is taken over as it is.
        auto number = Number(value);
        Codec<Number>::Read(reader, number);
        value = T(number);
    }
};

template <>
struct Codec<std::string> {
    static void Write(Writer& writer, const std::string& value) { writer.Text(value); }
    static void Read(Reader& reader, std::string& value) {
        if (reader.Next() != Reader::Kind::Text) return reader.Skip();
        value = reader.Text();
    }
};

template <class T>
struct Codec<std::vector<T>> {
    static void Write(Writer& writer, const std::vector<T>& list) {
        writer.Begin('[');
        for (const auto& item : list) Codec<T>::Write(writer, item);
        writer.End(']');
    }
    static void Read(Reader& reader, std::vector<T>& list) {
        if (reader.Next() != Reader::Kind::List) return reader.Skip();
        // Default items are replaced, not added to. This happens after the check of the kind, so a
        // null or a number in place of the list leaves the defaults alone.
        list.clear();
        for (reader.Enter(); reader.More();) {
            // An item of another kind still takes its place, with a default value, so later items
            // keep their positions: [1,"a",3] becomes 1, 0, 3 in a list of int.
            T item{};
            Codec<T>::Read(reader, item);
            list.push_back(std::move(item));
        }
    }
};

template <class T, std::size_t Count>
struct Codec<std::array<T, Count>> {
    static void Write(Writer& writer, const std::array<T, Count>& list) {
        writer.Begin('[');
        for (const auto& item : list) Codec<T>::Write(writer, item);
        writer.End(']');
    }
    static void Read(Reader& reader, std::array<T, Count>& list) {
        if (reader.Next() != Reader::Kind::List) return reader.Skip();
        std::size_t at = 0;
        // Surplus items are skipped, since the reader has to get past them. With fewer items the
        // rest keep their values: [5] read into 1, 1, 1 gives 5, 1, 1.
        for (reader.Enter(); reader.More(); ++at) at < Count ? Codec<T>::Read(reader, list[at]) : reader.Skip();
    }
};

template <class T>
struct Codec<std::map<std::string, T>> {
    static void Write(Writer& writer, const std::map<std::string, T>& map) {
        writer.Begin('{');
        // The map is sorted by key, so equal maps give equal text regardless of the order in which
        // they were filled.
        for (const auto& [key, value] : map) {
            writer.Key(key);
            Codec<T>::Write(writer, value);
        }
        writer.End('}');
    }
    static void Read(Reader& reader, std::map<std::string, T>& map) {
        if (reader.Next() != Reader::Kind::Record) return reader.Skip();
        map.clear();
        for (reader.Enter(); reader.More();) {
            // The key must be taken before its value, hence the separate statement. A repeated key
            // reads into the entry that is already there: {"a":1,"a":2} leaves 2.
            auto& value = map[reader.Key()];
            Codec<T>::Read(reader, value);
        }
    }
};

/// Writes what a pointer or optional holds; none is "" for a text, a new record for a record, and null for all else.
template <class T, class Holder>
void WriteHeld(Writer& writer, const Holder& holder) {
    if (holder) return Codec<T>::Write(writer, *holder);
    if constexpr (std::is_same_v<T, std::string>) return writer.Text("");
    // A new record is written only if its kind is not already open. A Node with an empty pointer
    // to a Node writes null there; otherwise the new Node would hold an empty pointer again, and
    // so on. Types that cannot be made without arguments also end up as null.
    if constexpr (boost::describe::has_describe_members<T>::value && std::is_default_constructible_v<T>)
        if (std::ranges::find(writer.open, FieldsOf<T>().data()) == writer.open.end())
            return Codec<T>::Write(writer, T{});
    writer.Null();
}

template <class T>
struct Codec<std::shared_ptr<T>> {
    static void Write(Writer& writer, const std::shared_ptr<T>& value) { WriteHeld<T>(writer, value); }
    static void Read(Reader& reader, std::shared_ptr<T>& value) {
        // Null does not empty the pointer: whatever the record's default put there remains.
        if (reader.Next() == Reader::Kind::Null) return reader.Skip();
        // Reads into a new object instead of the one held so far, which others may share. If the
        // text proves broken halfway, the old pointer is still in place.
        auto fresh = std::make_shared<T>();
        Codec<T>::Read(reader, *fresh);
        value = std::move(fresh);
    }
};

template <class T>
struct Codec<std::optional<T>> {
    static void Write(Writer& writer, const std::optional<T>& value) { WriteHeld<T>(writer, value); }
    static void Read(Reader& reader, std::optional<T>& value) {
        if (reader.Next() == Reader::Kind::Null) return reader.Skip();
        // The old content is dropped before reading, so nothing of it mixes with the new. An
        // unfitting kind still leaves the optional filled, with a default value: a text for an
        // optional int gives 0.
        Codec<T>::Read(reader, value.emplace());
    }
};

/// Places and directions: {"x":1,"y":2}
template <glm::length_t Count, class T>
struct Codec<glm::vec<Count, T>> {
    static constexpr std::string_view Names = "xyzw";
    static void Write(Writer& writer, const glm::vec<Count, T>& value) {
        writer.Begin('{');
        for (glm::length_t i = 0; i < Count; ++i) {
            writer.Key(Names.substr(std::size_t(i), 1));
            Codec<T>::Write(writer, value[i]);
        }
        writer.End('}');
    }
    static void Read(Reader& reader, glm::vec<Count, T>& value) {
        if (reader.Next() != Reader::Kind::Record) return reader.Skip();
        for (reader.Enter(); reader.More();) {
            const auto name = reader.Key();
            // The length is checked because find looks for parts: "" and "xy" would both be found
            // at 0 and pass for x.
            const auto axis = name.size() == 1 ? Names.find(name) : Names.npos;
            // An unknown name gives npos, which is larger than any count, so one comparison covers
            // both it and axes that this vector lacks: z has index 2 and is skipped for two axes.
            // Axes not named keep their values.
            axis < std::size_t(Count) ? Codec<T>::Read(reader, value[glm::length_t(axis)]) : reader.Skip();
        }
    }
};

/// A whole text holds exactly one value, of the kind that the record needs.
template <class T>
void ReadRoot(Reader& reader, T& record) {
    constexpr bool isRecord = boost::describe::has_describe_members<T>::value;
    // A record inside another may be skipped when its kind is wrong, but here that would pass off
    // a record of mere defaults as successfully read.
    if (isRecord && reader.Next() != Reader::Kind::Record) throw BrokenText("a record was expected");
    Codec<T>::Read(reader, record);
    reader.ExpectEnd();
}

}  // namespace engine::json

namespace engine {
// Boost.Describe looks the description up through the namespace of the type, so this has to stand
// in engine. The order given is the order in the text.
BOOST_DESCRIBE_STRUCT(Color, (), (r, g, b, a))
}
