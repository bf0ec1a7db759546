#pragma once

#include "core/serializable_dictionary.h"

namespace tundrel {

/// The row of a key, or one of zeros that all missing keys share.
template <class Key, class Row>
const Row& RowOrZeros(const SerializableDictionary<Key, Row>& table,
                      typename SerializableDictionary<Key, Row>::Look key) {
    static const Row zeros{};
    const Row* row = table.Find(key);
    return row ? *row : zeros;
}

}  // namespace tundrel
