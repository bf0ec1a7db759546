#pragma once

#include "scenes/audio_manager.h"

namespace tundrel {

/// Silent where nothing plays sounds.
inline void PlaySound(SoundType sound) {
    if (AudioManager::Instance) AudioManager::Instance->PlayOneShot(sound);
}

/// One at a time: what comes next ends it.
inline void PlayLongSound(SoundType sound) {
    if (AudioManager::Instance) AudioManager::Instance->PlaySFXLongplay(sound);
}

}  // namespace tundrel
