/*
 * Makes one kind of call on many components, in the order of their m_turn. Add only queues a
 * component, and Settle merges the queue in when the next Run begins, so what is added during a
 * run waits for the one after.
 */
#include <algorithm>

#include "engine/base/log.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/type.h"

namespace engine {

void CallList::Add(Component& component) {
    if (component.m_lists & m_bit || component.m_type->idleCalls & m_bit) return;
    component.m_lists |= m_bit;
    m_coming.push_back(&component);
}

void CallList::DoNotCallAgain(const Component& component) const { component.m_type->idleCalls |= m_bit; }

void CallList::Settle() {
    if (m_hasIdle) {
        // The bit goes together with the entry, or Add would refuse the component when it is shown
        // again.
        std::erase_if(m_components, [this](Component* component) {
            bool stays = component->m_shown && !(component->m_type->idleCalls & m_bit);
            if (!stays) component->m_lists &= ~m_bit;
            return !stays;
        });
        m_hasIdle = false;
    }
    if (m_coming.empty()) return;
    auto byTurn = [](Component* a, Component* b) { return a->m_turn < b->m_turn; };
    std::ranges::sort(m_coming, byTurn);
    auto middle = m_components.insert(m_components.end(), m_coming.begin(), m_coming.end());
    // The merge needs both halves sorted by m_turn: the old list is so already, the newcomers were
    // sorted above.
    std::inplace_merge(m_components.begin(), middle, m_components.end(), byTurn);
    m_coming.clear();
}

void CallList::Run() {
    Settle();
    for (std::size_t i = 0, count = m_components.size(); i < count;) {
        try {
            // The index moves on before the call, so after a throw the outer loop resumes behind
            // the component that threw.
            while (i < count) {
                Component& component = *m_components[i++];
                if (component.m_shown && component.m_started && component.m_enabled && component.IsAlive())
                    (component.*m_call)();
                // Only noted here, because erasing would shift the entries under the index.
                if (!component.m_shown || component.m_type->idleCalls & m_bit) m_hasIdle = true;
            }
        } catch (...) {
            LogThrown(std::string(m_name) + " of " + Describe(*m_components[i - 1]));
        }
    }
}

void CallList::DropDead() {
    std::erase_if(m_components, [](Component* component) { return !component->IsAlive(); });
    std::erase_if(m_coming, [](Component* component) { return !component->IsAlive(); });
}

}  // namespace engine
