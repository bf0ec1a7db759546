#pragma once

#include <functional>
#include <string>

/// Pictures that take a while to draw, such as the portraits of a whole herd: one a frame, the first asked for first.
namespace engine::snapshots {

/// `draw` runs before the screen is drawn. Asking again under the same key replaces what still waits there.
void Queue(const std::string& key, std::function<void()> draw);
void Cancel(const std::string& key);
bool IsWaiting(const std::string& key);

}  // namespace engine::snapshots
