#pragma once

#include <string>

namespace tundrel {

/// Why a tap did nothing: over everything else, with the sound of a no.
void TellPlayer(const std::string& words);
/// The same for what is no refusal.
void TellGladly(const std::string& words);

/// On a panel that waits until he has read it: header and text of a feedback message, or any others. Where a button
/// leads to what is missing, UI_MessagePanel says so.
void TellInPanel(const std::string& message);
void TellInPanel(const std::string& header, const std::string& words);

}  // namespace tundrel
