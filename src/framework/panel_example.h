#pragma once

#include <functional>
#include <string>
#include <vector>

namespace tundrel {

/// How a panel looks with something in it. Stands beside the panel and raises the event that opens it:
///
///     const PanelExample example("Settings", [] { Bus::TriggerEvent(EventName::OpenSettingsUI); });
///
/// `./play --scene Settings` opens it on a new farm, `./play --screens DIR` writes a picture of each.
struct PanelExample {
    PanelExample(std::string panel, std::function<void()> open, float seconds = 1);

    static const PanelExample* Find(const std::string& panel);  ///< null without one
    static std::vector<std::string> Names();
    /// For a panel that stands on another one: as soon as that has come.
    static void Then(std::function<void()> open);

    std::function<void()> Open;
    float Seconds;  ///< until it has come to what the picture shows
};

}  // namespace tundrel
