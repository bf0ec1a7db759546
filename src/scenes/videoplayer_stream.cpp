/*
 * Plays a film into an image and mutes the sound channels meanwhile. Shown picks the film and
 * creates the player, and Play prepares and starts it, either at once or after LateFrame has seen
 * the scene loaded. From then on enableUpdate holds the wanted state, and Frame makes the player
 * follow it. Hidden drops the player and gives the sound back.
 */
#include "scenes/videoplayer_stream.h"

#include "engine/base/random.h"
#include "engine/scene/type.h"
#include "scenes/audio_manager.h"
#include "scenes/scene_management.h"

namespace tundrel {

using namespace engine;

static const KnownType<VideoplayerStream> known;

bool FromText(std::string_view text, VideoplayerStream::VideoInfo& value) {
    // The last colon divides, so a name may hold colons itself: "a.mp4:12" gives "a.mp4" and 12.
    // Without a colon the whole text becomes the name, and the result is false.
    const auto colon = text.rfind(':');
    value.m_videoName = text.substr(0, colon);
    return colon != text.npos && engine::FromText(text.substr(colon + 1), value.m_videoLength);
}

void VideoplayerStream::Shown() {
    if (!randomvideos.empty()) {
        const auto& drawn = randomvideos[std::size_t(random::Range(0, int(randomvideos.size())))];
        FileName = drawn.m_videoName;
        TrackLenghtInSec = drawn.m_videoLength;
    }
    m_video = Video::Make();
    m_video->SetLooping(m_loopVideo);
    m_waitsForScene = enableAfterLoading;
    if (!m_waitsForScene) Start(Play());
}

void VideoplayerStream::LateFrame() {
    if (!m_waitsForScene || !SceneManagement::Instance->SceneIsLoaded()) return;
    // Cleared before the delay starts, else each further frame would start another one.
    m_waitsForScene = false;
    After(m_delayedStartTime, [this] {
        // The film may have been hidden during the delay, and then there is no player left.
        if (m_video) Start(Play());
    });
}

Routine VideoplayerStream::Play() {
    const auto answer = co_await m_video->Prepare(FileName);
    if (!answer.IsDone()) co_return;
    if (stopafterPlay) After(TrackLenghtInSec, [this] { stopVideo(); });
    if (renderImage) renderImage->SetSprite(m_video->Picture());
    m_video->Play();
    enableUpdate = true;
    if (MuteGameSound) Mute();
}

void VideoplayerStream::Frame() {
    if (!m_video || !m_video->IsPrepared()) return;
    if (renderImage) renderImage->SetAlpha(m_videoAlphaValue);
    if (enableUpdate == m_video->IsPlaying()) return;
    enableUpdate ? m_video->Play() : m_video->Pause();
}

void VideoplayerStream::RestartVideo() {
    enableUpdate = true;
    if (!m_video) return;
    m_video->Stop();
    m_video->Play();
}

void VideoplayerStream::Hidden() {
    m_video = nullptr;
    Unmute();
}

/// Whoever had switched the music off doesn't get it back from a film.
void VideoplayerStream::Mute() {
    const auto audio = AudioManager::Instance;
    if (!audio) return;
    const auto mute = [&](bool isMuted, void (AudioManager::*channel)(bool)) {
        // A channel that was silent already isn't noted, so Unmute won't switch it on.
        if (isMuted) return;
        ((*audio).*channel)(true);
        m_muted.push_back(channel);
    };
    mute(audio->GetMuteStateMusic(), &AudioManager::MuteMusic);
    mute(audio->GetMuteStateAmbience(), &AudioManager::MuteAmbience);
    mute(audio->GetMuteStateSFX(), &AudioManager::MuteSFX);
}

void VideoplayerStream::Unmute() {
    // The list is emptied as it is read, so a second call changes nothing.
    for (const auto channel : std::exchange(m_muted, {}))
        if (AudioManager::Instance) ((*AudioManager::Instance).*channel)(false);
}

}  // namespace tundrel
