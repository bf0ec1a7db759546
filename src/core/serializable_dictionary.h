#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/data/json.h"

namespace tundrel {

template <class TKey, class TValue>
struct SerializableKeyValuePair {
    TKey Key{};
    TValue Value{};
    void SetValue(TValue value) { Value = std::move(value); }
    bool operator==(const SerializableKeyValuePair&) const = default;

    BOOST_DESCRIBE_CLASS(SerializableKeyValuePair, (), (Key, Value), (), ())
};

/// Holds what is found out once it is needed, of whatever type: a copy starts without. It costs nothing to compile.
class Lazy : public std::shared_ptr<void> {
public:
    using std::shared_ptr<void>::operator=;
    Lazy() = default;
    Lazy(const Lazy&) : shared_ptr() {}
    Lazy(Lazy&&) = default;
    Lazy& operator=(const Lazy&) {
        reset();
        return *this;
    }
    Lazy& operator=(Lazy&&) = default;
};

/// A map that keeps the order of its pairs and is stored as that list. Look-ups go through an index, built when first
/// needed. Keys are numbers, text, or records with == and std::hash.
template <class TKey, class TValue>
class SerializableDictionary {
    static constexpr bool IsText = std::is_same_v<TKey, std::string>;

public:
    using Pair = SerializableKeyValuePair<TKey, TValue>;
    using Look = std::conditional_t<IsText, std::string_view, const TKey&>;  // finding a text copies nothing

    std::vector<Pair> list;

    SerializableDictionary() = default;
    SerializableDictionary(std::initializer_list<Pair> pairs) : list(pairs) {}

    /// The value of the key; throws std::out_of_range without one.
    const TValue& operator[](Look key) const {
        if (const TValue* value = Find(key)) return *value;
        throw std::out_of_range("Nothing is kept under this key");
    }
    TValue& operator[](Look key) { return const_cast<TValue&>(std::as_const(*this)[key]); }
    /// A known key keeps its place, a new one goes to the end.
    void Set(const TKey& key, TValue value);
    void Add(const TKey& key, TValue value);  ///< throws std::invalid_argument if the key is there already
    void Add(Pair pair) { Add(pair.Key, std::move(pair.Value)); }
    bool Remove(Look key);
    bool Remove(const Pair& pair) { return Remove(pair.Key); }
    void Clear();

    bool ContainsKey(Look key) const { return Find(key) != nullptr; }
    bool Contains(const Pair& pair) const { return ContainsKey(pair.Key); }
    bool TryGetValue(Look key, TValue& value) const;  ///< a missing key leaves the type's default in value
    const TValue* Find(Look key) const;               ///< nullptr without the key
    TValue* Find(Look key) { return const_cast<TValue*>(std::as_const(*this).Find(key)); }

    int Count() const { return int(list.size()); }
    bool IsReadOnly() const { return false; }
    std::vector<TKey> Keys() const;  ///< copies: safe while the map changes
    std::vector<TValue> Values() const;
    void CopyTo(std::span<Pair> array, int arrayIndex) const;
    auto begin() const { return list.begin(); }
    auto end() const { return list.end(); }

    /// After `list` was changed from outside.
    void OnAfterDeserialize() { m_keyPositions.reset(); }

private:
    struct Hash : std::hash<std::conditional_t<IsText, std::string_view, TKey>> {
        using is_transparent = void;
    };
    using Index = std::unordered_map<TKey, std::uint32_t, Hash, std::equal_to<>>;
    Index& Positions() const;

    mutable Lazy m_keyPositions;

    BOOST_DESCRIBE_CLASS(SerializableDictionary, (), (list), (), ())
};

template <class TKey, class TValue>
auto SerializableDictionary<TKey, TValue>::Positions() const -> Index& {
    if (!m_keyPositions) {
        const auto positions = std::make_shared<Index>(list.size());
        for (std::uint32_t at = 0; at < list.size(); ++at) (*positions)[list[at].Key] = at;
        m_keyPositions = positions;
    }
    return *static_cast<Index*>(m_keyPositions.get());
}

template <class TKey, class TValue>
const TValue* SerializableDictionary<TKey, TValue>::Find(Look key) const {
    const auto& positions = Positions();
    const auto found = positions.find(key);
    return found == positions.end() ? nullptr : &list[found->second].Value;
}

template <class TKey, class TValue>
bool SerializableDictionary<TKey, TValue>::TryGetValue(Look key, TValue& value) const {
    const TValue* found = Find(key);
    value = found ? *found : TValue{};
    return found;
}

template <class TKey, class TValue>
void SerializableDictionary<TKey, TValue>::Set(const TKey& key, TValue value) {
    const auto [at, isNew] = Positions().try_emplace(key, std::uint32_t(list.size()));
    if (isNew)
        list.push_back({key, std::move(value)});
    else
        list[at->second].Value = std::move(value);
}

template <class TKey, class TValue>
void SerializableDictionary<TKey, TValue>::Add(const TKey& key, TValue value) {
    if (ContainsKey(key)) throw std::invalid_argument("An element with the same key already exists in the dictionary.");
    Set(key, std::move(value));
}

template <class TKey, class TValue>
bool SerializableDictionary<TKey, TValue>::Remove(Look key) {
    auto& positions = Positions();
    const auto found = positions.find(key);
    if (found == positions.end()) return false;
    const auto at = found->second;
    positions.erase(found);
    list.erase(list.begin() + at);
    for (auto next = at; next < list.size(); ++next) positions[list[next].Key] = next;
    return true;
}

template <class TKey, class TValue>
void SerializableDictionary<TKey, TValue>::Clear() {
    list.clear();
    m_keyPositions.reset();
}

template <class TKey, class TValue>
std::vector<TKey> SerializableDictionary<TKey, TValue>::Keys() const {
    std::vector<TKey> keys;
    for (const auto& pair : list) keys.push_back(pair.Key);
    return keys;
}

template <class TKey, class TValue>
std::vector<TValue> SerializableDictionary<TKey, TValue>::Values() const {
    std::vector<TValue> values;
    for (const auto& pair : list) values.push_back(pair.Value);
    return values;
}

template <class TKey, class TValue>
void SerializableDictionary<TKey, TValue>::CopyTo(std::span<Pair> array, int arrayIndex) const {
    if (arrayIndex < 0 || int(array.size()) - arrayIndex < Count()) throw std::invalid_argument("arrayIndex");
    std::copy(list.begin(), list.end(), array.begin() + arrayIndex);
}

}  // namespace tundrel
