#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/loading_progress.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

/// A scarf that is knitted while the player waits, and under it what is being done. Who waits only a moment sees none.
class LoadingBarBehavior : public engine::Component {
public:
    /// What the bar shows of a scene, the bundles it needs besides, its objects, and downloads in percent. None: no
    /// bar.
    static std::optional<BarElement> Mix(float scene, float sceneObjects, float objects, int download,
                                         bool mustDownload);
    static std::string MapTagToFunny(const std::string& tag);

private:
    void Created() override;
    void Frame() override;
    std::optional<BarElement> Progress() const;
    void StyleCheck();
    void Hide();
    void Show(const BarElement& progress);
    void Knit(float share);

    std::vector<std::string> styleList;  // looks that still have to be downloaded
    float m_waited = 0, m_shown = 0;     // seconds, and what of the scarf is done

    engine::Ref<engine::Object> BarObject, DownloadGoOnlineMessage;
    engine::Ref<engine::Image> FillBar;
    engine::Ref<engine::Text> TagText, VersionText, FirebaseIDText;
    engine::Ref<engine::Object> m_needles, m_thread, m_ball, m_chick, m_eater;

    BOOST_DESCRIBE_CLASS(LoadingBarBehavior, (engine::Component), (), (),
                         (BarObject, DownloadGoOnlineMessage, FillBar, TagText, VersionText, FirebaseIDText, m_needles,
                          m_thread, m_ball, m_chick, m_eater))
};

}  // namespace tundrel
