#pragma once

#include <functional>
#include <source_location>
#include <string>
#include <vector>

#include "engine/scene/object.h"

/// All loaded scenes, and the frame that moves them.
namespace engine::world {

/// The objects without a parent, in order of display.
std::vector<Object*> Roots();

/// The one of a type in all loaded scenes; hidden ones only when asked for.
template <class T>
Ref<T> Find(bool withHidden = false) {
    for (Object* root : Roots())
        if (auto found = root->GetInChildren<T>(withHidden)) return found;
    return nullptr;
}
std::vector<Ref<Object>> FindByTag(const std::string& tag);  ///< active ones
Ref<Object> FindByName(const std::string& name);             ///< hidden ones included

/// Replaces the current scene by an empty one: all go but those marked to survive.
void BeginScene(const std::string& name);
const std::string& SceneName();
/// True while a scene goes: last calls then refresh nothing and make nothing new.
bool IsTearingDown();

/// One frame: start calls, fixed steps, frame calls, routines and delayed calls, tweens, late frame calls. Who comes
/// during it starts before the late ones, and is in place in its first picture.
/// The application calls the stages around it: inbox, clock and input before, drawing and CleanUp after.
void Update();
void ReadInbox();  ///< first of all, so that what is posted in a frame never comes in that frame
void DrawInterface();
void CleanUp();  ///< end of the frame: destroyed objects get their last calls and go

void Pause();  ///< the player leaves the app
void Resume();

/// Takes everything down, as at the end of the process; a test starts clean after it.
void Reset();
/// Its call runs at each Reset, for statics that outlive the scenes:
/// `const world::OnReset s_onReset([] { s_cache = {}; });`
struct OnReset {
    explicit OnReset(std::function<void()> call);
};

/// Brings a call, also from another thread, into the next frame, in the order of arrival. If it throws, the log names
/// the place that posted it.
void Post(std::function<void()> call, std::source_location place = std::source_location::current());

}  // namespace engine::world
