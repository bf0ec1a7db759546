/*
 * Starts the farm music silent, loops it and fades it in over three seconds, then serves one-shot
 * sounds through the instance that was created last.
 */
#include "farm/scene/farm_sounds.h"

#include "core/game_data_manager.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<FarmSounds> known("FarmSounds");
Ref<FarmSounds> FarmSounds::s_instance;

void FarmSounds::Created() {
    s_instance = this;
    const auto& options = GameDataManager::Instance->OptionsSetting();
    // Only a volume of zero matters here, and it mutes.
    m_music->SetMuted(!options.MusicVolume);
    m_effects->SetMuted(!options.SFXVolume);
    m_music->SetLooping(true);
    m_music->SetVolume(0);
    m_music->Play(FindSound("farm_music"));
    m_music->FadeTo(0.55f, 3);
}

void FarmSounds::Play(const std::string& sound) {
    if (s_instance) s_instance->m_effects->PlayOnce(FindTake(sound));
}

}  // namespace tundrel
