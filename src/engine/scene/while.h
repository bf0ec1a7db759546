#pragma once

#include <functional>
#include <utility>

#include "engine/scene/component.h"

namespace engine {

/// The same call, made only while its owner exists: for what is called later by somebody else.
template <class... Args>
std::function<void(Args...)> While(Ref<const Component> owner, std::function<void(Args...)> call) {
    return [owner = std::move(owner), call = std::move(call)](Args... args) {
        if (owner && call) call(args...);
    };
}

}  // namespace engine
