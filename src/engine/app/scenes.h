#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

/// The big places of the game, one at a time. The next one is made ready while the present one goes on.
namespace engine::scenes {

/// A scene that code lays out: `static const scenes::Known known("gallery", LayOutGallery);`
/// All others are templates, such as "scenes/base", whose scene is called "base".
struct Known {
    Known(const std::string& name, std::function<void()> layOut);
};
/// Scenes of which code lays out a whole folder: templates that need something around them.
struct KnownFolder {
    KnownFolder(const std::string& folder, std::function<void(const std::string& name)> layOut);
};
/// Its call runs before the first scene is laid out: it makes what lives as long as the app.
struct BeforeFirst {
    explicit BeforeFirst(std::function<void()> call);
};
bool Exists(const std::string& name);
std::vector<std::string> Names();  ///< of those that code lays out

class Loading {
public:
    /// 0 to 1. It stands at 0.9 while the scene is ready but may not begin.
    float Progress() const { return m_progress; }
    bool IsDone() const { return m_progress == 1; }
    bool HasFailed() const { return m_failed; }
    void SetMayBegin(bool on) { m_mayBegin = on; }

private:
    friend struct SceneLoader;
    std::string m_scene;
    float m_progress = 0;
    bool m_mayBegin = true;
    bool m_failed = false;
};

/// Replaces the present scene in a later frame, with all objects but those marked to survive. A second call before the
/// first scene has begun takes its place.
std::shared_ptr<Loading> Load(const std::string& name, bool mayBegin = true);
/// No scene is on its way.
bool IsSettled();

/// Hears of each scene when it has been laid out. Returns a number for Forget.
int OnLoaded(std::function<void(const std::string& name)> call);
void Forget(int listener);

}  // namespace engine::scenes
