#pragma once

#include "engine/scene/component.h"
#include "scenes/sound_type.h"

namespace tundrel {

/// Plays all sounds of the scene; a scene without one is silent.
class AudioManager : public engine::Component {
public:
    static inline engine::Ref<AudioManager> Instance;
    using AssetBundleRef = tundrel::AssetBundleRef;

    virtual void PlayOneShot(SoundType sound) = 0;      ///< over whatever plays
    virtual void PlaySFXLongplay(SoundType sound) = 0;  ///< one at a time, until it ends or is stopped
    virtual void StopSFXLongplay() = 0;

    static SoundType GetRoomSpecificSoundType(const std::string& roomType);  ///< when it is chosen, and when it is new
};

}  // namespace tundrel
