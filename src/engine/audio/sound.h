#pragma once

#include <memory>
#include <string>

#include "engine/audio/samples.h"

namespace engine {

/// A recorded sound by its name.
class Sound {
public:
    Sound(std::string name, std::string ogg) : m_name(std::move(name)), m_ogg(std::move(ogg)) {}
    Sound(const Sound&) = delete;

    const std::string& Name() const { return m_name; }
    const std::string& Ogg() const { return m_ogg; }
    double Seconds() const;   ///< 0 when it can't be read
    Samples Decoded() const;  ///< silence when it can't be read

private:
    std::string m_name;
    std::string m_ogg;
    mutable double m_seconds = -1;  // not known yet
};
using SoundRef = std::shared_ptr<const Sound>;

/// A sound of the game's package or of an open bundle; none if there is none of that name.
SoundRef FindSound(const std::string& name);
/// One of its takes, drawn at random: "tap", "tap_2" and "tap_3" are the same thing on another note.
SoundRef FindTake(const std::string& name);
bool FromText(std::string_view text, SoundRef& value);  ///< for fields in layouts

}  // namespace engine
