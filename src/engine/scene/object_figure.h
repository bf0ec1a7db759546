#pragma once

#include <string>
#include <vector>

#include "engine/scene/animated.h"
#include "engine/scene/object.h"

namespace engine {

struct Field;

/// A clip for the objects below an animator.
struct ObjectClip {
    enum class What { Move, Turn, Scale, Show, Set };
    enum class Between { Eased, Linear, Step };
    struct Key {
        float time = 0;
        float numbers[4] = {};
        std::string text;
    };
    struct Track {
        What what = What::Move;
        int target = 0;  // in the controller's list of places or of fields
        int numbers = 0;
        Between between = Between::Eased;
        std::vector<Key> keys;
    };
    Name name;
    float length = 0;
    bool loops = false;
    std::vector<Track> tracks;
    std::vector<ClipEvent> events;
};

/// All that the clips of one controller touch.
struct ObjectClips {
    std::vector<std::string> places;  // objects by name; "." is the animator's own
    struct Setting {
        int place;
        std::string component, field;
    };
    std::vector<Setting> settings;
    std::vector<ObjectClip> clips;

    const ObjectClip* Find(Name clip) const;
};

/// Plays a controller's own clips on the objects below the animator.
class ObjectFigure : public Animated {
public:
    ObjectFigure(Object& top, const ObjectClips& clips);

    bool HasClip(Name clip) override { return m_clips.Find(clip); }
    float ClipLength(Name clip) override;
    bool ClipLoops(Name clip) override;
    void ResetPose() override;
    void Apply(Name clip, float time, float weight) override;
    const std::vector<ClipEvent>& Events(Name clip) override;

    void Finish();  ///< hands the pose to the objects

private:
    struct Place {
        Ref<Object> object;
        Vec3 position, scale;  // as built
        Quat rotation;
        bool isActive;
        bool isMoved = false, isSwitched = false;  // by any clip so far
        Vec3 move{0}, stretch{1};
        float turn = 0;
        bool isShown = true;
    };
    struct Setting {
        Ref<Component> component;
        const Field* field = nullptr;
        float built[4] = {};
        float numbers[4] = {};
        bool isSet = false;                 // by any clip so far
        const std::string* text = nullptr;  // the last one written
    };
    void SetField(Setting& setting, const ObjectClip::Track& track, float time, float weight);

    const ObjectClips& m_clips;
    std::vector<Place> m_places;
    std::vector<Setting> m_settings;
};

}  // namespace engine
