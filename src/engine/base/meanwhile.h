#pragma once

#include <utility>

namespace engine {

/// Sets a flag for as long as it lives, however the call ends.
class Meanwhile {
public:
    explicit Meanwhile(bool& flag) : m_flag(flag), m_before(std::exchange(flag, true)) {}
    ~Meanwhile() { m_flag = m_before; }
    Meanwhile(const Meanwhile&) = delete;

private:
    bool& m_flag;
    bool m_before;
};

}  // namespace engine
