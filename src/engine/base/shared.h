#pragma once

#include <memory>

#include "engine/base/none.h"

namespace engine {

/// A record that many hold, such as an item: it lives as long as somebody does. Using none throws, so that a mistake
/// ends one call and not the game. Made with std::make_shared.
template <class T>
class Shared : public std::shared_ptr<T> {
public:
    using std::shared_ptr<T>::shared_ptr;
    Shared() = default;
    Shared(std::shared_ptr<T> record) noexcept : std::shared_ptr<T>(std::move(record)) {}

    T& operator*() const {
        if (!this->get()) detail::ThrowNone(typeid(T));
        return *this->get();
    }
    T* operator->() const { return &**this; }
};

/// The same record as one of another kind; none if it is not of that kind.
template <class T, class From>
Shared<T> Cast(const std::shared_ptr<From>& record) {
    return std::dynamic_pointer_cast<T>(record);
}

}  // namespace engine
