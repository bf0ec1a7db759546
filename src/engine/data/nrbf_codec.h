/*
 * Turns C++ values into stored ones and back through one template, Codec, whose specialisations
 * call each other for items and members, so nested types work by themselves. Writing pushes into a
 * Writer; reading pulls from a Graph, which needs the class names that AddNames has gathered
 * beforehand. For records the member types are flattened into a static table of Field rows, so
 * that the plain functions WriteFields and ReadFields can walk a record without knowing its class.
 * A value of the wrong kind throws BrokenFile, which Guard turns into false.
 */
#pragma once

#include <array>
#include <boost/describe.hpp>
#include <boost/mp11.hpp>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <variant>
#include <vector>

#include "engine/base/numbers.h"

/// How each kind of field is stored in an object graph. Game code needs only nrbf.h.
namespace engine::nrbf {

struct BrokenFile : std::runtime_error {
    using std::runtime_error::runtime_error;
};
/// False if the call threw; the reason goes to `error`.
bool Guard(std::string* error, const std::function<void()>& read);

using ClassNames = std::set<std::string, std::less<>>;

// The values are the format's own codes, hence the gaps, and renumbering one would make files
// unreadable. None goes with members that are no numbers.
enum class Primitive : std::uint8_t {
    None = 0,
    Bool = 1,
    UInt8 = 2,
    Double = 6,
    Int16 = 7,
    Int32 = 8,
    Int64 = 9,
    Int8 = 10,
    Float = 11,
    UInt16 = 14,
    UInt32 = 15,
    UInt64 = 16
};

/// What a class says about one of its members.
struct MemberType {
    enum Kind : std::uint8_t { Number = 0, Text = 1, Class = 4, Texts = 6, Numbers = 7 };
    Kind kind = Number;
    // Set for Number and, as the type of the items, for Numbers; the other kinds leave it at None.
    Primitive number = Primitive::None;
    std::string name = {};  // of the class
};

struct Member {
    std::string name;
    MemberType type;
};

/// Writes a graph: records stand where they are used, lists follow behind and are referred to.
class Writer {
public:
    Writer();
    std::string Finish() &&;

    // The number of bytes follows from the deduced type, so callers cast to the stored type first:
    // a std::int16_t appends two bytes, while the same value passed as a std::int64_t appends
    // eight.
    template <class T>
    void Raw(T value) {
        m_bytes.append(reinterpret_cast<const char*>(&value),
                       sizeof value);  // the format and all our devices are little-endian
    }
    void Null();
    void Text(const std::string& text);
    /// Members is asked only at the first record of a class.
    void BeginRecord(const std::string& className, const std::function<std::vector<Member>()>& members);
    void List(const MemberType& item, std::size_t count, std::function<void()> items);

private:
    void Prefixed(std::string_view text);
    void TypeInfo(const MemberType& type);

    std::string m_bytes;
    std::size_t m_checksum = 0;  // its place
    int m_lastId = 0;
    std::map<std::string, int> m_classes;  // the first record of each
    std::deque<std::function<void()>> m_later;
};

struct Field;
struct Object;
struct Reference {
    int id;
};
using Value = std::variant<std::nullptr_t, std::int64_t, double, std::string, Reference, std::shared_ptr<const Object>>;

struct ClassInfo {
    std::string name;
    std::vector<Member> members;
};

struct Object {
    std::shared_ptr<const ClassInfo> type;  // none for an array
    std::vector<Value> values;
};

/// A file read into plain values: no class comes to life, and no length is believed that the bytes left can't hold.
class Graph {
public:
    Graph(std::string_view bytes, const ClassNames& known);

    const Value& Root() const { return m_root; }
    /// Follows a reference. Each look costs: a small file can't pretend to be endless.
    const Value& Follow(const Value& value);
    /// The items of a stored list; a null one has none.
    std::vector<const Value*> Items(const Value& value);

private:
    friend bool ReadFields(Graph&, const Value&, std::string_view, void*, std::span<const Field>);
    std::unordered_map<int, Value> m_objects;
    Value m_root;
    std::int64_t m_budget = 0;
    int m_depth = 0;
};

template <class T>
struct Codec;

// One row of a record's table. The record is passed as a void pointer and cast back unchecked, so
// it must point to the very class whose Codec made the row, not to a base of it.
struct Field {
    std::string_view name;
    MemberType (*type)();
    void (*write)(Writer&, const void* record);
    void (*read)(Graph&, const Value&, void* record);
};

/// Numbers, bool and enums
template <class T>
    requires std::is_arithmetic_v<T> || std::is_enum_v<T>
struct Codec<T> {
    using Number = typename std::conditional_t<std::is_enum_v<T>, std::underlying_type<T>, std::type_identity<T>>::type;
    // The order of the tests matters: std::is_signed_v is also true for float and double, and bool
    // would otherwise end as UInt8. An enum is stored as its underlying type, so one based on
    // std::uint8_t gives UInt8 and one based on int gives Int32.
    static constexpr Primitive Kind() {
        if constexpr (std::is_same_v<Number, bool>)
            return Primitive::Bool;
        else if constexpr (std::is_same_v<Number, float>)
            return Primitive::Float;
        else if constexpr (std::is_same_v<Number, double>)
            return Primitive::Double;
        else if constexpr (std::is_signed_v<Number>)
            return sizeof(T) == 1   ? Primitive::Int8
                   : sizeof(T) == 2 ? Primitive::Int16
                   : sizeof(T) == 4 ? Primitive::Int32
                                    : Primitive::Int64;
        else
            return sizeof(T) == 1   ? Primitive::UInt8
                   : sizeof(T) == 2 ? Primitive::UInt16
                   : sizeof(T) == 4 ? Primitive::UInt32
                                    : Primitive::UInt64;
    }
    static MemberType Type() { return {MemberType::Number, Kind()}; }
    static void AddNames(ClassNames&) {}
    // The cast makes an enum a plain number and fixes how many bytes are appended, which must
    // agree with what Kind says.
    static void Write(Writer& writer, T value) { writer.Raw(Number(value)); }
    // What counts is the value found, not the type it was stored with: a whole number can fill a
    // float field and a fraction can go to an integer field by way of ToInt.
    static void Read(Graph& graph, const Value& stored, T& value) {
        const Value& found = graph.Follow(stored);
        if (const auto* whole = std::get_if<std::int64_t>(&found)) {
            // Eight-byte integers are cast directly, because a double is exact only up to 2^53:
            // 9007199254740993 would come back as 9007199254740992. For std::uint64_t the cast
            // wraps, so -1 becomes the largest value.
            if constexpr (std::is_same_v<Number, bool>)
                value = *whole != 0;
            else if constexpr (std::is_floating_point_v<Number> || sizeof(Number) == 8)
                value = T(Number(*whole));
            else
                value = T(ToInt<Number>(double(*whole)));
        } else if (const auto* fraction = std::get_if<double>(&found)) {
            if constexpr (std::is_floating_point_v<Number>)
                value = Number(*fraction);
            else
                value = T(ToInt<Number>(*fraction));
        } else {
            throw BrokenFile("a number was expected");
        }
    }
};

template <>
struct Codec<std::string> {
    static MemberType Type() { return {MemberType::Text}; }
    static void AddNames(ClassNames&) {}
    static void Write(Writer& writer, const std::string& value) { writer.Text(value); }
    static void Read(Graph& graph, const Value& stored, std::string& value) {
        const Value& found = graph.Follow(stored);
        // A null text leaves the field as it was, so a default set by the record survives.
        if (std::holds_alternative<std::nullptr_t>(found)) return;
        const auto* text = std::get_if<std::string>(&found);
        if (!text) throw BrokenFile("a text was expected");
        value = *text;
    }
};

template <class T>
struct Codec<std::vector<T>> {
    // The item's type decides the list's: a vector of int gives Numbers with Int32, a vector of
    // strings gives Texts, and a vector of records whose ClassName is "Item" gives Class with the
    // name "Item[]".
    static MemberType Type() {
        const auto item = Codec<T>::Type();
        if (item.kind == MemberType::Number) return {MemberType::Numbers, item.number};
        if (item.kind == MemberType::Text) return {MemberType::Texts};
        return {MemberType::Class, Primitive::None, item.name + "[]"};
    }
    static void AddNames(ClassNames& names) { Codec<T>::AddNames(names); }
    static void Write(Writer& writer, const std::vector<T>& list) {
        // The callback holds `list` by reference, and lists are written behind the records that
        // use them. The record must therefore stay alive and unchanged until Finish is done.
        writer.List(Codec<T>::Type(), list.size(), [&] {
            for (const auto& item : list) Codec<T>::Write(writer, item);
        });
    }
    static void Read(Graph& graph, const Value& stored, std::vector<T>& list) {
        // Stored items replace the defaults instead of joining them, and a null list leaves the
        // field empty.
        list.clear();
        // The item is created first and then filled in place, so a null text still takes its
        // position as an empty string and those after it don't shift.
        for (const Value* item : graph.Items(stored)) Codec<T>::Read(graph, *item, list.emplace_back());
    }
};

/// Records
void WriteFields(Writer&, const std::string& className, const void* record, std::span<const Field> fields);
/// False for a null record
bool ReadFields(Graph&, const Value& stored, std::string_view className, void* record, std::span<const Field> fields);

template <class T>
struct Codec {
    static MemberType Type() { return {MemberType::Class, Primitive::None, T::ClassName}; }
    static void AddNames(ClassNames& names) {
        // A name that is already in the set ends the descent. Without this a class that holds a
        // list of itself would recurse forever.
        if (names.insert(T::ClassName).second)
            boost::mp11::mp_for_each<Members>([&]<class D>(D) { Codec<MemberOf<D>>::AddNames(names); });
    }
    static void Write(Writer& writer, const T& record) { WriteFields(writer, T::ClassName, &record, Fields()); }
    static void Read(Graph& graph, const Value& stored, T& record) {
        // The result is dropped: a null record is no error for a field held by value.
        ReadFields(graph, stored, T::ClassName, &record, Fields());
    }

private:
    using Members =
        boost::describe::describe_members<T, boost::describe::mod_any_access | boost::describe::mod_inherited>;
    // D::pointer may point to a member of a base class, as inherited members are listed too;
    // applying it to a T works for both.
    template <class D>
    using MemberOf = std::remove_cvref_t<decltype(std::declval<T&>().*D::pointer)>;

    // The lambdas capture nothing, since T and D are already fixed by the template, and so they
    // convert to the plain function pointers of Field. Type is stored as a function and called on
    // demand, which keeps the std::string of MemberType out of the constexpr table.
    template <class D>
    static constexpr Field Make() {
        return {D::name, Codec<MemberOf<D>>::Type,
                [](Writer& writer, const void* record) {
                    Codec<MemberOf<D>>::Write(writer, static_cast<const T*>(record)->*D::pointer);
                },
                [](Graph& graph, const Value& value, void* record) {
                    Codec<MemberOf<D>>::Read(graph, value, static_cast<T*>(record)->*D::pointer);
                }};
    }
    static std::span<const Field> Fields() {
        // The lambda's template parameters unpack the list of members into one row each, in the
        // order of the list. The array is static because the returned span only points to it.
        static constexpr auto fields = []<template <class...> class List, class... D>(List<D...>) {
            return std::array<Field, sizeof...(D)>{Make<D>()...};
        }(Members{});
        return fields;
    }
};

template <class T>
struct Codec<std::shared_ptr<T>> {
    static MemberType Type() { return Codec<T>::Type(); }
    static void AddNames(ClassNames& names) { Codec<T>::AddNames(names); }
    static void Write(Writer& writer, const std::shared_ptr<T>& value) {
        value ? Codec<T>::Write(writer, *value) : writer.Null();
    }
    static void Read(Graph& graph, const Value& stored, std::shared_ptr<T>& value) {
        // A stored null clears the pointer, even if the record's default had set one.
        if (std::holds_alternative<std::nullptr_t>(graph.Follow(stored))) return value.reset();
        // Each call makes a new object, so two fields that refer to the same stored record get
        // separate copies.
        value = std::make_shared<T>();
        Codec<T>::Read(graph, stored, *value);
    }
};

template <class T>
struct Codec<std::optional<T>> {
    static MemberType Type() { return Codec<T>::Type(); }
    static void AddNames(ClassNames& names) { Codec<T>::AddNames(names); }
    static void Write(Writer& writer, const std::optional<T>& value) {
        value ? Codec<T>::Write(writer, *value) : writer.Null();
    }
    static void Read(Graph& graph, const Value& stored, std::optional<T>& value) {
        if (std::holds_alternative<std::nullptr_t>(graph.Follow(stored))) return value.reset();
        // emplace starts from a fresh T, so members missing in the file get the defaults of T and
        // not what the optional held before.
        Codec<T>::Read(graph, stored, value.emplace());
    }
};

}  // namespace engine::nrbf
