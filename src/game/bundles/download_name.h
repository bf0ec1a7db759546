#pragma once

#include <string>

namespace tundrel {

/// How the file of a download is called on the far side and on the disk: old versions have no ending.
std::string DownloadName(const std::string& fileName);

}  // namespace tundrel
