#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/services/line.h"

namespace engine {

/// Films that players watch for a reward.
class RewardedAds {
public:
    virtual ~RewardedAds() = default;
    /// Is a film ready? Asking also makes the service fetch the next one.
    virtual bool IsReady() = 0;
    virtual void Load() = 0;
    /// The listeners hear of it later, once, and only if the film was watched to its end.
    virtual void Show(const std::string& placement) = 0;

    /// Who hears that a film was watched, with its placement. Returns a number for RemoveListener.
    virtual int AddListener(std::function<void(const std::string& placement)> onRewarded) = 0;
    virtual void RemoveListener(int listener) = 0;
};

/// Has no films, unless a test gives it some: the game then shows a waiting time of its own.
class LocalAds : public RewardedAds {
public:
    bool IsReady() override { return m_films > 0; }
    void Load() override {}
    void Show(const std::string& placement) override;
    int AddListener(std::function<void(const std::string&)> onRewarded) override;
    void RemoveListener(int listener) override;

    void SetFilms(int count) { m_films = count; }
    Line& GetLine() { return m_line; }  ///< a film that fails is one that was not watched to its end

private:
    struct Listener {
        int number;
        std::function<void(const std::string&)> call;
    };
    Line m_line;
    int m_films = 0;
    int m_nextNumber = 1;
    std::vector<Listener> m_listeners;
    std::shared_ptr<bool> m_alive = std::make_shared<bool>(true);
};

}  // namespace engine
