#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/services/video.h"
#include "engine/ui/image.h"

namespace tundrel {

class AudioManager;

/// Shows a film of the package on a picture. The game is silent meanwhile.
class VideoplayerStream : public engine::Component {
public:
    struct VideoInfo {
        std::string m_videoName;
        float m_videoLength = 1;  // seconds
    };

    void RestartVideo();
    void stopVideo() { enableUpdate = false; }
    float GetTrackLenght() const { return TrackLenghtInSec; }
    bool IsPlaying() const { return m_video && m_video->IsPlaying(); }

private:
    void Shown() override;
    void Hidden() override;
    void Frame() override;
    void LateFrame() override;
    engine::Routine Play();
    void Mute();
    void Unmute();

    std::string FileName = "quillmereSplash.mp4";
    float TrackLenghtInSec = 1;
    std::vector<VideoInfo> randomvideos;  // one of them, if there are any: "a.mp4:12;b.mp4:8"
    bool m_loopVideo = false;
    bool stopafterPlay = false;
    bool enableAfterLoading = false;  // not before the scene has loaded,
    float m_delayedStartTime = 0;     // and so many seconds later
    bool MuteGameSound = true;
    float m_videoAlphaValue = 1;
    engine::Ref<engine::Image> renderImage;

    std::unique_ptr<engine::Video> m_video;
    bool enableUpdate = true, m_waitsForScene = false;
    std::vector<void (AudioManager::*)(bool)> m_muted;  // what only this film has silenced

    BOOST_DESCRIBE_CLASS(VideoplayerStream, (engine::Component), (), (),
                         (FileName, TrackLenghtInSec, randomvideos, m_loopVideo, stopafterPlay, enableAfterLoading,
                          m_delayedStartTime, MuteGameSound, m_videoAlphaValue, renderImage))
};

bool FromText(std::string_view text, VideoplayerStream::VideoInfo& value);

}  // namespace tundrel
