#pragma once

#include <string>

#include "engine/ui/text.h"

namespace tundrel {

/// How much of a download has arrived, in percent.
class UI_DownloadIndicator : public engine::Component {
public:
    std::string DownloadTag = "Default";

private:
    void Frame() override;

    engine::Ref<engine::Text> m_downloadText;
    BOOST_DESCRIBE_CLASS(UI_DownloadIndicator, (engine::Component), (DownloadTag), (), (m_downloadText))
};

}  // namespace tundrel
