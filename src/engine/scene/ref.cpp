#include "engine/scene/ref.h"

#include <vector>

namespace engine {

namespace {

struct Slots {
    std::vector<std::uint32_t> generations{0};  // slot 0 stays empty
    std::vector<std::uint32_t> free;
    std::uint32_t last = 0;
};

/// Never taken down: statics of the game may still hold things when the process ends.
Slots& The() {
    static Slots& slots = *new Slots;
    return slots;
}

}  // namespace

std::uint32_t* detail::liveGenerations = The().generations.data();

Referable::Referable() {
    Slots& slots = The();
    if (slots.free.empty()) {
        m_slot = std::uint32_t(slots.generations.size());
        slots.generations.push_back(0);
        detail::liveGenerations = slots.generations.data();
    } else {
        m_slot = slots.free.back();
        slots.free.pop_back();
    }
    if (++slots.last == 0) ++slots.last;
    m_generation = slots.last;
    Revive();
}

Referable::~Referable() {
    Die();
    The().free.push_back(m_slot);
}

void Referable::Die() { The().generations[m_slot] = 0; }
void Referable::Revive() { The().generations[m_slot] = m_generation; }

}  // namespace engine
