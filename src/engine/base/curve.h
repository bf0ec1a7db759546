#pragma once

#include <utility>
#include <vector>

namespace engine {

/// A line drawn through authored points: values over time, smooth in between and flat outside.
class Curve {
public:
    struct Key {
        float time = 0, value = 0;
        float slope = 0;  ///< how steeply it passes the point
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys) : m_keys(std::move(keys)) {}
    /// Times and values only: slopes are chosen so that the line passes them smoothly.
    static Curve Through(const std::vector<std::pair<float, float>>& points);

    float At(float time) const;
    float Length() const { return m_keys.empty() ? 0 : m_keys.back().time; }  ///< the time of the last point
    bool IsEmpty() const { return m_keys.empty(); }

private:
    std::vector<Key> m_keys;
};

}  // namespace engine
