#include "ui/farm/save_warning.h"

#include "core/file_based_prefs.h"
#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<SaveWarning> known;

void SaveWarning::Frame() {
    if (m_notice) m_notice->SetActive(FileBasedPrefs::HasFailed());
}

}  // namespace tundrel
