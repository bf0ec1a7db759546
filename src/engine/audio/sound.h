#pragma once

#include <future>
#include <memory>
#include <string>

#include "engine/audio/samples.h"

namespace engine {

/// A recorded sound by its name. It is decoded when somebody first wants to hear it.
class Sound {
public:
    Sound(std::string name, std::string ogg) : m_name(std::move(name)), m_ogg(std::move(ogg)) {}
    Sound(const Sound&) = delete;

    const std::string& Name() const { return m_name; }
    double Seconds() const;  ///< 0 when it can't be read
    /// Can it be heard without a wait? Long ones are decoded beside the game, from the first time somebody asks.
    bool IsReady() const;
    const Samples& Data() const;  ///< silence when it can't be read
    /// Decoded it takes ten times the room: whoever has a copy of his own lets go of it.
    void Forget() const { m_samples = {}; }

private:
    const std::shared_future<Samples>& Decoded() const;

    std::string m_name;
    std::string m_ogg;
    mutable double m_seconds = -1;                  // not known yet
    mutable std::shared_future<Samples> m_samples;  // goes first: it waits for its thread
};
using SoundRef = std::shared_ptr<const Sound>;

/// A sound of the game's package or of an open bundle; none if there is none of that name.
SoundRef FindSound(const std::string& name);
/// One of its takes, drawn at random: "tap", "tap_2" and "tap_3" are the same thing on another note.
SoundRef FindTake(const std::string& name);
bool FromText(std::string_view text, SoundRef& value);  ///< for fields in layouts

}  // namespace engine
