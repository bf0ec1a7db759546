/*
 * Takes one film per Show and raises OnRewarded only if the line's answer is done.
 */
#include "engine/services/ads.h"

namespace engine {

void LocalAds::Show(const std::string& placement) {
    if (m_films <= 0) return;
    --m_films;
    m_line.Send([this, placement](const Line::Way& way) {
        if (way.IsDone()) OnRewarded.Raise(placement);
    });
}

}  // namespace engine
