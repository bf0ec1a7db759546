#include "engine/services/ads.h"

namespace engine {

void LocalAds::Show(const std::string& placement) {
    if (m_films <= 0) return;
    --m_films;
    m_line.Send([this, alive = std::weak_ptr(m_alive), placement](const char* fault) {
        if (fault || alive.expired()) return;
        for (const Listener& listener : std::vector(m_listeners))
            Guarded("a watched film", [&] { listener.call(placement); });
    });
}

int LocalAds::AddListener(std::function<void(const std::string&)> onRewarded) {
    m_listeners.push_back({m_nextNumber, std::move(onRewarded)});
    return m_nextNumber++;
}

void LocalAds::RemoveListener(int listener) {
    std::erase_if(m_listeners, [listener](const Listener& known) { return known.number == listener; });
}

}  // namespace engine
