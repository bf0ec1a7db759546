#pragma once

#include <memory>

#include "engine/scene/object.h"

namespace engine::scenes {
class Loading;
}

namespace tundrel {

/// Lies over the way from one scene to the next, or over a download, until all is there that the player shall see.
class LoadingManager : public engine::Component {
public:
    static inline engine::Ref<LoadingManager> Instance;

    /// The scene has loaded, what it needs has come, and it is dressed and peopled.
    static bool EverythingIsThere();
    /// The way leads nowhere: the player is back where he was, and hears why.
    void GiveUp();

private:
    void Created() override;
    void Frame() override;
    bool IsOver();
    engine::Routine Complete(bool isDownload);

    float m_minStayTime = 1;
    float m_minStayCounter = 0;
    int m_blendState = 0;  // 1 while it leaves
    std::shared_ptr<engine::scenes::Loading> m_before, loading;

    BOOST_DESCRIBE_CLASS(LoadingManager, (engine::Component), (), (), (m_minStayTime))
};

}  // namespace tundrel
