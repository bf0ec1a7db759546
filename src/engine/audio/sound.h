#pragma once

#include <memory>
#include <mutex>
#include <string>

#include "engine/audio/samples.h"

namespace engine {

/// A recorded sound by its name. It is decoded when somebody first needs to know how long it is or plays it.
class Sound {
public:
    Sound(std::string name, std::string ogg) : m_name(std::move(name)), m_ogg(std::move(ogg)) {}
    Sound(const Sound&) = delete;

    const std::string& Name() const { return m_name; }
    double Seconds() const { return Data().Seconds(); }
    const Samples& Data() const;  ///< silence when it can't be read

private:
    std::string m_name;
    mutable std::string m_ogg;
    mutable std::once_flag m_decoding;
    mutable Samples m_samples;
};
using SoundRef = std::shared_ptr<const Sound>;

/// A sound of the game's package or of an open bundle; none if there is none of that name.
SoundRef FindSound(const std::string& name);
bool FromText(std::string_view text, SoundRef& value);  ///< for fields in layouts

}  // namespace engine
