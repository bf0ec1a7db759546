/*
 * Blends clips into poses and field values for the objects below an animator. The constructor
 * looks up all names once, and a track then reaches its target by index. A round starts with
 * ResetPose(), takes the clips through Apply() one after another, and ends with Finish(), which
 * hands the result to the objects. Text fields are the exception: Apply() writes them at once.
 */
#include "engine/scene/object_figure.h"

#include <algorithm>
#include <cmath>

#include "engine/base/log.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/type.h"

namespace engine {

namespace {

using Track = ObjectClip::Track;
using Key = ObjectClip::Key;

float InClip(const ObjectClip& clip, float time) {
    // A looping clip without length also ends here, which keeps the division below from dividing
    // by zero.
    if (!clip.loops || clip.length <= 0) return std::clamp(time, 0.0f, clip.length);
    // floor also brings negative times into the clip: with length 2, 5 becomes 1 and -0.5 becomes
    // 1.5.
    return time - std::floor(time / clip.length) * clip.length;
}

/// The key before this time, and how far it is from there to the next.
std::pair<const Key*, float> At(const Track& track, float time) {
    // Finds the first key later than the time, so a key exactly at the time already counts as
    // reached. The keys must be sorted by time, and there must be at least one.
    auto next = std::ranges::upper_bound(track.keys, time, {}, &Key::time);
    if (next == track.keys.begin()) return {&*next, 0};
    const Key* last = &*std::prev(next);
    if (next == track.keys.end() || track.between == ObjectClip::Between::Step) return {last, 0};
    // Never divides by zero, since last is at or before the time and next is after it.
    float share = (time - last->time) / (next->time - last->time);
    // Eased starts and ends slowly: a share of 0.25 becomes 0.0625 * 2.5 = 0.15625.
    return {last, track.between == ObjectClip::Between::Linear ? share : share * share * (3 - 2 * share)};
}

// A share above 0 means that At() found a later key, so only then may key[1] be read.
void Sample(const Track& track, float time, float* numbers) {
    auto [key, share] = At(track, time);
    for (int i = 0; i < 4; ++i)
        numbers[i] = share > 0 ? key->numbers[i] + (key[1].numbers[i] - key->numbers[i]) * share : key->numbers[i];
}

Ref<Component> FindComponent(Object& object, const std::string& name) {
    for (auto& component : Lifecycle::ComponentsOf(object))
        if (component->IsAlive() && Lifecycle::TypeOf(*component).name == name) return component.get();
    return nullptr;
}

}  // namespace

const ObjectClip* ObjectClips::Find(Name clip) const {
    for (auto& known : clips)
        if (known.name == clip) return &known;
    return nullptr;
}

// The clips are kept by reference and must outlive the figure.
ObjectFigure::ObjectFigure(Object& top, const ObjectClips& clips) : m_clips(clips) {
    for (auto& name : clips.places) {
        Ref<Object> object = name == "." ? Ref<Object>(&top) : top.Find(name);
        if (!object) log::Error("'" + top.Name() + "' has no object '" + name + "' to animate");
        // Added even when the object is missing, because tracks and settings refer to places by
        // position; a skipped entry would shift all later ones. The same goes for the settings
        // below.
        Place& place = m_places.emplace_back();
        if (!object) continue;
        place.object = object;
        place.position = object->Position();
        place.rotation = object->Rotation();
        place.scale = object->Scale();
        place.isActive = object->IsActiveSelf();
    }
    for (auto& setting : clips.settings) {
        Setting& made = m_settings.emplace_back();
        Object* object = m_places[std::size_t(setting.place)].object.Get();
        if (!object) continue;
        made.component = FindComponent(*object, setting.component);
        if (made.component) made.field = Lifecycle::TypeOf(*made.component).FindField(setting.field);
        if (!made.field) log::Error("'" + object->Name() + "' has no " + setting.component + "." + setting.field);
        // Remembers the built value, from which ResetPose() starts each round.
        if (made.field && made.field->getNumbers) made.field->getNumbers(*made.component, made.built);
    }
}

float ObjectFigure::ClipLength(Name clip) {
    auto* found = m_clips.Find(clip);
    return found ? found->length : 0;
}

bool ObjectFigure::ClipLoops(Name clip) {
    auto* found = m_clips.Find(clip);
    return found && found->loops;
}

const std::vector<ClipEvent>& ObjectFigure::Events(Name clip) {
    // Gives an unknown clip something lasting to refer to.
    static const std::vector<ClipEvent> none;
    auto* found = m_clips.Find(clip);
    return found ? found->events : none;
}

// Leaves isMoved, isSwitched and isSet alone: through them Finish() still writes the built state
// to what an earlier round changed.
void ObjectFigure::ResetPose() {
    for (Place& place : m_places) {
        place.move = Vec3(0);
        place.stretch = Vec3(1);
        place.turn = 0;
        place.isShown = place.isActive;
    }
    for (Setting& setting : m_settings)
        if (setting.field && setting.field->getNumbers) std::ranges::copy(setting.built, setting.numbers);
}

// Each clip is mixed over the result of those before it, so their order matters. A move of 10 at
// weight 1, then 20 at weight 0.25, gives 12.5.
void ObjectFigure::Apply(Name name, float time, float weight) {
    auto* clip = m_clips.Find(name);
    if (!clip) return;
    time = InClip(*clip, time);
    for (auto& track : clip->tracks) {
        if (track.what == ObjectClip::What::Set) {
            SetField(m_settings[std::size_t(track.target)], track, time, weight);
            continue;
        }
        Place& place = m_places[std::size_t(track.target)];
        if (track.what == ObjectClip::What::Show) {
            // Switches can't blend: the stronger clip sets them.
            if (weight < 0.5f) continue;
            place.isSwitched = true;
            place.isShown = At(track, time).first->text == "true";
            continue;
        }
        float now[4];
        Sample(track, time, now);
        place.isMoved = true;
        if (track.what == ObjectClip::What::Move)
            place.move = glm::mix(place.move, Vec3(now[0], now[1], now[2]), weight);
        // From 350 to 10 at weight 0.5 the remainder is 20, so the turn becomes 360 rather than
        // 180. At full weight the sampled angle is taken as it is.
        if (track.what == ObjectClip::What::Turn)  // the short way round
            place.turn = weight < 1 ? place.turn + std::remainder(now[0] - place.turn, 360.f) * weight : now[0];
        if (track.what == ObjectClip::What::Scale)
            place.stretch = glm::mix(place.stretch, Vec3(now[0], now[1], now[2]), weight);
    }
}

void ObjectFigure::SetField(Setting& setting, const Track& track, float time, float weight) {
    if (!setting.component || !setting.field) return;
    if (track.numbers > 0 && setting.field->setNumbers) {
        float now[4];
        Sample(track, time, now);
        // The stored numbers are still 0 then, and a weight of 0.25 towards 8 would set 2. Later
        // rounds blend from the last value, which ResetPose() leaves in place for such fields.
        if (!setting.isSet && !setting.field->getNumbers) weight = 1;  // nobody knows what it was before
        for (int i = 0; i < 4; ++i) setting.numbers[i] = glm::mix(setting.numbers[i], now[i], weight);
        setting.isSet = true;
    } else if (weight >= 0.5f && setting.field->write) {
        const std::string& text = At(track, time).first->text;
        // Compares addresses, not words: each key holds its own text, so a field is written when
        // the key changes and not in every frame.
        if (setting.text == &text) return;
        setting.text = &text;
        setting.field->write(*setting.component, text);
    }
}

/// What a clip has once changed goes back to how it is built when no clip changes it; all else is left to the game.
void ObjectFigure::Finish() {
    for (Setting& setting : m_settings)
        if (setting.isSet && setting.component) setting.field->setNumbers(*setting.component, setting.numbers);
    for (Place& place : m_places) {
        // SetActive() returns at once if nothing changes, so repeating it each round costs little.
        if (place.isSwitched && place.object) place.object->SetActive(place.isShown);
        if (!place.isMoved || !place.object) continue;
        // Clips hold differences from the built pose: moves are added, turns go around the
        // object's own z axis, and scales multiply, so a built 2 stretched by 1.5 gives 3. After a
        // bare ResetPose() this gives exactly the built pose.
        place.object->SetPosition(place.position + place.move);
        place.object->SetRotation(place.rotation * glm::angleAxis(glm::radians(place.turn), Vec3(0, 0, 1)));
        place.object->SetScale(place.scale * place.stretch);
    }
}

}  // namespace engine
