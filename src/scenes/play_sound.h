#pragma once

#include "data/enums.h"
#include "scenes/audio_manager.h"

namespace tundrel {

/// Silent where nothing plays sounds.
inline void PlaySound(SoundType sound) {
    if (AudioManager::Instance) AudioManager::Instance->PlayOneShot(sound);
}

/// Coins, food, wood and metal each have a sound of their own.
inline void PlayCollected(ResourceType resource) {
    constexpr SoundType Sounds[] = {SoundType::ItemCollect_Gold, SoundType::ItemCollect_Food,
                                    SoundType::ItemCollect_Wood, SoundType::ItemCollect_Metal,
                                    SoundType::ItemCollect_Wool};
    PlaySound(Sounds[int(resource)]);
}

/// One at a time: what comes next ends it.
inline void PlayLongSound(SoundType sound) {
    if (AudioManager::Instance) AudioManager::Instance->PlaySFXLongplay(sound);
}

}  // namespace tundrel
