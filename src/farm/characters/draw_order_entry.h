#pragma once

#include "engine/base/shared.h"
#include "farm/characters/draworder_manager.h"

namespace tundrel {

/// The place of one figure among those that the farm orders. Given up when the figure goes.
class DrawOrderEntry {
public:
    DrawOrderEntry() = default;
    DrawOrderEntry(const DrawOrderEntry&) = delete;
    ~DrawOrderEntry() {
        if (m_character && DraworderManager::Instance) DraworderManager::Instance->DeregisterMoveable(m_character);
    }

    explicit operator bool() const { return m_character != nullptr; }
    void Register(engine::Shared<IMoveable> character) {
        m_character = std::move(character);
        DraworderManager::Instance->RegisterMoveable(m_character);
    }

private:
    engine::Shared<IMoveable> m_character;
};

}  // namespace tundrel
