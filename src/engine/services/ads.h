#pragma once

#include <string>

#include "engine/scene/calls.h"
#include "engine/services/line.h"

namespace engine {

/// Films that players watch for a reward.
class RewardedAds {
public:
    virtual ~RewardedAds() = default;
    /// Is a film ready? Asking also makes the service fetch the next one.
    virtual bool IsReady() = 0;
    virtual void Load() = 0;
    virtual void Show(const std::string& placement) = 0;
    /// Comes later, once, with the placement, and only if the film was watched to its end.
    Calls<const std::string&> OnRewarded;
};

/// Has no films, unless a test gives it some: the game then shows a waiting time of its own.
class LocalAds : public RewardedAds {
public:
    bool IsReady() override { return m_films > 0; }
    void Load() override {}
    void Show(const std::string& placement) override;

    void SetFilms(int count) { m_films = count; }
    Line& GetLine() { return m_line; }  ///< a film that fails is one that was not watched to its end

private:
    Line m_line;
    int m_films = 0;
};

}  // namespace engine
