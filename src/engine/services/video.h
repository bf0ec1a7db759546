#pragma once

#include <memory>
#include <string>

#include "engine/render/texture.h"
#include "engine/services/line.h"

namespace engine {

/// A film of the game's package, played into a picture.
class Video {
public:
    virtual ~Video() = default;
    virtual Request<Answer<bool>> Prepare(const std::string& file) = 0;
    virtual bool IsPrepared() const = 0;
    virtual void Play() = 0;
    virtual void Pause() = 0;
    virtual void Stop() = 0;  ///< the next Play begins at the start
    virtual bool IsPlaying() const = 0;
    virtual void SetLooping(bool on) = 0;
    virtual SpriteRef Picture() const = 0;

    static std::unique_ptr<Video> Make();
};

/// Shows the sprite called like the film in place of it.
class StillVideo : public Video {
public:
    Request<Answer<bool>> Prepare(const std::string& file) override;
    bool IsPrepared() const override { return m_state->isPrepared; }
    void Play() override { m_isPlaying = IsPrepared(); }
    void Pause() override { m_isPlaying = false; }
    void Stop() override { m_isPlaying = false; }
    bool IsPlaying() const override { return m_isPlaying; }
    void SetLooping(bool) override {}
    SpriteRef Picture() const override { return m_state->picture; }

private:
    struct State {
        bool isPrepared = false;
        SpriteRef picture;
    };
    Line m_line;
    std::shared_ptr<State> m_state = std::make_shared<State>();
    bool m_isPlaying = false;
};

}  // namespace engine
