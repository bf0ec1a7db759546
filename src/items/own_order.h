#pragma once

#include <vector>

#include "engine/base/shared.h"

namespace tundrel {

/// Sorts things as they compare themselves, by merging halves. Different kinds know no common order: each says that it
/// comes after the other. So only "comes before" moves anything here, and all else stays as it was.
template <class Kind>
std::vector<engine::Shared<Kind>> InOwnOrder(std::vector<engine::Shared<Kind>> things) {
    if (things.size() < 2) return things;
    const auto middle = things.begin() + std::ptrdiff_t(things.size() / 2);
    auto left = InOwnOrder(std::vector(things.begin(), middle));
    auto right = InOwnOrder(std::vector(middle, things.end()));
    auto l = left.begin(), r = right.begin();
    for (auto& place : things) {
        const bool takesRight = l == left.end() || (r != right.end() && (*r)->CompareTo(l->get()) < 0);
        place = std::move(takesRight ? *r++ : *l++);
    }
    return things;
}

}  // namespace tundrel
