/*
 * Writes the percentage of the download named by DownloadTag into a text every frame, or 0 while
 * there is no FirebaseManager instance.
 */
#include "framework/ui_download_indicator.h"

#include "core/loca_helper.h"
#include "engine/scene/type.h"
#include "online/firebase_manager.h"

namespace tundrel {

static const engine::KnownType<UI_DownloadIndicator> known;

void UI_DownloadIndicator::Frame() {
    const auto server = FirebaseManager::Instance;
    m_downloadText->SetText(
        LocaHelper::GetPhrase("Percent", server ? server->GetDownloadPercentage(DownloadTag, false) : 0));
}

}  // namespace tundrel
