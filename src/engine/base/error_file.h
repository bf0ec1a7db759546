#pragma once

#include <filesystem>
#include <string>

/// A small file of recent errors, for players who tell us what went wrong.
namespace engine::log {

/// From now on warnings and errors also go to the end of this file, each text once.
void KeepErrors(const std::filesystem::path& file);

/// The log's own way there, once there is a file.
extern void (*AddToFile)(const std::string& line);

}  // namespace engine::log
