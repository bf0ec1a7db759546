#pragma once

#include <initializer_list>

#include "core/serializable_dictionary.h"
#include "data/enums.h"

namespace tundrel {

/// The row of a key, or one of zeros that all missing keys share.
template <class Key, class Row>
const Row& RowOrZeros(const SerializableDictionary<Key, Row>& table,
                      typename SerializableDictionary<Key, Row>::Look key) {
    static const Row zeros{};
    const Row* row = table.Find(key);
    return row ? *row : zeros;
}

/// The column of a rarity, from common on; one without a column gets the other value.
template <class Value>
Value OfRarity(Rarity rarity, std::initializer_list<Value> columns, Value other = {}) {
    return std::size_t(rarity) < columns.size() ? columns.begin()[int(rarity)] : other;
}

}  // namespace tundrel
