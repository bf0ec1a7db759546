#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>

/// What the game asks the device and its system.
namespace engine::app {

/// What came with the game: read-only, and no system lets one list it. See assets/bundles.h for what lies in it.
std::filesystem::path PackageFolder();
std::optional<std::string> ReadPackageFile(const std::filesystem::path& place);  ///< seen from there

/// The one folder that the game writes to.
std::filesystem::path HomeFolder();
void SetHomeFolder(const std::filesystem::path& folder);
/// Two games in one home would save over each other's farm: this throws in the second one, and where nobody may write.
void ClaimHomeFolder();

/// From now on pages of pictures go back to the system at once, and what a picture is unpacked into does not.
void ReturnLargeMemory();
void ReturnFreeMemory();  ///< what is free between pieces that are used; takes a millisecond

const std::string& Version();     ///< "1.1.0"
const std::string& Identifier();  ///< the name under which stores know the game
std::string Language();           ///< of the device, by its English name: "German"

struct Device {
    std::string system;  ///< name and version
    std::string model;
    std::string name;  ///< as its owner calls it
    std::string kind;  ///< "Handheld" or "Desktop"
};
const Device& GetDevice();

bool IsOnline();               ///< is there a network? Cheap enough to be asked in every frame
std::int64_t FreeMegabytes();  ///< left where the game writes; asked at most once a second

/// Shows an http, https or mailto address in the system's own program. False if it is none of these or nobody takes it.
bool OpenUrl(const std::string& url);
/// Text for a place inside an address: all but letters, digits and "-_.~" as %20 and the like.
std::string EscapeUrl(const std::string& text);

/// What a headless game makes of the device. An empty field is asked of the real one.
struct Pretence {
    std::optional<bool> online;
    std::optional<std::int64_t> freeMegabytes;
    std::string language;
    std::function<bool(const std::string& url)> openUrl;
};
Pretence& Pretend();

/// Ends the game after this frame. The player may do the same at any time, so nothing may count on this call.
void Quit();
bool IsQuitting();

}  // namespace engine::app
