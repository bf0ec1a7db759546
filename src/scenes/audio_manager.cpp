#include "scenes/audio_manager.h"

#include <cmath>
#include <random>

#include "engine/app/scenes.h"
#include "engine/assets/bundles.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/data/json.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "game/game_data_manager.h"

namespace tundrel {

using namespace engine;

static const KnownType<AudioManager> known;
static const KnownType<OnButtonSFXBehavior> knownButton;

namespace {

constexpr float PitchRandomizerMin = 0.9f, PitchRandomizerMax = 1.1f;
constexpr double ShortestFade = 0.4;
constexpr double Twins = 0.05;  // what is closer together is heard as one, only louder

/// Chance of its own: what is heard never changes what the game draws.
std::minstd_rand s_chance;

/// For the player, not on the farm: whoever plays late hears the quiet tune.
bool IsEvening() {
    constexpr std::int64_t hour = 36'000'000'000;
    const auto now = clock::LocalTicks() / hour % 24;
    return now >= 19 || now < 6;
}

const std::vector<std::string>& ClipsNow(const SoundContainer& entry) {
    return !entry.Evening.empty() && IsEvening() ? entry.Evening : entry.AudioClips;
}

}  // namespace

void AudioManager::Created() {
    if (Instance) return object().Destroy();
    Instance = this;
    const auto catalogue = json::Read<SoundDataContainer>(bundles::Text("catalogue").value_or(""));
    if (catalogue)
        for (const auto& entry : catalogue->SoundData)
            if (SoundType sound; FromText(entry.SoundType, sound)) m_soundsDictionary[sound] = entry;
    for (const auto first : {SoundType::Base_Theme, SoundType::Base_Ambience})
        if (const auto* entry = Find(first))
            for (const auto& clip : ClipsNow(*entry)) bundles::ReadAhead(clip);
    for (auto* channel : {&m_music, &m_ambience, &m_loop}) (*channel)->SetLooping(true);
    SetupAudio();
    m_sceneListener = scenes::OnLoaded([this](const std::string&) { LeaveScene(); });
}

void AudioManager::Destroyed() { scenes::Forget(m_sceneListener); }

/// What the last place began doesn't go on in the new one; its tune fades out, or leads to the next.
void AudioManager::LeaveScene() {
    const auto isOld = [](const AudioChannel& channel) { return channel.IsPlaying() && channel.Position() > 0; };
    for (auto* channel : {&m_ambience, &m_longPlay, &m_loop})
        if (isOld(**channel)) (*channel)->Stop();
    if (isOld(*m_music) && m_changesIn <= 0) ChangeIn(1, {});
}

void AudioManager::SetupAudio() {
    const auto& options = GameDataManager::Instance->OptionsSetting();
    MuteMusic(!options.MusicVolume);
    MuteAmbience(!options.SFXVolume);
    MuteSFX(!options.SFXVolume);
}

void AudioManager::MuteSFX(bool state) {
    for (auto* channel : {&m_effects, &m_longPlay, &m_loop, &m_touch}) (*channel)->SetMuted(state);
}

const SoundContainer* AudioManager::Find(SoundType sound) const {
    const auto found = m_soundsDictionary.find(sound);
    if (found != m_soundsDictionary.end()) return &found->second;
    log::Error("No Valid Sound found " + NameOf(sound));
    return nullptr;
}

SoundRef AudioManager::Draw(SoundType sound, const SoundContainer& entry) {
    if (const auto given = m_givenClips.find(sound); given != m_givenClips.end()) return given->second;
    const auto& clips = ClipsNow(entry);
    std::size_t& last = m_lastClip[sound];
    last = clips.size() < 2 ? 0 : (last + 1 + s_chance() % (clips.size() - 1)) % clips.size();
    const SoundRef clip = clips.empty() ? nullptr : FindSound(clips[last]);
    if (!clip) log::Error("No Valid Sound found " + NameOf(sound));
    return clip;
}

void AudioManager::Play(AudioChannel& channel, SoundType sound) {
    const auto* entry = Find(sound);
    const SoundRef clip = entry ? Draw(sound, *entry) : nullptr;
    if (!clip) return;
    std::uniform_real_distribution<float> bend(PitchRandomizerMin, PitchRandomizerMax);
    channel.SetPitch(entry->RandomizePitch ? bend(s_chance) : 1);
    if (&channel == &*m_effects) return channel.PlayOnce(clip, entry->VolumeScale);
    channel.SetVolume(entry->VolumeScale);
    channel.Play(clip);
}

void AudioManager::PlayOneShot(SoundType sound) {
    if (LockedSound) return;
    const double now = clock::UnscaledNow();
    const auto [last, isFirst] = m_lastPlayed.try_emplace(sound, now);
    if (!isFirst && now - last->second < Twins) return;
    last->second = now;
    Play(*m_effects, sound);
}

void AudioManager::PlayOneShotDelayed(SoundType sound, float delay) {
    After(delay, [this, sound] { PlayOneShot(sound); });
}

void AudioManager::PlaySFXLongplay(SoundType sound) { Play(*m_longPlay, sound); }
void AudioManager::PlaySFXLoop(SoundType sound) { Play(*m_loop, sound); }
void AudioManager::PlayAmbienceSoundLoop(SoundType sound) { Play(*m_ambience, sound); }

void AudioManager::PlayMusicSoundLoop(SoundType sound) {
    if (!Find(sound)) return;
    if (m_changesIn > 0) {  // the one before hasn't even begun
        const bool isBack = m_nextTrack && sound == m_currentTrack;
        m_nextTrack = sound;
        if (!isBack) return;
        m_changesIn = 0;
        return SetMusicVolume(1);
    }
    const int bars = m_music->IsPlaying() ? Find(m_currentTrack)->Bars : 0;
    if (bars == 0) return Begin(sound);
    const double bar = m_music->Current()->Seconds() / bars;
    const double left = bar - std::fmod(m_music->Position(), bar);
    ChangeIn(left < ShortestFade ? left + bar : left, sound);
}

void AudioManager::Begin(SoundType track) {
    const std::string before = m_soundsDictionary[m_currentTrack].Air, &now = m_soundsDictionary[track].Air;
    m_currentTrack = track;
    Play(*m_music, track);
    if (!before.empty() && m_ambience->Current() == FindSound(before)) m_ambience->Stop();
    if (const auto air = now.empty() ? nullptr : FindSound(now)) {
        m_ambience->SetVolume(1);
        m_ambience->Play(air);
    }
}

void AudioManager::ChangeIn(double seconds, std::optional<SoundType> next) {
    m_changesIn = seconds;
    m_nextTrack = next;
    m_music->FadeTo(0, float(seconds));
}

void AudioManager::Frame() {
    if (m_changesIn <= 0 || (m_changesIn -= clock::UnscaledDelta()) > 0) return;
    if (m_nextTrack)
        Begin(*m_nextTrack);
    else
        m_music->Stop();
}

void AudioManager::SetMusicVolume(float factor) {
    const auto track = m_soundsDictionary.find(m_currentTrack);
    if (track == m_soundsDictionary.end() || m_changesIn > 0) return;
    m_music->FadeTo(track->second.VolumeScale * factor, factor < 1 ? 0.2f : 1);
}

void AudioManager::SetAudioData(SoundType sound, SoundRef clip) {
    if (m_soundsDictionary.contains(sound)) m_givenClips[sound] = std::move(clip);
}

void OnButtonSFXBehavior::Created() {
    if (const auto button = object().Get<Button>())
        button->OnClick.Add([this] { AudioManager::Instance->PlayOneShot(soundToPlay); });
}

}  // namespace tundrel
